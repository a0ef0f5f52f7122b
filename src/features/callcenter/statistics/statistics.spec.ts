import { describe, expect, it } from 'vitest';
import { VoipCallRecentStats } from '#api/messages/call-statistics';
import { PersonPhoneStatusUpdate, RouteDeviceStatus } from '#api/messages/phone-status';
import type { Call } from '#features/calls/contract/call-model';
import { PersonPresence } from '#features/people/contract/presence';
import { calcDataLabels, withEnd } from '../charts/points';
import { zoomFor } from '../dashboard/auto-zoom';
import {
  type AgentStats,
  agentStateOf,
  emptyAgentStats,
  isMeant,
  mergeStats,
  statusOnRoute,
} from './agent-stats';
import { checkAlarms, clearAlarms } from './alarms';
import { serviceLevelOf, serviceQualityOf } from './custom-counts';
import {
  acceptedCalls,
  acceptedCallsRatio,
  durationText,
  mergeFigures,
  missedCallsRatio,
  noFigures,
} from './figures';
import { currentCallOf, relevantCall } from './relevant-call';
import { countLiveCalls, emptyRouteStats, type RouteStats } from './route-stats';
import { summarize, topRoutes } from './summary';

const figures = (fields: Parameters<typeof VoipCallRecentStats.of<VoipCallRecentStats>>[0]) =>
  VoipCallRecentStats.of(fields);
const hour = 3_600_000;
const noon = Date.UTC(2026, 4, 6, 12);

describe('figures', () => {
  it('tells a time that is over as charts and lists do, and none where nobody has talked', () => {
    expect([durationText(9600, 2), durationText(59_700), durationText(0, 0)]).toEqual(['0:10', '1:00', '–']);
  });

  it('of a day without calls say nothing instead of 0 %', () => {
    expect([acceptedCallsRatio(noFigures), missedCallsRatio(noFigures)]).toEqual([undefined, undefined]);
    expect([serviceLevelOf({}), serviceLevelOf({ serviceLevelCountAccepted: 0 })]).toEqual([
      undefined,
      undefined,
    ]);
    expect(serviceQualityOf({ serviceQualityAll: 0 })).toBeUndefined();
    expect(serviceQualityOf({ serviceQualityAll: 8 })).toBe(0);
    expect(serviceLevelOf({ serviceLevelCountAccepted: 9, serviceLevelCountMissed: 3 })).toBe(75);
    expect(summarize([emptyRouteStats(1)])).toMatchObject({ waiting: undefined, figures: undefined });
  });

  it('never count fewer than no calls, while one is still running', () => {
    expect(acceptedCalls(figures({ count: 2, cancelledCalls: 3 }))).toBe(0);
  });

  it('of several lines weigh each by its calls', () => {
    const merged = mergeFigures([
      figures({ count: 1, avgRingDurationMs: 10_000, maxRingDurationMs: 10_000 }),
      figures({ count: 99, avgRingDurationMs: 20_000, maxRingDurationMs: 60_000, cancelledCalls: 9 }),
    ]);
    expect(merged).toMatchObject({ count: 100, avgRingDurationMs: 19_900, maxRingDurationMs: 60_000 });
    expect(acceptedCallsRatio(merged)).toBe(91);
  });

  it('name the lines that stand out', () => {
    const line = (routeId: number, count: number): RouteStats => ({
      ...emptyRouteStats(routeId),
      figures: figures({ count }),
    });
    expect(topRoutes([line(1, 0), line(2, 5), line(3, 9)], 'accepted')).toEqual([
      { routeId: 3, text: '9' },
      { routeId: 2, text: '5' },
    ]);
  });
});

describe('a chart', () => {
  const day = figures({
    sliceMs: hour,
    fromStartDateTime: noon - 4 * hour,
    fromStartDateTimeConsidered: noon - 4 * hour,
    toStartDateTimeConsidered: noon + 2 * hour,
    countSlices: [0, 3, 5, 2],
  });
  const shown = (timeframe: Parameters<typeof calcDataLabels>[2], now = noon) =>
    calcDataLabels(day, day.countSlices ?? [], timeframe, now).map(({ start, value }) => [
      (start - noon) / hour,
      value,
    ]);

  it.each([
    [
      'Values',
      [
        [-3, 3],
        [-2, 5],
        [-1, 2],
      ],
    ],
    [
      'Full',
      [
        [-4, 0],
        [-3, 3],
        [-2, 5],
        [-1, 2],
        [0, undefined],
        [1, undefined],
      ],
    ],
    [
      'Last2H',
      [
        [-2, 5],
        [-1, 2],
      ],
    ],
    ['Last1H', [[-1, 2]]],
  ] as const)('of "%s" has a value for each slice of that time', (timeframe, points) => {
    expect(shown(timeframe)).toEqual(points);
  });

  it('holds the last value until its slice ends', () => {
    const ends = (timeframe: 'Full' | 'Values') =>
      withEnd(calcDataLabels(day, day.countSlices ?? [], timeframe, noon))
        .slice(3)
        .map(({ start, value }) => [(start - noon) / hour, value]);
    expect(ends('Values')).toEqual([[0, 2]]);
    expect(ends('Full')).toEqual([
      [-1, 2],
      [0, 2],
      [1, undefined],
    ]);
  });

  it('is empty without slices, and begins where counting began', () => {
    expect(calcDataLabels(noFigures, [], 'Full', noon)).toEqual([]);
    const begin = noon - 3.5 * hour;
    const late = figures({
      ...day,
      fromStartDateTime: begin,
      fromStartDateTimeConsidered: begin,
      countSlices: [4, 5],
    });
    const [first, second] = calcDataLabels(late, [4, 5], 'Values', noon);
    expect([first?.start, second?.start]).toEqual([begin, noon - 3 * hour]);
  });
});

describe('an agent', () => {
  const device = (fields: Parameters<typeof RouteDeviceStatus.of<RouteDeviceStatus>>[0]) =>
    RouteDeviceStatus.of(fields);
  const withDevices = (...devices: readonly RouteDeviceStatus[]): AgentStats => ({
    ...emptyAgentStats(1, 7),
    devices,
  });

  it.each([
    [['Online', 'Busy'], 'available'],
    [['Busy', 'Dnd'], 'dnd'],
    [['Redirected', 'BusyReworking'], 'available'],
    [['Offline'], 'offline'],
    [[], 'offline'],
  ] as const)('with phones that are %j is %s on a line', (statuses, status) => {
    expect(statusOnRoute(withDevices(...statuses.map((deviceStatus) => device({ deviceStatus }))))).toBe(
      status,
    );
  });

  it('who is busy without an end is on a call', () => {
    const busyUntil = Number('9223372036854775807');
    expect(statusOnRoute(withDevices(device({ deviceStatus: 'Online', busyUntil })))).toBe('active');
    expect(statusOnRoute(withDevices(device({ deviceStatus: 'Offline', busyUntil })))).toBe('offline');
  });

  it.each([
    [{ online: true }, { agentStatus: 'available' }],
    [{ online: true, ringing: true, ringingIncomingCall: true }, { agentStatus: 'active' }],
    [
      { online: true, dnd: true, message: ' DND ' },
      { agentStatus: 'dnd', dndMsg: undefined },
    ],
    [
      { online: true, dnd: true, message: ' Pause ' },
      { agentStatus: 'dnd', dndMsg: 'Pause' },
    ],
    [
      { online: true, busyWhileTalking: true, busyUntil: noon },
      { agentStatus: 'reworking', busyReworkingUntilMs: noon },
    ],
    [
      { online: true, busyWhileTalking: true, busyUntil: Date.UTC(2100, 0, 1) },
      { busyReworkingUntilMs: undefined },
    ],
  ])('with the phone status %j is %j', (phone, state) => {
    const person = new PersonPresence(undefined, 1).withPhoneStatus(PersonPhoneStatusUpdate.of(phone));
    expect(agentStateOf(person)).toMatchObject(state);
  });

  it.each([
    [{ superiorIds: [], groupIds: [] }, true],
    [{ superiorIds: [5], groupIds: [2, 3] }, true],
    [{ superiorIds: [6], groupIds: [] }, false],
    [{ superiorIds: [], groupIds: [4] }, false],
  ])('of superior 5 in group 3 is shown where %j are wanted: %s', (wanted, shown) => {
    const { state } = emptyAgentStats(1, 7);
    expect(isMeant({ ...state, superiorId: 5, groupIds: [3] }, wanted)).toBe(shown);
  });

  it.each([
    [['Offline', 'Online'], 'available'],
    [['Dnd', 'Offline'], 'dnd'],
    [['Offline', 'Offline'], 'offline'],
  ] as const)('who is %j on the lines is %s altogether', (statuses, status) => {
    const [merged] = mergeStats(statuses.map((deviceStatus) => withDevices(device({ deviceStatus }))));
    expect(statusOnRoute(merged!.onRoute)).toBe(status);
  });

  it('stands once in a list, whatever the number of lines', () => {
    const named = (
      agentId: number,
      routeId: number,
      displayName: string,
      count: number,
      avgRingDurationMs = 0,
    ): AgentStats => ({
      ...emptyAgentStats(agentId, routeId),
      figures: figures({ count, avgRingDurationMs }),
      state: { agentDisplayName: displayName, agentStatus: 'available', bookInTeamIds: [], groupIds: [] },
    });
    const merged = mergeStats([
      named(1, 7, 'Zoe', 1, 10_000),
      named(2, 7, '', 1),
      named(3, 7, 'Ada', 1),
      named(1, 8, 'Zoe', 100, 21_001),
      named(1, 9, 'Zoe', 0),
    ]);
    expect(merged.map(({ agentId, figures: of }) => [agentId, of.count, of.avgRingDurationMs])).toEqual([
      [3, 1, 0],
      [1, 101, 15_501],
      [2, 1, 0],
    ]);
  });
});

describe('live calls', () => {
  const call = (fields: object) => ({ serverTimeDelta: 0, startClientTime: 5, ...fields }) as Call;
  const party = (routeId: number, personIds: number[] = []) => ({ routeId, personIds });

  it('count as waiting only when somebody calls the line', () => {
    const calls = [
      call({ status: 'Open', caller: party(7), callee: party(0) }),
      call({ status: 'Connecting', caller: party(7), callee: party(0) }),
      call({ status: 'Connecting', callee: party(7), startClientTime: 3 }),
      call({ status: 'Connecting', callee: party(7) }),
      call({ status: 'Open', callee: party(7) }),
      call({ status: 'Closed', callee: party(7) }),
    ];
    expect(countLiveCalls(calls, 7)).toEqual({
      outgoingCalls: 2,
      incomingRingingCalls: 2,
      incomingOpenCalls: 2,
      waitingSince: 3,
    });
  });

  const forwarded = call({ status: 'Open', callee: { ...party(9, [1]), initialCallee: party(7) } });
  const answered = call({ status: 'Open', callee: { ...party(7, [1]), pvxParticipant: party(9, [2]) } });
  it.each([
    [answered, [7], [], false, false],
    [answered, [7], [], true, true],
    [answered, [], [1], false, false],
    [forwarded, [7], [], false, false],
    [forwarded, [7], [], true, true],
    [forwarded, [], [1], false, true],
    [forwarded, [], [2], false, false],
    [call({ status: 'Closed', callee: party(7) }), [7], [], true, false],
  ])('%# belong to the lines and people that are shown', (one, routes, people, withInitial, expected) => {
    expect(relevantCall(one, routes, people, withInitial)).toBe(expected);
  });

  it('show with whom somebody talks, and not who rings meanwhile', () => {
    const from = (displayName: string, fields: object) =>
      call({ caller: { displayName }, callee: party(7, [1]), ...fields });
    const calls = [
      from('Rings', { status: 'Connecting', startClientTime: 3 }),
      from('Talks', { status: 'Open', openClientTime: 9 }),
      from('Elsewhere', { status: 'Open', openClientTime: 1, callee: party(8, [1]) }),
    ];
    expect(currentCallOf(calls, 1, 7)).toEqual({ name: 'Talks', isOpen: true, since: 9 });
    expect(currentCallOf(calls.slice(0, 1), 1, 7)).toEqual({ name: 'Rings', isOpen: false, since: 3 });
    expect(currentCallOf(calls, 2, 7)).toBeUndefined();
  });
});

describe('warnings', () => {
  const thresholds = {
    minCalls: 10,
    serviceLevel: 0,
    serviceQuality: 0,
    missedRatio: 20,
    longestWaitingCall: 60,
    avgRingDuration: 0,
  };
  const line = (count: number, cancelledCalls: number, waitingSince?: number): RouteStats => ({
    ...emptyRouteStats(7),
    figures: figures({ count, cancelledCalls }),
    live: { outgoingCalls: 0, incomingOpenCalls: 0, incomingRingingCalls: 1, waitingSince },
  });

  it('come once, end when the line is fine, and come again', () => {
    const first = checkAlarms([], [line(10, 3)], thresholds, noon);
    expect(first).toMatchObject([{ rule: 'missedRatio', value: 30, threshold: 20, resolved: false }]);
    expect(checkAlarms(first, [line(10, 4)], thresholds, noon + 1)).toBe(first);
    const fine = checkAlarms(first, [line(20, 3)], thresholds, noon + 2);
    expect(fine).toMatchObject([{ resolved: true }]);
    expect(checkAlarms(fine, [line(20, 9)], thresholds, noon + 3)).toMatchObject([
      { resolved: false },
      { resolved: true },
    ]);
  });

  it('go when somebody clears the list or takes the line away, and tell the same only once', () => {
    const first = checkAlarms([], [line(10, 3)], thresholds, noon);
    const cleared = clearAlarms(first);
    expect(checkAlarms(cleared, [line(10, 4)], thresholds, noon + 1)).toBe(cleared);
    expect(checkAlarms(cleared, [line(20, 3)], thresholds, noon + 2)).toEqual([]);
    expect(checkAlarms(first, [], thresholds, noon + 1)).toMatchObject([{ resolved: true }]);
  });

  it('tell of somebody who waits too long, but nothing of a line with few calls', () => {
    const late = noon - 61_000;
    expect(checkAlarms([], [line(10, 0, late)], thresholds, noon)).toMatchObject([
      { rule: 'longestWaitingCall', value: 61 },
    ]);
    expect(checkAlarms([], [line(9, 9, late)], thresholds, noon)).toEqual([]);
  });
});

it.each([
  [600, 68.26],
  [1000, 113.77],
  [1200, 100],
  [889, 101.14],
  [1500, 85.81],
  [150, 100],
  [0, 100],
])('a dashboard %i pixels wide is drawn at %f percent', (width, zoom) => {
  expect(zoomFor(width)).toBeCloseTo(zoom, 1);
});
