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

const keyOf = (failure?: Failure) => (typeof failure === 'object' ? failure.key : failure);

/** Tells what went wrong until the same has worked. */
export class Failures {
  /** The ids of notifications. */
  private readonly told = new Map<unknown, string>();

  constructor(private readonly notifications: Pick<NotificationService, 'publishError' | 'remove'>) {}

  tell(error: unknown, failure?: Failure): void {
    if (typeof failure === 'function') {
      log.reason('Refused', error, { logErrorAsWarn: true, logNonErrorAsWarn: true })();
      failure(error);
      return;
    }
    const title = typeof failure === 'string' ? { key: failure } : failure;
    const id = this.notifications.publishError(error, title);
    if (id) this.told.set(keyOf(failure), id);
  }

  takeBack(failure?: Failure): void {
    const id = this.told.get(keyOf(failure));
    if (id) this.notifications.remove(id);
    this.told.delete(keyOf(failure));
  }
}

/** Runs where `inject` works. */
export function injectRequest(): AppRequest {
  const failures = new Failures(inject(NotificationService));
  const running = signal(false);
  return {
    running: running.asReadonly(),
    async run(action, failure) {
      if (untracked(running)) return false;
      running.set(true);
      try {
        const done = (await action()) !== false;
        if (done) failures.takeBack(failure);
        return done;
      } catch (error) {
        failures.tell(error, failure);
        return false;
      } finally {
        running.set(false);
      }
    },
  };
}
