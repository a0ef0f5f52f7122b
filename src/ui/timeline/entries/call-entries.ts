import type { CallParticipant } from '../../../api/messages/active-calls';
import type { HistoryCall } from '../../../api/messages/call-history';
import type { HistoryOutgoingFax } from '../../../api/messages/outgoing-faxes';
import { type EntityNames, TimelineEntry } from './entry';

export class CallTimelineEntry extends TimelineEntry<HistoryCall> {
  override readonly type = 'Call';
  /** Older calls of the same kind between the same people, which this entry stands for as well. */
  readonly mergedSimilarCalls: readonly CallTimelineEntry[] = [];

  static referenceIdFromCallId(id: number): string {
    return `#v${id}`;
  }

  override get isCall() {
    return true;
  }

  withSimilarCalls(calls: readonly CallTimelineEntry[]): CallTimelineEntry {
    const merged = new CallTimelineEntry(this.referenceId, this.date, this.content);
    return Object.assign(merged, { mergedSimilarCalls: calls });
  }

  override fieldsForSearch(names: EntityNames) {
    const { sourceParticipant, targetParticipants = [], callJournal } = this.content;
    if (!sourceParticipant) return undefined;
    return [
      ...[sourceParticipant, ...targetParticipants].flatMap((party) => textsOf(party, names)),
      callJournal?.projectCode,
      callJournal?.details,
    ].filter((text) => text !== undefined);
  }
}

function textsOf(party: CallParticipant, names: EntityNames): (string | undefined)[] {
  const { internalNumber, externalNumber, dialedNumber, displayName } = party;
  const { personIds = [], companyIds = [], displayCompanyId = 0, displayPersonId = 0 } = party;
  const contactIds = [...personIds, ...companyIds, displayCompanyId, displayPersonId];
  return [
    // People type numbers with blanks at other places, or with none.
    ...[internalNumber, externalNumber, dialedNumber, displayName].map((text) => text?.replaceAll(' ', '')),
    ...contactIds.flatMap((id) => {
      const name = id && id > 0 ? names.get('Contact', id) : undefined;
      return [name?.fullDisplay, name?.shortDisplay];
    }),
  ].filter((text) => !!text);
}

export class OutgoingFaxTimelineEntry extends TimelineEntry<HistoryOutgoingFax> {
  override readonly type = 'OutgoingFax';
}
