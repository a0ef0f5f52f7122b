import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { systemClock } from '#foundation/clock';
import { MemoryWatcherService } from './memory-watcher';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('keeps a snapshot when the window grows too large, and another one only after ten minutes', async () => {
  const usage = { private: 3_000_000, shared: 670_016 };
  const takeSnapshot = vi.fn(async () => {});
  const watcher = new MemoryWatcherService({ memoryUsage: async () => usage }, takeSnapshot, systemClock);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(takeSnapshot).not.toHaveBeenCalled();

  usage.shared += 1;
  await vi.advanceTimersByTimeAsync(600_000);
  expect(takeSnapshot).toHaveBeenCalledOnce();
  await vi.advanceTimersByTimeAsync(20_000);
  expect(takeSnapshot).toHaveBeenCalledTimes(2);
  watcher.destroy();
  expect(vi.getTimerCount()).toBe(0);
});
