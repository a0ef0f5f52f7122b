/**
 * Everything a user does in the chat: one content each on "/chat/send", and the answers that belong to single
 * ones.
 */
import {
  bool,
  contents,
  date,
  enumeration,
  family,
  Int32,
  int32,
  int64,
  list,
  type MemberOf,
  Message,
  map,
  one,
  optionalBool,
  Text,
  text,
  unordered,
} from '../codec/fields';
import {
  CarbonCopyChatMessage,
  ChatMessageEmbedReaction,
  ChatMessageTypingIndication,
  ChatMessageVoteInit,
  MissedCounters,
} from './chat-messages';
import {
  ChatRoomInfo,
  ChatRoomNotificationFlags,
  ChatRoomNotificationStyle,
  ChatSessionSuspensionStatus,
} from './chat-rooms';
import { ChatRoomAffiliation, ChatRoomRole, PresencePresenceStatus } from './presence';

export type ChatMessageTodoState = MemberOf<typeof ChatMessageTodoState>;
export const ChatMessageTodoState = enumeration('ChatMessageTodoState', ['None', 'Open', 'Closed']);

export type SubscriptionEvent = MemberOf<typeof SubscriptionEvent>;
export const SubscriptionEvent = enumeration('SubscriptionEvent', [
  'SubscribeRequest',
  'SubscribeConfirmation',
  'UnsubscribeRequest',
  'UnsubscribeConfirmation',
]);

export class ChatSendQueryContent extends Message {
  static override className = 'ChatSendQueryContent';

  /** The chat session; filled in when the content leaves the queue. */
  loginId = text('loginId', 28);
}

/** Empties the contact lists of other users. */
export class ChatBuddyClearContent extends ChatSendQueryContent {
  static override className = 'ChatBuddyClearContent';
  static override tag = { t: 'CBCC' };

  ownerJids = list(Text, 'ownerJids', 2);
}

/** Changes a contact or removes it; a name or groups that are missing stay as they are. */
export class ChatBuddyUpdateContent extends ChatSendQueryContent {
  static override className = 'ChatBuddyUpdateContent';

  remove = bool('remove', 2);
  buddyJid = text('buddyJid', 3);
  nickname = text('nickname', 4);
  groups = list(Text, 'groups', 5);
}

/** Starts a poll. */
export class ChatCreateVoteQueryContent extends ChatSendQueryContent {
  static override className = 'ChatCreateVoteQueryContent';
  static override tag = { t: 'ChatCreateVote' };

  receiverUri = text('receiverUri', 2);
  groupChat = bool('groupChat', 3);
  text = text('text', 4);
  html = text('html', 5);
  vote = one(ChatMessageVoteInit, 'vote', 6);
}

export class ChatDeleteMessageContent extends ChatSendQueryContent {
  static override className = 'ChatDeleteMessageContent';

  databaseId = text('databaseId', 2);
  stableId = text('stableId', 3);
  groupChat = bool('groupChat', 4);
  /** Only this part of the message. */
  embedContentFragment = text('embedContentFragment', 5);
  /** For everybody, rather than for the user alone. */
  deleteForRemote = optionalBool('deleteForRemote', 6);
}

export class ChatJoinRoomContent extends ChatSendQueryContent {
  static override className = 'ChatJoinRoomContent';

  chatroomJid = text('chatroomJid', 2);
  autoJoin = bool('autoJoin', 3);
  password = text('password', 4);
  nick = text('nick', 5);
  notificationStyle = one(ChatRoomNotificationStyle, 'notificationStyle', 6);
  notificationFlags = one(ChatRoomNotificationFlags, 'notificationFlags', 7);
  presenceStatus = one(PresencePresenceStatus, 'presenceStatus', 8);
}

export class ChatLeaveRoomContent extends ChatSendQueryContent {
  static override className = 'ChatLeaveRoomContent';

  chatroomJid = text('chatroomJid', 2);
}

export class ChatRequestHistoryContent extends ChatSendQueryContent {
  static override className = 'ChatRequestHistoryContent';

  requestJids = list(Text, 'requestJids', 2);
  groupChat = bool('groupChat', 3);
  searchTerm = text('searchTerm', 4);
  todoStates = unordered(ChatMessageTodoState, 'todoStates', 5);
  requestHistoryDate = date('requestHistoryDate', 6);
  /** With the end count, the range of messages to return. */
  requestHistoryStartCount = int64('requestHistoryStartCount', 7);
  requestHistoryEndCount = int64('requestHistoryEndCount', 8);
  afterDate = date('afterDate', 9);
}

/** The last message of each conversation. */
export class ChatRequestRecentsContent extends ChatSendQueryContent {
  static override className = 'ChatRequestRecentsContent';

  requestJids = list(Text, 'requestJids', 2);
  firstIndex = int32('firstIndex', 3);
  maxResults = int32('maxResults', 4);
  afterDate = date('afterDate', 5);
  beforeDate = date('beforeDate', 6);
}

export class ChatRequestVcardQueryContent extends ChatSendQueryContent {
  static override className = 'ChatRequestVcardQueryContent';
  static override tag = { t: 'ChatRequestVcard' };

  requestJids = list(Text, 'requestJids', 2);
  knownVcardVersionsByJid = map(Text, 'knownVcardVersionsByJid', 3);
}

export class ChatResolveJidContent extends ChatSendQueryContent {
  static override className = 'ChatResolveJidContent';

  unresolvedJid = text('unresolvedJid', 2);
}

export class ChatRoomPrivilegeChangeRequestContent extends ChatSendQueryContent {
  static override className = 'ChatRoomPrivilegeChangeRequestContent';

  chatRoomJid = text('chatRoomJid', 2);
  affectedUserJid = text('affectedUserJid', 3);
  targetAffiliation = one(ChatRoomAffiliation, 'targetAffiliation', 4);
  targetRole = one(ChatRoomRole, 'targetRole', 5);
  optionalMessage = text('optionalMessage', 6);
}

/** Asks for the user's rooms on other servers. */
export class ChatRoomRequestRemoteRoomsContent extends ChatSendQueryContent {
  static override className = 'ChatRoomRequestRemoteRoomsContent';

  searchTerm = text('searchTerm', 2);
}

export class ChatSendChatRoomCreateQueryContent extends ChatSendQueryContent {
  static override className = 'ChatSendChatRoomCreateQueryContent';

  chatRoomJid = text('chatRoomJid', 2);
  chatRoomName = text('chatRoomName', 3);
  chatRoomInfo = one(ChatRoomInfo, 'chatRoomInfo', 4);
}

export class ChatSendChatRoomDeleteQueryContent extends ChatSendQueryContent {
  static override className = 'ChatSendChatRoomDeleteQueryContent';

  chatRoomJid = text('chatRoomJid', 2);
}

export class ChatSendChatRoomSubjectQueryContent extends ChatSendQueryContent {
  static override className = 'ChatSendChatRoomSubjectQueryContent';

  chatRoomJid = text('chatRoomJid', 2);
  newSubject = text('newSubject', 3);
}

/** Replaces all settings of a room. */
export class ChatSendChatRoomUpdateQueryContent extends ChatSendQueryContent {
  static override className = 'ChatSendChatRoomUpdateQueryContent';

  chatRoomJid = text('chatRoomJid', 2);
  chatRoomInfo = one(ChatRoomInfo, 'chatRoomInfo', 3);
  nicksToRemove = map(Text, 'nicksToRemove', 4);
}

export class ChatSendDeclineQueryContent extends ChatSendQueryContent {
  static override className = 'ChatSendDeclineQueryContent';

  chatRoomJid = text('chatRoomJid', 2);
  originalInviteSenderJid = text('originalInviteSenderJid', 3);
  reason = text('reason', 4);
}

export class ChatSendInvitationQueryContent extends ChatSendQueryContent {
  static override className = 'ChatSendInvitationQueryContent';

  chatRoomJid = text('chatRoomJid', 2);
  inviteReceiverJid = text('inviteReceiverJid', 3);
  reason = text('reason', 4);
}

/** Everything up to this message has been read. */
export class ChatSendMarkRead extends ChatSendQueryContent {
  static override className = 'ChatSendMarkRead';

  jid = text('jid', 2);
  stableId = text('stableId', 3);
  date = int64('date', 4);
  missedCounters = one(MissedCounters, 'missedCounters', 5);
}

/** A message, an edit of one, or the user's reactions to one. */
export class ChatSendMessageQueryContent extends ChatSendQueryContent {
  static override className = 'ChatSendMessageQueryContent';
  static override tag = { t: 'ChatSendMessage' };

  senderId = text('senderId', 2);
  receiverUri = text('receiverUri', 3);
  text = text('text', 4);
  html = text('html', 5);
  typingIndication = one(ChatMessageTypingIndication, 'typing', 6);
  groupChat = bool('groupChat', 7);
  replyToStableId = text('rid', 8);
  replyToSenderId = text('rsid', 9);
  replyToJid = text('rj', 10);
  replyToText = text('rt', 11);
  replyToHtml = text('rh', 12);
  reactions = list(Text, 'rs', 13);
  /** All reactions of the user to the message in `replyToStableId`; an empty list takes them back. */
  embedReactions = list(ChatMessageEmbedReaction, 'er', 14);
  /** The own message that this one replaces. */
  updateToStableId = text('upId', 15);
}

/** How much is unread, for the number on the phone's app icon. */
export class ChatSendMissedCounters extends ChatSendQueryContent {
  static override className = 'ChatSendMissedCounters';

  missedCounters = one(MissedCounters, 'missedCounters', 2);
}

/** The user's own status. */
export class ChatSendPresenceQueryContent extends ChatSendQueryContent {
  static override className = 'ChatSendPresenceQueryContent';
  static override tag = { t: 'ChatPublish' };

  presenceStatus = one(PresencePresenceStatus, 'presenceStatus', 2);
}

export class ChatSendRemoveRemoteChatRoomContent extends ChatSendQueryContent {
  static override className = 'ChatSendRemoveRemoteChatRoomContent';

  chatRoomJid = text('chatRoomJid', 2);
}

export class ChatSendSessionStatus extends ChatSendQueryContent {
  static override className = 'ChatSendSessionStatus';

  suspensionStatus = one(ChatSessionSuspensionStatus, 'suspensionStatus', 2);
}

/** Asks somebody to become a contact, or answers them. */
export class ChatSendSubscriptionEventQueryContent extends ChatSendQueryContent {
  static override className = 'ChatSendSubscriptionEventQueryContent';
  static override tag = { t: 'ChatSendSubscriptionEvent' };

  jid = text('jid', 2);
  event = one(SubscriptionEvent, 'event', 3);
  nickName = text('nickName', 4);
  groups = list(Text, 'groups', 5);
}

export class ChatUpdateVoteQueryContent extends ChatSendQueryContent {
  static override className = 'ChatUpdateVoteQueryContent';
  static override tag = { t: 'ChatUpdateVote' };

  voteStableId = text('voteStableId', 2);
  groupChat = bool('groupChat', 3);
  /** Options of the poll by their position. */
  addVoteForIndices = unordered(Int32, 'addVoteForIndices', 4);
  removeVoteForIndices = unordered(Int32, 'removeVoteForIndices', 5);
}

/** One answer may come in several of these. */
export class ChatRequestHistoryResponseContent extends Message {
  static override className = 'ChatRequestHistoryResponseContent';

  haveMore = bool('haveMore', 2);
  messages = list(CarbonCopyChatMessage, 'messages', 3);
}

export class ChatRequestRecentsResponseContent extends Message {
  static override className = 'ChatRequestRecentsResponseContent';

  receivedMessages = list(CarbonCopyChatMessage, 'receivedMessages', 2);
  sentMessages = list(CarbonCopyChatMessage, 'sentMessages', 3);
  roomMessages = list(CarbonCopyChatMessage, 'roomMessages', 4);
  last = bool('last', 5);
}

/** The server has taken the message. */
export class ChatSendMessageResponseContent extends Message {
  static override className = 'ChatSendMessageResponseContent';

  stableId = text('stableId', 2);
}

export class ChatSendRemoveRemoteChatRoomResponse extends Message {
  static override className = 'ChatSendRemoveRemoteChatRoomResponse';

  removed = bool('removed', 2);
}

export class ChatResolveJidResponse extends Message {
  static override className = 'ChatResolveJidResponse';

  /** Missing or empty when nothing was found. */
  resolvedJid = text('resolvedJid', 2);
  groupChat = bool('groupChat', 3);
}

family(
  ChatSendQueryContent,
  {
    2: ChatBuddyClearContent,
    3: ChatBuddyUpdateContent,
    4: ChatCreateVoteQueryContent,
    5: ChatDeleteMessageContent,
    6: ChatJoinRoomContent,
    7: ChatLeaveRoomContent,
    8: ChatRequestHistoryContent,
    9: ChatRequestRecentsContent,
    10: ChatRequestVcardQueryContent,
    11: ChatResolveJidContent,
    12: ChatRoomPrivilegeChangeRequestContent,
    13: ChatRoomRequestRemoteRoomsContent,
    14: ChatSendChatRoomCreateQueryContent,
    15: ChatSendChatRoomDeleteQueryContent,
    16: ChatSendChatRoomSubjectQueryContent,
    17: ChatSendChatRoomUpdateQueryContent,
    18: ChatSendDeclineQueryContent,
    19: ChatSendInvitationQueryContent,
    20: ChatSendMarkRead,
    21: ChatSendMessageQueryContent,
    22: ChatSendMissedCounters,
    23: ChatSendPresenceQueryContent,
    24: ChatSendRemoveRemoteChatRoomContent,
    25: ChatSendSessionStatus,
    26: ChatSendSubscriptionEventQueryContent,
    27: ChatUpdateVoteQueryContent,
  },
  { standsAlone: false },
);

contents({
  460: ChatSendQueryContent,
  461: ChatRequestHistoryResponseContent,
  462: ChatRequestRecentsResponseContent,
  463: ChatResolveJidResponse,
  464: ChatSendMessageResponseContent,
  465: ChatSendRemoveRemoteChatRoomResponse,
});
