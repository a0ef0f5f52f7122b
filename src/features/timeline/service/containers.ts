import type { TimelineContainer, TimelineEntryGroup } from '../contract/timeline';
import type { TimelineEntry } from '../entries/entry';

/** After such a pause, people see again who is writing, and when. */
const newGroupAfterConversationPauseMsecs = 15 * 60_000;

type Mutable<T> = { -readonly [K in keyof T]: T[K] extends readonly (infer Item)[] ? Item[] : T[K] };

const startOfDay = (time: number) => new Date(time).setHours(0, 0, 0, 0);

/** What stands below one name. Calls name both sides themselves, so each of them is alone. */
function senderOf(entry: TimelineEntry): string | undefined {
  const { groupInfo } = entry;
  if (entry.isCall || !groupInfo) return undefined;
  return `${groupInfo.jid ?? groupInfo.displayText} ${groupInfo.targetPersonPresence?.jid}`;
}

function startGroup(entry: TimelineEntry, date: Date): Mutable<TimelineEntryGroup> {
  const { personPresence, targetPersonPresence, jid, displayText } = entry.groupInfo ?? {};
  return { id: entry.referenceId, date, jid, personPresence, targetPersonPresence, displayText, entries: [] };
}

export const entriesOf = (days: readonly TimelineContainer[]): readonly TimelineEntry[] =>
  days.flatMap(({ groups }) => groups).flatMap(({ entries }) => entries);

/** Makes days, and groups within them, from entries in the order of time. */
export function createContainers(entries: readonly TimelineEntry[]): readonly TimelineContainer[] {
  const containers: Mutable<TimelineContainer>[] = [];
  let group: Mutable<TimelineEntryGroup> | undefined;
  let sender: string | undefined;
  let last = 0;
  let dayEnd = Number.NEGATIVE_INFINITY;
  for (const entry of entries) {
    const time = entry.date?.getTime() ?? last;
    if (time >= dayEnd) {
      const day = new Date(startOfDay(time));
      containers.push({ id: `day${day.getTime()}`, date: day, groups: [] });
      // The next midnight, whatever happens to the clocks before.
      dayEnd = new Date(day).setDate(day.getDate() + 1);
      group = undefined;
    }
    const from = senderOf(entry);
    if (!group || !from || from !== sender || time - last > newGroupAfterConversationPauseMsecs) {
      group = startGroup(entry, new Date(time));
      containers.at(-1)?.groups.push(group);
    }
    group.entries.push(entry);
    sender = from;
    last = time;
  }
  return containers;
}
