import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DataEventDispatcher } from '#foundation/contract/events';
import type { ApiClientService } from '../contract/api-client';
import { simulateConnectionProblem, suspendWhileHidden } from './pauses';

let calls: string[];
let api: ApiClientService;

beforeEach(() => {
  vi.useFakeTimers();
  calls = [];
  const operations = ['connect', 'disconnect', 'suspend', 'resume', 'forceRecheck'];
  api = Object.fromEntries(
    operations.map((name) => [name, () => calls.push(name)]),
  ) as unknown as ApiClientService;
});
afterEach(() => vi.useRealTimers());

test('a page that is hidden for long sleeps, a short look elsewhere only checks the connection', () => {
  const hidden = new DataEventDispatcher(false);
  const remove = suspendWhileHidden(api, hidden, 5000);
  hidden.trigger(true);
  vi.advanceTimersByTime(4999);
  hidden.trigger(false);
  expect(calls.splice(0)).toEqual(['forceRecheck']);

  hidden.trigger(true);
  vi.advanceTimersByTime(5000);
  hidden.trigger(false);
  expect(calls.splice(0)).toEqual(['suspend', 'resume']);

  hidden.trigger(true);
  remove();
  vi.advanceTimersByTime(5000);
  expect(calls).toEqual([]);
});

test.each([
  [false, ['suspend', 'resume']],
  [true, ['disconnect', 'connect']],
])('a simulated problem ends by itself (new connection: %s)', (newConnection, expected) => {
  simulateConnectionProblem(api, 2500, newConnection);
  simulateConnectionProblem(api, 0, newConnection);
  vi.advanceTimersByTime(2499);
  expect(calls).toHaveLength(1);
  vi.advanceTimersByTime(1);
  expect(calls).toEqual(expected);
});
