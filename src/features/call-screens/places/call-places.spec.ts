import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { describe, expect, it, vi } from 'vitest';
import { type Call, type CallList, createCall, noActions } from '#features/calls/contract/call-model';
import { CallControlService } from '#features/calls/contract/calls';
import { createTestStore } from '#features/settings/shared/testing';
import { DataEventDispatcher } from '#foundation/contract/events';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { JournalDrafts } from '../journal/journal-drafts';
import { CallPlaces } from './call-places';

type State = 'rings' | 'open' | 'held' | 'ended';
const statuses = { rings: 'Connecting', open: 'Open', held: 'Open', ended: 'Closed' } as const;

/** "2:rings 1:open" are two calls in the order of the server's list; the number also says when they began. */
const callsOf = (text: string): Call[] =>
  text.split(' ').flatMap((word) => {
    const [callId, state] = word.split(':') as [string, State];
    if (!callId) return [];
    return createCall({
      callId,
      status: statuses[state],
      callActionInfo: { ...noActions, localHold: state === 'held' },
      calls: [],
      silenced: false,
      onThisDevice: true,
      serverTimeDelta: 0,
      startClientTime: Number(callId),
      openClientTime: 0,
      closeTime: 0,
    });
  });

function setUp() {
  const ownActiveCalls = new DataEventDispatcher<CallList>();
  TestBed.configureTestingModule({
    providers: [
      { provide: CallControlService, useValue: { ownActiveCalls, ownGroupCalls: ownActiveCalls } },
      { provide: SettingsStoreService, useValue: createTestStore().store },
    ],
  });
  const places = TestBed.inject(CallPlaces);
  const tell = (text: string) =>
    ownActiveCalls.trigger({ serverTime: 1, localTime: 1, calls: callsOf(text) });
  const where = () =>
    places
      .calls()
      .map((call) => `${call.callId}:${places.placeOf(call)}`)
      .join(' ');
  const call = (id: string) => places.calls().find(({ callId }) => callId === id)!;
  return { call, places, tell, where };
}

it('a call keeps its place, and a new one comes behind it', () => {
  const { tell, where } = setUp();
  tell('1:open');
  tell('2:rings 1:open');
  expect(where()).toBe('1:Card 2:Card');
});

it('a running call makes way for the call screen, and one that rings does not', () => {
  const { places, tell, where } = setUp();
  tell('1:held 2:open 3:rings');
  places.onScreen.set(['2']);
  expect(where()).toBe('1:Line 2:Screen 3:Card');
  expect(places.inLine()?.callId).toBe('1');
  places.onScreen.set(undefined);
  places.minimized.set(true);
  expect([places.inLine()?.callId, places.behindLine()]).toEqual(['2', 1]);
});

describe('the call screen takes a call that rings', () => {
  it.each([
    ['when it is empty', [], true],
    ['only once it is answered, when it shows another one', ['1'], false],
  ])('%s', (_when, onScreen, takes) => {
    const { call, places, tell } = setUp();
    tell('1:ended');
    places.onScreen.set(onScreen);
    tell('1:ended 2:rings');
    expect(places.isForScreen(call('2'))).toBe(takes);
    places.onScreen.set([]);
    tell('2:rings');
    expect(places.isForScreen(call('2'))).toBe(takes);
    tell('2:open');
    expect(places.isForScreen(call('2'))).toBe(true);
  });
});

it('a call that is over stays for as long as somebody writes about it, or points at the cards', () => {
  const { call, places, tell } = setUp();
  const isBusy = signal(false);
  const cards = TestBed.runInInjectionContext(() => places.keepUsed(places.calls, 'Card', isBusy));
  const shown = () =>
    cards()
      .map(({ callId, state }) => `${callId}:${state}`)
      .join(' ');
  tell('1:open 2:open 3:rings');
  places.toggle(call('1'), 'Journal');
  places.toggle(call('2'), 'Forward');
  shown();
  tell('');
  expect(shown()).toBe('1:Ended');
  places.toggle(cards()[0]!, 'Journal');
  expect(shown()).toBe('');
  tell('4:rings 5:open');
  isBusy.set(true);
  shown();
  tell('5:open');
  expect(shown()).toBe('4:Ended 5:Open');
  isBusy.set(false);
  expect(shown()).toBe('5:Open');
});

it('a call that ends beside a small talk has a card, unless the user hung up', () => {
  const { call, places, tell } = setUp();
  tell('1:ended 2:open');
  places.minimized.set(true);
  const placeAfter = (closeReason: Call['closeReason']) =>
    places.placeOf({ ...call('1'), openClientTime: 1, closeReason });
  expect([placeAfter('RemoteHangup'), placeAfter('LocalHangup')]).toEqual(['Card', 'Line']);
});

it('what is open with a call goes with it, until it has no more use', () => {
  const { call, places, tell } = setUp();
  const shown = () => (['Card', 'Screen'] as const).map((place) => places.panelOf(call('1'), place));
  tell('1:open');
  places.toggle(call('1'), 'Journal');
  places.toggle(call('1'), 'Keypad');
  expect(shown()).toEqual(['Keypad', undefined]);
  places.onScreen.set(['1']);
  expect(shown()).toEqual([undefined, 'Keypad']);
  tell('1:held');
  places.closeUseless(call('1'));
  tell('1:open');
  expect(places.panelOf(call('1'))).toBeUndefined();
});

it('a note that is not saved comes back when nothing else is open, and when the call is over', async () => {
  const { call, places, tell } = setUp();
  const panel = () => places.panelOf(call('1'));
  tell('1:open');
  places.toggle(call('1'), 'Journal');
  TestBed.inject(JournalDrafts).keep('1', { details: 'Wants an offer', projectCode: '' });
  await vi.waitFor(() => expect(TestBed.inject(JournalDrafts).all().get('1')?.details).toBeTruthy());
  places.toggle(call('1'), 'Forward');
  expect(panel()).toBe('Forward');
  places.close(call('1'));
  expect(panel()).toBe('Journal');
  places.toggle(call('1'), 'Journal');
  expect(panel()).toBeUndefined();
  tell('1:ended');
  expect(panel()).toBe('Journal');
  places.toggle(call('1'), 'Journal');
  expect(panel()).toBeUndefined();
});

it('a note that was begun before a conference is open in it, whichever of its calls is shown', () => {
  const { call, places, tell } = setUp();
  tell('1:open 2:open');
  TestBed.inject(JournalDrafts).begin('1');
  expect(places.panelOf(call('2'))).toBeUndefined();
  const calls = places.calls().map((one) => ({ ...one, conferenceId: 'c' }));
  (TestBed.inject(CallControlService).ownActiveCalls as DataEventDispatcher<CallList>).trigger({
    serverTime: 1,
    localTime: 1,
    calls,
  });
  expect(places.panelOf(calls[1]!)).toBe('Journal');
});
