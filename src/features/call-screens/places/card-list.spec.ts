import { ElementRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it, onTestFinished, vi } from 'vitest';
import { type Call, type CallList, createCall, noActions } from '#features/calls/contract/call-model';
import { CallControlService, type Forward } from '#features/calls/contract/calls';
import {
  type Displayed,
  NotificationDisplayService,
} from '#features/notifications/contract/notification-display';
import { createTestStore } from '#features/settings/shared/testing';
import { DataEventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import type { AppNotification } from '#ui/frame/contract/notification';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { followPointer } from '#ui/widgets/aim';
import type { CallPanel } from '../buttons/call-buttons';
import { CallControlMenu } from '../buttons/call-control-menu';
import { OpenPanels } from '../panels/open-panels';
import { CallPlaces } from './call-places';
import { CardList } from './card-list';

/** "1:open 2:rings 3:open/c" are calls that began one after the other, the last one in a conference; "1:taken" is being answered. */
const callsOf = (text: string): Call[] =>
  text
    .split(' ')
    .filter(Boolean)
    .map((word) => {
      const [id, state, conferenceId] = word.split(/[:/]/);
      const call = createCall({
        callId: id!,
        status: state === 'rings' || state === 'taken' ? 'Connecting' : state === 'over' ? 'Closed' : 'Open',
        callActionInfo: { ...noActions, localHold: state === 'held', currentWebRtcCall: state === 'taken' },
        calls: [],
        silenced: false,
        onThisDevice: true,
        serverTimeDelta: 0,
        startClientTime: Number(id),
        openClientTime: state === 'rings' ? 0 : Number(id),
        closeTime: state === 'over' ? Number(id) : 0,
      });
      return { ...call, conferenceId };
    });

const isAnswering = ({ callActionInfo }: Call) => callActionInfo.currentWebRtcCall;

followPointer();

function setUp() {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const ownActiveCalls = new DataEventDispatcher<CallList>();
  const onChange = new DataEventDispatcher<Displayed>();
  const forwards = new DataEventDispatcher<readonly Forward[]>([]);
  const column = document.body.appendChild(document.createElement('div'));
  const button = column.appendChild(document.createElement('button'));
  onTestFinished(() => column.remove());
  TestBed.configureTestingModule({
    providers: [
      CardList,
      { provide: ElementRef, useValue: new ElementRef(column) },
      { provide: CallControlService, useValue: { ownActiveCalls, ownGroupCalls: ownActiveCalls, forwards } },
      { provide: CallControlMenu, useValue: { isAnswering } },
      { provide: NotificationDisplayService, useValue: { onChange } },
      { provide: TranslateService, useValue: {} },
      { provide: SettingsStoreService, useValue: createTestStore().store },
    ],
  });
  const [list, places] = [TestBed.inject(CardList), TestBed.inject(CallPlaces)];
  const panels = TestBed.inject(OpenPanels);
  const tell = (text: string, notifications: Displayed['notifications'] = []) => {
    const calls = callsOf(text);
    ownActiveCalls.trigger({ serverTime: 1, localTime: 1, calls });
    onChange.trigger({ calls, notifications, conferences: new Map() });
  };
  /** From above, the large card with a star. */
  const shown = (height = 2000) => {
    list.height.set(height);
    const cards = places.cardsOf(list.calls()).filter(({ id }) => list.placeOf(id) !== undefined);
    return cards
      .toSorted((a, b) => list.placeOf(a.id)! - list.placeOf(b.id)!)
      .map(({ id }) => (list.isLarge(id) ? `${id}*` : id))
      .join(' ');
  };
  const pointAt = (isThere: boolean) => {
    (isThere ? button : document.body).dispatchEvent(new PointerEvent('pointermove', { bubbles: true }));
    vi.advanceTimersByTime(1000);
  };
  const callOf = (id: string) => list.calls().find(({ callId }) => callId === id)!;
  const open = (id: string, panel: CallPanel = 'Forward') => {
    button.click();
    return list.unfold(callOf(id), panel) || panels.toggle(callOf(id), panel);
  };
  return { list, open, pointAt, shown, tell };
}

it('where the user has opened something stands at the top', () => {
  const { open, pointAt, shown, tell } = setUp();
  tell('1:held 2:open 3:rings');
  open('1');
  expect(shown()).toBe('1* 3 2');
  pointAt(true);
  open('2');
  expect(shown()).toBe('2* 3 1');
});

it('what one writes with a call outlasts what is opened with another, and comes back when it is asked for', () => {
  const { open, shown, tell } = setUp();
  tell('1:held 2:open 3:rings');
  const topAfter = (id: string, panel?: CallPanel) => {
    open(id, panel);
    return shown()[0];
  };
  expect([topAfter('1'), topAfter('3'), topAfter('3')]).toEqual(['1', '3', '2']);
  expect([topAfter('1', 'RttChat'), topAfter('3'), topAfter('1', 'RttChat')]).toEqual(['1', '3', '1']);
  // Whoever answers goes on there, until they open something else with the one before.
  tell('1:held 2:held 3:open');
  expect([shown()[0], topAfter('1')]).toEqual(['3', '1']);
});

it('whoever answers in the middle of a note goes on with that, until they open something else', () => {
  const { open, shown, tell } = setUp();
  tell('1:open 2:rings');
  open('1', 'Journal');
  document.body.innerHTML = '<section data-call="1"><textarea></textarea></section>';
  document.querySelector('textarea')!.focus();
  const topAfter = (calls: string) => {
    tell(calls);
    return shown()[0];
  };
  expect([topAfter('1:held 2:taken'), topAfter('1:held 2:open')]).toEqual(['1', '1']);
  open('2');
  expect(shown()[0]).toBe('2');
  document.body.replaceChildren();
});

it('while the pointer is there, others move no card', () => {
  const { pointAt, shown, tell } = setUp();
  tell('1:held 2:rings 3:rings');
  expect(shown(520)).toBe('2* 3 1');
  pointAt(true);
  tell('1:held 3:rings 4:rings');
  expect(shown(520)).toBe('2* 4 3 1');
  pointAt(false);
  expect(shown(520)).toBe('3* 4 1');
});

it('who has ended a talk finds the next caller where they stand, and rests on nobody else', () => {
  const { pointAt, shown, tell } = setUp();
  tell('1:held 2:open');
  pointAt(true);
  tell('1:held 2:over');
  // The browser tells so as well when the page has changed below a hand that rests.
  document.body.dispatchEvent(new PointerEvent('pointerover', { bubbles: true }));
  vi.advanceTimersByTime(5000);
  expect(shown()).toBe('2* 1');
  for (let i = 0; i < 4; i++) {
    document.body.dispatchEvent(new PointerEvent('pointermove', { bubbles: true }));
    vi.advanceTimersByTime(500);
    expect(shown()).toBe('2* 1');
  }
  vi.advanceTimersByTime(500);
  expect(shown()).toBe('1* 2');
});

it('whoever calls next is large, though the hand rests where the last one was hung up', () => {
  const { list, pointAt, shown, tell } = setUp();
  tell('1:open');
  pointAt(true);
  expect(shown()).toBe('1*');
  tell('');
  document.querySelector('button')!.remove();
  expect(list.order().top).toBeUndefined();
  tell('2:rings');
  expect(shown()).toBe('2*');
});

it.each([
  [
    'whoever calls next is large, also while the call that was hung up is still there',
    true,
    '2:over 3:rings',
    '3*',
  ],
  ['who has rung for longer stays where they are', true, '1:rings 2:over', '2* 1'],
  ['whoever aims at something of a call that is over finds it there', false, '2:over 3:rings', '2* 3'],
])('%s', (_, isDead, calls, expected) => {
  const { pointAt, shown, tell } = setUp();
  tell(calls.includes('1') ? '1:rings 2:open' : '2:open');
  pointAt(true);
  shown();
  document.querySelector('button')!.disabled = isDead;
  tell(calls.replace(' 3:rings', ''));
  shown();
  tell(calls);
  expect(shown()).toBe(expected);
});

it('whoever calls while the pointer is on a message comes below it', () => {
  const { list, pointAt, shown, tell } = setUp();
  const messages = [{ notificationType: 'ChatMessage' } as AppNotification];
  tell('', messages);
  pointAt(true);
  TestBed.tick();
  tell('1:rings', messages);
  expect([shown(), list.isAtTop('1')]).toEqual(['1', false]);
  pointAt(false);
  expect(shown()).toBe('1*');
});

it('the large card gives up the company before its last tools, and gets nothing back under the pointer', () => {
  const { list, pointAt, shown, tell } = setUp();
  const roomFor = (calls: string) => {
    tell(calls);
    shown();
    return list.roomOf('1');
  };
  const all = roomFor('1:open');
  list.showTools(3);
  expect(list.roomOf('1')).toEqual({ tools: 3, company: true });
  list.showTools(0);
  expect(list.roomOf('1')).toEqual({ ...all, company: false });
  list.showTools(0);
  pointAt(true);
  expect(roomFor('1:open 2:rings')).toEqual({ tools: 0, company: false });
  pointAt(false);
  expect(list.roomOf('1')).toEqual(all);

  // Nor when the line of whom one has just answered is there.
  pointAt(true);
  expect(roomFor('1:rings')).toEqual(all);
  list.showTools(3);
  expect(roomFor('1:taken')).toEqual(all);
  list.showTools(4);
  expect(roomFor('1:open 2:rings')).toEqual({ tools: 4, company: true });
});

it('an open menu keeps the cards as they are, though it lies beside them', () => {
  const { list, shown, tell } = setUp();
  tell('1:open 2:rings');
  shown();
  list.menuOpen.set(true);
  tell('2:rings');
  expect(shown()).toBe('1* 2');
  list.menuOpen.set(false);
  expect(shown()).toBe('2*');
});
