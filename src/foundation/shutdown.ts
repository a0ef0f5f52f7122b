import { EventDispatcher } from './events/event-dispatcher';
import { getLogger } from './log/log-factory';
import { MobileNativeHelper } from './platform/shell';

type AsyncHandler = () => unknown;

const log = getLogger('ShutdownHelper');
let shutdown: EventDispatcher | undefined;
let fired = false;
let asyncHandlers: Set<AsyncHandler> | undefined;

/** The Android shell says itself when the application ends; its page unloads at other times, too. */
function beforeUnload(action: () => void): void {
  if (MobileNativeHelper.nativeAndroid) return;
  globalThis.addEventListener?.('beforeunload', ({ defaultPrevented }) => {
    // The user is asked, and may stay.
    if (defaultPrevented) globalThis.addEventListener('pagehide', action, { once: true });
    else action();
  });
}

/** The end of a window: what belongs to it ends here. */
export const ShutdownHelper = {
  get onShutdown(): EventDispatcher {
    if (!shutdown) {
      shutdown = new EventDispatcher();
      beforeUnload(() => ShutdownHelper.fireShutdown());
    }
    return shutdown;
  },

  get shutdownInProgress(): boolean {
    return fired;
  },

  fireShutdown(): void {
    if (fired) return;
    fired = true;
    log.i('fireShutdown called')();
    ShutdownHelper.onShutdown.trigger();
  },

  /** For what takes a moment, such as telling the server; nobody promises that the window waits. */
  registerAsyncShutdown(handler: AsyncHandler): void {
    if (!asyncHandlers) {
      asyncHandlers = new Set();
      beforeUnload(runAsyncHandlers);
    }
    asyncHandlers.add(handler);
  },

  unregisterAsyncShutdown(handler: AsyncHandler): void {
    asyncHandlers?.delete(handler);
  },
};

async function runAsyncHandlers(): Promise<void> {
  const outcomes = await Promise.allSettled([...(asyncHandlers ?? [])].map(async (handler) => handler()));
  for (const outcome of outcomes) {
    if (outcome.status === 'rejected') log.reason('Shutdown handler', outcome.reason)();
  }
}
