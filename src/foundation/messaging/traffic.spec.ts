import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { configureLogging } from '../log/log-factory';
import { ChannelCounter, estimateSize, IpcDebug } from './traffic';

const lines: unknown[] = [];

beforeEach(() => {
  vi.useFakeTimers({ now: 0 });
  lines.length = 0;
  const factory =
    () =>
    (...args: unknown[]) =>
    () =>
      void lines.push(...args);
  configureLogging({ level: 'Info', appender: { factory } });
});
afterEach(() => vi.useRealTimers());

const nested = (depth: number): unknown => (depth ? [nested(depth - 1)] : 'x'.repeat(5000));

test.each([
  [[1, 'ab'], 13],
  [{ name: 'Anna', id: 12n }, 36],
  [[undefined, null, () => 1, true], 23],
  [nested(9), 5036],
  [nested(10), 1040],
])('the size of %o is about %i', (value, size) => {
  expect(estimateSize(value)).toBe(size);
});

test('the busiest channels are reported, and only those of the last seconds', () => {
  const traffic = new IpcDebug('host', true);
  for (let i = 0; i < 4; i++) traffic.debug('small', 1, 'Api', ['a']);
  traffic.debug('large.news', 'Host', 2, ['a'.repeat(96)]);
  vi.advanceTimersByTime(4000);
  expect(lines).toEqual([
    [
      'Top ipc host message size in the last 2000ms:',
      '    large.news (Host->2) : count 1 (0.50/s)     size 100 (50.00/s)',
      '    small (1->Api)       : count 4 (2.00/s)     size 20 (10.00/s)',
    ].join('\n'),
  ]);
});

test('every thousandth message on a channel leaves a line', () => {
  const counter = new ChannelCounter();
  for (let i = 0; i < 2999; i++) counter.count('news');
  expect(lines).toEqual(['Received 1000 messages on channel news', 'Received 2000 messages on channel news']);
});
