import type { HistoryCall } from '#api/messages/call-history';
import type { HistoryOutgoingFax } from '#api/messages/outgoing-faxes';
import { TimelineEntry } from './entry';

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
}

/** All calls that an entry stands for. */
export const callsOf = ({ content, mergedSimilarCalls }: CallTimelineEntry): readonly HistoryCall[] => [
  content,
  ...mergedSimilarCalls.map((call) => call.content),
];

export class OutgoingFaxTimelineEntry extends TimelineEntry<HistoryOutgoingFax> {
  override readonly type = 'OutgoingFax';
}
