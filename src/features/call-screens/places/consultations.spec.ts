import { type Signal, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import type { CallStatus } from '#api/contract/messages';
import type { Call } from '#features/calls/contract/call-model';
import { CallPlaces } from './call-places';
import { CallConsultations } from './consultations';

function setUp(calls: Signal<readonly Call[]>): CallConsultations {
  TestBed.configureTestingModule({ providers: [{ provide: CallPlaces, useValue: { calls } }] });
  return TestBed.inject(CallConsultations);
}

it('a question to a colleague belongs to the one call that it began', () => {
  const calls = signal<readonly Call[]>([]);
  const consultations = setUp(calls);
  const call = (callId: string, status: CallStatus = 'Open') =>
    ({ callId, status, calls: [] }) as never as Call;
  const waiting = [call('1'), call('2')];
  const partners = (...others: readonly Call[]) => {
    calls.set([...waiting, ...others]);
    return calls().map((one) => consultations.otherOf(one)?.callId);
  };
  consultations.asked(waiting[1]!, call('3'));
  expect(partners(call('3'))).toEqual([undefined, '3', '2']);
  expect(partners(call('3', 'Closed'), call('4'))).toEqual([undefined, undefined, undefined, undefined]);
});

it.each([
  ['Source', 2, ['2', '1']],
  ['Target', 2, [undefined, undefined]],
  ['Source', 3, [undefined, undefined, undefined]],
])(
  'whoever is called while somebody waits is asked about them: as %s with %i calls',
  (way, count, expected) => {
    const calls = ['1', '2', '3'].slice(0, count).map((callId, i) => ({
      callId,
      calls: [],
      state: i ? 'Open' : 'Hold',
      personalCallDirection: i ? way : 'Target',
    }));
    const consultations = setUp(signal(calls as never));
    expect(calls.map((call) => consultations.otherOf(call as never)?.callId)).toEqual(expected);
  },
);
