/**
 * Who is reachable, and who they are: the user's chat contact list, the presence of people and room members,
 * and their business cards.
 */
import {
  bool,
  contents,
  enumeration,
  int64,
  list,
  type MemberOf,
  Message,
  OptionalInt64,
  one,
  optionalInt64,
  Text,
  text,
} from '../codec/fields';

export type Gender = MemberOf<typeof Gender>;
export const Gender = enumeration('Gender', ['Unspecified', 'Male', 'Female']);

export type PresenceStatusType = MemberOf<typeof PresenceStatusType>;
export const PresenceStatusType = enumeration('PresenceStatusType', ['Online', 'Dnd', 'Away', 'OnThePhone']);

export type SubscriptionState = MemberOf<typeof SubscriptionState>;
export const SubscriptionState = enumeration('SubscriptionState', ['None', 'To', 'From', 'Both']);

export type VcardPersonUserType = MemberOf<typeof VcardPersonUserType>;
export const VcardPersonUserType = enumeration('VcardPersonUserType', [
  'NoUser',
  'UnpersonalizedUser',
  'BannedUser',
  'User',
]);

/** What somebody is to a room for good; `Outcast` is banned. */
export type ChatRoomAffiliation = MemberOf<typeof ChatRoomAffiliation>;
export const ChatRoomAffiliation = enumeration('ChatRoomAffiliation', [
  'None',
  'Owner',
  'Admin',
  'Member',
  'Outcast',
]);

/** What somebody may do in a room while they are there; a `Visitor` only reads. */
export type ChatRoomRole = MemberOf<typeof ChatRoomRole>;
export const ChatRoomRole = enumeration('ChatRoomRole', ['None', 'Visitor', 'Participant', 'Moderator']);

/**
 * Whoever is not `online` is offline whatever the status says; without a status they are plainly available.
 */
export class PresencePresenceStatus extends Message {
  static override className = 'PresencePresenceStatus';

  online = bool('online', 2);
  status = one(PresenceStatusType, 'status', 3);
  message = text('message', 4);
}

export class ContactListItem extends Message {
  static override className = 'ContactListItem';

  /** The chat address; the key of the entry. */
  jid = text('jid', 2);
  personId = int64('personId', 3);
  visible = bool('v', 4, true);
  subscriptionState = one(SubscriptionState, 's', 5, 'Both');
  /** The user's invitation waits for an answer. */
  pendingOut = bool('po', 6);
  /** The contact's invitation waits for the user. */
  pendingIn = bool('pi', 7);
  preapproved = bool('pa', 8);
  groups = list(Text, 'gr', 9);
  name = text('name', 10);
}

/** A change of the contact list, or the whole list in `added` when it is `full`. */
export class ContactList extends Message {
  static override className = 'ContactList';
  static override wireOrder = [4, 2, 5, 3, 6];

  added = list(ContactListItem, 'added', 2);
  changed = list(ContactListItem, 'changed', 3);
  removed = list(ContactListItem, 'removed', 4);
  version = text('version', 5);
  full = bool('full', 6);
}

export class PresenceUpdate extends Message {
  static override className = 'PresenceUpdate';
  static override wireOrder = [2, 3, 4, 5, 6, 7];

  /** The chat address of the person. */
  chatId = text('chatId', 2);
  personId = int64('personId', 3);
  name = text('name', 4);
  /** The sessions of the person, for administrators. */
  sessionDebug = list(Text, 'sessionDebug', 5);
  presenceDebug = text('presenceDebug', 7);
  status = one(PresencePresenceStatus, 'status', 6);
}

export class RoomMemberPresenceUpdate extends Message {
  static override className = 'RoomMemberPresenceUpdate';

  roomChatId = text('roomChatId', 2);
  nick = text('nick', 3);
  affiliation = one(ChatRoomAffiliation, 'affiliation', 4);
  role = one(ChatRoomRole, 'role', 5);
  status = one(PresencePresenceStatus, 'status', 6);
  /** The member's own address, where the room shows it. */
  originalChatId = text('originalChatId', 7);
  originalPersonId = int64('originalPersonId', 8);
}

export class PresenceUpdateList extends Message {
  static override className = 'PresenceUpdateList';

  presenceUpdates = list(PresenceUpdate, 'presenceUpdates', 2);
  roomMemberPresenceUpdates = list(RoomMemberPresenceUpdate, 'roomMemberPresenceUpdates', 3);
}

export class VcardAddress extends Message {
  static override className = 'VcardAddress';

  additional = text('ad', 2);
  streetAndNumber = text('sn', 3);
  postalCode = text('pc', 4);
  location = text('loc', 5);
  country = text('cntry', 6);
  website = text('ws', 7);
  phoneInternal = text('pi', 8);
  phone1 = text('p1', 9);
  phone2 = text('p2', 10);
  denotationPhone2 = text('dp2', 11);
  phone3 = text('p3', 12);
  denotationPhone3 = text('dp3', 13);
  phonePrivate = text('pp', 14);
  mobile1 = text('m1', 15);
  mobile2 = text('m2', 16);
  denotationMobile2 = text('dm2', 17);
  mobilePrivate = text('mp', 18);
  fax = text('f', 19);
  email = text('em', 20);
}

/** The business card of a chat user. */
export class VcardPerson extends Message {
  static override className = 'VcardPerson';

  jid = text('jid', 2);
  personId = int64('pid', 3);
  vcardPersonUserType = one(VcardPersonUserType, 'u', 4);
  gender = one(Gender, 'g', 5);
  fullDisplay = text('fd', 6);
  firstName = text('fn', 7);
  lastName = text('ln', 8);
  title = text('tt', 9);
  nickName = text('n', 10);
  companyName = text('cn', 11);
  position = text('po', 12);
  func = text('func', 13);
  divisions = text('d', 14);
  personAddress = one(VcardAddress, 'pa', 15);
  companyAddress = one(VcardAddress, 'ca', 16);
  imageUrl = text('iu', 17);
  /** The server spells it so. */
  imageAttachementId = int64('aid', 18);
  imageDataBase64 = text('b64', 19);
  imageDataMimeType = text('mt', 20);
  superiorId = optionalInt64('sid', 21);
  groupIds = list(OptionalInt64, 'gids', 22);
  /** Sent along with the next request, so that an unchanged card need not come again. */
  version = text('v', 23);
}

export class VcardList extends Message {
  static override className = 'VcardList';

  vcards = list(VcardPerson, 'vcards', 2);
}

export class GuestChatSubscribeQueryContent extends Message {
  static override className = 'GuestChatSubscribeQueryContent';

  id = text('id', 2);
  nick = text('nick', 3);
}

contents({
  380: ContactList,
  381: PresenceUpdateList,
  382: VcardList,
  383: GuestChatSubscribeQueryContent,
  384: PresenceUpdate,
});
