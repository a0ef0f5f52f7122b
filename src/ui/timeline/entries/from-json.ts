import { copyOfFamily } from '../../../api/codec/message';
import { HistoryCall } from '../../../api/messages/call-history';
import { ChatMessage, ChatMessageReaction, ChatRoomInvite } from '../../../api/messages/chat-messages';
import { HistoryOutgoingFax } from '../../../api/messages/outgoing-faxes';
import { ContactListItem } from '../../../api/messages/presence';
import { CallTimelineEntry, OutgoingFaxTimelineEntry } from './call-entries';
import {
  ChatLinkGroupTimelineEntry,
  ChatLinkTimelineEntry,
  ChatRoomInviteTimelineEntry,
  type ChatRoomMessageInfo,
  ChatRoomMessageTimelineEntry,
  ChatTimelineEntry,
  DocumentTimelineEntry,
  IncomingChatInviteTimelineEntry,
  type LinkSource,
} from './chat-entries';
import { dateFromJson, type EntryJson, type TimelineEntry, type TimelineEntryType } from './entry';
import type { LinkPreview } from './link-preview';

// biome-ignore lint/suspicious/noExplicitAny: what was stored here, each kind with fields of its own
type Stored = any;
type Reader = (id: string, date: Date | undefined, json: Stored) => TimelineEntry;

/** Keeps apart what the user received and what they sent. */
const messageOf = (json: ChatMessage | undefined) => json && (copyOfFamily(ChatMessage, json) as ChatMessage);

const sourceOf = (json: LinkSource): LinkSource => ({
  originalMessageStableId: json.originalMessageStableId,
  originalMessageSenderId: json.originalMessageSenderId,
  reactions: json.reactions?.flatMap((reaction) => ChatMessageReaction.deepCopy(reaction) ?? []),
  groupInfo: json.groupInfo,
  roomJid: json.roomJid,
  senderJid: json.senderJid,
  targetJid: json.targetJid,
  associateMessage: messageOf(json.associateMessage),
});

const infoOf = (json: ChatRoomMessageInfo): ChatRoomMessageInfo => ({
  ...json,
  msg: messageOf(json.msg),
});

const readers: Partial<Record<TimelineEntryType, Reader>> = {
  Chat: (id, date, json) => new ChatTimelineEntry(id, date, messageOf(json.content)!),
  IncomingChatInvite: (id, date, json) =>
    new IncomingChatInviteTimelineEntry(id, date, ContactListItem.deepCopy(json.content)!),
  ChatRoomMessage: (id, date, json) => new ChatRoomMessageTimelineEntry(id, date, infoOf(json.content)),
  ChatLink: (id, date, json) =>
    new ChatLinkTimelineEntry(id, date, json.content as LinkPreview, sourceOf(json), json.embedIndex),
  ChatLinkGroup: (id, date, json) =>
    new ChatLinkGroupTimelineEntry(id, date, json.content as LinkPreview[], sourceOf(json)),
  ChatRoomInvite: (id, date, json) =>
    new ChatRoomInviteTimelineEntry(
      id,
      date,
      ChatRoomInvite.deepCopy(json.content)!,
      messageOf(json.message),
    ),
  Document: (id, date, json) =>
    new DocumentTimelineEntry(id, date, json.content, json.documentType, json.language),
  Call: (id, date, json) => new CallTimelineEntry(id, date, HistoryCall.deepCopy(json.content)!),
  OutgoingFax: (id, date, json) =>
    new OutgoingFaxTimelineEntry(id, date, HistoryOutgoingFax.deepCopy(json.content)!),
};

/** Nothing for what an older or newer version has stored and this one can't read. */
export function entryFromJson(json: EntryJson): TimelineEntry | undefined {
  try {
    return readers[json.type]?.(json.referenceId, dateFromJson(json), json);
  } catch {
    return undefined;
  }
}
