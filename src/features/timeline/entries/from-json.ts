import { HistoryCall } from '#api/messages/call-history';
import { HistoryOutgoingFax } from '#api/messages/outgoing-faxes';
import { CallTimelineEntry, OutgoingFaxTimelineEntry } from './call-entries';
import {
  ChatLinkGroupTimelineEntry,
  ChatLinkTimelineEntry,
  ChatRoomInviteTimelineEntry,
  ChatRoomMessageTimelineEntry,
  ChatTimelineEntry,
  DocumentTimelineEntry,
  IncomingChatInviteTimelineEntry,
} from './chat-entries';
import { dateFromJson, type EntryJson, type TimelineEntry, type TimelineEntryType } from './entry';

// biome-ignore lint/suspicious/noExplicitAny: what was stored here, each kind with fields of its own
type Stored = any;
type Reader = (id: string, date: Date | undefined, json: Stored) => TimelineEntry;

const readers: Partial<Record<TimelineEntryType, Reader>> = {
  Chat: (id, date, { content }) => new ChatTimelineEntry(id, date, content),
  IncomingChatInvite: (id, date, { content }) => new IncomingChatInviteTimelineEntry(id, date, content),
  ChatRoomMessage: (id, date, { content }) => new ChatRoomMessageTimelineEntry(id, date, content),
  ChatLink: (id, date, { content, source, embedIndex }) =>
    new ChatLinkTimelineEntry(id, date, content, source, embedIndex),
  ChatLinkGroup: (id, date, { content, source }) => new ChatLinkGroupTimelineEntry(id, date, content, source),
  ChatRoomInvite: (id, date, { content, message }) =>
    new ChatRoomInviteTimelineEntry(id, date, content, message, true),
  Document: (id, date, { content, documentType, language, title, sender }) =>
    new DocumentTimelineEntry(id, date, content, documentType, language, title, sender),
  Call: (id, date, { content }) => new CallTimelineEntry(id, date, HistoryCall.deepCopy(content)!),
  OutgoingFax: (id, date, { content }) =>
    new OutgoingFaxTimelineEntry(id, date, HistoryOutgoingFax.deepCopy(content)!),
};

/** Nothing for what an older or newer version has stored and this one can't read. */
export function entryFromJson(json: EntryJson): TimelineEntry | undefined {
  try {
    return readers[json.type]?.(json.referenceId, dateFromJson(json), json);
  } catch {
    return undefined;
  }
}
