import type { ChatRoomInfo, ChatRoomRemovedFromRoom } from '#api/messages/chat-rooms';
import type { RoomMemberPresenceUpdate } from '#api/messages/presence';
import { shownName } from '#foundation/contract/formats';
import { JidHelper } from '#foundation/contract/jids';
import type { ChatRoomParticipant, ChatRoomPresence, RoomMemberList } from '../contract/rooms';

export const newRoomPresence = (chatRoomInfo: ChatRoomInfo): ChatRoomPresence => ({
  jid: JidHelper.getBareJidLowerCase(chatRoomInfo.jId),
  name: shownName(chatRoomInfo.name),
  description: chatRoomInfo.description ?? '',
  chatRoomInfo,
  joined: false,
  sendMessageAccess: false,
  onlineUsersCount: 0,
  voiceConferenceParticipantsCount: 0,
  numberOfNotifications: 0,
});

export const withInfo = (room: ChatRoomPresence, chatRoomInfo: ChatRoomInfo): ChatRoomPresence => {
  const { name, description } = newRoomPresence(chatRoomInfo);
  return { ...room, name, description, chatRoomInfo };
};

export const emptyMemberList = (roomJid: string): RoomMemberList => ({
  roomJid,
  onlineUsersCount: 0,
  voiceConferenceParticipantsCount: 0,
  joinedUserPresences: [],
  removedUsers: [],
});

/** Whether the user may write there. */
export function maySendIn({ myNick, myPresence }: RoomMemberList): boolean {
  const { role, affiliation } = myPresence?.presence ?? {};
  const speaks = role === 'Moderator' || role === 'Participant';
  return !!myNick && (speaks || affiliation === 'Admin' || affiliation === 'Owner');
}

/** Of others nobody has heard that they left, as there was no connection. */
export function onlyThose(
  list: RoomMemberList,
  present: readonly RoomMemberPresenceUpdate[],
): RoomMemberList {
  const nicks = new Set(present.map(({ nick }) => nick));
  return {
    ...list,
    joinedUserPresences: list.joinedUserPresences.filter(({ nick }) => nicks.has(nick)),
  };
}

/** Whoever is offline stays a member, as rooms keep their people. */
export function withMembers(
  list: RoomMemberList,
  updates: readonly RoomMemberPresenceUpdate[],
  ownJid: string | undefined,
  now: number,
): RoomMemberList {
  const members = new Map(list.joinedUserPresences.map((member) => [member.nick, member]));
  let { myNick, myPresence } = list;
  for (const presence of updates) {
    const { nick = '', originalChatId } = presence;
    const enterTimestamp = members.get(nick)?.enterTimestamp ?? now;
    const member = { roomJid: list.roomJid, nick, originalUserJid: originalChatId, enterTimestamp, presence };
    members.set(nick, member);
    if (JidHelper.bareJidEquals(originalChatId, ownJid)) [myNick, myPresence] = [nick, member];
  }
  const isBack = ({ nick, leaveTimestamp }: ChatRoomParticipant) =>
    leaveTimestamp >= now && updates.some((update) => (update.nick ?? '') === nick);
  return counted({
    ...list,
    joinedUserPresences: [...members.values()],
    removedUsers: list.removedUsers.filter((gone) => !isBack(gone)),
    myNick,
    myPresence,
  });
}

export function withoutMember(
  list: RoomMemberList,
  removal: ChatRoomRemovedFromRoom,
  ownJid: string | undefined,
  now: number,
): RoomMemberList {
  const nick = JidHelper.getRessource(removal.removedJid);
  const known = list.joinedUserPresences.find((member) => member.nick === nick);
  const { removedOriginalJid, removedByJid, removedByOriginalJid, reason, reasonMsg } = removal;
  const gone = {
    roomJid: list.roomJid,
    nick,
    removedByJid,
    removedByOriginalJid,
    reason,
    reasonMsg,
    originalUserJid: removedOriginalJid,
    enterTimestamp: known?.enterTimestamp ?? 0,
    leaveTimestamp: now,
  };
  const isMe = JidHelper.bareJidEquals(removedOriginalJid, ownJid);
  return counted({
    ...list,
    joinedUserPresences: list.joinedUserPresences.filter((member) => member !== known),
    removedUsers: [...list.removedUsers, gone],
    ...(isMe && { myNick: undefined, myPresence: undefined }),
  });
}

const counted = (list: RoomMemberList): RoomMemberList => ({
  ...list,
  onlineUsersCount: list.joinedUserPresences.filter(({ presence }) => presence.status?.online).length,
});

export const searchFieldValues = ({ name, description, jid, chatRoomInfo }: ChatRoomPresence): string[] =>
  [name, description, jid, chatRoomInfo.subject ?? ''].filter(Boolean);
