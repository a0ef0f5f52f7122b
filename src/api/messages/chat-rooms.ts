/** Chat rooms, what happens in them, the subscription that brings all chat traffic, and places for files. */
import {
  bool,
  contents,
  enumeration,
  int32,
  int64,
  list,
  type MemberOf,
  Message,
  map,
  OptionalInt64,
  one,
  optionalInt64,
  Text,
  text,
} from '../codec/fields';
import { ChatRoomAffiliation, ChatRoomRole, PresencePresenceStatus } from './presence';

export type ChatRoomAccess = MemberOf<typeof ChatRoomAccess>;
export const ChatRoomAccess = enumeration('ChatRoomAccess', [
  'Internal',
  'UsersWithVoice',
  'Admins',
  'Anyone',
  'Moderators',
  'Members',
  'Owners',
]);

export type RemovedReason = MemberOf<typeof RemovedReason>;
export const RemovedReason = enumeration('RemovedReason', [
  'Kicked',
  'Banned',
  'ConfigChange',
  'RoomRemoved',
  'Left',
  'ServiceShutdown',
]);

export type ChatRoomNotificationStyle = MemberOf<typeof ChatRoomNotificationStyle>;
export const ChatRoomNotificationStyle = enumeration('ChatRoomNotificationStyle', [
  'None',
  'Mentions',
  'All',
]);

/** What the phone's system lets the app do at the moment. */
export type ChatSessionSuspensionStatus = MemberOf<typeof ChatSessionSuspensionStatus>;
export const ChatSessionSuspensionStatus = enumeration('ChatSessionSuspensionStatus', [
  'Foreground',
  'Background',
  'BackgroundCall',
  'Suspended',
  'Terminated',
]);

/** A room as the user sees it: the flags named `…Access` say what this user may do. */
export class ChatRoomInfo extends Message {
  static override className = 'ChatRoomInfo';

  chatRoomDbId = int64('chatRoomDbId', 2);
  jId = text('jid', 3);
  /** A room of another server. */
  remote = bool('rem', 4);
  name = text('n', 5);
  categories = list(Text, 'ca', 6);
  description = text('d', 7);
  subject = text('s', 8);
  locale = text('lo', 9);
  avatarAttachmentId = optionalInt64('aid', 10);
  /** A stored document that is to become the picture of the room. */
  changeAvatarDocumentId = optionalInt64('caid', 11);
  temporary = bool('temp', 12);
  maxUsers = int32('mu', 13);
  locked = bool('lock', 14);
  ownerUsers = list(Text, 'ow', 15);
  joinAccess = bool('aj', 16);
  inviteAccess = bool('ai', 17);
  participantListAccess = bool('apl', 18);
  participantJidAccess = bool('apj', 19);
  presenceAccess = bool('ap', 20);
  subjectChangeAccess = bool('acs', 21);
  historyAccess = bool('ah', 22);
  historyDeleteAccess = bool('ad', 23);
  privateMessageAccess = bool('apm', 24);
  roundRobin = bool('rr', 25);
  adminAccess = bool('aa', 26);
  adminInfo = one(ChatRoomAdminInfo, 'admin', 27);
  /** Set when one can call the room. */
  voiceConference = text('vc', 28);
}

/** The rules of a room: each `…Access` names those who may. */
export class ChatRoomAdminInfo extends Message {
  static override className = 'ChatRoomAdminInfo';

  password = text('password', 2);
  visibilityAccess = one(ChatRoomAccess, 'visibilityAccess', 3);
  voiceAccess = one(ChatRoomAccess, 'voiceAccess', 4);
  voiceUsers = list(Text, 'voiceUsers', 5);
  voiceRevokedUsers = list(Text, 'voiceRevokedUsers', 6);
  inviteAccess = one(ChatRoomAccess, 'inviteAccess', 7);
  participantListAccess = one(ChatRoomAccess, 'participantListAccess', 8);
  participantJidAccess = one(ChatRoomAccess, 'participantJidAccess', 9);
  presenceAccess = one(ChatRoomAccess, 'presenceAccess', 10);
  subjectChangeAccess = one(ChatRoomAccess, 'subjectChangeAccess', 11);
  historyAccess = one(ChatRoomAccess, 'historyAccess', 12);
  /** Participants from outside get the history too. */
  historyForExternal = bool('historyForExternal', 13);
  joinAccess = one(ChatRoomAccess, 'joinAccess', 14);
  roundRobin = bool('roundRobin', 15);
  logging = bool('logging', 16);
  privateMessageAccess = one(ChatRoomAccess, 'privateMessageAccess', 17);
  memberUsers = list(Text, 'memberUsers', 18);
  adminUsers = list(Text, 'adminUsers', 19);
  moderatorUsers = list(Text, 'moderatorUsers', 20);
  ownerUsers = list(Text, 'ownerUsers', 21);
  bannedUsers = list(Text, 'bannedUsers', 22);
  memberGroupIds = list(OptionalInt64, 'memberGroupIds', 23);
  moderatorGroupIds = list(OptionalInt64, 'moderatorGroupIds', 24);
  adminGroupIds = list(OptionalInt64, 'adminGroupIds', 25);
  reservedNicks = map(Text, 'reservedNicks', 26);
  conferenceRoomId = optionalInt64('conferenceRoomId', 27);
}

/** When present, they count in place of the older `ChatRoomNotificationStyle`. */
export class ChatRoomNotificationFlags extends Message {
  static override className = 'ChatRoomNotificationFlags';

  notifyOnMention = bool('notifyOnMention', 2);
  notifyOnAll = bool('notifyOnAll', 3);
  notifyOnReactToOwn = bool('notifyOnReactToOwn', 4);
  notifyOnReactToAll = bool('notifyOnReactToAll', 5);
}

export class ChatRoomAffiliationRoleChange extends Message {
  static override className = 'ChatRoomAffiliationRoleChange';

  chatRoomJid = text('room', 2);
  /** The address within the room, behind which `updatedOriginalJid` is the member's own. */
  updatedJid = text('updatedJid', 3);
  updatedOriginalJid = text('updatedOriginalJid', 4);
  oldAffiliation = one(ChatRoomAffiliation, 'oldAffiliation', 5);
  newAffiliation = one(ChatRoomAffiliation, 'newAffiliation', 6);
  oldRole = one(ChatRoomRole, 'oldRole', 7);
  newRole = one(ChatRoomRole, 'newRole', 8);
}

export class ChatRoomConfigChange extends Message {
  static override className = 'ChatRoomConfigChange';

  chatRoomJid = text('chatRoomJid', 2);
  oldConfig = one(ChatRoomInfo, 'oldConfig', 3);
  newConfig = one(ChatRoomInfo, 'newConfig', 4);
}

export class ChatRoomCreatedResponse extends Message {
  static override className = 'ChatRoomCreatedResponse';

  chatRoomJid = text('chatRoomJid', 2);
  chatRoomName = text('chatRoomName', 3);
}

/** Removed rooms go first, so a room in both lists stays. */
export class ChatRoomListUpdate extends Message {
  static override className = 'ChatRoomListUpdate';

  addedUpdated = list(ChatRoomInfo, 'addedUpdated', 2);
  removed = list(ChatRoomInfo, 'removed', 3);
}

export class ChatRoomRemovedFromRoom extends Message {
  static override className = 'ChatRoomRemovedFromRoom';

  chatRoomJid = text('room', 2);
  removedJid = text('removedJid', 3);
  removedOriginalJid = text('removedOriginalJid', 4);
  removedByJid = text('removedByJid', 5);
  removedByOriginalJid = text('removedByOriginalJid', 6);
  reason = one(RemovedReason, 'reason', 7);
  reasonMsg = text('reasonMsg', 8);
}

/** The complete list. */
export class ChatRoomRequestRemoteRoomsResponse extends Message {
  static override className = 'ChatRoomRequestRemoteRoomsResponse';

  rooms = list(ChatRoomInfo, 'rooms', 2);
}

/** How the user wants to hear of one room. */
export class ChatRoomUserConfigChange extends Message {
  static override className = 'ChatRoomUserConfigChange';

  chatRoomJid = text('chatRoomJid', 2);
  notificationStyle = one(ChatRoomNotificationStyle, 'notificationStyle', 3);
  notificationFlags = one(ChatRoomNotificationFlags, 'notificationFlags', 4);
}

/** What the subscription is to bring, and what the client already has. */
export class ChatSubscribeQueryContent extends Message {
  static override className = 'ChatSubscribeQueryContent';
  static override tag = { t: 'ChatSubscribe' };

  id = text('id', 2);
  filterJids = list(Text, 'filterJids', 3);
  presence = one(PresencePresenceStatus, 'presence', 4);
  subscribeForPresence = bool('subscribeForPresence', 5);
  onlineMessages = bool('onlineMessages', 6);
  offlineMessages = bool('offlineMessages', 7);
  contactList = bool('contactList', 8);
  subscribeForVcards = bool('subscribeForVcards', 9);
  requestContactListVcards = bool('requestContactListVcards', 10);
  subscribeForChatRooms = bool('subscribeForChatRooms', 11);
  autojoinChatRooms = bool('autojoinChatRooms', 12);
  /** Lets the server send only the changes since. */
  knownContactListVersion = text('cv', 13);
  subscribeForDeletedMessages = bool('sd', 14);
  subscribeForReactionsAddedMessages = bool('sra', 15);
  subscribeForReactionsRemovedMessages = bool('srr', 16);
  subscribeForChatRoomUserConfigChange = bool('sruc', 17);
  preferVcardImageData = bool('pid', 18);
  requestRecentMessagesAfterDate = optionalInt64('rra', 19);
  /** The last read position that arrived. */
  lastReceivedMarkReadSequence = optionalInt64('sm', 20);
  devicePushToken = text('pt', 21);
  chatSessionSuspensionStatus = one(ChatSessionSuspensionStatus, 'su', 22);
}

/** Follows on the open subscription. */
export class ChatSubscribeAdditionalContent extends Message {
  static override className = 'ChatSubscribeAdditionalContent';

  knownVcardVersionByJid = map(Text, 'knownVcardVersionByJid', 2);
}

export class ChatSubscribeResponse extends Message {
  static override className = 'ChatSubscribeResponse';

  /** Names the chat session; everything that is sent carries it. */
  loginId = text('loginId', 2);
  bareJid = text('bareJid', 3);
  personId = int64('personId', 4);
  todoSupported = bool('todoSupported', 5);
}

/** Asks for a place to upload one file to. */
export class ChatUploadSlotRequest extends Message {
  static override className = 'ChatUploadSlotRequest';

  filename = text('filename', 2);
  size = optionalInt64('size', 3);
  contentType = text('contentType', 4);
}

export class ChatUploadSlotResponse extends Message {
  static override className = 'ChatUploadSlotResponse';

  uploadId = text('uploadId', 2);
  /** Whoever has it can fetch the file, so logs must not show it. */
  key = text('key', 3);
  downloadUrl = text('downloadUrl', 4);
  uploadUrl = text('uploadUrl', 5);
}

/** Gives the place back, such as after a cancelled upload. */
export class ChatUploadSlotDeleteRequest extends Message {
  static override className = 'ChatUploadSlotDeleteRequest';

  uploadId = text('uploadId', 2);
  key = text('key', 3);
}

contents({
  420: ChatRoomInfo,
  421: ChatRoomAdminInfo,
  422: ChatRoomAffiliationRoleChange,
  423: ChatRoomConfigChange,
  424: ChatRoomCreatedResponse,
  425: ChatRoomListUpdate,
  426: ChatRoomRemovedFromRoom,
  427: ChatRoomRequestRemoteRoomsResponse,
  428: ChatRoomUserConfigChange,
  429: ChatSubscribeQueryContent,
  430: ChatSubscribeAdditionalContent,
  431: ChatSubscribeResponse,
  432: ChatUploadSlotRequest,
  433: ChatUploadSlotResponse,
  434: ChatUploadSlotDeleteRequest,
});
