import { afterEach, expect, test } from 'vitest';
import { TestHost } from './testing';

let host: TestHost;
const start = () => (host = new TestHost());
afterEach(() => host.close());

test('a window asks another one by its id and by its role', async () => {
  const { router } = start();
  const call = host.open('Call');
  const main = host.open('Tq');
  call.ipc.handle('double', ({ senderId }, value: number) => [senderId, value * 2]);
  expect(await main.ipc.invoke('Call', 'double', 4)).toEqual([main.id, 8]);
  expect(await main.ipc.invoke(call.id, 'double', 5)).toEqual([main.id, 10]);
  expect(await router.host.invoke('Call', 'double', 6)).toEqual(['Host', 12]);
});
