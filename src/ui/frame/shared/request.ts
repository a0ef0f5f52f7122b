import { inject, type Signal, signal, untracked } from '@angular/core';
import { getLogger } from '#foundation/contract/logging';
import type { NotificationText } from '../contract/notification';
import { NotificationService } from '../contract/notifications';

const log = getLogger('Request');

/** The title under which the reason is told, or who tells it at a place of its own. */
export type Failure = string | NotificationText | ((error: unknown) => void);

/** What one button, or several that exclude each other, ask of the server. */
export interface AppRequest {
  readonly running: Signal<boolean>;
  /** Answers whether it worked: not while another one is running, and not when the action itself answers false. */
  run(action: () => unknown, failure?: Failure): Promise<boolean>;
}

/** Runs where `inject` works. */
export function injectRequest(): AppRequest {
  const notifications = inject(NotificationService);
  const running = signal(false);
  const tell = (error: unknown, failure?: Failure) => {
    if (typeof failure !== 'function')
      return notifications.publishError(error, typeof failure === 'string' ? { key: failure } : failure);
    log.reason('Refused', error, { logErrorAsWarn: true, logNonErrorAsWarn: true })();
    return failure(error);
  };
  return {
    running: running.asReadonly(),
    async run(action, failure) {
      if (untracked(running)) return false;
      running.set(true);
      try {
        return (await action()) !== false;
      } catch (error) {
        tell(error, failure);
        return false;
      } finally {
        running.set(false);
      }
    },
  };
}
