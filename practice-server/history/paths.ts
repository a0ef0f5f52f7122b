/*
 * Ties the paths of the call history to their handlers, and holds those that list calls, act on
 * one and take a report about one. Listing and acting both go through a filter made for the asking
 * user. A list answers with one page; if it is subscribed to, it then sends single calls or
 * removed ids as the history changes.
 */
import { ErrorReport } from '#api/messages/call-actions';
import {
  CallHistoryActionRequest,
  CallHistoryActionResponse,
  CallHistoryListRequest,
  CallHistoryListResponse,
  type HistoryCall,
} from '#api/messages/call-history';
import { displaysIn } from '../entities/displays';
import { type Handler, Refusal } from '../queries/exchange';
import type { Server } from '../server';
import { actOn } from './actions';
import { seenBy } from './describe';
import { faxPaths } from './faxes';
import { createFilter, viewerOf } from './filter';
import { missedAndUnread } from './missed';
import { resolveNumber } from './numbers';

/** What the user may look back on, and what of it is new to them. */
export function historyPaths(server: Server): [string, Handler][] {
  // The factories run here, once for this table, and not per request. What missedAndUnread
  // remembers in its closure therefore lasts from one request to the next.
  return [
    ['/call/history', list(server)],
    ['/call/history/action', act(server)],
    ['/voip/errorReport', reportProblem(server)],
    ['/voip/missedAndUnread', missedAndUnread(server)],
    ['/voip/telephoneNumberService', resolveNumber(server)],
    ...faxPaths(server),
  ];
}

const usualPage = 50;

const list =
  ({ history, company }: Server): Handler =>
  (content, exchange) => {
    if (!(content instanceof CallHistoryListRequest)) throw new Refusal('INVALID_QUERY', 'Which calls?');
    const { firstResult, directionType, countFullList } = content;
    // Zero or a negative number asks for the usual page.
    const maxResults = content.maxResults > 0 ? content.maxResults : usualPage;
    const viewer = viewerOf(exchange.asker);
    const isWanted = createFilter(content, viewer);
    const seen = (call: HistoryCall) => seenBy(viewer.personId, call);
    // Gathers the displays for just the calls in this answer, so an update carries what it refers
    // to and does not rely on the first page. With removed ids alone there are no calls to look
    // through.
    const respond = (fields: Partial<CallHistoryListResponse>) => {
      const shown = [...(fields.full ?? []), ...(fields.updated ?? [])];
      const referenced = displaysIn(shown, company);
      return CallHistoryListResponse.of({ directionType, referenced, ...fields });
    };

    // The calls are turned into this person's view before the filter judges them. Sorting works on
    // the new array, so the order inside the history stays as it is.
    const found = history.all().map(seen).filter(isWanted).sort(createOrder(content));
    if (exchange.subscribe) {
      // Holds the ids of all matching calls, also those beyond the page sent. Deleting from it
      // tells whether a call that no longer matches ever did for this subscriber; if not, nothing
      // is sent.
      const known = new Set(found.map(({ id }) => id));
      const stop = history.onChange.on((id) => {
        // A call that the history no longer has takes the same way as one that stopped matching:
        // both end up as a removed id.
        const stored = history.get(id);
        const call = stored && seen(stored);
        if (call && isWanted(call)) {
          known.add(id);
          exchange.answer(respond({ updated: [call] }));
        } else if (known.delete(id)) exchange.answer(respond({ removedCallIds: [id] }));
      });
      exchange.onEnd(stop);
    }
    // With firstResult 50 and maxResults 50 the end is 100: the page holds the items 50 to 99, and
    // there is more from 101 calls on.
    const end = firstResult + maxResults;
    return respond({
      firstResult,
      maxResults,
      full: found.slice(firstResult, end),
      haveMore: found.length > end,
      fullCount: countFullList ? found.length : 0,
    });
  };

/** The newest first, unless the request says otherwise. */
function createOrder({ orderField, orderDesc }: CallHistoryListRequest) {
  // Any field but starttime, in whatever case, sorts by the end of the call, and so does a missing
  // one.
  const field = orderField?.toLowerCase() === 'starttime' ? 'startTime' : 'endTime';
  // Without a field the newest come first even if orderDesc is false. With a field the order
  // ascends unless orderDesc is set.
  const sign = !orderField || orderDesc ? -1 : 1;
  return (a: HistoryCall, b: HistoryCall) => sign * (a[field] - b[field]);
}

/** Nobody reads the reports. */
const reportProblem =
  ({ history }: Server): Handler =>
  (content) => {
    if (!(content instanceof ErrorReport) || !content.description)
      throw new Refusal('INVALID_QUERY', 'What was wrong?');
    return history.get(content.voipCallId) ? 'Ok' : 'There is no such call.';
  };

const act =
  ({ history, clock }: Server): Handler =>
  (content, { asker }) => {
    if (!(content instanceof CallHistoryActionRequest))
      throw new Refusal('INVALID_QUERY', 'What is to be done?');
    const viewer = viewerOf(asker);
    const isVisible = createFilter(new CallHistoryListRequest(), viewer);
    // Stops at the first visible call that the action applies to, so one request changes one call
    // at most. It also means that the loop does not go on over a list it has just changed.
    const done = history.all().some((call) => {
      const after = isVisible(call) && actOn(call, content, { personId: viewer.personId, now: clock.now() });
      if (after === 'deleted') history.remove(call.id);
      else if (after) history.put(after);
      return !!after;
    });
    return CallHistoryActionResponse.of(done ? { success: true } : { errorType: 'NotFound' });
  };
