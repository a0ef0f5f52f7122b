import type { CallParticipant } from '#api/messages/active-calls';
import type { HistoryCall } from '#api/messages/call-history';
import { CallTimelineEntry } from '../entries/call-entries';
import type { TimelineEntry } from '../entries/entry';

function isSimilarParticipant(a: CallParticipant | undefined, b: CallParticipant | undefined): boolean {
  if (!a || !b) return a === b;
  return (
    a.externalNumber === b.externalNumber &&
    a.routeId === b.routeId &&
    a.displayPersonId === b.displayPersonId &&
    a.displayCompanyId === b.displayCompanyId
  );
}

/** Nothing hangs on the call that would be lost among others. */
const isPlain = (call: HistoryCall) =>
  !call.referSourceParticipant &&
  !call.referTargetParticipant &&
  !call.voiceBoxMessage &&
  !call.faxMessage?.mimeType &&
  !call.callJournal &&
  !call.callbackRequest;

function isSimilarHistoryCall(a: HistoryCall, b: HistoryCall): boolean {
  if (a.missed !== b.missed || !isPlain(a) || !isPlain(b)) return false;
  const [targetsA = [], targetsB = []] = [a.targetParticipants, b.targetParticipants];
  return (
    isSimilarParticipant(a.sourceParticipant, b.sourceParticipant) &&
    (isSimilarParticipant(targetsA[0], targetsB[0]) || isSimilarParticipant(targetsA.at(-1), targetsB.at(-1)))
  );
}

/** Of calls in a row between the same people, the newest stays and stands for all; messages between them don't count. */
export function mergeSimilarCalls(
  entries: readonly TimelineEntry[],
  /** Somebody is writing a note there, and must not lose sight of it. */
  isOpen: (call: HistoryCall) => boolean = () => false,
): readonly TimelineEntry[] {
  const result: TimelineEntry[] = [];
  let similar: CallTimelineEntry[] = [];
  let head: { readonly entry: CallTimelineEntry; readonly index: number } | undefined;
  const finish = () => {
    if (head && similar.length) result[head.index] = head.entry.withSimilarCalls(similar);
    similar = [];
  };
  for (const entry of entries.toReversed()) {
    if (!(entry instanceof CallTimelineEntry) || isOpen(entry.content)) result.push(entry);
    else if (head && isSimilarHistoryCall(head.entry.content, entry.content)) similar.push(entry);
    else {
      finish();
      head = { entry, index: result.push(entry) - 1 };
    }
  }
  finish();
  return result.reverse();
}
