import { expect, it, vi } from 'vitest';
import { CallParty } from '#api/messages/call-signals';
import {
  CustomCallCount,
  CustomCallCountConstraint,
  VoipCallRecentStatsRequest,
  type VoipCallRecentStatsResponse,
} from '#api/messages/call-statistics';
import { phoneId } from '../company/ids';
import { agents } from '../company/people';
import { createAskers } from '../queries/testing';
import { Server } from '../server';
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

it('credits a call to whoever answered it, and keeps it in the history', async () => {
  vi.useFakeTimers();
  const server = new Server({ port: 0 });
  const ask = createAskers(server)('lena');
  const line = 82;
  const now = Date.now();
  const times = { fromStartDateTime: now - 1000, toStartDateTime: now + minute, lastTargetRouteId: line };
  const answeredCalls = async () => {
    const asked = { ...times, subscribeToLastInternalTalkingPerson: agents.map(({ id }) => id) };
    const answers = await ask('/voip/stats/recent', VoipCallRecentStatsRequest.of(asked));
    return (answers as VoipCallRecentStatsResponse[]).flatMap(({ statsById }) =>
      [...(statsById ?? [])].map(([, stats]) => stats?.count),
    );
  };

  const customer = server.deskPhones.outside(CallParty.of({ preferredNumber: '+49 40 66969 377' }));
  customer.dial('200');
  vi.advanceTimersByTime(600);
  server.deskPhones.of(agents[0]!.id, phoneId(agents[0]!)).answer(1);
  vi.advanceTimersByTime(5000);
  customer.hangUp();
  expect(await answeredCalls()).toEqual([1, 0, 0]);
  const [last] = server.history.all().slice(-1);
  expect(last?.targetParticipants?.[0]).toMatchObject({ routeId: line, activePersonIds: [agents[0]!.id] });
  vi.useRealTimers();
});
