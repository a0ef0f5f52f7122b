import {
  type ChatRoomAccess,
  type ChatRoomAdminInfo,
  ChatRoomInfo,
  type ChatRoomUserConfigChange,
} from '#api/messages/chat-rooms';
import {
  type ChatRoomRole,
  type PresencePresenceStatus,
  RoomMemberPresenceUpdate,
} from '#api/messages/presence';
import { JidHelper } from '#foundation/contract/jids';
import { bareJid, type ChatUser, roomDomain } from './users';

export interface Room {
  readonly jid: string;
  /** What everybody sees of it, without what the viewer may do. */
  info: ChatRoomInfo;
  /** The rules of its owner. The room of a conference has none: it is there for those who talk. */
  admin?: ChatRoomAdminInfo;
  readonly owner: string;
  /** Who belongs to it, by their address. */
  readonly members: Set<string>;
  /** Those who are there for a conference, and since when they may read. */
  readonly guests: Map<string, number>;
  /** Of those who may not simply write. */
  readonly roles: Map<string, ChatRoomRole>;
  readonly invited: Set<string>;
  /** How each member wants to hear of it. */
  readonly wishes: Map<string, ChatRoomUserConfigChange>;
}

/** Everybody here is a colleague. */
const isForAll = (access: ChatRoomAccess | undefined) => access === 'Internal' || access === 'Anyone';

/** Whoever owns a room can always come back. */
const isOpenTo = (room: Room, access: 'joinAccess' | 'visibilityAccess', user: string) =>
  !!room.admin && (room.owner === user || (isForAll(room.admin[access]) && !isBanned(room, user)));

export const isBanned = ({ admin }: Room, user: string) => !!admin?.bannedUsers?.includes(user);

export const isSeenBy = (room: Room, user: string) =>
  room.members.has(user) || isOpenTo(room, 'visibilityAccess', user);

export const mayJoin = (room: Room, user: string) =>
  room.members.has(user) || room.invited.has(user) || isOpenTo(room, 'joinAccess', user);

const roleOf = (room: Room, user: string): ChatRoomRole =>
  isAdmin(room, user)
    ? 'Moderator'
    : (room.roles.get(user) ?? (may(room, 'voiceAccess', user) ? 'Participant' : 'Visitor'));

export const mayWrite = (room: Room, user: string) =>
  room.members.has(user) && roleOf(room, user) !== 'Visitor';

/** Whether the rules of a room let somebody do this who is in it. */
function may(
  room: Room,
  access: 'voiceAccess' | 'inviteAccess' | 'participantListAccess' | 'subjectChangeAccess',
  user: string,
): boolean {
  if (!room.members.has(user)) return false;
  const [allowed, isAdministrator] = [room.admin?.[access], isAdmin(room, user)];
  if (allowed === 'Owners') return room.owner === user;
  if (allowed === 'Admins') return isAdministrator;
  if (allowed === 'Moderators') return isAdministrator || room.roles.get(user) === 'Moderator';
  return allowed !== 'UsersWithVoice' || access === 'voiceAccess' || mayWrite(room, user);
}

/** The rooms of the company. */
export class Rooms {
  private readonly rooms = new Map<string, Room>();

  get(jid: string | undefined): Room | undefined {
    return this.rooms.get(bareJid(jid));
  }

  of(user: string): Room[] {
    return [...this.rooms.values()].filter(({ members }) => members.has(user));
  }

  seenBy(user: string): Room[] {
    return [...this.rooms.values()].filter((room) => isSeenBy(room, user));
  }

  findByName(name: string): Room | undefined {
    return [...this.rooms.values()].find(({ info }) => info.name?.toLowerCase() === name.toLowerCase());
  }

  findByNumber(number: string): Room | undefined {
    return [...this.rooms.values()].find(({ jid }) => JidHelper.getRoomConferenceNumber(jid) === number);
  }

  create(owner: string, info: ChatRoomInfo, members: readonly string[] = []): Room {
    const name = info.name ?? '';
    const wanted = bareJid(info.jId) || `${addressPart(name)}@${roomDomain}`;
    const jid = this.rooms.has(wanted) ? wanted.replace('@', `-${this.rooms.size}@`) : wanted;
    const room: Room = {
      jid,
      owner,
      admin: info.adminInfo,
      info: ChatRoomInfo.of({
        ...withPicture(info),
        adminInfo: undefined,
        jId: jid,
        chatRoomDbId: this.rooms.size + 1,
      }),
      members: new Set([owner, ...members]),
      guests: new Map(),
      roles: new Map(),
      invited: new Set(),
      wishes: new Map(),
    };
    this.rooms.set(jid, room);
    return room;
  }

  remove({ jid }: Room): void {
    this.rooms.delete(jid);
  }
}

/** The picture that was chosen is the one that everybody gets. */
export const withPicture = ({ changeAvatarDocumentId: chosen, ...info }: ChatRoomInfo): ChatRoomInfo =>
  ChatRoomInfo.of({ ...info, avatarAttachmentId: chosen ?? info.avatarAttachmentId });

export const isAdmin = ({ owner, admin }: Room, user: string) =>
  owner === user || !!admin?.adminUsers?.includes(user);

/** The room with what this user may do in it. */
export function describeRoom(room: Room, user: string): ChatRoomInfo {
  const adminAccess = isAdmin(room, user);
  const isInside = room.members.has(user);
  return ChatRoomInfo.of({
    ...room.info,
    ownerUsers: [room.owner],
    joinAccess: mayJoin(room, user),
    inviteAccess: may(room, 'inviteAccess', user),
    participantListAccess: may(room, 'participantListAccess', user),
    participantJidAccess: isInside,
    presenceAccess: isInside,
    subjectChangeAccess: mayWrite(room, user) && may(room, 'subjectChangeAccess', user),
    historyAccess: isInside,
    historyDeleteAccess: adminAccess,
    privateMessageAccess: isInside,
    adminAccess,
    adminInfo: adminAccess ? room.admin : undefined,
  });
}

export function describeMember(
  room: Room,
  { jid, personId, name }: ChatUser,
  status: PresencePresenceStatus,
): RoomMemberPresenceUpdate {
  const affiliation = room.owner === jid ? 'Owner' : isAdmin(room, jid) ? 'Admin' : 'Member';
  return RoomMemberPresenceUpdate.of({
    roomChatId: room.jid,
    nick: name,
    affiliation,
    role: roleOf(room, jid),
    status,
    originalChatId: jid,
    originalPersonId: personId,
  });
}

const addressPart = (name: string) =>
  name
    .toLowerCase()
    .normalize('NFD')
    .replace(/[^\w\s-]/g, '')
    .trim()
    .replace(/\s+/g, '-') || 'raum';
