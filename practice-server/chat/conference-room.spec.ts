import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ChatRoomInfo } from '#api/messages/chat-rooms';
import { people } from '../company/people';
import { Server } from '../server';
import { post } from './messages';
import { roomDomain } from './users';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('whoever is in the conference of a room reads what is written there meanwhile', async () => {
  const { chat, deskPhones } = new Server({ port: 0 });
  const [owner] = chat.users.keys();
  const room = chat.rooms.create(owner!, ChatRoomInfo.of({ jId: `4711-9@${roomDomain}`, name: 'Sales' }));
  post(chat, chat.users.get(owner!)!, { receiverUri: room.jid, groupChat: true, text: 'Before' });
  const join = async (name: string) => {
    await vi.advanceTimersByTimeAsync(1);
    const phone = deskPhones.elsewhere(people.find(({ first }) => first === name)!.id);
    phone.dial('roomconference4711-9');
    await vi.advanceTimersByTimeAsync(600);
    return phone;
  };
  const before = [...room.members];
  const jonas = await join('Jonas');
  const jonasJid = [...room.members].find((member) => !before.includes(member))!;
  const read = () =>
    chat.archive.readRecents(jonasJid, { requestJids: [room.jid] }).roomMessages?.map(({ text }) => text);
  expect(read()).toEqual([]);
  post(chat, chat.users.get(owner!)!, { receiverUri: room.jid, groupChat: true, text: 'For you' });
  expect(read()).toEqual(['For you']);
  jonas.hangUp();
  expect([...room.members]).toEqual(before);
});
