import { Observable, Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { VoipCallClientService } from '#api/clients/entities';
import {
  CustomCallCountResult,
  VoipCallRecentStats,
  type VoipCallRecentStatsRequest,
  VoipCallRecentStatsResponse,
} from '#api/messages/call-statistics';
import {
  PersonPhoneStatusUpdate,
  RouteDeviceStatus,
  RoutePhoneStatusUpdate,
} from '#api/messages/phone-status';
import type { CallList } from '#features/calls/contract/call-model';
import { PersonPresence, RoutePresence } from '#features/people/contract/presence';
import { systemClock } from '#foundation/clock';
import type { CcDashboardConfig } from '../model/dashboard-config';
import { itemFromJson } from '../model/items';
import { wholeToday } from '../model/time-window';
import type { Figures } from './figures';
import { type RecentStatsQuery, RecentVoipCallStatsService } from './recent-stats';
import { CallCenterStatisticsService } from './statistics-service';

/** Remembers who listens to what, and lets tests speak to them. */
function fakeStreams<T>() {
  const open = new Map<string, Subject<T>[]>();
  return {
    observe: (key: string) =>
      new Observable<T>((subscriber) => {
        const subject = new Subject<T>();
        open.set(key, [...(open.get(key) ?? []), subject]);
        subject.subscribe(subscriber);
        return () => {
          const others = open.get(key)!.filter((other) => other !== subject);
          if (others.length) open.set(key, others);
          else open.delete(key);
        };
      }),
    say: (key: string, value: T) => {
      for (const subject of open.get(key) ?? []) subject.next(value);
    },
    open: () => Object.fromEntries([...open].map(([key, subjects]) => [key, subjects.length])),
  };
}

const config = (...items: readonly object[]): CcDashboardConfig => ({
  id: 1,
  name: 'Support',
  groupsIds: [],
  global: false,
  items: items.map((item, at) => itemFromJson({ id: at + 1, ...item })!),
  serviceQuality: { voice: { scope: 'Route', msecs: 0 }, ringing: { scope: 'Internal', msecs: 20_000 } },
});

const noCalls: CallList = { serverTime: 1, localTime: 1, calls: [] };

let recent: ReturnType<typeof fakeStreams<Figures>>;
let routes: ReturnType<typeof fakeStreams<RoutePresence>>;
let people: ReturnType<typeof fakeStreams<PersonPresence>>;
let calls: ReturnType<typeof fakeStreams<CallList>>;
let queries: RecentStatsQuery[];
let service: CallCenterStatisticsService;

afterEach(() => vi.useRealTimers());

beforeEach(() => {
  vi.useFakeTimers();
  [recent, routes, people, calls, queries] = [fakeStreams(), fakeStreams(), fakeStreams(), fakeStreams(), []];
  service = new CallCenterStatisticsService({
    recent: {
      observe: (id, query) => {
        queries.push(query);
        return recent.observe(`${query.counted.by} ${id}`);
      },
    },
    presence: {
      observeRoutePresence: (_, id) => routes.observe(String(id)),
      observePersonPresence: (_, id) => people.observe(String(id)),
    },
    calls: { monitorCalls: (ids) => calls.observe(ids.join()) },
    features: { isEnabled: () => false },
  });
});

const linePresence = (routeId: number, ...personIds: readonly number[]) =>
  new RoutePresence(routeId).withPhoneStatus(
    RoutePhoneStatusUpdate.of({
      id: routeId,
      availableAgentCount: personIds.length,
      routeDeviceStatuses: personIds.map((personId) =>
        RouteDeviceStatus.of({ personId, deviceStatus: 'Online' }),
      ),
    }),
  );

it('asks once for each line, however many boxes show it, and leaves nothing behind', () => {
  const running = service.subscribe(
    config(
      { type: 'Route', routeId: 5 },
      { type: 'Routes', routeIds: [5, 6] },
      { type: 'Agents', routeIds: [5] },
    ),
  );
  expect([routes.open(), calls.open()]).toEqual([
    { 5: 1, 6: 1 },
    { 5: 1, 6: 1 },
  ]);

  routes.say('5', linePresence(5, 101, 102));
  vi.advanceTimersByTime(3000);
  expect(running.stats.value?.routes.get(2)?.map(({ routeId }) => routeId)).toEqual([5, 6]);
  expect(people.open()).toEqual({ 101: 1, 102: 1 });
  expect(running.stats.value?.agents.get(3)?.map(({ agentId }) => agentId)).toEqual([101, 102]);
  expect(running.stats.value?.routes.get(1)).toMatchObject([{ state: { agents: { available: 2 } } }]);

  running.end();
  expect([recent, routes, calls, people].map((streams) => streams.open())).toEqual([{}, {}, {}, {}]);
});

it('leaves the lists of boxes alone in which nothing has changed', () => {
  const running = service.subscribe(
    config({ type: 'Summary', routeIds: [5] }, { type: 'Agents', routeIds: [5] }),
  );
  routes.say('5', linePresence(5, 101));
  recent.say('LastTargetRoute 5', VoipCallRecentStats.of({ count: 9 }));
  calls.say('5', noCalls);
  vi.advanceTimersByTime(500);
  const heard = vi.fn();
  const { routes: before } = running.stats.value!;
  running.stats.on(heard);
  heard.mockClear();

  const free = new PersonPresence(undefined, 101).withPhoneStatus(
    PersonPhoneStatusUpdate.of({ online: true }),
  );
  people.say('101', free);
  people.say('101', free.withTypingIndication('Typing' as never));
  vi.advanceTimersByTime(500);
  expect(heard).toHaveBeenCalledTimes(1);
  expect(running.stats.value?.agents.get(2)).toMatchObject([{ state: { agentStatus: 'available' } }]);
  expect(running.stats.value?.routes.get(1)).toBe(before.get(1));
});

it('appears with its figures, and finds the results of what it had counted', () => {
  const running = service.subscribe(config({ type: 'Summary', routeIds: [5] }));
  routes.say('5', linePresence(5, 101));
  calls.say('5', noCalls);
  vi.advanceTimersByTime(1000);
  expect(running.stats.triggered).toBe(false);

  const [all, good] = queries[0]!.customCounts;
  expect(queries[0]?.window).toBe(wholeToday);
  const result = (customCallCount: typeof all, count: number) =>
    CustomCallCountResult.of({ customCallCount, result: count });
  recent.say(
    'LastTargetRoute 5',
    VoipCallRecentStats.of({ count: 9, customCallCountResults: [result(good, 3), result(all, 6)] }),
  );
  vi.advanceTimersByTime(500);
  expect(running.stats.value?.routes.get(1)).toMatchObject([
    { figures: { count: 9 }, counts: { serviceQualityAll: 6, serviceQualityGood: 3 } },
  ]);
});

it('counts what a warning is about, also where nobody measures it otherwise', () => {
  service.subscribe(
    config(
      { type: 'Summary', routeIds: [5] },
      { type: 'Alarm', routeIds: [5], serviceLevel: 95, serviceQuality: 90 },
      { type: 'Alarm', routeIds: [5], missedRatio: 10 },
    ),
  );
  const [measured, ...warnings] = queries.map(({ customCounts }) => customCounts);
  // Quality has a rule of its own here, which the warning goes by, too.
  expect(warnings).toEqual([[expect.anything(), expect.anything(), ...measured!], measured]);
  expect(warnings[0]?.map(({ constraints }) => constraints?.at(-1))).toMatchObject([
    { property: 'VoiceDuration', operator: 'GreaterThan', value: 0 },
    { property: 'RingDuration', operator: 'GreaterThan', value: 20_000 },
    {},
    { property: 'RingDuration', operator: 'LessThan', value: 20_000 },
  ]);
});

it('says after a while that figures or calls are missing, and takes neither for none', () => {
  const running = service.subscribe(config({ type: 'Summary', routeIds: [5] }));
  const state = () => {
    const [line] = running.stats.value?.routes.get(1) ?? [];
    return [running.stats.value?.incomplete, line?.figures?.count, line?.live?.incomingRingingCalls];
  };
  vi.advanceTimersByTime(3000);
  expect(state()).toEqual([true, undefined, undefined]);
  recent.say('LastTargetRoute 5', VoipCallRecentStats.of({}));
  vi.advanceTimersByTime(500);
  expect(state()).toEqual([true, 0, undefined]);
  calls.say('5', noCalls);
  vi.advanceTimersByTime(500);
  expect(state()).toEqual([false, 0, 0]);
});

it('names hundreds of ids in one request, and asks anew at midnight', async () => {
  vi.useFakeTimers({ now: Date.parse('2026-05-06T22:00Z') });
  const asked: VoipCallRecentStatsRequest[] = [];
  const answers = new Subject<VoipCallRecentStatsResponse>();
  const client = {
    api: { permanentSubscription: (source: () => unknown) => source() },
    bidiObserveRecentStats: (request: VoipCallRecentStatsRequest) => {
      asked.push(request);
      return Object.assign(answers.asObservable(), {
        send: (more: VoipCallRecentStatsRequest) => asked.push(more),
      });
    },
  } as unknown as VoipCallClientService;
  const stats = new RecentVoipCallStatsService(client, systemClock);
  const query: RecentStatsQuery = {
    counted: { by: 'LastTargetRoute' },
    window: { ...wholeToday, timeZone: 'UTC' },
    customCounts: [],
  };
  const seen: number[] = [];
  const watching = [1, 2, 3].map((id) => stats.observe(id, query).subscribe(({ count }) => seen.push(count)));
  await vi.advanceTimersByTimeAsync(0);
  expect(asked.map((request) => request.subscribeToLastTargetRoute)).toEqual([[1, 2, 3]]);
  answers.next(
    VoipCallRecentStatsResponse.of({ statsById: new Map([[2, VoipCallRecentStats.of({ count: 7 })]]) }),
  );
  expect(seen).toEqual([7]);

  watching[0]?.unsubscribe();
  await vi.advanceTimersByTimeAsync(0);
  expect(asked[1]?.unsubscribeFromLastTargetRoute).toEqual([1]);

  await vi.advanceTimersByTimeAsync(2 * 3_600_000);
  expect(asked[2]).toMatchObject({
    subscribeToLastTargetRoute: [2, 3],
    fromStartDateTime: Date.parse('2026-05-07T00:00Z'),
  });
  for (const watcher of watching) watcher.unsubscribe();
  expect([answers.observed, vi.getTimerCount()]).toEqual([false, 0]);
  vi.useRealTimers();
});
