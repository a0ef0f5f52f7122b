import { expect, it, vi } from 'vitest';
import { ApiClientError } from '#api/contract/api-client-error';
import { ChatMessage, ChatMessageUpdate } from '#api/messages/chat-messages';
import { SimulatedClock } from '#api/transport/testing';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import type { OutgoingMessage, ReactionChange } from '../contract/chat';
import type { WaitingMessage } from '../contract/outbox';
import { react } from '../shared/reactions';
import { ChatOutboxImpl } from './outbox';
import type { OutboxStore } from './outbox-store';

function setUp(stored = new Map<string, WaitingMessage>(), database: Partial<OutboxStore> = {}) {
  const clock = new SimulatedClock();
  const sendMessage = vi.fn(async (_message: OutgoingMessage): Promise<string | undefined> => undefined);
  const updateAndSendMessageReactions = vi.fn(async (_change: ReactionChange) => {});
  const requestHistory = vi.fn(async () => ({ haveMore: false, messages: [] as ChatMessage[] }));
  const onSubscribed = new DataEventDispatcher(true);
  const onCopiedChatMessages = new EventDispatcher<ChatMessage>();
  const onChatMessageUpdated = new EventDispatcher<ChatMessageUpdate>();
  const store = {
    adopt: () =>
      new Promise<readonly WaitingMessage[]>((resolve) => {
        clock.after(5, () => resolve([...stored.values()]));
      }),
    put: async (message: WaitingMessage) => void stored.set(message.id, message),
    remove: async (id: string) => void stored.delete(id),
    ...database,
  };
  let lastId = stored.size;
  const deletedMessages = new DataEventDispatcher<ReadonlySet<string>>(new Set());
  const chat = {
    sendMessage,
    updateAndSendMessageReactions,
    requestHistory,
    onSubscribed,
    onCopiedChatMessages,
    onChatMessageUpdated,
    deletedMessages,
  };
  const failed = vi.fn();
  const outbox = new ChatOutboxImpl(chat, store, clock, failed, () => `id${++lastId}` as never);
  const states = () => outbox.waiting.value?.map(({ message, state }) => `${message.text} ${state}`);
  return {
    clock,
    sendMessage,
    requestHistory,
    onSubscribed,
    onChatMessageUpdated,
    deletedMessages,
    reacted: () =>
      updateAndSendMessageReactions.mock.calls.map(([{ reaction, given }]) => `${reaction} ${given}`),
    updateAndSendMessageReactions,
    failed,
    outbox,
    states,
    stored,
  };
}

const write = (text: string, to = 'jonas'): OutgoingMessage => ({
  groupChat: false,
  receiverUri: `${to}@x.example`,
  text,
});

it('sends after a restart what the window had not sent', async () => {
  const before = setUp();
  before.sendMessage.mockReturnValue(new Promise(() => {}));
  await before.outbox.add(write('eins'));
  await before.outbox.add(write('zwei'));
  before.outbox.destroy();

  const after = setUp(before.stored);
  void after.outbox.add(write('drei'));
  await after.clock.pass(10);
  // Either may have arrived just before the window was closed.
  expect(after.sendMessage.mock.calls.map(([{ text, triedSince }]) => [text, !!triedSince])).toEqual([
    ['eins', true],
    ['zwei', true],
    ['drei', false],
  ]);
  expect(after.stored.size).toBe(0);
  await after.clock.pass(5000);
  expect(after.states()).toEqual([]);
});

it('sends what another window leaves behind', async () => {
  const { clock, sendMessage, stored } = setUp();
  await clock.pass(10);
  stored.set('other', { id: 'other', createdAt: 1, message: write('eins'), state: 'Waiting' });
  await clock.pass(30_000);
  expect(sendMessage).toHaveBeenCalledOnce();
});

it('sends also when the database never answers', async () => {
  const silent = () => new Promise<never>(() => {});
  const { clock, outbox, sendMessage } = setUp(new Map(), { adopt: silent, put: silent });
  void outbox.add(write('eins'));
  await clock.pass(10_000);
  expect(sendMessage).toHaveBeenCalledOnce();
});

it('waits for the user after a refusal, and for the line after a lost connection', async () => {
  const { clock, failed, sendMessage, outbox, states } = setUp();
  sendMessage.mockRejectedValueOnce(new Error('refused'));
  sendMessage.mockRejectedValueOnce(new ApiClientError('Disconnect'));
  await outbox.add(write('eins'));
  await outbox.add(write('zwei'));
  await clock.pass(10);
  expect(states()).toEqual(['eins Failed', 'zwei Waiting']);
  await clock.pass(20_000);
  expect(states()).toEqual(['eins Failed']);
  await outbox.sendAgain('id1');
  await clock.pass(5000);
  expect(states()).toEqual([]);
  expect(sendMessage).toHaveBeenCalledTimes(4);
  expect(failed.mock.calls).toEqual([[expect.objectContaining(write('eins'))]]);
});

it('takes an edit of what is still on its way, or was refused', async () => {
  const { clock, sendMessage, outbox } = setUp();
  const edit = (stableId: string, text: string) => ({
    ...write(text),
    updateFor: ChatMessage.of({ stableId }),
  });
  sendMessage.mockImplementationOnce(async () => 's1');
  await outbox.add(write('neun'));
  await outbox.add(edit('id1', 'neun Uhr'));
  await clock.pass(10);
  // The screen may learn the new name later.
  await outbox.add(edit('id1', 'zehn Uhr'));
  await clock.pass(10);
  expect(sendMessage.mock.calls.map(([{ text, updateFor }]) => [text, updateFor?.stableId])).toEqual([
    ['neun', undefined],
    ['neun Uhr', 's1'],
    ['zehn Uhr', 's1'],
  ]);
  await clock.pass(6000);
  sendMessage.mockRejectedValueOnce(new Error('refused'));
  await outbox.add(write('elf'));
  await clock.pass(10);
  const mentions = [{ contentFragment: '@jonas@x.example', title: '@Jonas' }];
  await outbox.add({ ...edit('id4', 'elf Uhr @jonas@x.example'), mentions });
  expect(outbox.waiting.value).toEqual([
    expect.objectContaining({
      state: 'Waiting',
      message: expect.objectContaining({ text: 'elf Uhr @jonas@x.example', mentions }),
    }),
  ]);
});

it('corrects the text of a task that is still on its way, and not what made it one', async () => {
  const { outbox, states } = setUp();
  await outbox.add(write('/todo Plan'));
  const updateFor = ChatMessage.of({ stableId: 'id1', text: '/todo Plan' });
  await outbox.add({ ...write('/todo Plan prüfen'), updateFor });
  expect(states()).toEqual(['/todo Plan Waiting', 'Plan prüfen Waiting']);
});

it('sends an edit after a restart, though only the message had got through before', async () => {
  const before = setUp();
  before.sendMessage.mockImplementationOnce(async () => 's1').mockReturnValue(new Promise(() => {}));
  await before.outbox.add(write('neun'));
  await before.outbox.add({ ...write('neun Uhr'), updateFor: ChatMessage.of({ stableId: 'id1' }) });
  await before.clock.pass(10);
  before.outbox.destroy();
  const after = setUp(before.stored);
  await after.clock.pass(10);
  expect(after.sendMessage.mock.calls).toMatchObject([[{ text: 'neun Uhr', updateFor: { stableId: 's1' } }]]);
});

it('lets no message pass an earlier one to the same person', async () => {
  const { clock, sendMessage, outbox } = setUp();
  sendMessage.mockRejectedValueOnce(new ApiClientError('ConnectionError'));
  for (const [text, to] of [['eins'], ['zwei'], ['drei', 'lena']] as const) await outbox.add(write(text, to));
  await clock.pass(10_000);
  expect(sendMessage.mock.calls.map(([{ text }]) => text)).toEqual(['eins', 'drei', 'eins', 'zwei']);
});

it('leaves the text of an edit to the user when its message is gone meanwhile', async () => {
  const { clock, sendMessage, deletedMessages, outbox } = setUp();
  sendMessage.mockRejectedValue(new Error('There is no such message'));
  const edit = (stableId: string) => ({ ...write(stableId), updateFor: ChatMessage.of({ stableId }) });
  deletedMessages.trigger(new Set(['gone']));
  await outbox.add(edit('gone'));
  await outbox.add(edit('refused'));
  // Whoever wanted to delete it has nothing left to do.
  await outbox.add({ ...edit('gone'), text: '' });
  for (let step = 0; step < 3; step++) await clock.pass(10);
  expect(outbox.waiting.value).toMatchObject([
    { state: 'Failed', message: { text: 'gone', updateFor: undefined } },
    { state: 'Failed', message: { text: 'refused', updateFor: { stableId: 'refused' } } },
  ]);
});

it('leaves an edit to the user when its message was changed on another device meanwhile', async () => {
  const { clock, requestHistory, sendMessage, outbox, states } = setUp();
  const present = (text: string, lastEdit?: number) =>
    ChatMessage.of({ stableId: 's1', date: 5000, text, lastEdit });
  const edit = (text: string) => ({ ...write(text), updateFor: present('Tor 1') });
  const answer = (message: ChatMessage) =>
    requestHistory.mockResolvedValue({ haveMore: false, messages: [message] });
  answer(present('Tor 3', 7000));
  await outbox.add(edit('Tor 2'));
  await outbox.add({ ...write('Tor 2a'), updateFor: present('Tor 2') });
  await clock.pass(10);
  expect([states(), sendMessage.mock.calls.length]).toEqual([['Tor 2a Failed'], 0]);
  await outbox.sendAgain(outbox.waiting.value![0]!.id);
  await clock.pass(10);
  expect(sendMessage.mock.calls).toMatchObject([[{ text: 'Tor 2a', updateFor: { text: 'Tor 3' } }]]);

  // An earlier attempt may have arrived.
  answer(present('Tor 4', 8000));
  await outbox.add(edit('Tor 4'));
  await clock.pass(10);
  expect(sendMessage).toHaveBeenCalledTimes(2);

  requestHistory.mockRejectedValue(new Error('refused'));
  await outbox.add(edit('Tor 5'));
  await clock.pass(10);
  expect(sendMessage).toHaveBeenLastCalledWith(expect.objectContaining({ text: 'Tor 5' }));
});

it('lets the next edit take the place of one that was refused', async () => {
  const { clock, sendMessage, outbox, states } = setUp();
  const edit = (text: string) => ({ ...write(text), updateFor: ChatMessage.of({ stableId: 's1' }) });
  sendMessage.mockRejectedValueOnce(new Error('refused'));
  await outbox.add(edit('neun Uhr'));
  await clock.pass(10);
  expect(states()).toEqual(['neun Uhr Failed']);
  await outbox.add(edit('zehn Uhr'));
  expect(states()).toEqual(['zehn Uhr Waiting']);
});

it('keeps an edit until the message has changed', async () => {
  const { outbox, states, stored, sendMessage, onChatMessageUpdated } = setUp();
  sendMessage.mockReturnValue(new Promise(() => {}));
  await outbox.add({ ...write('zehn Uhr'), updateFor: ChatMessage.of({ stableId: 's1' }) });
  onChatMessageUpdated.trigger(ChatMessageUpdate.of({ stableId: 's1' }));
  expect(states()).toEqual(['zehn Uhr Waiting']);
  onChatMessageUpdated.trigger(ChatMessageUpdate.of({ stableId: 's1', plainText: 'zehn Uhr' }));
  expect([states(), stored.size]).toEqual([[], 0]);
});

const said = ChatMessage.of({ stableId: 's1', sourceJid: 'jonas@x.example', targetJid: 'anna@x.example' });
const click = (outbox: ChatOutboxImpl, reaction: string) =>
  react(outbox, said, 'anna@x.example', { reaction });

it('keeps reactions until there is a line, also through a restart, and sends none that was taken back', async () => {
  const before = setUp();
  before.onSubscribed.trigger(false);
  for (const reaction of ['👍', '🎉', '👍']) await click(before.outbox, reaction);
  await before.clock.pass(10_000);
  expect(before.reacted()).toEqual([]);
  before.outbox.destroy();

  const after = setUp(before.stored);
  // The first attempt may have arrived all the same.
  after.updateAndSendMessageReactions.mockRejectedValueOnce(new ApiClientError('Disconnect'));
  await after.clock.pass(10);
  await after.clock.pass(5000);
  expect(after.reacted()).toEqual(['🎉 true', '🎉 true', '👍 false']);
  await after.clock.pass(5000);
  expect([after.states(), after.stored.size]).toEqual([[], 0]);
});

it('tells of a reaction that is refused, unless its message is gone', async () => {
  const { clock, outbox, failed, deletedMessages, states, updateAndSendMessageReactions } = setUp();
  updateAndSendMessageReactions.mockRejectedValue(new Error('refused'));
  await click(outbox, '👍');
  await clock.pass(10);
  expect(failed).toHaveBeenCalledOnce();
  deletedMessages.trigger(new Set(['s1']));
  await click(outbox, '👍');
  await clock.pass(10);
  expect([failed.mock.calls.length, states()]).toEqual([1, []]);
});
