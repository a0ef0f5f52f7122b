import { CallCenterConfig, LiveCallStats } from '#api/messages/call-statistics';
import type { Directory } from '../calls/directory';
import { groupId, supportLineId } from '../company/ids';
import { day } from '../company/past';
import { agents } from '../company/people';
import type { EntityStore } from '../entities/store';
import { createEntry, describeParty } from '../history/describe';
import type { CallHistory } from '../history/history';
import type { CountedCall } from './counted-call';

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
      routeId: supportLineId,
      ringMs: 3000 + ((mixed * count * 23) % 45_000),
      voiceMs: end === 'accepted' ? 40_000 + mixed * 6100 : 0,
      end,
      agentId: end === 'accepted' ? agents[mixed % agents.length]!.id : undefined,
      caller: `+49 231 ${55000 + (at % 19)}`,
    } as const;
  });
}

/** Each counted call can be looked up; nobody has missed one of them, as they only rang for the team. */
export function addToHistory(
  history: CallHistory,
  directory: Directory,
  calls: readonly CountedCall[],
): void {
  const line = directory.find('200')!;
  for (const { startTime, ringMs, voiceMs, end, agentId, caller = '' } of calls) {
    const source = directory.find(caller);
    if (!source) continue;
    const id = history.newId();
    const personIds = agentId ? [agentId] : [];
    const call = createEntry(id, `c${id}_0`, {
      startTime,
      openTime: voiceMs ? startTime + ringMs : 0,
      endTime: startTime + ringMs + voiceMs,
      callClosedReason: voiceMs ? 'Ended' : 'Canceled',
      source: describeParty(source, { caller: true }),
      target: describeParty({ ...line, personIds }),
    });
    call.answeringMachine = end === 'answeringMachine';
    history.put(call);
  }
}

/** What the team and its lead look at. */
export function addDashboards(company: EntityStore): void {
  const today = { from: 0, fromToday: true, to: day, toToday: true };
  const waits = { waitTimeWarnThresholdMs: 20_000, waitTimeErrorThresholdMs: 40_000 };
  const routeIds = [supportLineId];
  const items = [
    { id: 1, type: 'Summary', routeIds },
    {
      id: 2,
      type: 'Route',
      routeId: supportLineId,
      ...today,
      ...waits,
      box1: ['CallStatus', 'TotalCalls', 'MissedCalls'],
      box2: ['AvgRingDuration', 'MaxRingDuration', 'AvgVoiceDuration'],
    },
    { id: 3, type: 'Agents', routeIds },
    { id: 4, type: 'ActiveCalls' },
  ];
  const alarm = { id: 7, type: 'Alarm', routeIds, minCalls: 5, missedRatio: 10, longestWaitingCall: 30 };
  const overview = [
    { id: 5, type: 'Routes', ...today, ...waits, routeIds },
    { id: 6, type: 'History', routeIds },
    alarm,
  ];
  const rules = {
    slVoiceConstraint: 'Anywhere',
    slVoiceMs: 0,
    slRingingConstraint: 'Anywhere',
    slRingingMs: 5000,
  };
  for (const [id, name, json] of [
    [1, 'Kundendienst', { items }],
    [2, 'Leitstelle', { items: overview, ...rules }],
  ] as const) {
    const groupsIds = [groupId('Kundendienst')];
    company.put('CallCenterConfig', CallCenterConfig.of({ id, name, groupsIds, json: JSON.stringify(json) }));
  }
}

/** What the whole server had to do, every five minutes of the last hours. */
export function addLiveStatistics(company: EntityStore, now: number): void {
  for (let at = 0; at < 60; at++) {
    const busy = 20 + ((at * 7) % 30);
    company.put(
      'LiveCallStats',
      LiveCallStats.of({
        id: 60 - at,
        timestamp: new Date(now - at * 300_000),
        accepted: busy,
        hungUp: busy >> 2,
        rejected: at % 4,
        answeringMachine: at % 6,
        failed: at % 3,
        open: busy >> 1,
        excellent: busy,
        good: busy >> 2,
        poor: at % 3,
        noStats: at % 5,
      }),
    );
  }
}
