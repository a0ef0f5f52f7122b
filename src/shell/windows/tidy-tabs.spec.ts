import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { systemClock } from '#foundation/clock';
import { tidyTabs } from './tidy-tabs';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('closes old tabs again and again, the more the less memory is left', async () => {
  const usage = { private: 1_000_000, shared: 0 };
  const closeOldTabs = vi.fn();
  const stop = tidyTabs({ closeOldTabs }, systemClock, { memoryUsage: async () => usage });
  for (const shared of [0, 1_200_000, 1_700_000, 2_200_000]) {
    usage.shared = shared;
    await vi.advanceTimersByTimeAsync(60_000);
  }
  expect(closeOldTabs.mock.calls.flat()).toEqual(['ok', 'medium', 'low', 'critical']);
  stop();
  expect(vi.getTimerCount()).toBe(0);
});
