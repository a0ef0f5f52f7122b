import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { configureLogging, getLogger } from '#foundation/contract/logging';
import { hostAppender, LogStore, logStore } from './log-store';

beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 0, 5, 7, 8, 9, 5) }));
afterEach(() => void vi.useRealTimers());

it('files the lines of all processes under their origin', () => {
  const store = new LogStore(3);
  store.log('Info', 'Network', 'dropped later');
  store.log('Debug', 'Network', 'address', { ip: 'x' });
  store.log('Info', 7, 'from a window');
  expect(store.logErrorPresent.value).toBe(false);
  store.log('Error', 'Network', 'Lookup failed', new Error('no route'));
  expect(store.logErrorPresent.value).toBe(true);

  const [first, second, third] = store.getLogMessages();
  expect([first, second]).toEqual([
    '2026-01-05 07:08:09.005 Debug Network address {ip: "x"}',
    '2026-01-05 07:08:09.005 Info 7 from a window',
  ]);
  expect(third!.split('\n').slice(0, 2)).toEqual([
    '2026-01-05 07:08:09.005 Error Network Lookup failed',
    '  Error: no route',
  ]);
  store.resetErrorPresent();
  expect(store.logErrorPresent.value).toBe(false);
});

it('takes the lines of the host’s own loggers', () => {
  configureLogging({ appender: hostAppender, level: 'Info' });
  getLogger('Shared').w(() => ['late', 1])();
  getLogger('Shared').d('unseen')();
  expect(logStore.getLogMessages().at(-1)).toBe('2026-01-05 07:08:09.005 Warn Shared late 1');
});
