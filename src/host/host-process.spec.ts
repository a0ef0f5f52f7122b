import { afterEach, expect, test, vi } from 'vitest';
import { createIpcClient } from '#foundation/contract/messaging';
import { TestHost } from '#foundation/messaging/testing';
import { hostProcessDescription } from './contract/host-process';
import { serveHostProcess } from './host-process';
import { LogStore } from './log-store';

let host: TestHost;
afterEach(() => host.close());

test('the host files the lines of its windows and speaks their language', async () => {
  host = new TestHost();
  const store = new LogStore();
  const told = serveHostProcess(host.router.host, store);
  host.open('Api');
  const window = host.open('Tq');
  const remote = createIpcClient('Host', window.ipc, hostProcessDescription);

  remote.log('Warn', 'A line');
  expect(await remote.getLogMessages()).toEqual([expect.stringMatching(`Warn ${window.id} A line$`)]);
  expect(remote.errorPresent.value).toBe(false);
  remote.log('Error', 'A fault');
  await remote.errorPresent.awaitValue(true);

  const languages = vi.fn();
  told.onLanguageChange.on(languages);
  for (const language of ['de', 'de', 12, '', 'en']) remote.setLanguage(language as 'de');
  await expect(remote.triggerTestError()).rejects.toContain('could not be cloned');
  expect(languages.mock.calls).toEqual([['de'], ['en']]);
});
