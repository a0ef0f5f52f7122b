import type { RttMessageEntry } from '../contract/webrtc';
import { cyrb53 } from './cyrb53';

/** The id changes with the text, so that views notice. */
export function rttMessageEntry(entry: Omit<RttMessageEntry, 'uniqueId'>): RttMessageEntry {
  const { messageId, sender, timestamp, text } = entry;
  return { ...entry, uniqueId: `${messageId}.${sender}.${timestamp}.${cyrb53(text)}` };
}

/** Whoever writes without end must not fill the memory of the other side. */
const mostTexts = 1000;

/** A text that grows keeps its place and its id. */
export function updateMessageList(
  entry: RttMessageEntry,
  list: readonly RttMessageEntry[],
): readonly RttMessageEntry[] {
  const index = list.findIndex(
    ({ sender, messageId, timestamp }) =>
      sender === entry.sender && messageId === entry.messageId && timestamp === entry.timestamp,
  );
  const known = list[index];
  return known
    ? list.with(index, { ...known, text: entry.text, finished: entry.finished })
    : [...list, entry].slice(-mostTexts);
}
