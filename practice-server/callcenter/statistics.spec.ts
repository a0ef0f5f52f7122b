import { expect, it } from 'vitest';
import { CustomCallCount, CustomCallCountConstraint } from '#api/messages/call-statistics';
import type { CountedCall } from './counted-call';
import { countCalls } from './statistics';

const minute = 60_000;

it('counts the calls of a period, as a whole and by half hours', () => {
  const call = (atMinute: number, ringMs: number, voiceMs = 0): CountedCall => ({
    startTime: atMinute * minute,
    routeId: 82,
    ringMs,
    voiceMs,
    end: voiceMs ? 'accepted' : 'cancelled',
    caller: 'Anna',
  });
  const calls = [
    call(-1, 1000),
    call(0, 4000, 60_000),
    call(10, 8000),
    call(45, 30_000, 20_000),
    call(70, 1000),
  ];
  const quick = CustomCallCount.of({
    accepted: true,
    constraints: [
      CustomCallCountConstraint.of({ property: 'RingDuration', operator: 'LessThan', value: 20_000 }),
    ],
  });
  expect(countCalls(82, calls, { from: 0, to: 600 * minute }, 60 * minute, [quick])).toMatchObject({
    count: 3,
    cancelledCalls: 1,
    avgRingDurationMs: 14_000,
    avgVoiceDurationMs: 40_000,
    countSlices: [2, 1],
    cancelledCallsSlices: [1, 0],
    repeatedCallers: 1,
    customCallCountResults: [{ result: 1 }],
  });
});
