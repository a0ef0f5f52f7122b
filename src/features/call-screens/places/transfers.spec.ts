import { type Signal, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import type { CallStatus } from '#api/contract/messages';
import { ActiveCall } from '#api/messages/active-calls';
import { type Call, createCall, createParty, noActions } from '#features/calls/contract/call-model';
import { CallControlService, type Forward } from '#features/calls/contract/calls';
import { DataEventDispatcher } from '#foundation/contract/events';
import { CallPlaces } from './call-places';
import { CallTransfers } from './transfers';

function setUp(
  calls: Signal<readonly Call[]>,
  forwards = new DataEventDispatcher<readonly Forward[]>([]),
): CallTransfers {
  const providers = [
    { provide: CallPlaces, useValue: { calls } },
    { provide: CallControlService, useValue: { forwards } },
  ];
  TestBed.configureTestingModule({ providers });
  return TestBed.inject(CallTransfers);
}

it('a call that was passed on says where it is, and where it comes back from', () => {
  const calls = signal<readonly Call[]>([]);
  const forwards = new DataEventDispatcher<readonly Forward[]>([]);
  const transfers = setUp(calls, forwards);
  const call = (callId: string, status: CallStatus, localHold = false) =>
    createCall({
      callId,
      status,
      caller: createParty({ me: true }),
      personalCallDirection: 'Source',
      calls: [ActiveCall.of({ callClosedReason: status === 'Closed' ? 'Referred' : undefined })],
      callActionInfo: { ...noActions, localHold },
      silenced: false,
      onThisDevice: true,
      serverTimeDelta: 0,
      startClientTime: callId === '1' ? 0 : 60_000,
      openClientTime: 0,
      closeTime: 0,
    });
  const said = (talk: Call, others: readonly Call[], back = false) => {
    calls.set([talk, ...others]);
    forwards.trigger([{ callId: '1', to: 'David', since: 60_000, back }]);
    const { key, name } = transfers.stateOf(talk);
    return `${key} ${name}`;
  };
  expect(said(call('1', 'Open', true), [call('2', 'Connecting')])).toBe('callCard.forwarding David');
  expect(said(call('1', 'Open', true), [], true)).toBe('callCard.back David');
  expect(said(call('1', 'Closed'), [call('2', 'Closed')])).toBe('callCard.ended.forwarded David');
});
