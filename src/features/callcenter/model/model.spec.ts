import { describe, expect, it, vi } from 'vitest';
import { CallCenterConfig } from '#api/messages/call-statistics';
import { configFromServer, configToServer, isValidConfig } from './dashboard-config';
import {
  type CcRouteConfigItem,
  type CcRoutesConfigItem,
  createItem,
  isComplete,
  itemErrors,
  itemFromJson,
} from './items';
import { routesOfItem } from './routes-of';
import {
  hourMs,
  nextMidnight,
  periodOf,
  type TimeWindow,
  validateCcTimeRange,
  wholeToday,
} from './time-window';
import { userConfigFromJson, viewOf, withoutStrangers, withView } from './user-config';

const today = (from: number, to: number): TimeWindow => ({
  from: from * hourMs,
  to: to * hourMs,
  fromToday: true,
  toToday: true,
});

describe('a time window', () => {
  it.each([
    [today(8, 7.5), ['fromAfterTo']],
    [today(8, 8.5), ['fromAfterTo']],
    [{ ...today(23, 1), fromToday: false }, []],
    [{ ...today(8, 9), fromToday: false }, ['moreThan24h']],
    [today(0, 0.5), []],
    [wholeToday, []],
    [{ ...today(8, 17), from: Number.NaN }, ['noFrom']],
  ])('%j has the faults %j', (window, faults) => {
    expect(validateCcTimeRange(window)).toEqual(
      faults.map((name) => `app.callcenter.config.error.route.${name}`),
    );
  });

  const at = (time: string) => Date.parse(time);

  it.each([
    ['a usual day', '2026-05-06T10:00+02:00', '2026-05-06T08:00+02:00', '2026-05-06T17:00+02:00'],
    ['a day of 23 hours', '2026-03-29T10:00+02:00', '2026-03-29T08:00+02:00', '2026-03-29T17:00+02:00'],
    ['a day of 25 hours', '2026-10-25T10:00+01:00', '2026-10-25T08:00+01:00', '2026-10-25T17:00+01:00'],
    ['just after midnight', '2026-05-06T00:05+02:00', '2026-05-06T08:00+02:00', '2026-05-06T17:00+02:00'],
  ])('keeps its hours on %s, wherever somebody looks at it', (_, now, start, end) => {
    const window = { ...today(8, 17), timeZone: 'Europe/Berlin' };
    expect(periodOf(window, at(now))).toEqual({ start: at(start), end: at(end) });
  });

  it('can begin yesterday, and ends with the day', () => {
    const night = { ...today(22, 24), fromToday: false, timeZone: 'America/New_York' };
    const now = at('2026-05-06T10:00-04:00');
    expect(periodOf(night, now)).toEqual({
      start: at('2026-05-05T22:00-04:00'),
      end: at('2026-05-07T00:00-04:00'),
    });
    expect(nextMidnight(night, now)).toBe(at('2026-05-07T00:00-04:00'));
  });
});

describe('the boxes of a dashboard', () => {
  it('are read from whatever is stored', () => {
    expect(itemFromJson({ type: 'Agents', id: 3, routeIds: ['7', 'x', 7, -1], showTeams: false })).toEqual({
      type: 'Agents',
      id: 3,
      routeIds: [7],
      groupIds: [],
      superiorIds: [],
      showTeams: false,
      showActiveCalls: true,
      showAccepted: true,
      showRinging: true,
      showVoice: true,
    });
    expect(
      itemFromJson({ type: 'Route', box1: ['TotalCalls', 'Agents', 'Nonsense'], box2: 5 }),
    ).toMatchObject({
      box1: ['Agents', 'TotalCalls'],
      box2: [],
    });
  });

  it.each([
    [{ routeId: 0 }, 'noRoute'],
    [{ waitTimeWarnThresholdMs: 30_000, waitTimeErrorThresholdMs: 30_000 }, 'waitWarnLargerThanError'],
    [{ waitTimeWarnThresholdMs: 40_000, waitTimeErrorThresholdMs: 30_000 }, 'waitWarnLargerThanError'],
    [{ waitTimeWarnThresholdMs: 40_000 }, undefined],
  ])('with %j say what is wrong', (changes, fault) => {
    const line = { ...(createItem('Route') as CcRouteConfigItem), routeId: 7, ...changes };
    expect(Object.values(itemErrors(line)).flat()).toEqual(
      fault ? [`app.callcenter.config.error.route.${fault}`] : [],
    );
  });

  it('that compare lines may turn red at once', () => {
    const waits = { waitTimeWarnThresholdMs: 30_000, waitTimeErrorThresholdMs: 30_000 };
    expect(isComplete({ ...createItem('Routes'), ...waits } as CcRoutesConfigItem)).toBe(true);
  });

  it('come back from the server as they were, and survive nonsense', () => {
    const rule = {
      voice: { scope: 'Route', msecs: 5000 },
      ringing: { scope: 'Anywhere', msecs: 0 },
    } as const;
    const config = {
      id: 4,
      name: 'Support',
      items: [createItem('Summary'), createItem('Alarm')],
      groupsIds: [2],
      global: false,
      serviceLevel: rule,
      serviceQuality: undefined,
    };
    expect(configFromServer(configToServer(config))).toMatchObject(config);
    expect(isValidConfig(config)).toBe(true);
    expect(isValidConfig({ ...config, name: ' ' })).toBe(false);

    vi.spyOn(console, 'error').mockReturnValue();
    expect(configFromServer(CallCenterConfig.of({ id: 5, json: '{"items":' })).items).toEqual([]);
  });

  it('keep what another version has put there, in its place', () => {
    const stored = {
      items: [
        { type: 'Weather', place: 'Kiel' },
        { ...createItem('Summary'), colour: 'red' },
        { ...createItem('Route'), box1: ['Agents', 'Forecast'] },
      ],
      slVoiceConstraint: 'Building',
      more: 7,
    };
    const config = configFromServer(CallCenterConfig.of({ id: 5, json: JSON.stringify(stored) }));
    const written = (changes = {}) => JSON.parse(configToServer({ ...config, ...changes }).json ?? '');
    expect(written()).toEqual(stored);
    const rule = { scope: 'Route', msecs: 5 } as const;
    expect(written({ serviceLevel: { voice: rule, ringing: rule } })).toMatchObject({
      more: 7,
      slVoiceConstraint: 'Route',
    });
  });

  it('without lines of their own follow the others', () => {
    const line = { ...(createItem('Route') as CcRouteConfigItem), routeId: 7 };
    const [agents, summary] = [createItem('Agents'), itemFromJson({ type: 'Summary', routeIds: [8] })!];
    const items = [line, agents, summary, createItem('Alarm'), createItem('Routes')];
    const config = { id: 1, name: '', groupsIds: [], global: false, items };
    expect(items.map((item) => routesOfItem(item, config))).toEqual([[7], [7], [8], [7, 8], [7, 8]]);
  });
});

describe("the user's view", () => {
  it('is read in the forms of all versions', () => {
    const stored = userConfigFromJson({
      id: 7,
      routeConfig: [
        {
          id: 3,
          agentStatus: ['dnd', 'asleep'],
          timeframeByTypeBox1: [
            ['TotalCalls', 'Last1H'],
            ['Weather', 'Last1H'],
            ['CallStatus', 'Tomorrow'],
          ],
        },
      ],
      activeCallsConfig: [{ id: 4 }],
    });
    expect(viewOf(stored, 'Route', 3)).toMatchObject({
      agentStatusBox1: ['dnd'],
      agentStatusBox2: ['dnd'],
      timeframeByTypeBox1: { TotalCalls: 'Last1H' },
    });
    expect(viewOf(stored, 'ActiveCalls', 4).withInitialCallee).toBe(true);
    expect(viewOf(stored, 'ActiveCalls', 5).withInitialCallee).toBe(false);
  });

  it('keeps one entry for each box, and none for boxes that are gone', () => {
    const first = viewOf(undefined, 'Agents', 1);
    const config = withView(userConfigFromJson({ id: 7 }), 'Agents', first);
    const changed = withView(config, 'Agents', { ...first, filterByActivity: true });
    expect(changed.agentConfig).toEqual([{ ...first, filterByActivity: true }]);
    expect(withoutStrangers(changed, [createItem('Agents')]).agentConfig).toEqual([]);
  });
});
