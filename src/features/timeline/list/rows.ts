import { parseTextContent } from '#features/chat/shared/message-parts';
import type { TimelineContainer, TimelineEntryGroup } from '../contract/timeline';
import { ChatTimelineEntry, lastingKey } from '../entries/chat-entries';
import type { TimelineEntry } from '../entries/entry';

interface RowBase {
  /** The same for the same thing, so that its element stays. */
  readonly key: string;
  readonly day: TimelineContainer;
}

export interface DayRow extends RowBase {
  readonly kind: 'day';
  /** Its entries are put away. */
  readonly collapsed: boolean;
}

/** Stands above what is new. */
export interface UnreadRow extends RowBase {
  readonly kind: 'unread';
}

export interface EntryRow extends RowBase {
  readonly kind: 'entry';
  readonly entry: TimelineEntry;
  readonly group: TimelineEntryGroup;
  /** Carries the avatar and the name for its whole group. */
  readonly first: boolean;
}

export type TimelineRow = DayRow | UnreadRow | EntryRow;

export interface RowOptions {
  /** The newest first. */
  readonly reverse?: boolean;
  /** What others have written later was new when the user came. */
  readonly newSince?: number;
  readonly isOwn?: (entry: ChatTimelineEntry) => boolean;
  /** Older ones are not loaded yet, which may be new as well. */
  readonly haveMore?: boolean;
  readonly isCollapsed?: (day: TimelineContainer) => boolean;
}

const ordered = <T>(list: readonly T[], reverse?: boolean) => (reverse ? list.toReversed() : list);

/** The file has a line of its own, and there is nothing else to see of the message. */
const isOnlyFile = (entry: TimelineEntry): boolean =>
  entry instanceof ChatTimelineEntry &&
  !!entry.content.chatMessageEmbeds?.length &&
  !entry.content.replyToText &&
  !entry.content.vote &&
  !parseTextContent(entry.content).length;

/** The lines of a timeline, from top to bottom. */
export function createRows(
  days: readonly TimelineContainer[],
  { reverse, newSince = Number.POSITIVE_INFINITY, isOwn, haveMore, isCollapsed }: RowOptions = {},
): readonly TimelineRow[] {
  const rows: TimelineRow[] = [];
  const keys = new Set<string>();
  let marked = false;
  let isWhole = reverse || !haveMore;
  for (const day of ordered(days, reverse)) {
    const collapsed = !!isCollapsed?.(day);
    rows.push({ kind: 'day', key: day.id, day, collapsed });
    if (collapsed) continue;
    for (const group of ordered(day.groups, reverse)) {
      let first = true;
      for (const entry of group.entries) {
        const isLater = Number(entry.date) > newSince;
        isWhole ||= Number(entry.date) <= newSince;
        if (!marked && isWhole && isLater && entry instanceof ChatTimelineEntry && !isOwn?.(entry)) {
          marked = true;
          rows.push({ kind: 'unread', key: 'unread', day });
          first = true;
        }
        if (isOnlyFile(entry)) continue;
        const key = lastingKey(entry);
        rows.push({ kind: 'entry', key: keys.has(key) ? entry.referenceId : key, day, entry, group, first });
        keys.add(key);
        first = false;
      }
    }
  }
  return rows;
}

const lineHeight = 20;
const charactersPerLine = 90;

/** A guess until a row has been on the screen; the better it is, the steadier the scroll bar. */
export function estimateHeight(row: TimelineRow): number {
  if (row.kind !== 'entry') return 36;
  if (!(row.entry instanceof ChatTimelineEntry)) return 48;
  const { text = '' } = row.entry.content;
  return (row.first ? 36 : 4) + lineHeight * Math.ceil(text.length / charactersPerLine);
}
