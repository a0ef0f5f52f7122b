import { expect, it, vi } from 'vitest';
import { ChatResolveJidContent } from '#api/messages/chat-sending';
import { SimulatedClock } from '#api/transport/testing';
import { ChatSendQueue } from './send-queue';

const content = (unresolvedJid: string) => ChatResolveJidContent.of({ unresolvedJid });

function setUp(answer: (name: string, attempt: number) => unknown) {
  const clock = new SimulatedClock();
  const sent: string[] = [];
  const queue = new ChatSendQueue(clock, async (query) => {
    const name = (query as ChatResolveJidContent).unresolvedJid ?? '';
    sent.push(name);
    return [answer(name, sent.filter((other) => other === name).length)] as never;
  });
  queue.setLogin('login');
  return { clock, queue, sent };
}

it('sends in order; what fails is repeated before anything else goes out', async () => {
  const { clock, queue, sent } = setUp((name, attempt) => {
    if (name === 'a' && attempt < 3) throw new Error('busy');
    return `${name} done`;
  });
  const answers = Promise.all(['a', 'b', 'c'].map((name) => queue.performQuery(content(name))));
  await clock.pass(1000);
  expect(await answers).toEqual([['a done'], ['b done'], ['c done']]);
  expect(sent).toEqual(['a', 'a', 'a', 'b', 'c']);
});

it('gives up after the fourth attempt and goes on with the next', async () => {
  const { clock, queue, sent } = setUp((name) => {
    if (name === 'a') throw new Error('refused');
    return 'done';
  });
  const refused = expect(queue.performQuery(content('a'))).rejects.toThrow('refused');
  const next = queue.performQuery(content('b'));
  await clock.pass(1000);
  await refused;
  expect(await next).toEqual(['done']);
  expect(sent).toEqual(['a', 'a', 'a', 'a', 'b']);
});

it('waits for a chat session, and asks only then what to send', async () => {
  const { clock, queue, sent } = setUp(() => 'done');
  queue.setLogin(undefined);
  const status = vi.fn(() => undefined);
  const nothing = queue.performQuery(status);
  const message = queue.performQuery(() => content('b'));
  await clock.pass(60_000);
  expect([status.mock.calls.length, sent]).toEqual([0, []]);
  queue.setLogin('next');
  await clock.pass(100);
  expect([await nothing, await message]).toEqual([[], ['done']]);
});

it('lets nobody wait before a form for a chat that the server refuses, while messages do', async () => {
  const { clock, queue, sent } = setUp(() => 'done');
  queue.setLogin(undefined);
  const message = queue.performQuery(content('message'));
  const room = queue.ask(content('room'));
  queue.refuse('ACCESS_DENIED');
  await expect(room).rejects.toBe('ACCESS_DENIED');
  await expect(queue.ask(content('another'))).rejects.toBe('ACCESS_DENIED');
  queue.setLogin('next');
  const later = queue.ask(content('later'));
  await clock.pass(100);
  expect([await message, await later, sent]).toEqual([['done'], ['done'], ['message', 'later']]);
});
