import { ChatRoomInfo } from '#api/messages/chat-rooms';
import type { CallEngine } from '../calls/engine';
import type { Chat } from './chat';
import { removeMember, removeRoom, tellRoom } from './room-actions';
import type { Room } from './rooms';
import { type ChatUser, roomDomain } from './users';

const findRoom = ({ rooms }: Chat, conferenceId: string) =>
  rooms.findByNumber(conferenceId) ?? rooms.get(addressOf(conferenceId));
const addressOf = (conferenceId: string) => `${conferenceId}@${roomDomain}`.toLowerCase();

/** Where those in the conference of this call write to each other; begins with the first who looks for it. */
export function roomOfCall(chat: Chat, calls: CallEngine, user: ChatUser, callId: string): Room | undefined {
  const { conferenceId, conferenceOwnerId } = calls.all().find(({ id }) => id === callId) ?? {};
  const members = conferenceId ? membersOf(chat, calls, conferenceId) : [];
  if (!conferenceId || !members.includes(user)) return undefined;
  if (!findRoom(chat, conferenceId)) {
    const owner = members.find(({ personId }) => personId === conferenceOwnerId) ?? user;
    const info = ChatRoomInfo.of({ jId: addressOf(conferenceId), name: nameAt(chat.clock.now()) });
    const room = chat.rooms.create(owner.jid, info);
    room.guests.set(owner.jid, 0);
    tellRoom(chat, room, [owner.jid]);
  }
  bringTogether(chat, calls, conferenceId);
  const room = findRoom(chat, conferenceId)!;
  tellRoom(chat, room, [user.jid]);
  return room;
}

/** By which it is found among those that are over. */
function nameAt(time: number): string {
  const minute = { day: 'numeric', month: 'numeric', hour: 'numeric', minute: '2-digit' } as const;
  return `Konferenz ${new Intl.DateTimeFormat('de', minute).format(time)}`;
}

/** Whoever talks in a conference reads what is written there meanwhile, and nothing more after that. */
export function followConferences(chat: Chat, calls: CallEngine): void {
  const conferences = new Set<string>();
  calls.onChange.on(({ conferenceId: joined }) => {
    if (joined) conferences.add(joined);
    for (const id of conferences) if (!bringTogether(chat, calls, id)) conferences.delete(id);
  });
}

const membersOf = (chat: Chat, calls: CallEngine, conferenceId: string): readonly ChatUser[] => {
  const talking = new Set(calls.membersOf(conferenceId).map(({ phone }) => phone.personId));
  return [...chat.users.values()].filter(({ personId }) => talking.has(personId));
};

/** Answers whether anybody is there. */
function bringTogether(chat: Chat, calls: CallEngine, conferenceId: string): boolean {
  const members = membersOf(chat, calls, conferenceId);
  const room = findRoom(chat, conferenceId);
  if (!room) return members.length > 0;
  const isOwn = room === chat.rooms.get(addressOf(conferenceId));
  const come = members.filter(({ jid }) => !room.members.has(jid));
  for (const { jid } of come) {
    room.members.add(jid);
    // The others of a room have not written for strangers.
    room.guests.set(jid, isOwn ? 0 : chat.clock.now());
  }
  tellRoom(
    chat,
    room,
    come.map(({ jid }) => jid),
  );
  // Of a conference that is over, its last members keep what they have written.
  if (isOwn && !members.length) {
    const [jid = ''] = room.members;
    const isEmpty = !chat.archive.readRecents(jid, { requestJids: [room.jid] }).roomMessages?.length;
    if (isEmpty) removeRoom(chat, room);
    return false;
  }
  for (const jid of room.guests.keys())
    if (!members.some((member) => member.jid === jid)) removeMember(chat, room, jid, 'Left');
  return members.length > 0;
}
