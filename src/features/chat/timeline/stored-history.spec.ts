import { expect, it, vi } from 'vitest';
import { ChatMessage } from '#api/messages/chat-messages';
import type { ChatHistory, HistoryRequest } from '../contract/chat';
import { StoredMessageHistory } from './stored-history';

const minute = 60_000;
const opened = 10 * minute;

/** A conversation of one message a minute, which the server tells backwards, by its own clock; it takes "before" literally. */
function setUp(answer = vi.fn<(request: HistoryRequest) => Promise<ChatHistory>>()) {
  const messages = Array.from({ length: 100 }, (_, i) =>
    ChatMessage.of({ stableId: `${i}`, date: i * minute }),
  );
  const server = { now: opened };
  answer.mockImplementation(async ({ historyDate, startCount, endCount }) => {
    const end = Number(historyDate ?? Number.POSITIVE_INFINITY);
    const found = messages.filter(({ date }) => date <= server.now && date < end).reverse();
    return { haveMore: found.length > endCount, messages: found.slice(startCount, endCount).reverse() };
  });
  const changed = vi.fn();
  const history = new StoredMessageHistory(answer, changed, () => {});
  const ask = async (searchTerm?: string, count = 50) => {
    history.request({ own: false, groupChat: false, jids: ['jonas@x.example'], searchTerm }, count);
    await vi.waitFor(() => expect(history.loading).toBe(false));
  };
  return { answer, ask, changed, history, messages, server };
}

it('tells of a refusal like of an answer, and asks again when somebody wants more', async () => {
  const { answer, ask, changed, history } = setUp();
  answer.mockRejectedValueOnce(new Error('NOT_NOW'));
  await ask();
  expect(changed).toHaveBeenCalledOnce();
  expect(history).toMatchObject({ answered: true, failed: true, haveMore: true });
  await ask();
  expect(history).toMatchObject({ failed: false, haveMore: false });
  expect(history.messages).toHaveLength(11);
});

it('goes back to the beginning, however much is written meanwhile', async () => {
  const { ask, changed, history, messages, server } = setUp();
  const isLoading: boolean[] = [];
  changed.mockImplementation(() => isLoading.push(history.loading));
  server.now = 99 * minute;
  await history.reload([]);
  await ask();
  for (let i = 0; i < 120; i++) messages.push(ChatMessage.of({ stableId: `new ${i}`, date: 99 * minute }));
  await ask(undefined, 1000);
  // None is missing between two pages.
  expect(history.messages.map(({ date }) => date)).toEqual(
    expect.arrayContaining(messages.map(({ date }) => date)),
  );
  // Whoever waits for an old message gives up once nothing is loading.
  await ask('Vertrag', 1000);
  expect(isLoading).toEqual([false, false, true, false]);
});

it('finds what was written during a lost connection, whatever is looked for afterwards', async () => {
  const { answer, ask, history, server } = setUp();
  await ask();
  server.now += 5 * minute;
  answer.mockRejectedValueOnce(new Error('NOT_NOW'));
  await history.reload(history.messages);
  expect(history.messages).toHaveLength(11);
  await ask();
  const newest = () => history.messages.at(-1)?.date;
  expect(newest()).toBe(15 * minute);
  await ask('Vertrag');
  await ask();
  expect(newest()).toBe(15 * minute);
});
