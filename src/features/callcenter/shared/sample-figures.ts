/*
 * Makes up a day of statistics for lines and people from one table of hourly values. figuresOf
 * scales the numbers of calls by a share, and sampleRoutes and samplePeople put names, states and
 * current calls around the result. The caller passes `now`, and running calls are dated back from
 * it, so both functions need the same value to fit together.
 */
import { VoipCallRecentStats } from '#api/messages/call-statistics';
import { RouteDeviceStatus } from '#api/messages/phone-status';
import type { AgentState, AgentStats } from '../statistics/agent-stats';
import type { Figures } from '../statistics/figures';
import { emptyRouteStats, type RouteStats } from '../statistics/route-stats';

const hourMs = 3_600_000;

/** From eight o'clock on, hour by hour. */
const hours = {
  calls: [4, 9, 12, 8, 5, 7, 10, 6],
  cancelled: [0, 1, 1, 0, 1, 0, 1, 0],
  machine: [0, 0, 1, 0, 0, 0, 0, 1],
  ring: [9, 14, 21, 12, 10, 11, 17, 9],
  voice: [140, 185, 160, 220, 175, 150, 205, 190],
};
const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0);
/**
 * The table holds seconds, the figures want milliseconds: 9 becomes 9000.
 */
const msecs = (values: readonly number[]) => values.map((value) => value * 1000);

/** A day as it may be: `share` makes another line out of it. */
function figuresOf(now: number, share = 1): Figures {
  // Each hour is rounded by itself and the total is summed afterwards, so that total and slices
  // agree. With a share of 0.6 the 61 calls become 2, 5, 7, 5, 3, 4, 6 and 4, which makes 36,
  // though 0.6 of 61 would round to 37.
  const part = (values: readonly number[]) => values.map((value) => Math.round(value * share));
  const [calls, cancelled, machine] = [part(hours.calls), part(hours.cancelled), part(hours.machine)];
  // Eight o'clock on the device's own clock, on the day of `now`, even if that is still to come.
  const start = new Date(now).setHours(8, 0, 0, 0);
  const end = start + hours.calls.length * hourMs;
  // Durations aren't scaled: a smaller share means fewer calls, not shorter ones.
  const [ring, voice] = [msecs(hours.ring), msecs(hours.voice)];
  return VoipCallRecentStats.of({
    version: 1,
    count: sum(calls),
    cancelledCalls: sum(cancelled),
    answeringMachineCalls: sum(machine),
    avgRingDurationMs: 13_000,
    maxRingDurationMs: 48_000,
    avgRingDurationMsForType: 11_000,
    maxRingDurationMsForType: 41_000,
    avgVoiceDurationMs: 178_000,
    maxVoiceDurationMs: 742_000,
    countSlices: calls,
    cancelledCallsSlices: cancelled,
    answeringMachineCallsSlices: machine,
    avgRingDurationMsSlices: ring,
    avgRingDurationForTypeMsSlices: ring,
    avgVoiceDurationMsSlices: voice,
    sliceMs: hourMs,
    fromStartDateTime: start,
    toStartDateTime: end,
    fromStartDateTimeConsidered: start,
    toStartDateTimeConsidered: end,
  });
}

export function sampleRoutes(names: readonly string[], now: number): readonly RouteStats[] {
  // Only the first line has a ringing call, waiting for 12 seconds; the others get 0.6 of the
  // calls and nobody waiting.
  return names.map((displayName, i) => {
    const empty = emptyRouteStats(i + 1);
    // The empty stats go first so that the values below replace them. There are no counts for the
    // service quality, so serviceQualityOf gives undefined for these lines.
    return {
      ...empty,
      figures: figuresOf(now, i ? 0.6 : 1),
      counts: { serviceLevelCountAccepted: 50, serviceLevelCountMissed: 4 },
      state: {
        ...empty.state,
        status: 'Online',
        displayName,
        displayNumber: String(900 + i),
        agents: { available: 1, active: 1, reworking: 1, dnd: 0 },
      },
      live: {
        outgoingCalls: 0,
        incomingRingingCalls: i ? 0 : 1,
        incomingOpenCalls: 1,
        waitingSince: i ? undefined : now - 12_000,
      },
    };
  });
}

/**
 * The fields come after the status so that a caller can replace 'Online'.
 */
const device = (fields: Partial<RouteDeviceStatus>) => [
  RouteDeviceStatus.of({ deviceStatus: 'Online', ...fields }),
];

/** Somebody talks, somebody is free, and somebody writes down what was said. */
export function samplePeople(names: readonly string[], caller: string, now: number): readonly AgentStats[] {
  // State and devices have to tell the same story, because statusOnRoute looks at the devices and
  // not at agentStatus.
  const doing: readonly (Pick<AgentStats, 'call' | 'devices'> & { readonly state: Partial<AgentState> })[] = [
    {
      state: { agentStatus: 'active' },
      call: { name: caller, isOpen: true, since: now - 95_000 },
      devices: device({ talking: true }),
    },
    { state: { agentStatus: 'available' }, devices: device({}) },
    {
      state: { agentStatus: 'reworking', busyReworkingUntilMs: now + 25_000 },
      devices: device({ deviceStatus: 'BusyReworking' }),
    },
  ];
  // Names are matched by position, and names beyond these entries are ignored. The shares are 0.3,
  // 0.25 and 0.2, at which every single cancelled call of the table rounds to 0.
  return doing.map(({ state, ...rest }, i) => ({
    agentId: i + 1,
    routeId: 1,
    figures: figuresOf(now, 0.3 - i * 0.05),
    state: {
      agentStatus: 'offline',
      bookInTeamIds: [],
      groupIds: [],
      ...state,
      agentDisplayName: names[i] ?? '',
    },
    ...rest,
  }));
}
