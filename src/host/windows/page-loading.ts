import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';

const log = getLogger('PageLoading');

/** Loads a window's page, again if need be; fails when it never came or the window closed meanwhile. */
export async function loadBrowserWinUrlRetry(
  load: () => Promise<void>,
  isClosed: () => boolean,
  maxAttempts = 5,
  delayMsecs = 500,
): Promise<void> {
  for (let attempt = 1; ; attempt++) {
    if (isClosed()) throw new Error('The window was closed before its page had loaded');
    try {
      await load();
      return;
    } catch (error) {
      log.w(`Attempt ${attempt} to load a page failed`, error)();
      if (attempt >= maxAttempts) throw error;
    }
    await PromiseHelper.delay(delayMsecs);
  }
}
