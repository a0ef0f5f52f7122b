import { expect, it } from 'vitest';
import { ChatMessageEmbed, ChatMessageReaction, ChatMessageTodo } from '#api/messages/chat-messages';
import { claimReaction } from '#features/chat/contract/chat-message';
import { createContainers } from '../service/containers';
import { at, message } from '../testing';
import { choose, isShown } from './show-tasks';
import { tasksOf } from './task-list';

it('lists what is to be done before what is done, the newest first', () => {
  const open = ChatMessageTodo.of({});
  const done = ChatMessageTodo.of({ resolvedAtTimestamp: at(9), resolvedByJid: 'lena@orvane.example' });
  const claim = ChatMessageReaction.of({ reaction: claimReaction, senders: ['anna@orvane.example/phone'] });
  const days = createContainers([
    message('old', at(0), { todo: open, chatMessageReactions: [claim] }),
    message('done', at(1), { todo: done }),
    message('only talk', at(2)),
    message('new', at(3), { todo: open }),
  ]);
  expect(
    tasksOf(days).map(({ text, done: isDone, handsRaisedJid: claimedBy }) => [text, isDone, claimedBy]),
  ).toEqual([
    ['new', false, []],
    ['old', false, ['anna@orvane.example']],
    ['done', true, []],
  ]);
});

it('shows pictures as the server keeps them, and nothing of other links', () => {
  const link = (fields: Partial<ChatMessageEmbed>) =>
    ChatMessageEmbed.of({ trustedThumbnailUrl: 'https://ours.example/small', ...fields } as ChatMessageEmbed);
  const chatMessageEmbeds = [
    link({ url: 'https://theirs.example/plan.png', urlMimeType: 'image/png', fileName: 'plan.png' }),
    link({ url: 'https://theirs.example/', urlMimeType: 'text/html' }),
    link({ url: 'https://theirs.example/a.png', urlMimeType: 'image/png', trustedThumbnailUrl: undefined }),
  ];
  const days = createContainers([
    message('task', at(0), { todo: ChatMessageTodo.of({}), chatMessageEmbeds }),
  ]);
  expect(tasksOf(days)[0]?.pictures).toEqual([
    { name: 'plan.png', url: 'https://theirs.example/plan.png', thumbnail: 'https://ours.example/small' },
  ]);
});

it('remembers only what is unusual: open tasks of a person, closed ones of a room', () => {
  const [person, room] = [
    { jid: 'jonas@orvane.example', isChatRoom: false },
    { jid: 'nordlicht@rooms.orvane.example', isChatRoom: true },
  ];
  const chosen = choose(choose({}, person, true), room, false);
  expect([isShown(chosen, person), isShown(chosen, room)]).toEqual([true, false]);
  expect(choose(choose(chosen, person, false), room, true)).toEqual({});
  expect([isShown({}, person), isShown({}, room)]).toEqual([false, true]);
});
