import { expect, it } from 'vitest';
import { ChatRoomInvite } from '#api/messages/chat-messages';
import type { SourceState, TimelineReceiver } from '../contract/sources';
import type { TimelineCacheResult } from '../contract/timeline';
import { ChatRoomInviteTimelineEntry } from '../entries/chat-entries';
import { TimelineQuickFilter } from '../filter/quick-filter';
import { at, callEntry, message, told } from '../testing';
import { filterKey, TimelineCacheService } from './cache';
import { CombinedTimelineSubscription } from './combined-subscription';
import { entriesOf } from './containers';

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

/** A timeline of chat and calls, whose answers the test gives. */
function setUp(stored = new Map<string, unknown>()) {
  const clock = new FakeClock();
  const database = {
    get: async (key: string) => stored.get(key),
    put: async (key: string, value: unknown) => void stored.set(key, value),
  };
  let receiver: TimelineReceiver | undefined;
  const services = ['chat', 'calls'].map((serviceId) => ({
    serviceId,
    relevantFor: () => true,
    subscribe: (timeline: TimelineReceiver) => {
      receiver = timeline;
      return {
        isEnabled: ({ chatMessages, calls }: TimelineQuickFilter) =>
          serviceId === 'chat' ? chatMessages : calls,
        request: () => {},
        capacityLimitReached: false,
        onDestroy: () => {},
      };
    },
  }));
  const filter = new TimelineQuickFilter({ jid: 'Jonas@orvane.example ' });
  const cache = new TimelineCacheService(database, clock);
  const timeline = new CombinedTimelineSubscription(1, filter, services, cache, () => {});
  const results: TimelineCacheResult[] = [];
  timeline.results.subscribe((result) => results.push(result));
  timeline.request(filter);
  return {
    clock,
    stored,
    filter,
    timeline,
    tell: (source: 'chat' | 'calls', state: SourceState) => receiver?.data(source, state),
    get result() {
      return results.at(-1)!;
    },
    shown: () => entriesOf(results.at(-1)!.values).map(({ referenceId }) => referenceId),
  };
}

const nothing = told([]);

it('shows what each source knows as soon as it has answered, and hides nothing when one refuses', () => {
  const timeline = setUp();
  const { tell, shown } = timeline;
  tell('chat', told([[message('a', at(0))]], { haveMore: true }));
  expect(shown()).toEqual(['#ca']);
  expect(timeline.result).toMatchObject({ waitingForFirstServerResponse: true });
  tell('calls', { ...nothing, failed: true, haveMore: true });
  tell('chat', told([[message('a', at(0))], [message('b', at(1))]]));
  expect(shown()).toEqual(['#ca', '#cb']);
  expect(timeline.result).toMatchObject({ loading: false, waitingForFirstServerResponse: false });
  expect(timeline.result.sources.get('calls')?.failed).toBe(true);
});

it('shows at once what was there last time, and in its place what each source tells now', async () => {
  const first = setUp();
  const unsent = message('mine', at(4), { senderId: 'mine' });
  first.tell('chat', told([[message('a', at(0))], [unsent]]));
  first.tell('calls', told([[callEntry(1, at(1))]]));
  first.clock.run();

  const second = setUp(first.stored);
  await new Promise((resolve) => setTimeout(resolve));
  expect(second.result).toMatchObject({ cacheResult: true, waitingForFirstServerResponse: false });
  expect(second.shown()).toEqual(['#ca', '#v1', '#cmine']);
  // Before the history has come, the own message arrives at the server.
  second.tell('chat', told([[message('b', at(5), { senderId: 'mine' })]], { loading: true }));
  expect(second.shown()).toEqual(['#ca', '#v1', '#cb']);
  second.tell('chat', told([[message('b', at(5))]]));
  expect(second.result.cacheResult).toBe(false);
  expect(second.shown()).toEqual(['#v1', '#cb']);
  second.tell('calls', nothing);
  expect(second.shown()).toEqual(['#cb']);
});

it('keeps the timeline on the screen until something is known of the next one', () => {
  const { tell, shown, timeline, filter } = setUp();
  tell('chat', told([[message('a', at(0))], [message('b', at(1))]]));
  tell('calls', told([[callEntry(1, at(2))]]));
  timeline.request(filter.with({ searchTerm: 'b' }));
  expect(shown()).toEqual(['#ca', '#cb', '#v1']);
  tell('chat', told([[message('b', at(1))]]));
  expect(shown()).toEqual(['#cb']);
  timeline.request(filter.with({ quickFilters: new Set() }));
  expect(shown()).toEqual([]);
});

it('knows a person by any spelling of the address, and keeps no searches', () => {
  const { filter, tell, timeline, stored, clock } = setUp();
  const other = filter.with({ jid: ' Jonas@Orvane.example', historyCount: 300 });
  expect(filterKey(other)).toBe(filterKey(filter));
  timeline.request(filter.with({ searchTerm: 'Vertrag' }));
  tell('chat', nothing);
  tell('calls', nothing);
  clock.run();
  expect(stored.size).toBe(0);
});

it('leaves no password of a room on this device', () => {
  const { tell, stored, clock } = setUp();
  const chatRoomInvite = ChatRoomInvite.of({ inviteType: 'RoomInvite', password: 'geheim', reason: 'Komm' });
  const { content } = message('a', at(0), { chatRoomInvite });
  const entry = new ChatRoomInviteTimelineEntry('#ca', new Date(at(0)), chatRoomInvite, content);
  tell('chat', told([[entry]]));
  tell('calls', nothing);
  clock.run();
  const text = JSON.stringify([...stored]);
  expect([text.includes('Komm'), text.includes('geheim')]).toEqual([true, false]);
});
