import { expect, test } from 'vitest';
import type { WindowType } from '../contract/windows';
import { Router } from './router';
import type { Message } from './wire';

/** A page that says whatever it likes, also what our own code never would. */
function openPage(router: Router, type: WindowType, id: number) {
  const got: Message[] = [];
  let hear = (_event: { data: unknown }) => {};
  router.registerWindow(type, id);
  router.connect(id, {
    on: (event: string, listener: typeof hear) => {
      if (event === 'message') hear = listener;
    },
    postMessage: (batch) => got.push(...(batch as Message[])),
    start: () => {},
    close: () => {},
  });
  return { got, say: (data: unknown) => hear({ data }) };
}

test('a page can neither pretend to be another nor answer for it', async () => {
  const router = new Router(() => undefined);
  const asking = openPage(router, 'Tq', 1);
  const asked = openPage(router, 'Call', 2);
  const intruder = openPage(router, 'Notification', 3);

  const question = { kind: 'ask', target: 'Call', id: 7, channel: 'question', args: [] };
  const command = { kind: 'send', target: 'Call', channel: 'hang-up', args: [] };
  asking.say([question]);
  intruder.say([{ kind: 'done', target: 1, id: 7, data: 'wrong' }]);
  intruder.say([
    { kind: 'reset', window: 1 },
    { kind: 'lost', id: 7 },
    { ...command, sender: 'Host' },
  ]);
  asked.say([{ kind: 'done', target: 1, id: 7, data: 'right' }]);
  await Promise.resolve();

  expect(asked.got).toEqual([{ kind: 'ready' }, { ...question, sender: 1 }, { ...command, sender: 3 }]);
  expect(asking.got).toEqual([
    { kind: 'ready' },
    { kind: 'done', target: 1, id: 7, data: 'right', sender: 2 },
  ]);
});

test('what is no message is passed over', () => {
  const page = openPage(new Router(() => undefined), 'Tq', 1);
  for (const data of [
    undefined,
    'text',
    [null],
    [{}],
    [{ kind: 'ask' }],
    [{ kind: 'send', target: 'Nobody' }],
  ]) {
    expect(() => page.say(data)).not.toThrow();
  }
});

test('the host notes how long the windows take to answer', async () => {
  const router = new Router(() => undefined);
  const page = openPage(router, 'Call', 2);
  const answer = router.host.invoke('Call', 'question');
  await Promise.resolve();
  const { id } = page.got[1] as { id: number };
  page.say([{ kind: 'done', target: 'Host', id, data: '"yes"' }]);
  expect(await answer).toBe('yes');
  expect(router.durations.countMap()).toEqual(new Map([['invoke question Call', 1]]));
});
