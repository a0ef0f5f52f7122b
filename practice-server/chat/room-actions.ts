/*
 * Carries out what users ask of chat rooms: entering and leaving, creating and changing, inviting,
 * and granting or taking rights. A handler looks up the room, throws a Refusal if the user may not
 * do this, changes the shared Room object in place and then tells those concerned. Since
 * describeRoom and isSeenBy read the current state, whatever is needed from before a change has to
 * be collected before it. What a room looks like differs by viewer, so list updates are built for
 * one address at a time.
 */
import { ChatRoomInvite } from '#api/messages/chat-messages';
import {
  ChatRoomAdminInfo,
  ChatRoomAffiliationRoleChange,
  ChatRoomConfigChange,
  ChatRoomCreatedResponse,
  ChatRoomInfo,
  ChatRoomListUpdate,
  ChatRoomRemovedFromRoom,
  ChatRoomUserConfigChange,
  type RemovedReason,
} from '#api/messages/chat-rooms';
import type {
  ChatJoinRoomContent,
  ChatLeaveRoomContent,
  ChatRoomPrivilegeChangeRequestContent,
  ChatSendChatRoomCreateQueryContent,
  ChatSendChatRoomDeleteQueryContent,
  ChatSendChatRoomSubjectQueryContent,
  ChatSendChatRoomUpdateQueryContent,
  ChatSendDeclineQueryContent,
  ChatSendInvitationQueryContent,
} from '#api/messages/chat-sending';
import { PresenceUpdateList } from '#api/messages/presence';
import { Refusal } from '../queries/exchange';
import type { Chat } from './chat';
import { post } from './messages';
import {
  describeMember,
  describeRoom,
  isAdmin,
  isBanned,
  isSeenBy,
  mayJoin,
  mayWrite,
  type Room,
  withPicture,
} from './rooms';
import { bareJid, type ChatUser } from './users';

/**
 * Joining again is no error: a member skips the password, may set new wishes and gets the list of
 * members once more.
 */
export function joinRoom(chat: Chat, user: ChatUser, content: ChatJoinRoomContent): void {
  const room = chat.rooms.get(content.chatroomJid);
  const { jid } = user;
  if (!room) throw new Refusal('NOT_FOUND', 'Room unavailable');
  if (!mayJoin(room, jid))
    throw new Refusal('ACCESS_DENIED', isBanned(room, jid) ? 'User is banned' : 'Registration required');
  if (!room.members.has(jid)) {
    const { password } = room.admin ?? {};
    // An invitation doesn't replace the password. As the check comes first, a wrong one leaves the
    // invitation in place for another try.
    if (password && content.password !== password) throw new Refusal('ACCESS_DENIED', 'Password required');
    room.invited.delete(jid);
    room.members.add(jid);
    tellRoom(chat, room, [jid]);
  }
  const { notificationStyle, notificationFlags } = content;
  if (notificationStyle || notificationFlags) {
    // The new wish replaces the old one as a whole: sending only a style also clears the flags
    // stored earlier.
    const wish = ChatRoomUserConfigChange.of({ chatRoomJid: room.jid, notificationStyle, notificationFlags });
    room.wishes.set(jid, wish);
    chat.tell(jid, wish);
  }
  const members = chat
    .membersOf(room)
    .map((member) => describeMember(room, member, chat.statusOf(member.jid)));
  // The one who joins gets the entries of all members, the others just the entry of the newcomer.
  // For a fifth member that is five entries for them and one for each of the other four.
  const own = members.filter(({ originalChatId }) => originalChatId === jid);
  for (const member of room.members) {
    const roomMemberPresenceUpdates = member === jid ? members : own;
    chat.tell(member, PresenceUpdateList.of({ roomMemberPresenceUpdates }));
  }
}

/** Whoever hasn't heard that they are out asks again. */
export function leaveRoom(chat: Chat, { jid }: ChatUser, { chatroomJid }: ChatLeaveRoomContent): void {
  const room = chat.rooms.get(chatroomJid);
  if (room?.members.has(jid)) removeMember(chat, room, jid, 'Left');
}

export function createRoom(
  chat: Chat,
  user: ChatUser,
  { chatRoomJid: jId, chatRoomName: name, chatRoomInfo }: ChatSendChatRoomCreateQueryContent,
): ChatRoomCreatedResponse {
  // What chatRoomInfo says wins over the separate fields, which only fill gaps.
  const wanted = { jId: chatRoomInfo?.jId ?? jId, name: chatRoomInfo?.name ?? name };
  const room = chat.rooms.create(user.jid, ChatRoomInfo.of({ ...chatRoomInfo, ...wanted }));
  tellRoom(chat, room);
  // The address is read from the room because it can differ from the one asked for: if that is
  // taken while four rooms exist, create puts -4 before the @.
  return ChatRoomCreatedResponse.of({ chatRoomJid: room.jid, chatRoomName: room.info.name });
}

export function deleteRoom(
  chat: Chat,
  user: ChatUser,
  { chatRoomJid }: ChatSendChatRoomDeleteQueryContent,
): void {
  removeRoom(chat, findOwnRoom(chat, user, chatRoomJid), user);
}

export function removeRoom(chat: Chat, room: Room, by?: ChatUser): void {
  // Taken while the members are still inside. Afterwards isSeenBy would miss those who saw the
  // room only because they belonged to it.
  const viewers = viewersOf(chat, room);
  // Those still inside hear of each removal, so of three members the first hears of one, the
  // second of two and the last of three.
  for (const member of [...room.members]) removeMember(chat, room, member, 'RoomRemoved', by);
  chat.rooms.remove(room);
  // Has to come last: removeMember sends the room once more to a former member who may still see
  // it, and that would put it back on their list.
  hideRoom(chat, room, viewers);
}

export function changeSubject(
  chat: Chat,
  user: ChatUser,
  { chatRoomJid, newSubject: subject }: ChatSendChatRoomSubjectQueryContent,
): void {
  const room = findRoom(chat, user, chatRoomJid);
  // Posted before the subject is stored, so if post throws, the room keeps its old subject.
  post(chat, user, { receiverUri: room.jid, groupChat: true, subject });
  room.info = ChatRoomInfo.of({ ...room.info, subject });
  tellRoom(chat, room);
}

export function updateRoom(
  chat: Chat,
  user: ChatUser,
  { chatRoomJid, chatRoomInfo }: ChatSendChatRoomUpdateQueryContent,
): void {
  const room = findOwnRoom(chat, user, chatRoomJid);
  // Each member is later told the old and the new configuration as they themselves see it, so the
  // old views must be made before anything changes.
  const before = new Map([...room.members].map((member) => [member, describeRoom(room, member)]));
  const viewers = viewersOf(chat, room);
  // The rules are split off because info goes to every viewer, while describeRoom adds adminInfo
  // for administrators only. Without new rules the old ones stay.
  const { adminInfo, ...info } = chatRoomInfo ?? new ChatRoomInfo();
  room.info = withPicture(ChatRoomInfo.of({ ...info, jId: room.jid }));
  room.admin = adminInfo ?? room.admin;
  tellRoom(chat, room);
  const isHidden = (viewer: string) => !isSeenBy(room, viewer);
  // tellRoom has reached those who see the room under the new rules; this takes it from those who
  // saw it only under the old ones.
  hideRoom(chat, room, viewers.filter(isHidden));
  for (const [member, oldConfig] of before) {
    const newConfig = describeRoom(room, member);
    chat.tell(member, ChatRoomConfigChange.of({ chatRoomJid: room.jid, oldConfig, newConfig }));
  }
  // Who may write has changed with the rules.
  for (const member of chat.membersOf(room)) chat.setStatus(member, chat.statusOf(member.jid));
}

export function invite(
  chat: Chat,
  user: ChatUser,
  { chatRoomJid, inviteReceiverJid: receiverUri, reason }: ChatSendInvitationQueryContent,
): void {
  const room = findRoom(chat, user, chatRoomJid);
  const invited = bareJid(receiverUri);
  // Whoever was to stay out is let in again only by those who can decide that.
  if (isBanned(room, invited)) {
    // Called only for its check: it throws unless the user is an administrator, and the ban then
    // stays.
    findOwnRoom(chat, user, chatRoomJid);
    setBanned(room, invited, false);
  }
  // Being listed here is what lets mayJoin pass in a room that is otherwise closed. It happens
  // before the message goes out, so the invitation already holds when it arrives.
  room.invited.add(invited);
  const inviter = { inviterNick: user.name, inviterOriginalJid: user.jid };
  const chatRoomInvite = ChatRoomInvite.of({
    ...inviter,
    inviteType: 'RoomInvite',
    chatRoomJid: room.jid,
    reason,
  });
  post(chat, user, { receiverUri, chatRoomInvite });
}

export function decline(
  chat: Chat,
  user: ChatUser,
  { chatRoomJid, originalInviteSenderJid: receiverUri, reason }: ChatSendDeclineQueryContent,
): void {
  // The delete is also the test: it yields false for somebody not invited, so declining twice is
  // refused, as is an unknown room.
  if (!chat.rooms.get(chatRoomJid)?.invited.delete(user.jid)) {
    throw new Refusal('NOT_FOUND', 'There is no such invitation.');
  }
  post(chat, user, {
    receiverUri,
    chatRoomInvite: ChatRoomInvite.of({ inviteType: 'Decline', chatRoomJid, reason }),
  });
}

/** Appoints administrators, lets members do more or less, and removes them for a while or for good. */
export function changePrivilege(
  chat: Chat,
  user: ChatUser,
  { chatRoomJid, affectedUserJid, targetAffiliation, targetRole }: ChatRoomPrivilegeChangeRequestContent,
): void {
  const room = findRoom(chat, user, chatRoomJid);
  const affected = chat.users.get(bareJid(affectedUserJid));
  if (!affected || !room.members.has(affected.jid)) throw new Refusal('NOT_FOUND', 'Who is meant?');
  // Moderators may act on ordinary members, for example remove one for a while. Banning,
  // appointing administrators and anything that affects an administrator is left to
  // administrators.
  const isForAdmins =
    targetAffiliation === 'Admin' || targetAffiliation === 'Outcast' || isAdmin(room, affected.jid);
  const moderates = !isForAdmins && room.roles.get(user.jid) === 'Moderator';
  if (!moderates) findOwnRoom(chat, user, chatRoomJid);
  if (targetAffiliation === 'None' || targetAffiliation === 'Outcast') {
    // The ban is set before the removal, so that removeMember finds a room that a banned user no
    // longer sees and hides it from them.
    if (targetAffiliation === 'Outcast') setBanned(room, affected.jid, true);
    removeMember(chat, room, affected.jid, targetAffiliation === 'None' ? 'Kicked' : 'Banned', user);
    return;
  }
  // A function, since it is needed twice: before and after the rights change, to report both
  // states.
  const describe = () => describeMember(room, affected, chat.statusOf(affected.jid));
  const { affiliation: oldAffiliation, role: oldRole } = describe();
  // Old rights go first. So an administrator who is made a member loses that rank, and one
  // appointed again isn't listed twice.
  dropRights(room, affected.jid);
  if (targetAffiliation === 'Admin') {
    const adminUsers = [...(room.admin?.adminUsers ?? []), affected.jid];
    room.admin = ChatRoomAdminInfo.of({ ...room.admin, adminUsers });
  } else if (targetRole) room.roles.set(affected.jid, targetRole);
  const { affiliation: newAffiliation, role: newRole } = describe();
  const change = ChatRoomAffiliationRoleChange.of({
    chatRoomJid: room.jid,
    updatedJid: `${room.jid}/${affected.name}`,
    updatedOriginalJid: affected.jid,
    oldAffiliation,
    newAffiliation,
    oldRole,
    newRole,
  });
  for (const member of room.members) chat.tell(member, change);
  tellRoom(chat, room, [affected.jid]);
}

/**
 * The owner remains an administrator even so, as isAdmin compares with room.owner. A room without
 * rules stays without them.
 */
function dropRights(room: Room, member: string): void {
  const adminUsers = room.admin?.adminUsers?.filter((jid) => jid !== member);
  room.admin = room.admin && ChatRoomAdminInfo.of({ ...room.admin, adminUsers });
  room.roles.delete(member);
}

/**
 * Filtering before adding keeps an address from being listed twice. Without room.admin there is no
 * place for a ban, and nothing is stored.
 */
function setBanned(room: Room, user: string, isBanned: boolean): void {
  const others = room.admin?.bannedUsers?.filter((jid) => jid !== user) ?? [];
  const bannedUsers = isBanned ? [...others, user] : others;
  room.admin = room.admin && ChatRoomAdminInfo.of({ ...room.admin, bannedUsers });
}

export function removeMember(
  chat: Chat,
  room: Room,
  member: string,
  reason: RemovedReason,
  by?: ChatUser,
): void {
  const { jid } = room;
  const nickOf = (user: ChatUser | undefined) => user && `${jid}/${user.name}`;
  const removal = ChatRoomRemovedFromRoom.of({
    chatRoomJid: jid,
    removedJid: nickOf(chat.users.get(member)),
    removedOriginalJid: member,
    removedByJid: nickOf(by),
    removedByOriginalJid: by?.jid,
    reason,
  });
  // Runs before the member is deleted, so the one who goes hears of it too.
  for (const other of room.members) chat.tell(other, removal);
  // Who may only read doesn't write after coming back.
  if (mayWrite(room, member)) dropRights(room, member);
  // Only after the check above: mayWrite is false for anybody outside, so deleting earlier would
  // let old rights survive. The choice below, in turn, needs the member gone.
  room.members.delete(member);
  room.guests.delete(member);
  room.invited.delete(member);
  if (isSeenBy(room, member)) tellRoom(chat, room, [member]);
  else hideRoom(chat, room, [member]);
}

/**
 * Goes through all users, not just members, because a room may be visible to people who haven't
 * joined.
 */
const viewersOf = (chat: Chat, room: Room) => [...chat.users.keys()].filter((user) => isSeenBy(room, user));

/** The room as it is now, as each of them sees it. */
export function tellRoom(chat: Chat, room: Room, viewers: Iterable<string> = viewersOf(chat, room)): void {
  for (const viewer of viewers) {
    chat.tell(viewer, ChatRoomListUpdate.of({ addedUpdated: [describeRoom(room, viewer)] }));
  }
}

function hideRoom(chat: Chat, room: Room, viewers: Iterable<string>): void {
  for (const viewer of viewers)
    chat.tell(viewer, ChatRoomListUpdate.of({ removed: [describeRoom(room, viewer)] }));
}

/**
 * A missing room and one the user isn't in give the same refusal, so the answer doesn't reveal
 * which it was.
 */
function findRoom(chat: Chat, user: ChatUser, jid: string | undefined): Room {
  const room = chat.rooms.get(jid);
  if (!room?.members.has(user.jid)) throw new Refusal('NOT_FOUND', 'There is no such room.');
  return room;
}

/** Whoever owns it also decides about it from outside. */
function findOwnRoom(chat: Chat, user: ChatUser, jid: string | undefined): Room {
  const room = chat.rooms.get(jid);
  if (!room || !isAdmin(room, user.jid)) throw new Refusal('ACCESS_DENIED', 'This room belongs to others.');
  return room;
}
