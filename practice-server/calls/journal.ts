/*
 * Saves a user's notes on a call. A running call in which they have a leg takes precedence and is
 * updated in place; otherwise the notes go to an entry of the history, and the request is refused
 * if none fits.
 */
import { CallJournal } from '#api/messages/active-calls';
import { CallJournalSaveRequest } from '#api/messages/call-actions';
import type { HistoryCall } from '#api/messages/call-history';
import { sides } from '../history/filter';
import { type Handler, Refusal, requireLogin } from '../queries/exchange';
import type { Server } from '../server';
import { type Call, shortId } from './call';

/** Notes are written during a call, or afterwards. */
export const saveJournal =
  ({ calls, history }: Server): Handler =>
  (content, { asker }) => {
    if (!(content instanceof CallJournalSaveRequest)) throw new Refusal('INVALID_QUERY', 'Which notes?');
    const { opvxCallId, voipCallId, details, projectCode } = content;
    const personId = requireLogin(asker).account.user.userPersonId ?? 0;
    const journal = CallJournal.of({ details, projectCode });
    // A leg may have come from another call, so the id under which the client knew it still leads
    // here.
    const isTheirs = ({ id, legs }: Call) =>
      legs.some(
        ({ formerCallIds = [], phone }) =>
          phone.personId === personId && [id, ...formerCallIds].includes(opvxCallId ?? ''),
      );
    const running = calls.all().find(isTheirs);
    if (running) {
      calls.update(running, { journal });
      return undefined;
    }
    const all = history.all();
    // Whoever has passed it on writes about their own part of it.
    const isPart = (call: HistoryCall) =>
      shortId(call.callId) === shortId(opvxCallId) &&
      sides(call).some(({ personIds }) => personIds?.includes(personId));
    // From the exact entry to the loosest match: by its own id, by the full call id, then the last
    // one whose shortened id agrees.
    const past =
      all.find(({ id }) => id === voipCallId) ??
      all.find((call) => call.callId === opvxCallId && isPart(call)) ??
      all.findLast(isPart);
    if (!past) throw new Refusal('NOT_FOUND', 'There is no such call');
    const after = past.deepCopy();
    // An id given earlier is kept, so saving again replaces the notes instead of adding a second
    // journal.
    after.callJournal = CallJournal.of({
      ...journal,
      id: past.callJournal?.id || history.newId(),
      voipCallId: past.id,
    });
    history.put(after);
    return undefined;
  };
