import { expect, it, vi } from 'vitest';
import { type UpdateAdvice, UpdateDelay } from './update-delay';

const refused = { updateAllowed: false, checkAgainAfterMs: 5000 };

it.each<[string, boolean, () => Promise<UpdateAdvice | undefined>, boolean]>([
  ['users install updates themselves', false, async () => refused, true],
  ['the server puts it off', true, async () => refused, false],
  ['the server allows it', true, async () => ({ updateAllowed: true, checkAgainAfterMs: 5000 }), true],
  ['the server names no time', true, async () => ({ updateAllowed: false }), true],
  ['the server is too old to know', true, async () => undefined, true],
  ['the server fails', true, () => Promise.reject(new Error('Disconnect')), true],
])('when %s', async (_, autoUpdateAsInfo, askServer, expected) => {
  const updates = { declineDownload: vi.fn(), checkForAutoUpdates: vi.fn() };
  const waiting = new Map<number, () => void>();
  const clock = {
    now: () => 0,
    after: (msecs: number, run: () => void) => {
      waiting.set(msecs, run);
      return () => waiting.delete(msecs);
    },
  };
  const delay = new UpdateDelay({ config: async () => ({ autoUpdateAsInfo }), askServer, updates, clock });
  expect(await delay.publishAutoUpdateNotificationNow()).toBe(expected);
  expect(updates.declineDownload).toHaveBeenCalledTimes(expected ? 0 : 1);
  waiting.get(5000)?.();
  expect(updates.checkForAutoUpdates).toHaveBeenCalledTimes(expected ? 0 : 1);
  delay.destroy();
});
