import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it, onTestFinished, vi } from 'vitest';
import type { CallStatus } from '#api/contract/messages';
import { ActiveCall } from '#api/messages/active-calls';
import {
  type Call,
  type CallList,
  createCall,
  createParty,
  noActions,
} from '#features/calls/contract/call-model';
import { DataEventDispatcher } from '#foundation/contract/events';
import { beginCall } from './begin-call';
import { CallPlaces } from './call-places';
import { CallTransfers } from './transfers';

it('a question to a colleague belongs to the one call that it began', async () => {
  const call = (callId: string, fields: Partial<Call> = {}) =>
    ({ callId, status: 'Open', calls: [], personalCallDirection: 'Target', ...fields }) as never as Call;
  const outgoing = (callId: string) => call(callId, { personalCallDirection: 'Source' });
  const waiting = [call('1'), call('2')];
  const ownActiveCalls = new DataEventDispatcher<CallList>();
  const calls = signal<readonly Call[]>([]);
  const show = (...now: readonly Call[]) => {
    ownActiveCalls.trigger({ serverTime: 0, localTime: 0, calls: now });
    calls.set(now);
  };
  TestBed.configureTestingModule({ providers: [{ provide: CallPlaces, useValue: { calls } }] });
  const transfers = TestBed.inject(CallTransfers);
  const partners = () => calls().map((one) => transfers.consultationOf(one)?.callId);

  show(outgoing('0'), ...waiting);
  const begun = beginCall({ ownActiveCalls, initiateCall: async () => {} }, '120');
  await Promise.resolve();
  show(outgoing('0'), ...waiting, outgoing('3'));
  transfers.asked(waiting[1]!, (await begun)!);
  expect(partners()).toEqual([undefined, undefined, '3', '2']);
  show(...waiting, { ...outgoing('3'), status: 'Closed' });
  expect(partners()).toEqual([undefined, undefined, undefined]);
  show(...waiting, outgoing('4'));
  expect(partners()).toEqual([undefined, undefined, undefined]);
});

it('a call that never came leaves the next one alone', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const ownActiveCalls = new DataEventDispatcher<CallList>({ serverTime: 0, localTime: 0, calls: [] });
  const begun = beginCall({ ownActiveCalls, initiateCall: async () => {} }, '120');
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await begun).toBeUndefined();
});

it('a call that a colleague did not take is no longer on its way to them, however long that is known', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const calls = signal<readonly Call[]>([]);
  TestBed.configureTestingModule({ providers: [{ provide: CallPlaces, useValue: { calls } }] });
  const transfers = TestBed.inject(CallTransfers);
  const call = (callId: string, status: CallStatus) =>
    createCall({
      callId,
      status,
      caller: createParty({ me: true }),
      personalCallDirection: 'Source',
      calls: [ActiveCall.of({ callClosedReason: status === 'Closed' ? 'Declined' : undefined })],
      callActionInfo: noActions,
      silenced: false,
      onThisDevice: true,
      serverTimeDelta: 0,
      startClientTime: Date.now(),
      openClientTime: 0,
      closeTime: 0,
    });
  const talk = { ...call('1', 'Open'), startClientTime: Date.now() - 60_000 };
  const said = (others: readonly Call[]) => {
    calls.set([talk, ...others]);
    TestBed.tick();
    return transfers.stateOf(talk).key;
  };
  said([]);
  transfers.forwarded(talk, 'David');
  expect(said([call('2', 'Connecting')])).toBe('callCard.forwarding');
  expect(said([call('2', 'Closed')])).toBe('callCard.open');
  expect(said([])).toBe('callCard.open');
});
