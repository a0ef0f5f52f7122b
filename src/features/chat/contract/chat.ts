import type { Observable } from 'rxjs';
import type { Data } from '#api/contract/messages';
import {
  type ChatMessage,
  ChatMessageDeleted,
  type ChatMessageReaction,
  type ChatMessageTypingIndication,
  ChatMessageUpdate,
} from '#api/messages/chat-messages';
import {
  ChatRoomAffiliationRoleChange,
  ChatRoomConfigChange,
  ChatRoomInfo,
  type ChatRoomNotificationFlags,
  ChatRoomRemovedFromRoom,
  ChatRoomUserConfigChange,
  type ChatSessionSuspensionStatus,
} from '#api/messages/chat-rooms';
import type { ChatMessageTodoState, SubscriptionEvent } from '#api/messages/chat-sending';
import { PersonPhoneStatusUpdate } from '#api/messages/phone-status';
import {
  type ChatRoomAffiliation,
  type ChatRoomRole,
  ContactListItem,
  PresencePresenceStatus,
  PresenceUpdate,
  RoomMemberPresenceUpdate,
  VcardPerson,
} from '#api/messages/presence';
import type { IDataEvent, IEvent } from '#foundation/contract/events';
import { JidHelper } from '#foundation/contract/jids';
import {
  call,
  dataEvent,
  describeService,
  event,
  local,
  observable,
  oneWay,
} from '#foundation/contract/messaging';
import type { JoinError } from '../shared/join-error';
import { type ChatMessageData, copyChatMessage } from './chat-message';
import { copyOf, listOf, mapOf, optional } from './copies';

/** The last message of each conversation, by lower-case bare address. */
export interface RecentChatMessages {
  readonly loading: boolean;
  readonly sentByJid: ReadonlyMap<string, ChatMessage>;
  readonly receivedByJid: ReadonlyMap<string, ChatMessage>;
  readonly room: ReadonlyMap<string, ChatMessage>;
}

export interface NewChatMessage {
  /** Counted among the unread messages; false while it is not yet known up to where the user has read. */
  readonly unread: boolean;
  readonly message: ChatMessage;
}

export interface TypingIndication {
  readonly jid: string;
  readonly typing: ChatMessageTypingIndication;
}

/** Somebody who asks to see the user's presence. */
export interface IncomingInvite {
  readonly date: Date;
  readonly contactListItem: ContactListItem;
}

export interface OutgoingMessage {
  readonly groupChat: boolean;
  /** A person or a room. */
  readonly receiverUri: string;
  readonly text: string;
  /** Who stands in the text by address, for as long as only the user knows the message. */
  readonly mentions?: readonly { readonly contentFragment: string; readonly title: string }[];
  readonly html?: string;
  readonly replyTo?: ChatMessageData;
  /** What is quoted of it; without this, its whole text. */
  readonly replyText?: string;
  readonly replyHtml?: string;
  /** The message that this one replaces; without a text, it is deleted. */
  readonly updateFor?: ChatMessageData;
  /** Others keep what is deleted. */
  readonly onlyForMe?: boolean;
  /** Goes out in place of a text. */
  readonly reaction?: ReactionChange;
  /** Repeated by the server, so that the sender recognises the message. */
  readonly senderId?: string;
  /** When it was first sent, if nobody knows whether it has arrived. */
  readonly triedSince?: number;
}

export interface HistoryRequest {
  readonly jids: readonly string[];
  readonly groupChat: boolean;
  readonly searchTerm?: string;
  /** Nothing later than this, by the server's clock. */
  readonly historyDate?: Date;
  readonly startCount: number;
  readonly endCount: number;
  readonly afterDate?: Date;
  readonly todoStates?: readonly ChatMessageTodoState[];
}

export interface ChatHistory {
  readonly haveMore: boolean;
  readonly messages: readonly ChatMessage[];
}

/** What is not named stays as it is. */
export interface RoomPrivilege {
  readonly affiliation?: ChatRoomAffiliation;
  readonly role?: ChatRoomRole;
}

export interface JoinOptions {
  readonly autoJoin?: boolean;
  readonly password?: string;
  readonly nick?: string;
  readonly notificationFlags?: Data<ChatRoomNotificationFlags>;
  /** The user's own, unless given. */
  readonly presenceStatus?: Data<PresencePresenceStatus>;
}

export interface NewPoll {
  readonly targetJid: string;
  readonly groupChat: boolean;
  readonly question: string;
  readonly options: readonly string[];
  readonly multiselect: boolean;
  /** How long it runs, if it ends at all. */
  readonly timeoutMsecs?: number;
}

export interface ReactionChange {
  /** With the reactions that it has at the moment. */
  readonly message: Pick<ChatMessageData, 'stableId' | 'senderId' | 'groupChat'> & {
    readonly chatMessageReactions?: readonly Data<ChatMessageReaction>[];
  };
  readonly reaction: string;
  /** The link or file that is meant, rather than the message. */
  readonly embedIndex?: number;
  /** Whether it is there afterwards, however often this is repeated. */
  readonly given: boolean;
}

/**
 * The one road to the chat server, and what the user's chats are like at the moment. Everything that is sent leaves
 * in the order in which it was asked for; a promise fails when the server refuses or can't be reached for long.
 */
export abstract class ChatService {
  abstract readonly onSubscribed: IDataEvent<boolean>;
  /** Everything that was known of the user's chats is void. */
  abstract readonly onClear: IEvent;

  // Messages
  /** Answers what the server calls it. */
  abstract sendMessage(message: OutgoingMessage): Promise<string | undefined>;
  abstract sendTypingIndication(
    groupChat: boolean,
    jid: string,
    typing: ChatMessageTypingIndication,
  ): Promise<void>;
  /** Whoever may be without a line puts it into the outbox instead. */
  abstract updateAndSendMessageReactions(change: ReactionChange): Promise<void>;
  abstract deleteMessage(
    message: Pick<ChatMessageData, 'stableId' | 'databaseId' | 'groupChat'>,
    deleteForRemote: boolean,
  ): Promise<void>;
  abstract createVote(poll: NewPoll): Promise<void>;
  abstract updateVotes(
    stableId: string,
    groupChat: boolean,
    addedIndices: readonly number[],
    removedIndices: readonly number[],
  ): Promise<void>;
  abstract requestHistory(request: HistoryRequest): Promise<ChatHistory>;

  abstract readonly onNewChatMessages: IEvent<NewChatMessage>;
  /** Own messages, from whichever device. */
  abstract readonly onCopiedChatMessages: IEvent<ChatMessage>;
  abstract readonly onChatMessageUpdated: IEvent<ChatMessageUpdate>;
  abstract readonly onDeletedChatMessage: IEvent<ChatMessageDeleted>;
  /** The stable ids of all messages that were deleted since the start. */
  abstract readonly deletedMessages: IDataEvent<ReadonlySet<string>>;
  abstract readonly onRecentMessages: IDataEvent<RecentChatMessages>;
  abstract readonly onTypingIndication: IEvent<TypingIndication>;

  // What is unread. Conversations go by their lower-case bare address.
  /** Up to and with this message; waits until somebody really looks at the window. */
  abstract markRead(message: ChatMessageData): void;
  /** The time up to which a conversation was read. */
  abstract readUpTo(jid: string): Promise<number>;
  /** These alone: whoever shows them shows nothing of what came before. */
  abstract markShown(messages: readonly ChatMessageData[]): void;
  /** All that has come by now, as the user answers it. */
  abstract markAnswered(jid: string): void;
  abstract readonly onMarkRead: IEvent<{ readonly jid: string; readonly date: number }>;
  abstract readonly onUnreadMessagesChange: IEvent<string>;
  abstract unreadChatMessages(jid: string): Observable<readonly ChatMessage[]>;
  abstract getNumberOfUnreadMessages(jid: string): Promise<number>;
  abstract readonly onGlobalUnreadMessageCount: IDataEvent<number>;
  abstract readonly onGlobalChatRoomUnreadMessageCount: IDataEvent<number>;
  abstract readonly onGlobalDirectUnreadMessageCount: IDataEvent<number>;

  // Contacts and their presence
  /** With an entry for everybody whom the user chats with, whether they are contacts or not. */
  abstract readonly onContactList: IDataEvent<readonly ContactListItem[]>;
  abstract readonly incomingInvites: IDataEvent<ReadonlyMap<string, IncomingInvite>>;
  abstract updateChatBuddy(buddyJid: string, nickname?: string, groups?: readonly string[]): Promise<void>;
  abstract deleteChatBuddy(buddyJid: string): Promise<void>;
  abstract clearChatBuddies(ownerJids: readonly string[]): Promise<void>;
  abstract sendSubscriptionEvent(
    jid: string,
    event: SubscriptionEvent,
    nickName?: string,
    groups?: readonly string[],
  ): Promise<void>;
  abstract readonly onPresenceUpdate: IEvent<readonly PresenceUpdate[]>;
  /** The last update of everybody, for those who come later. */
  abstract getPresences(): Promise<readonly PresenceUpdate[]>;
  abstract readonly onPhoneStatusUpdate: IEvent<PersonPhoneStatusUpdate>;
  abstract getPhoneStatuses(): Promise<readonly PersonPhoneStatusUpdate[]>;
  /** They arrive with `onVcardUpdate`; one that was asked for in the last minutes is not fetched again. */
  abstract requestVcardsByJid(jids: readonly string[]): void;
  abstract readonly onVcardUpdate: IEvent<readonly VcardPerson[]>;
  abstract getVcards(): Promise<readonly VcardPerson[]>;
  abstract resolveJid(
    unresolvedJid: string,
  ): Promise<{ readonly resolvedJid?: string; readonly groupChat: boolean }>;

  // The user's own presence
  abstract setOwnPresenceStatus(status: Data<PresencePresenceStatus>): Promise<void>;
  /** Takes its place for a while, such as while the computer is locked; nothing ends that. */
  abstract overrideOwnPresenceStatus(status: Data<PresencePresenceStatus> | undefined): Promise<void>;
  /** As the user wants it. */
  abstract readonly onOwnPresenceStatus: IDataEvent<PresencePresenceStatus>;
  /** As others see it, such as while the computer is locked; absent while there is no connection. */
  abstract readonly onCurrentOwnPresenceStatus: IDataEvent<PresencePresenceStatus | undefined>;

  /** What the phone's system lets the app do, so that the server knows when to wake it. */
  abstract setSuspensionStatus(status: ChatSessionSuspensionStatus): void;

  // Rooms, as the server describes them; views take them from the `RoomService`.
  abstract readonly onChatRooms: IDataEvent<ReadonlyMap<string, ChatRoomInfo>>;
  abstract readonly onChatRoomUserConfig: IDataEvent<ReadonlyMap<string, ChatRoomUserConfigChange>>;
  abstract isChatRoom(jid: string): boolean;
  abstract readonly onRoomMemberPresenceUpdate: IEvent<readonly RoomMemberPresenceUpdate[]>;
  abstract readonly onChatRoomRemovedFromRoom: IEvent<ChatRoomRemovedFromRoom>;
  abstract readonly onChatRoomConfigChange: IEvent<ChatRoomConfigChange>;
  abstract readonly onChatRoomAffiliationRoleChange: IEvent<ChatRoomAffiliationRoleChange>;
  /** Whoever has asked, such as an invitation that was accepted. */
  abstract readonly onJoinRefused: IEvent<{ readonly jid: string; readonly error: JoinError }>;
  /** Resolves when the user is in the room. */
  abstract join(roomJid: string, options?: JoinOptions): Promise<boolean>;
  abstract leaveRoom(roomJid: string): Promise<void>;
  abstract createChatRoom(room: Partial<Data<ChatRoomInfo>>): Promise<{ readonly chatRoomJid: string }>;
  abstract updateChatRoom(room: Data<ChatRoomInfo>): Promise<void>;
  /** Sends nothing when more than the subject differs. */
  abstract updateChatRoomSubject(room: Data<ChatRoomInfo>): Promise<void>;
  abstract deleteChatRoom(roomJid: string): Promise<void>;
  abstract removeRemoteChatRoom(roomJid: string): Promise<void>;
  abstract sendInvite(inviteReceiverJid: string, chatRoomJid: string, reason?: string): Promise<void>;
  abstract declineInvite(
    chatRoomJid: string,
    originalInviteSenderJid: string,
    reason?: string,
  ): Promise<void>;
  /** Changes what somebody may do in a room; without an affiliation they have to leave it. */
  abstract changeRoomPrivilege(roomJid: string, userJid: string, privilege: RoomPrivilege): Promise<void>;
  abstract requestRoomRecents(roomJids: readonly string[]): void;
}

const copyRecents = ({
  loading,
  sentByJid,
  receivedByJid,
  room,
}: RecentChatMessages): RecentChatMessages => ({
  loading,
  sentByJid: mapOf(copyChatMessage)(sentByJid),
  receivedByJid: mapOf(copyChatMessage)(receivedByJid),
  room: mapOf(copyChatMessage)(room),
});

const ipc = { subscribeOnDemand: true };

export const chatDescription = describeService(ChatService, 'chat', {
  onSubscribed: dataEvent(),
  onClear: event(),

  sendMessage: call(),
  sendTypingIndication: call(),
  updateAndSendMessageReactions: call(),
  deleteMessage: call(),
  createVote: call(),
  updateVotes: call(),
  requestHistory: call({
    result: ({ haveMore, messages }) => ({ haveMore, messages: messages.map(copyChatMessage) }),
  }),

  onNewChatMessages: event({
    result: ({ unread, message }) => ({ unread, message: copyChatMessage(message) }),
    ipc,
  }),
  onCopiedChatMessages: event({ result: copyChatMessage, ipc }),
  onChatMessageUpdated: event({ result: copyOf(ChatMessageUpdate), ipc }),
  onDeletedChatMessage: event({ result: copyOf(ChatMessageDeleted), ipc }),
  deletedMessages: dataEvent(),
  onRecentMessages: dataEvent({ result: copyRecents, ipc }),
  onTypingIndication: event({ ipc }),

  markRead: oneWay(),
  readUpTo: call(),
  markShown: oneWay(),
  markAnswered: oneWay(),
  onMarkRead: event(),
  onUnreadMessagesChange: event(),
  unreadChatMessages: observable({ result: listOf(copyChatMessage) }),
  getNumberOfUnreadMessages: call(),
  onGlobalUnreadMessageCount: dataEvent(),
  onGlobalChatRoomUnreadMessageCount: dataEvent(),
  onGlobalDirectUnreadMessageCount: dataEvent(),

  onContactList: dataEvent({ result: listOf(copyOf(ContactListItem)) }),
  incomingInvites: dataEvent({
    result: mapOf(({ date, contactListItem }) => ({
      date,
      contactListItem: copyOf(ContactListItem)(contactListItem),
    })),
  }),
  updateChatBuddy: call(),
  deleteChatBuddy: call(),
  clearChatBuddies: call(),
  sendSubscriptionEvent: call(),
  onPresenceUpdate: event({ result: listOf(copyOf(PresenceUpdate)), ipc }),
  getPresences: call({ result: listOf(copyOf(PresenceUpdate)) }),
  onPhoneStatusUpdate: event({ result: copyOf(PersonPhoneStatusUpdate), ipc }),
  getPhoneStatuses: call({ result: listOf(copyOf(PersonPhoneStatusUpdate)) }),
  requestVcardsByJid: oneWay(),
  onVcardUpdate: event({ result: listOf(copyOf(VcardPerson)), ipc }),
  getVcards: call({ result: listOf(copyOf(VcardPerson)) }),
  resolveJid: call(),

  setOwnPresenceStatus: call(),
  overrideOwnPresenceStatus: call(),
  setSuspensionStatus: oneWay(),
  onOwnPresenceStatus: dataEvent({ result: copyOf(PresencePresenceStatus) }),
  onCurrentOwnPresenceStatus: dataEvent({ result: optional(copyOf(PresencePresenceStatus)) }),

  onChatRooms: dataEvent({ result: mapOf(copyOf(ChatRoomInfo)) }),
  onChatRoomUserConfig: dataEvent({ result: mapOf(copyOf(ChatRoomUserConfigChange)) }),
  isChatRoom: local((client) => (jid) => !!client.onChatRooms.value?.has(JidHelper.getBareJidLowerCase(jid))),
  onRoomMemberPresenceUpdate: event({ result: listOf(copyOf(RoomMemberPresenceUpdate)), ipc }),
  onChatRoomRemovedFromRoom: event({ result: copyOf(ChatRoomRemovedFromRoom), ipc }),
  onChatRoomConfigChange: event({ result: copyOf(ChatRoomConfigChange), ipc }),
  onChatRoomAffiliationRoleChange: event({ result: copyOf(ChatRoomAffiliationRoleChange), ipc }),
  onJoinRefused: event(),
  join: call(),
  leaveRoom: call(),
  createChatRoom: call(),
  updateChatRoom: call(),
  updateChatRoomSubject: call(),
  deleteChatRoom: call(),
  removeRemoteChatRoom: call(),
  sendInvite: call(),
  declineInvite: call(),
  changeRoomPrivilege: call(),
  requestRoomRecents: oneWay(),
});
