// @vitest-environment node
import { expect, it } from 'vitest';
import { ChatMessage } from '#api/messages/chat-messages';
import { ChatRoomNotificationFlags } from '#api/messages/chat-rooms';
import { isWished } from './room-wishes';

const me = 'anna@x.example';
const reaction = { messageType: 'ReactionsAdded' } as const;
const messages = {
  any: { text: 'Kuchen!' },
  mention: { text: 'Fragt @Anna@x.example' },
  answer: { text: 'Ja', replyToJid: me },
  ownReaction: { ...reaction, replyToJid: me },
  otherReaction: { ...reaction, replyToJid: 'lena@x.example' },
  someReaction: reaction,
};
const flags = (...names: (keyof ChatRoomNotificationFlags)[]) => ({
  notificationFlags: ChatRoomNotificationFlags.of(Object.fromEntries(names.map((name) => [name, true]))),
});

it.each([
  ['nothing chosen', undefined, 'any mention answer ownReaction someReaction'],
  ['all messages', flags('notifyOnAll', 'notifyOnMention'), 'any mention answer'],
  ['those to the user', flags('notifyOnMention'), 'mention answer'],
  ['nothing', flags(), ''],
  ['own reactions', flags('notifyOnReactToOwn'), 'ownReaction someReaction'],
  [
    'all reactions',
    flags('notifyOnReactToOwn', 'notifyOnReactToAll'),
    'ownReaction otherReaction someReaction',
  ],
  ['the older "none"', { notificationStyle: 'None' as const }, 'ownReaction someReaction'],
  [
    'the older "mentions"',
    { notificationStyle: 'Mentions' as const },
    'mention answer ownReaction someReaction',
  ],
])('tells what the user has chosen for a room: %s', (_, wishes, expected) => {
  const told = Object.entries(messages).filter(([, message]) =>
    isWished(ChatMessage.of({ ...message, groupChat: true }), wishes, me),
  );
  expect(told.map(([name]) => name).join(' ')).toBe(expected);
});
