import { expect, it } from 'vitest';
import {
  ChatMessage,
  ChatMessageReaction,
  ChatMessageTodo,
  ChatMessageVote,
} from '#api/messages/chat-messages';
import { isEditable } from '../shared/message-parts';
import { getReactionsForMessage } from '../shared/reaction-suggestions';
import { type MessageFacts, optionsFor } from './message-options';

const ownJid = 'anna@x.example';
const given = (reaction: string, ...senders: string[]) => ChatMessageReaction.of({ reaction, senders });

it.each<[string, number, Partial<Parameters<typeof getReactionsForMessage>[1]>, string]>([
  ['the usual ones', 4, {}, '👍 ❤️ 😄 🎉'],
  ['a raised hand for a task', 5, { isTask: true, favourites: ['☑️', '🎉', '👍'] }, '✋ 🎉 👍 ❤️ 😄'],
  ['none that the user has given', 2, { given: [given('👍', `${ownJid}/phone`)] }, '❤️ 😄'],
  ['those that others have given', 2, { given: [given('👍', 'jonas@x.example')] }, '👍 ❤️'],
])('suggests %s', (_, count, reactions, expected) => {
  expect(getReactionsForMessage(count, { ownJid, ...reactions }).join(' ')).toBe(expected);
});

it('offers only what the user can do with a message', () => {
  const facts: MessageFacts = {
    mayWrite: true,
    own: true,
    editable: true,
    isPart: false,
    hasTasks: true,
    mayDeleteForAll: true,
    flagged: false,
  };
  const offered = (message: Parameters<typeof optionsFor>[0], changed: Partial<MessageFacts> = {}) =>
    optionsFor(message, { ...facts, ...changed })
      .map(({ value }) => value)
      .join(' ');
  expect(offered({})).toBe('reply edit copy forward makeTask flag select deleteForMe deleteForAll');
  expect(offered({}, { isPart: true })).toContain('removePart');
  expect(offered({}, { isPart: true, own: false })).not.toContain('removePart');
  expect(offered({}, { editable: false })).not.toContain('edit');
  expect(offered({ vote: ChatMessageVote.of({}) })).toContain('askAgain');
  expect(offered({}, { mayWrite: false })).toBe('copy flag select deleteForMe deleteForAll');
  expect(offered({ todo: ChatMessageTodo.of({}) }, { own: false, mayDeleteForAll: false })).toBe(
    'reply copy forward flag select deleteForMe',
  );
});

it('lets nobody edit a poll, which others have answered already', () => {
  const text = 'Wann?';
  expect(isEditable(ChatMessage.of({ text }))).toBe(true);
  expect(isEditable(ChatMessage.of({ text, vote: ChatMessageVote.of({}) }))).toBe(false);
});
