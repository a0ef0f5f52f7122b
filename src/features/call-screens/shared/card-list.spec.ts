import { TestBed } from '@angular/core/testing';
import { expect, it, onTestFinished, vi } from 'vitest';
import { type Call, type CallList, createCall, noActions } from '#features/calls/contract/call-model';
import { CallControlService } from '#features/calls/contract/calls';
import {
  type Displayed,
  NotificationDisplayService,
} from '#features/notifications/contract/notification-display';
import { createTestStore } from '#features/settings/shared/testing';
import { DataEventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { CallControlMenu } from './call-control-menu';
import { type CallCard, CallPlaces } from './call-places';
import { CardList } from './card-list';

/** "1:open 2:rings 3:open/c" are calls that began one after the other, the last one in a conference. */
const callsOf = (text: string): Call[] =>
  text.split(' ').map((word) => {
    const [id, state, conferenceId] = word.split(/[:/]/);
    const call = createCall({
      callId: id!,
      status: state === 'rings' ? 'Connecting' : 'Open',
      callActionInfo: { ...noActions, localHold: state === 'held' },
      calls: [],
      silenced: false,
      onThisDevice: true,
      serverTimeDelta: 0,
      startClientTime: Number(id),
      openClientTime: state === 'rings' ? 0 : Number(id),
      closeTime: 0,
    });
    return { ...call, conferenceId };
  });

function setUp() {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const ownActiveCalls = new DataEventDispatcher<CallList>();
  const onChange = new DataEventDispatcher<Displayed>();
  TestBed.configureTestingModule({
    providers: [
      CardList,
      { provide: CallControlService, useValue: { ownActiveCalls, ownGroupCalls: ownActiveCalls } },
      { provide: CallControlMenu, useValue: { isAnswering: () => false } },
      { provide: NotificationDisplayService, useValue: { onChange } },
      { provide: TranslateService, useValue: {} },
      { provide: SettingsStoreService, useValue: createTestStore().store },
    ],
  });
  const [list, places] = [TestBed.inject(CardList), TestBed.inject(CallPlaces)];
  const cards = () => places.cardsOf(list.calls());
  const toolsOf = ({ id, first: { state } }: CallCard) =>
    state === 'Hold' || state === 'Ended' ? 0 : list.toolsOf(id);
  /** Each as "id:tools"; a row of four takes 60 pixels, and a line 80. */
  const shown = (room: number) => {
    const heightOf = (tools: number) => (tools ? 140 + 15 * tools : 80);
    const height = () => cards().reduce((sum, card) => sum + heightOf(toolsOf(card)), 0);
    const draw = () =>
      list.measure({ clientHeight: height(), querySelector: () => null } as unknown as Element);
    while (list.fit(draw(), room));
    return cards()
      .map((card) => `${card.id}:${toolsOf(card)}`)
      .join(' ');
  };
  const tell = (text: string) => {
    const calls = callsOf(text);
    ownActiveCalls.trigger({ serverTime: 1, localTime: 1, calls });
    onChange.trigger({ calls, notifications: [], conferences: new Map() });
  };
  const pointAt = (isThere: boolean) => {
    list.pointAt(isThere);
    vi.advanceTimersByTime(1000);
  };
  return { places, pointAt, shown, tell };
}

it('calls and conferences stand in the order in which they have begun, whoever leaves a conference', () => {
  const { shown, tell } = setUp();
  tell('1:open/c 2:held 3:open/c 4:rings');
  expect(shown(2000)).toBe('c:8 2:0 4:8');
  tell('2:held 3:open/c 4:rings');
  expect(shown(2000)).toBe('c:8 2:0 4:8');
});

it.each([
  ['with room for all', '1:open 2:rings', 2000, '1:8 2:8'],
  ['a caller makes way for a talk', '1:open 2:rings', 400, '1:8 2:0'],
  ['a talk then puts its buttons away, row by row', '1:open 2:rings', 300, '1:4 2:0'],
  ['and takes one line in the end', '1:open 2:rings', 200, '1:0 2:0'],
  ['of several callers, the first one has all buttons', '1:rings 2:rings', 2000, '1:8 2:0'],
])('cards are as large as there is room: %s', (_case, calls, room, expected) => {
  const { shown, tell } = setUp();
  tell(calls);
  expect(shown(room)).toBe(expected);
  // What has made way comes back.
  tell(calls.split(' ')[0]!);
  expect(shown(2000)).toBe(`1:8`);
});

it('callers take one line while somebody writes', () => {
  const { places, shown, tell } = setUp();
  tell('1:open 2:rings');
  places.fields.set(1);
  expect(shown(2000)).toBe('1:8 2:0');
});

it('nothing moves while the pointer is there, but what is new finds its place', () => {
  const { pointAt, shown, tell } = setUp();
  tell('1:rings 2:open 3:rings');
  expect(shown(2000)).toBe('1:8 2:8 3:0');
  pointAt(true);
  tell('2:open 3:rings 4:rings');
  expect(shown(300)).toBe('1:0 2:8 3:0 4:0');
  pointAt(false);
  expect(shown(300)).toBe('2:0 3:0 4:0');
});
