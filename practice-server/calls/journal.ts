import { CallJournal } from '#api/messages/active-calls';
import { CallJournalSaveRequest } from '#api/messages/call-actions';
import { type Handler, Refusal, requireLogin } from '../queries/exchange';
import type { Server } from '../server';
import type { Call } from './call';

/** Notes are written during a call, or afterwards. */
export const saveJournal =
  ({ calls, history }: Server): Handler =>
  (content, { asker }) => {
    if (!(content instanceof CallJournalSaveRequest)) throw new Refusal('INVALID_QUERY', 'Which notes?');
    const { opvxCallId, voipCallId, details, projectCode } = content;
    const personId = requireLogin(asker).account.user.userPersonId ?? 0;
    const journal = CallJournal.of({ details, projectCode });
    // Whoever has passed it on may still write about it.
    const isTheirs = ({ id, legs }: Call) =>
      id === opvxCallId && legs.some(({ phone }) => phone.personId === personId);
    const running = calls.all().find(isTheirs);
    if (running) {
      calls.update(running, { journal });
      return undefined;
    }
    const past = history.all().find(({ id, callId }) => id === voipCallId || callId === opvxCallId);
    if (!past) throw new Refusal('NOT_FOUND', 'There is no such call');
    const after = past.deepCopy();
    after.callJournal = CallJournal.of({
      ...journal,
      id: past.callJournal?.id || history.newId(),
      voipCallId: past.id,
    });
    history.put(after);
    return undefined;
  };
