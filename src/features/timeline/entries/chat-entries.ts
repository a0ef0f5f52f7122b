import type { Data } from '#api/contract/messages';
import type { ChatMessageReaction, ChatRoomInvite } from '#api/messages/chat-messages';
import type { ContactListItem } from '#api/messages/presence';
import type { ChatMessageData } from '#features/chat/contract/chat-message';
import { JidHelper } from '#foundation/contract/jids';
import { chatMessageGroupInfo } from './chat-group-info';
import { type EntryJson, TimelineEntry, type TimelineGroupInfo } from './entry';
import type { LinkPreview } from './link-preview';

const bare = (jid: string | undefined) => JidHelper.getBareJid(jid) || undefined;

export class ChatTimelineEntry extends TimelineEntry<ChatMessageData> {
  override readonly type = 'Chat';

  static referenceIdFromStableId(stableId: string): string {
    return `#c${stableId}`;
  }

  override get groupInfo() {
    return chatMessageGroupInfo(this.content);
  }
  override get roomJid() {
    return this.content.groupChat ? bare(this.content.sourceJid) : undefined;
  }
  override get senderJid() {
    return this.content.originalSourceJid ?? this.content.sourceJid;
  }
  override get targetJid() {
    return this.content.targetJid;
  }
}

/** A message keeps its place, and whatever is open at it, when the server gives it an id of its own. */
export function lastingKey(entry: TimelineEntry): string {
  const senderId = entry instanceof ChatTimelineEntry ? entry.content.senderId : undefined;
  return senderId ? ChatTimelineEntry.referenceIdFromStableId(senderId) : entry.referenceId;
}

/** Somebody would like to see the user's presence. */
export class IncomingChatInviteTimelineEntry extends TimelineEntry<Data<ContactListItem>> {
  override readonly type = 'IncomingChatInvite';

  override get groupInfo(): TimelineGroupInfo {
    const { jid, personId, name } = this.content;
    return { personPresence: { jid, personId }, jid, personId, displayJid: jid, displayText: name };
  }
  override get senderJid() {
    return this.content.jid;
  }
}

export type ChatRoomMessageType =
  | 'SubjectChange'
  | 'Joined'
  | 'Left'
  | 'Kicked'
  | 'Banned'
  | 'ConfigChange'
  | 'RoomRemoved'
  | 'ServiceShutdown';

/** What happened in a room, apart from what people wrote. */
export interface ChatRoomMessageInfo {
  /** The message that told it; nobody writes one for coming and going. */
  readonly msg?: ChatMessageData;
  readonly roomJid?: string;
  readonly subject?: string;
  readonly chatRoomMessageType: ChatRoomMessageType;
  /** The member concerned. */
  readonly jid?: string;
  readonly displayName?: string;
  readonly removedByJid?: string;
  readonly removedByDisplayName?: string;
  readonly reasonMsg?: string;
}

export class ChatRoomMessageTimelineEntry extends TimelineEntry<ChatRoomMessageInfo> {
  override readonly type = 'ChatRoomMessage';

  override get groupInfo(): TimelineGroupInfo {
    const { jid, displayName, msg } = this.content;
    if (!jid || jid === this.content.roomJid) return {};
    const personPresence = { jid: bare(msg?.originalSourceJid) };
    return { personPresence, jid, displayJid: jid, displayText: displayName };
  }
  override get roomJid() {
    return this.content.roomJid ?? bare(this.content.msg?.sourceJid);
  }
  override get senderJid() {
    return this.content.jid;
  }
  override get targetJid() {
    return this.content.msg?.targetJid;
  }
}

/** The message that a link or file came with. */
export interface LinkSource {
  readonly originalMessageStableId?: string;
  readonly originalMessageSenderId?: string;
  readonly reactions?: readonly Data<ChatMessageReaction>[];
  readonly groupInfo?: TimelineGroupInfo;
  readonly roomJid?: string;
  readonly senderJid?: string;
  readonly targetJid?: string;
  readonly associateMessage?: ChatMessageData;
}

abstract class LinkTimelineEntry<Content> extends TimelineEntry<Content> {
  constructor(
    referenceId: string,
    date: Date | undefined,
    content: NonNullable<Content>,
    readonly source: LinkSource,
  ) {
    super(referenceId, date, content);
  }

  override get groupInfo() {
    return this.source.groupInfo;
  }
  override get roomJid() {
    return this.source.roomJid;
  }
  override get senderJid() {
    return this.source.senderJid;
  }
  override get targetJid() {
    return this.source.targetJid;
  }
  get originalMessageStableId() {
    return this.source.originalMessageStableId;
  }
  get originalMessageSenderId() {
    return this.source.originalMessageSenderId;
  }
  get reactions() {
    return this.source.reactions ?? [];
  }
  get associateMessage() {
    return this.source.associateMessage;
  }

  override toJson(): EntryJson {
    return { ...super.toJson(), source: this.source };
  }
}

export class ChatLinkTimelineEntry extends LinkTimelineEntry<LinkPreview> {
  override readonly type = 'ChatLink';

  constructor(
    referenceId: string,
    date: Date | undefined,
    content: LinkPreview,
    source: LinkSource,
    /** Its place among all embeds of the message. */
    readonly embedIndex: number,
  ) {
    super(referenceId, date, content, source);
  }

  override toJson(): EntryJson {
    return { ...super.toJson(), embedIndex: this.embedIndex };
  }
}

/** Several pictures of one message. */
export class ChatLinkGroupTimelineEntry extends LinkTimelineEntry<readonly LinkPreview[]> {
  override readonly type = 'ChatLinkGroup';
}

export class ChatRoomInviteTimelineEntry extends TimelineEntry<Data<ChatRoomInvite>> {
  override readonly type = 'ChatRoomInvite';

  constructor(
    referenceId: string,
    date: Date | undefined,
    content: Data<ChatRoomInvite>,
    readonly message: ChatMessageData | undefined,
    /** It was declined, or comes from the cache, which never holds the room's password. */
    readonly isOver = false,
  ) {
    super(referenceId, date, content);
  }

  override get groupInfo() {
    return this.content.inviteType === 'DirectInvite' ? chatMessageGroupInfo(this.message) : undefined;
  }
  override get roomJid() {
    return bare(this.message?.chatRoomInvite?.chatRoomJid);
  }
  override get senderJid() {
    return bare(this.content.inviterOriginalJid ?? this.message?.sourceJid);
  }
  override get targetJid() {
    return this.message?.targetJid;
  }

  override toJson(): EntryJson {
    return { ...super.toJson(), message: this.message };
  }
}

export type DocumentType = 'PlainText' | 'Code';

/** A stored text of a message; its content is the address. */
export class DocumentTimelineEntry extends TimelineEntry<string> {
  override readonly type = 'Document';

  constructor(
    referenceId: string,
    date: Date | undefined,
    content: string,
    readonly documentType: DocumentType = 'PlainText',
    readonly language?: string,
    readonly title?: string,
    readonly sender?: TimelineGroupInfo,
  ) {
    super(referenceId, date, content);
  }

  override get groupInfo() {
    return this.sender;
  }
  get url(): string {
    return this.content;
  }

  override toJson(): EntryJson {
    const { documentType, language, title, sender } = this;
    return { ...super.toJson(), documentType, language, title, sender };
  }
}

/** What somebody has written or done in the chat, which the entry is or belongs to. */
export function messageOf(entry: TimelineEntry): ChatMessageData | undefined {
  if (entry instanceof ChatTimelineEntry) return entry.content;
  if (entry instanceof ChatRoomInviteTimelineEntry) return entry.message;
  if (entry instanceof LinkTimelineEntry) return entry.associateMessage;
  return entry instanceof ChatRoomMessageTimelineEntry ? entry.content.msg : undefined;
}
