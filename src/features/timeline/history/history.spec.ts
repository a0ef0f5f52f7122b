import { BehaviorSubject, defer, Subject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import type { CallClientService } from '#api/clients/functions';
import { askAgainNow } from '#api/contract/api-client';
import {
  type CallHistoryListRequest,
  CallHistoryListResponse,
  type HistoryCall,
} from '#api/messages/call-history';
import type { SourceState } from '../contract/sources';
import { TimelineQuickFilter } from '../filter/quick-filter';
import { type CallConditions, TimelineFilter } from '../filter/timeline-filter';
import { at, pastCall } from '../testing';
import { CallHistoryKind } from './call-history';
import { FaxHistoryKind } from './fax-history';
import { PagedHistory } from './paged-history';

/** A server with as many calls as wanted, the newest first; `id` counts from the oldest. */
function setUp(count: number) {
  const calls = Array.from({ length: count }, (_, i) => pastCall(count - i, at(0) + (count - i) * 60_000));
  const firstPages: Subject<CallHistoryListResponse>[] = [];
  const requests: CallHistoryListRequest[] = [];
  const answer = (request: CallHistoryListRequest) => {
    requests.push(request);
    const { firstResult, maxResults, startTimeEnd } = request;
    const found = calls.filter(({ startTime }) => !startTimeEnd || startTime <= startTimeEnd.getTime());
    const end = firstResult + maxResults;
    return CallHistoryListResponse.of({
      firstResult,
      maxResults,
      full: found.slice(firstResult, end),
      haveMore: found.length > end,
    });
  };
  const client = {
    api: { permanentSubscription: defer },
    observeRequestCallHistory: (request: CallHistoryListRequest) => {
      const page = new Subject<CallHistoryListResponse>();
      firstPages.push(page);
      queueMicrotask(() => page.next(answer(request)));
      return page;
    },
    requestCallHistory: vi.fn(async (request: CallHistoryListRequest) => answer(request)),
  };
  const user = { personId: 3, findsByPerson: false };
  const noted = new BehaviorSubject<readonly HistoryCall[]>([]);
  const notes = { has: ({ id }: HistoryCall) => noted.value.some((call) => call.id === id), changes: noted };
  const kind = new CallHistoryKind(client as never as CallClientService, user, notes);
  let filter = new TimelineQuickFilter({ historyCount: 30, callsFilter: new TimelineFilter() });
  let state: SourceState | undefined;
  const history = new PagedHistory<HistoryCall, CallHistoryListRequest>(kind, {
    subscriptionId: 1,
    get filter() {
      return filter;
    },
    data: (_, told) => {
      state = told;
    },
  });
  const request = async (changes: Partial<TimelineQuickFilter> = {}) => {
    filter = filter.with(changes);
    history.request(filter);
    await vi.waitFor(() => expect(state?.loading).toBe(false));
  };
  return {
    calls,
    client,
    firstPages,
    history,
    noted,
    request,
    requests,
    /** The newest first; a source may tell them in any order. */
    ids: () =>
      state?.bundles
        .map(([entry]) => entry!)
        .sort((a, b) => Number(b.date) - Number(a.date))
        .map(({ referenceId }) => referenceId),
    get state() {
      return state;
    },
  };
}

it('reads on where it stopped, whatever has come and gone meanwhile', async () => {
  const server = setUp(100);
  await server.request();
  expect(server.ids()).toHaveLength(30);

  const [deleted] = server.calls.splice(5, 1);
  const fresh = pastCall(101, at(0) + 101 * 60_000);
  server.calls.unshift(fresh);
  const [page] = server.firstPages;
  page!.next(CallHistoryListResponse.of({ updated: [fresh], removedCallIds: [deleted!.id] }));
  expect(server.client.requestCallHistory).not.toHaveBeenCalled();

  await server.request({ historyCount: 80 });
  expect(server.ids()).toEqual(server.calls.slice(0, 80).map(({ id }) => `#v${id}`));
});

it('keeps a call that no longer belongs there for as long as the user writes a note to it', async () => {
  const server = setUp(3);
  await server.request();
  const [, call] = server.calls;
  server.noted.next([call!]);
  const done = pastCall(call!.id, call!.startTime, { dialedNumber: '143' });
  server.calls[1] = done;
  server.firstPages[0]!.next(CallHistoryListResponse.of({ removedCallIds: [call!.id] }));
  const content = () =>
    server.state?.bundles.flat().find(({ referenceId }) => referenceId === `#v${call!.id}`);
  expect(content()?.content).toBe(call);
  await vi.waitFor(() => expect(content()?.content).toBe(done));
  server.noted.next([]);
  expect(server.ids()).toEqual(['#v3', '#v1']);
});

it('takes news of an older call only once its page is there', async () => {
  const server = setUp(130);
  await server.request({ historyCount: 50 });
  const noted = pastCall(server.calls[99]!.id, server.calls[99]!.startTime, { dialedNumber: '143' });
  server.calls[99] = noted;
  server.firstPages[0]!.next(CallHistoryListResponse.of({ updated: [noted] }));
  expect(server.ids()).toHaveLength(50);
  await server.request({ historyCount: 130 });
  expect(server.ids()).toEqual(server.calls.map(({ id }) => `#v${id}`));
});

it('begins anew with other conditions, but not for another day or more history', async () => {
  const server = setUp(10);
  await server.request();
  await server.request({ historyDate: new Date(), historyCount: 80 });
  expect(server.firstPages).toHaveLength(1);
  await server.request({ searchTerm: 'Keller' });
  expect(server.firstPages).toHaveLength(2);
  expect(server.firstPages[0]!.observed).toBe(false);
  expect(server.requests.at(-1)).toMatchObject({ searchQuery: 'Keller', firstResult: 0, allUpdates: true });
});

it('shows after a lost connection what the server has then, without a gap', async () => {
  const server = setUp(100);
  await server.request();
  await server.request({ historyCount: 80 });
  const before = server.ids();
  server.calls.splice(0, 3);
  server.firstPages[0]!.next(
    CallHistoryListResponse.of({
      firstResult: 0,
      maxResults: 30,
      haveMore: true,
      full: server.calls.slice(0, 30),
    }),
  );
  expect(server.state?.loading).toBe(true);
  expect(server.ids()).toEqual(before);
  await vi.waitFor(() => expect(server.state?.loading).toBe(false));
  expect(server.ids()).toEqual(server.calls.slice(0, 80).map(({ id }) => `#v${id}`));
});

it('stops where nobody reads any further', async () => {
  const server = setUp(2000);
  await server.request({ historyCount: 1100 });
  expect(server.state?.haveMore).toBe(false);
  expect(server.history.capacityLimitReached).toBe(true);
});

it('keeps what it has when the next page fails, and asks again', async () => {
  const server = setUp(100);
  await server.request();
  server.client.requestCallHistory.mockRejectedValueOnce(new Error('Disconnect'));
  await server.request({ historyCount: 60 });
  expect(server.ids()).toHaveLength(30);
  expect(server.state?.failed).toBe(true);
  await server.request({ historyCount: 60 });
  expect(server.ids()).toHaveLength(60);
  expect(server.state?.failed).toBe(false);
});

it('asks at once for a history that was refused when somebody wants it again', async () => {
  const server = setUp(10);
  const request = server.request();
  server.firstPages[0]!.error(new Error('NOT_NOW'));
  await request;
  expect(server.state).toMatchObject({ failed: true, waitingForFirstServerResponse: false });
  await server.request();
  expect(server.ids()).toHaveLength(10);
});

it('says no longer that a history was refused once it has come by itself', async () => {
  const server = setUp(10);
  const request = server.request();
  server.firstPages[0]!.error(new Error('NOT_NOW'));
  await request;
  askAgainNow();
  await vi.waitFor(() => expect(server.ids()).toHaveLength(10));
  expect(server.state?.failed).toBe(false);
});

it.each<[CallConditions, boolean]>([
  [{ startTimeStart: new Date(), voipCallDirection: 'Outgoing', withCallRecording: false }, true],
  [{ personalDirection: 'ToMe' }, false],
  [{ voipCallStatus: 'VoiceBox' }, false],
  [{ callbackRequestStatus: 'Open' }, false],
  [{ callJournalWith: true }, false],
])('faxes that were sent are among the calls with %j: %s', (conditions, expected) => {
  const kind = new FaxHistoryKind(undefined as never);
  const filter = new TimelineQuickFilter({ own: true, callsFilter: new TimelineFilter(conditions) });
  expect(kind.isEnabled(filter)).toBe(expected);
});
