import type { Clock } from '#foundation/clock';

export interface CancellableTimerOptions {
  readonly timeoutMsecs: number | (() => number);
  /** Asked at each trigger; nothing is scheduled when it refuses. */
  readonly preCheck?: () => boolean;
  readonly onNewSchedule?: (delayMsecs: number) => void;
  readonly onCancel?: (reason: string) => void;
}

/** A delayed action: triggers that come while it is pending share one run. */
export class CancellableTimer<T> {
  promiseAndCancel?: { readonly promise: Promise<T>; readonly cancel: (reason: string) => void };

  constructor(
    private readonly action: () => T | Promise<T>,
    private readonly options: CancellableTimerOptions,
    private readonly clock: Clock,
  ) {}

  trigger(): Promise<T | false> {
    const { preCheck, timeoutMsecs, onNewSchedule } = this.options;
    if (preCheck && !preCheck()) return Promise.resolve(false);
    if (this.promiseAndCancel) return this.promiseAndCancel.promise;

    const delay = typeof timeoutMsecs === 'number' ? timeoutMsecs : timeoutMsecs();
    onNewSchedule?.(delay);
    const wait = Promise.withResolvers<void>();
    const stop = delay > 0 ? this.clock.after(delay, wait.resolve) : wait.resolve();
    const promise = wait.promise.then(() => {
      if (this.promiseAndCancel === schedule) this.promiseAndCancel = undefined;
      return this.action();
    });
    promise.catch(() => {}); // whoever waits for it hears of the failure, nobody has to
    const schedule = {
      promise,
      cancel(reason: string) {
        stop?.();
        wait.reject(reason);
      },
    };
    this.promiseAndCancel = schedule;
    return promise;
  }

  reset(reason: string): void {
    const schedule = this.promiseAndCancel;
    if (!schedule) return;
    this.promiseAndCancel = undefined;
    this.options.onCancel?.(reason);
    schedule.cancel(reason);
  }
}
