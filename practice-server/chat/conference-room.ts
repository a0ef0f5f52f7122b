import { ChatRoomInfo } from '#api/messages/chat-rooms';
import type { CallEngine } from '../calls/engine';
import type { Chat } from './chat';
import { tellRoom } from './room-actions';
import type { Room } from './rooms';
import { type ChatUser, roomDomain } from './users';

/** Where those in the conference of this call write to each other; begins with the first who looks for it. */
export function roomOfCall(chat: Chat, calls: CallEngine, user: ChatUser, callId: string): Room | undefined {
  const all = calls.all();
  const { conferenceId, conferenceOwnerId } = all.find(({ id }) => id === callId) ?? {};
  if (!conferenceId) return undefined;
  const talking = new Set(
    all
      .filter((call) => call.conferenceId === conferenceId)
      .flatMap(({ legs }) => legs.filter(({ state }) => state === 'open'))
      .map(({ phone }) => phone.personId),
  );
  if (!talking.has(user.personId)) return undefined;
  const members = [...chat.users.values()].filter(({ personId }) => talking.has(personId));
  const jId = `${conferenceId}@${roomDomain}`.toLowerCase();
  const owner = members.find(({ personId }) => personId === conferenceOwnerId) ?? user;
  const room =
    chat.rooms.get(jId) ?? chat.rooms.create(owner.jid, ChatRoomInfo.of({ jId, name: 'Konferenz' }));
  const added = members.map(({ jid }) => jid).filter((jid) => jid === user.jid || !room.members.has(jid));
  for (const jid of added) room.members.add(jid);
  tellRoom(chat, room, added);
  return room;
}
