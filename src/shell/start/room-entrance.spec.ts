// @vitest-environment node
import { expect, it } from 'vitest';
import { ChatRoomInfo } from '#api/messages/chat-rooms';
import type { ChatRoomPresence } from '#features/chat/contract/rooms';
import { DataEventDispatcher } from '#foundation/contract/events';
import { isElsewhere } from './room-entrance';

const room = (remote: boolean, joined: boolean) =>
  ({ joined, chatRoomInfo: ChatRoomInfo.of({ remote }) }) as ChatRoomPresence;

it.each([
  ['an unknown room of this server', 'team@rooms.phone.example', undefined, false],
  ['an unknown room of a server whose name ends alike', 'team@rooms.saxophone.example', undefined, true],
  ['a room that the server calls remote', 'team@rooms.phone.example', room(true, false), true],
  ['a remote room that the user is in', 'team@far.example', room(true, true), false],
])('knows whether %s has to be joined first', (_, jid, known, expected) => {
  const userDomain = new DataEventDispatcher('phone.example');
  expect(isElsewhere(jid, { userDomain, getChatRoomPresenceCached: () => known })).toBe(expected);
});
