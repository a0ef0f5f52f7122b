import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it, onTestFinished, vi } from 'vitest';
import type { CallStatus } from '#api/contract/messages';
import { ActiveCall } from '#api/messages/active-calls';
import { type Call, createCall, createParty, noActions } from '#features/calls/contract/call-model';
import { CallPlaces } from './call-places';
import { CallTransfers } from './transfers';

it('a question to a colleague belongs to the one call that it began', () => {
  const calls = signal<readonly Call[]>([]);
  TestBed.configureTestingModule({ providers: [{ provide: CallPlaces, useValue: { calls } }] });
  const transfers = TestBed.inject(CallTransfers);
  const call = (callId: string, status: CallStatus = 'Open') =>
    ({ callId, status, calls: [] }) as never as Call;
  const waiting = [call('1'), call('2')];
  const partners = (...others: readonly Call[]) => {
    calls.set([...waiting, ...others]);
    return calls().map((one) => transfers.consultationOf(one)?.callId);
  };
  transfers.asked(waiting[1]!, call('3'));
  expect(partners(call('3'))).toEqual([undefined, '3', '2']);
  expect(partners(call('3', 'Closed'), call('4'))).toEqual([undefined, undefined, undefined, undefined]);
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
