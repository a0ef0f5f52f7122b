import { expect, it } from 'vitest';
import type { SourceState, TimelineReceiver } from '../contract/sources';
import type { TimelineCacheResult } from '../contract/timeline';
import { TimelineQuickFilter } from '../filter/quick-filter';
import { at, callEntry, message, told } from '../testing';
import { filterKey, TimelineCacheService } from './cache';
import { CombinedTimelineSubscription } from './combined-subscription';

class FakeClock {
  private tasks: (() => void)[] = [];
  now = () => 0;
  after(_: number, run: () => void) {
    this.tasks.push(run);
    return () => {};
  }
  run() {
    for (const task of this.tasks.splice(0)) task();
  }
}

function setUp(stored = new Map<string, unknown>()) {
  const clock = new FakeClock();
  const database = {
    get: async (key: string) => stored.get(key),
    put: async (key: string, value: unknown) => void stored.set(key, value),
    clear: async () => stored.clear(),
  };
  let receiver: TimelineReceiver | undefined;
  const service = {
    serviceId: 'chat',
    relevantFor: () => true,
    subscribe: (timeline: TimelineReceiver) => {
      receiver = timeline;
      return {
        isEnabled: () => true,
        request: () => {},
        triggerUpdate: async () => {},
        capacityLimitReached: false,
        onDestroy: () => {},
      };
    },
  };
  const filter = new TimelineQuickFilter({ jid: 'Jonas@orvane.example ' });
  const cache = new TimelineCacheService(database, clock);
  const timeline = new CombinedTimelineSubscription(1, filter, [service], cache, () => {});
  const results: TimelineCacheResult[] = [];
  timeline.results.subscribe((result) => results.push(result));
  timeline.request(filter);
  return {
    clock,
    results,
    stored,
    tell: (state: SourceState) => receiver?.data('chat', state),
    shown: () =>
      results
        .at(-1)
        ?.values.flatMap(({ groups }) =>
          groups.flatMap(({ entries }) => entries.map(({ referenceId }) => referenceId)),
        ),
  };
}

it('shows at once what was there last time, until the server has told everything', async () => {
  const first = setUp();
  first.tell(told([[message('a', at(0))], [callEntry(1, at(1))]]));
  first.clock.run();

  const second = setUp(first.stored);
  await new Promise((resolve) => setTimeout(resolve));
  expect(second.results.at(-1)).toMatchObject({ cacheResult: true, waitingForFirstServerResponse: false });
  expect(second.shown()).toEqual(['#ca', '#v1']);
  second.tell(told([[message('b', at(5))]], { loading: true }));
  expect(second.shown()).toEqual(['#ca', '#v1']);
  second.tell(told([[message('b', at(5))]]));
  expect(second.results.at(-1)?.cacheResult).toBe(false);
  expect(second.shown()).toEqual(['#cb']);
});

it('knows a person by any spelling of the address, and keeps no searches', async () => {
  const filter = new TimelineQuickFilter({ jid: 'jonas@orvane.example' });
  expect(filterKey(filter.with({ jid: ' Jonas@Orvane.example', historyCount: 300 }))).toBe(filterKey(filter));
  const stored = new Map();
  const clock = new FakeClock();
  const cache = new TimelineCacheService(
    { put: async (key: string) => void stored.set(key, 1) } as never,
    clock,
  );
  cache.storeTimeline(filter.with({ searchTerm: 'Vertrag' }), { values: [] } as never);
  clock.run();
  expect(stored.size).toBe(0);
});
