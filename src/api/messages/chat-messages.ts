/**
 * Chat messages with all that hangs on them, and what later happens to one of them. People and rooms are
 * named by their chat address, the JID; times are milliseconds.
 */
import {
  bool,
  contents,
  enumeration,
  family,
  int32,
  int64,
  list,
  type MemberOf,
  Message,
  one,
  optionalInt32,
  optionalInt64,
  Text,
  text,
} from '../codec/fields';

export type ChatMessageEmbedType = MemberOf<typeof ChatMessageEmbedType>;
export const ChatMessageEmbedType = enumeration('ChatMessageEmbedType', [
  'RemoteUrl',
  'LocalDocument',
  'UserMention',
  'ChatRoom',
  'CallId',
  'PhoneNumber',
  'CodeBlockLarge',
  'CodeBlockInline',
]);

export type ChatRoomInviteType = MemberOf<typeof ChatRoomInviteType>;
export const ChatRoomInviteType = enumeration('ChatRoomInviteType', [
  'DirectInvite',
  'RoomInvite',
  'Decline',
]);

export type ChatMessageMarkerType = MemberOf<typeof ChatMessageMarkerType>;
export const ChatMessageMarkerType = enumeration('ChatMessageMarkerType', ['Acknowledged', 'Displayed']);

export type ChatMessageType = MemberOf<typeof ChatMessageType>;
export const ChatMessageType = enumeration('ChatMessageType', [
  'Message',
  'ReactionsAdded',
  'ReactionsRemoved',
]);

/** `Idle` is somebody who left a text unfinished. */
export type ChatMessageTypingIndication = MemberOf<typeof ChatMessageTypingIndication>;
export const ChatMessageTypingIndication = enumeration('ChatMessageTypingIndication', [
  'None',
  'Active',
  'Idle',
]);

/** Without a text it only tells whether the sender is typing. */
export class ChatMessage extends Message {
  static override className = 'ChatMessage';

  databaseId = text('dbId', 3);
  /** By this, markers, replies, reactions, edits and deletions name the message. */
  stableId = text('sId', 4);
  /** The name that the sender gave the message; replies and reactions repeat it. */
  senderId = text('snd', 5);
  groupChat = bool('g', 6);
  date = int64('date', 7);
  /** In a room this is the room's address with the sender's nickname behind it. */
  sourceJid = text('src', 8);
  /** The sender's own address where `sourceJid` shows only a nickname. */
  originalSourceJid = text('osrc', 9);
  targetJid = text('trgt', 10);
  text = text('text', 11);
  html = text('html', 12);
  /** The new subject of the room, where the message changes it. */
  subject = text('subject', 13);
  typingIndication = one(ChatMessageTypingIndication, 'typing', 14);
  lastActiveDate = int64('lastActive', 15);
  messageMarkers = list(ChatMessageMarker, 'markers', 16);
  chatMessageEmbeds = list(ChatMessageEmbed, 'embeds', 17);
  chatRoomInvite = one(ChatRoomInvite, 'inv', 18);
  replyToStableId = text('ri', 19);
  replyToJid = text('rj', 20);
  replyToText = text('rt', 21);
  chatMessageReactions = list(ChatMessageReaction, 're', 22);
  lastEdit = optionalInt64('led', 23);
  /** Makes the message a task. */
  todo = one(ChatMessageTodo, 'todo', 24);
  vote = one(ChatMessageVote, 'vote', 25);
  messageType = one(ChatMessageType, 'mty', 26);
}

/** A message as the user's own clients hear of it, and as the history returns it. */
export class CarbonCopyChatMessage extends ChatMessage {
  static override className = 'CarbonCopyChatMessage';

  /** By the user, rather than to them. */
  sent = bool('sent', 2);
}

/** How far a message got at its receiver. */
export class ChatMessageMarker extends Message {
  static override className = 'ChatMessageMarker';

  stableId = text('stableId', 2);
  type = one(ChatMessageMarkerType, 'type', 3);
}

/** A part of a message's text that stands for something: a link, a file, a person, code. */
export class ChatMessageEmbed extends Message {
  static override className = 'ChatMessageEmbed';

  /** The fragment is markup and gets no preview. */
  html = bool('h', 2);
  /** The address may be loaded for a preview without asking. */
  trustedUrl = bool('lo', 3);
  /** As it stands in the text. */
  contentFragment = text('cf', 4);
  chatMessageEmbedType = one(ChatMessageEmbedType, 'et', 5);
  /** What the fragment means, such as the id of a stored document. */
  extractedFragment = text('ef', 6);
  url = text('ur', 7);
  shortenedUrl = text('sur', 8);
  fileName = text('fn', 9);
  title = text('ti', 10);
  description = text('de', 11);
  urlMimeType = text('mt', 12);
  thumbUrl = text('tu', 13);
  trustedThumbnailUrl = text('tt', 14);
  trustedPreviewUrl = text('tp', 15);
  previewMimeType = text('pm', 16);
}

export class ChatRoomInvite extends Message {
  static override className = 'ChatRoomInvite';

  inviteType = one(ChatRoomInviteType, 'inviteType', 2);
  chatRoomJid = text('chatRoomJid', 3);
  inviterNick = text('inviterNick', 4);
  inviterOriginalJid = text('inviterOriginalJid', 5);
  password = text('password', 6);
  reason = text('reason', 7);
}

/** An emoji, and everybody who reacted with it. */
export class ChatMessageReaction extends Message {
  static override className = 'ChatMessageReaction';
  static override wireOrder = [2, 3, 4, 5];

  reaction = text('reaction', 2);
  /** The embed that is meant; without one it is the message itself. */
  embedIndex = optionalInt64('embedIndex', 4);
  senderCount = int32('senderCount', 5);
  senders = list(Text, 'senders', 3);
}

/** One reaction of the user; they are always sent as the complete set. */
export class ChatMessageEmbedReaction extends Message {
  static override className = 'ChatMessageEmbedReaction';

  reaction = text('reaction', 2);
  embedIndex = optionalInt64('embedIndex', 3);
}

/** Both fields are empty while the task is open. */
export class ChatMessageTodo extends Message {
  static override className = 'ChatMessageTodo';

  resolvedByJid = text('resolvedByJid', 2);
  resolvedAtTimestamp = optionalInt64('resolvedAtTimestamp', 3);
}

export class ChatMessageVoteOption extends Message {
  static override className = 'ChatMessageVoteOption';
  static override wireOrder = [2, 3, 4];

  text = text('text', 2);
  voteCount = int32('voteCount', 4);
  voterJids = list(Text, 'voterJids', 3);
}

/** A poll as a message carries it. */
export class ChatMessageVote extends Message {
  static override className = 'ChatMessageVote';

  options = list(ChatMessageVoteOption, 'options', 2);
  multiselect = bool('multiselect', 3);
  /** When the poll ends, if it does. */
  timeout = optionalInt64('timeout', 4);
}

export class ChatMessageVoteOptionInit extends Message {
  static override className = 'ChatMessageVoteOptionInit';

  text = text('text', 2);
}

/** A poll as it is made. */
export class ChatMessageVoteInit extends Message {
  static override className = 'ChatMessageVoteInit';

  options = list(ChatMessageVoteOptionInit, 'options', 2);
  multiselect = bool('multiselect', 3);
  /** How long the poll runs, if it ends at all. */
  timeout = optionalInt64('timeout', 4);
}

/** Changes a message that was delivered before: what is set replaces the old value, what is missing stays. */
export class ChatMessageUpdate extends Message {
  static override className = 'ChatMessageUpdate';

  databaseId = text('dbId', 2);
  stableId = text('sId', 3);
  groupChat = bool('g', 4);
  messageMarkers = list(ChatMessageMarker, 'markers', 5);
  chatMessageEmbeds = list(ChatMessageEmbed, 'embeds', 6);
  chatMessageReactions = list(ChatMessageReaction, 're', 7);
  todo = one(ChatMessageTodo, 'todo', 8);
  vote = one(ChatMessageVote, 'vote', 9);
  plainText = text('ptxt', 10);
  lastEdit = optionalInt64('led', 11);
}

export class ChatMessageDeleted extends Message {
  static override className = 'ChatMessageDeleted';

  databaseId = text('databaseId', 2);
  stableId = text('stableId', 3);
  groupChat = bool('groupChat', 4);
}

/** Everything older counts as read. */
export class ChatMessageMarkReadDone extends Message {
  static override className = 'ChatMessageMarkReadDone';

  markReadSinceDate = int64('markReadSinceDate', 2);
}

/** A chat operation failed after the server had taken it. */
export class ChatErrorNotification extends Message {
  static override className = 'ChatErrorNotification';

  timestamp = int64('timestamp', 2);
  /** The message that failed. */
  originalId = text('originalId', 3);
  senderJid = text('senderJid', 4);
  groupChat = bool('groupChat', 5);
  message = text('message', 6);
  advice = text('advice', 7);
}

export class MissedCounters extends Message {
  static override className = 'MissedCounters';

  missedChatCount = optionalInt32('missedChatCount', 2);
}

export class ChatMessageMarkRead extends Message {
  static override className = 'ChatMessageMarkRead';

  sequenceNumber = int64('sequenceNumber', 2);
  jid = text('jid', 3);
  date = int64('date', 4);
}

family(ChatMessage, { 2: CarbonCopyChatMessage });

contents({
  340: ChatMessage,
  341: ChatMessageUpdate,
  342: ChatMessageDeleted,
  343: ChatMessageMarkReadDone,
  344: ChatErrorNotification,
  345: ChatMessageMarkRead,
});
