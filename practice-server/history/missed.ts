/*
 * Counts the missed calls, voice messages and faxes that are new to the asking user, and takes
 * that user's word on what has been seen. One handler serves both requests: a mark keeps a date
 * for the person and sets flags on calls in the history, while a question counts afresh from that
 * history. The dates and the dispatcher belong to the closure around the handler, so its exchanges
 * share them, and a mark made in one exchange renews the counts of the same person's subscriptions
 * in others.
 */
import { CallHistoryListRequest, type HistoryCall } from '#api/messages/call-history';
import {
  VoipMarkSeenRequest,
  VoipMissedAndUnreadInfoRequest,
  VoipMissedAndUnreadInfoResponse,
} from '#api/messages/telephony-settings';
import { EventDispatcher } from '#foundation/contract/events';
import { createPast } from '../company/past';
import { type Handler, Refusal } from '../queries/exchange';
import type { Server } from '../server';
import { seenBy } from './describe';
import { createFilter, viewerOf } from './filter';

/** How many missed calls the user has not seen yet, and how many messages nobody has heard or read. */
export function missedAndUnread({ history, clock }: Server): Handler {
  // Worked out once, when the handler is made. It stands in for the date of users who have marked
  // nothing yet, and does not move on with the clock.
  const lastEvening = new Date(createPast(clock.now())(1, '18:00'));
  const seen = new Map<number, Date>();
  const changed = new EventDispatcher<number>();

  return (content, exchange) => {
    const viewer = viewerOf(exchange.asker);
    const { personId } = viewer;
    const isMine = createFilter(CallHistoryListRequest.of({ directionType: 'ToMe' }), viewer);
    const mine = () => history.all().filter(isMine);
    // As the user's list of calls asks for them.
    const missed = CallHistoryListRequest.of({ directionType: 'ToMeActive', voipCallStatusType: 'Missed' });
    const isMissed = createFilter(missed, viewer);
    if (content instanceof VoipMarkSeenRequest) {
      if (content.markCallsDate) seen.set(personId, content.markCallsDate);
      for (const call of mine()) markRead(call, content, (after) => history.put(after));
      // A mark that holds just a date changes no call, so the history has nothing to report. This
      // event is what brings the new count to subscribers then.
      changed.trigger(personId);
      return true;
    }
    if (!(content instanceof VoipMissedAndUnreadInfoRequest))
      throw new Refusal('INVALID_QUERY', 'What would you like to know?');

    // Reads the date and the calls anew on each run, because subscriptions call it long after the
    // request. A call that starts exactly at the date counts as seen, since the comparison is
    // strict.
    const count = () => {
      const lastSeenCallDate = seen.get(personId) ?? lastEvening;
      const calls = mine();
      return VoipMissedAndUnreadInfoResponse.of({
        lastSeenCallDate,
        calls: calls
          .map((call) => seenBy(personId, call))
          .filter(
            (call) => isMissed(call) && !call.voiceBoxMessage && call.startTime > lastSeenCallDate.getTime(),
          ).length,
        voiceBoxMessages: calls.filter(({ voiceBoxMessage: it }) => it && !it.readFlag).length,
        faxMessages: calls.filter(({ faxMessage: it }) => it && !it.readflag).length,
      });
    };
    if (exchange.subscribe) {
      exchange.onEnd(history.onChange.on(() => exchange.answer(count())));
      exchange.onEnd(changed.on((id) => id === personId && exchange.answer(count())));
    }
    return count();
  };
}

function markRead(
  call: HistoryCall,
  { markVoiceBoxMessageIds = [], markFaxMessageIds = [] }: VoipMarkSeenRequest,
  store: (after: HistoryCall) => void,
): void {
  // The flags are set on a copy, as the comparison below decides whether to store. Changed in
  // place, the call would equal itself and nothing would be stored.
  const after = call.deepCopy();
  const { voiceBoxMessage, faxMessage } = after;
  if (voiceBoxMessage && markVoiceBoxMessageIds.includes(voiceBoxMessage.id)) voiceBoxMessage.readFlag = true;
  if (faxMessage && markFaxMessageIds.includes(faxMessage.id)) faxMessage.readflag = true;
  if (!after.equals(call)) store(after);
}
