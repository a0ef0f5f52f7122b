/*
 * Drives a practice server directly, with calls placed from desk phones, and checks what being in
 * a conference does to the chat room that belongs to it. The first test uses a room that exists
 * before the call, the second one a room that only comes into being for the call. Time is faked,
 * so each wait is advanced by hand and no test really sleeps.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ChatRoomInfo } from '#api/messages/chat-rooms';
import { phoneId } from '../company/ids';
import { people } from '../company/people';
import { Server } from '../server';
import { roomOfCall } from './conference-room';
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
    // The moment of joining has to differ from that of the message 'Before', which the guest must
    // not see.
    await vi.advanceTimersByTimeAsync(1);
    const phone = deskPhones.elsewhere(people.find(({ first }) => first === name)!.id);
    phone.dial('roomconference4711-9');
    await vi.advanceTimersByTimeAsync(600);
    return phone;
  };
  const before = [...room.members];
  const jonas = await join('Jonas');
  // Whoever was not a member before the call must be the guest it brought in.
  const jonasJid = [...room.members].find((member) => !before.includes(member))!;
  const read = () =>
    chat.archive.readRecents(jonasJid, { requestJids: [room.jid] }).roomMessages?.map(({ text }) => text);
  expect(read()).toEqual([]);
  post(chat, chat.users.get(owner!)!, { receiverUri: room.jid, groupChat: true, text: 'For you' });
  expect(read()).toEqual(['For you']);
  jonas.hangUp();
  expect([...room.members]).toEqual(before);
});

it.each([0, 1])('of a conference in which %i messages were written, as many rooms stay', async (written) => {
  const { calls, chat, deskPhones } = new Server({ port: 0 });
  const idOf = (name: string) => people.find(({ first }) => first === name)!.id;
  const anna = deskPhones.elsewhere(idOf('Anna'));
  for (const name of ['Jonas', 'Nele']) {
    anna.dial(people.find(({ first }) => first === name)!.extension);
    await vi.advanceTimersByTimeAsync(600);
    deskPhones.of(idOf(name), phoneId({ id: idOf(name) })).answer();
    await vi.advanceTimersByTimeAsync(1);
  }
  const [call] = calls.all();
  // All calls go into one conference, which makes three people: Anna, Jonas and Nele.
  for (const one of calls.all()) calls.joinConference(one, 'adhoc-1', idOf('Anna'));
  const jonas = [...chat.users.values()].find(({ personId }) => personId === idOf('Jonas'))!;
  const room = roomOfCall(chat, calls, jonas, call!.id)!;
  expect(room.members.size).toBe(3);
  if (written) post(chat, jonas, { receiverUri: room.jid, groupChat: true, text: 'Here is the link' });
  calls.endAll(calls.all());
  // The parameter serves as the number of messages and of rooms expected: 1 keeps the room after
  // the last call, 0 has it removed.
  expect(chat.rooms.get(room.jid) ? 1 : 0).toBe(written);
});
