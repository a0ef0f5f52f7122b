import { CallCenterConfig } from '../../src/api/messages/call-statistics';
import { groupId } from '../company/ids';
import { people } from '../company/people';
import type { EntityStore } from '../entities/store';
import type { CountedCall } from './counted-call';

/** The team's line. */
export const supportLine = 82;
export const agents = people.filter(({ department }) => department === 'Kundendienst');

const day = 24 * 3600_000;
/** How many calls come in each half hour from seven o'clock on. */
const perHalfHour = [10, 15, 22, 27, 28, 31, 26, 19, 14, 16, 23, 25, 21, 24, 20, 17, 12, 9, 6, 3];

/** Yesterday and today until now, the same at every start as far as the day has gone. */
export function sampleDays(now: number): CountedCall[] {
  const midnight = new Date(now).setHours(0, 0, 0, 0);
  return [midnight - day, midnight]
    .flatMap((start) => perHalfHour.flatMap((count, at) => halfHour(start + (14 + at) * 1_800_000, count)))
    .filter(({ startTime, ringMs, voiceMs }) => startTime + ringMs + voiceMs < now);
}

function halfHour(start: number, count: number): CountedCall[] {
  return Array.from({ length: count }, (_, at) => {
    const mixed = (at * 37 + count * 11) % 100;
    const end = mixed < 84 ? 'accepted' : mixed < 95 ? 'cancelled' : 'answeringMachine';
    return {
      startTime: start + Math.floor((at / count) * 1_800_000),
      routeId: supportLine,
      ringMs: 3000 + ((mixed * count * 23) % 45_000),
      voiceMs: end === 'accepted' ? 40_000 + mixed * 6100 : 0,
      end,
      agentId: end === 'accepted' ? agents[mixed % agents.length]!.id : undefined,
      caller: `+49 231 ${55000 + (at % 19)}`,
    } as const;
  });
}

/** The dashboard that the team and its lead look at. */
export function addDashboard(company: EntityStore): void {
  const today = { from: 0, fromToday: true, to: day, toToday: true };
  const waits = { waitTimeWarnThresholdMs: 20_000, waitTimeErrorThresholdMs: 40_000 };
  const routeIds = [supportLine];
  const items = [
    { id: 1, type: 'Summary', routeIds },
    {
      id: 2,
      type: 'Route',
      routeId: supportLine,
      ...today,
      ...waits,
      box1: ['CallStatus', 'TotalCalls', 'MissedCalls'],
      box2: ['AvgRingDuration', 'MaxRingDuration', 'AvgVoiceDuration'],
    },
    { id: 3, type: 'Agents', routeIds },
    { id: 4, type: 'ActiveCalls' },
  ];
  company.put(
    'CallCenterConfig',
    CallCenterConfig.of({
      id: 1,
      name: 'Kundendienst',
      groupsIds: [groupId('Kundendienst')],
      json: JSON.stringify({ items }),
    }),
  );
}
