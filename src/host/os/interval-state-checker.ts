import type { Clock } from '#foundation/clock';
import type { DataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';

const checkMsecs = 1000;
const timeoutMsecs = 500;
const maxTimeouts = 3;
const restMsecs = 300_000;

const log = getLogger('SystemState');
const late = Symbol('late');

/** Asks the system for a state every second, and leaves it alone for a while when it hangs. */
export class IntervalStateChecker<T> {
  private timeouts = 0;
  private stopTimer: () => void = () => {};

  constructor(
    private readonly event: DataEventDispatcher<T>,
    /** Stands as long as the system does not answer. */
    private readonly fallback: T,
    private readonly query: () => Promise<T>,
    private readonly clock: Clock,
  ) {
    this.wait(checkMsecs);
  }

  destroy(): void {
    this.stopTimer();
    this.stopTimer = () => {};
    this.wait = () => {};
  }

  private wait(msecs: number): void {
    this.stopTimer = this.clock.after(msecs, () => void this.check());
  }

  private async check(): Promise<void> {
    const answer = await Promise.race([this.ask(), this.limit()]);
    this.event.triggerIfChanged(answer === late ? this.fallback : answer);
    this.timeouts = answer === late ? this.timeouts + 1 : 0;
    const rests = this.timeouts === maxTimeouts;
    if (rests) {
      log.w(`No answer from the system ${maxTimeouts} times; it is asked again in ${restMsecs / 1000} s`)();
      this.timeouts = 0;
    }
    this.wait(rests ? restMsecs : checkMsecs);
  }

  private async ask(): Promise<T> {
    try {
      return await this.query();
    } catch (error) {
      log.reason('State of the system', error, { logErrorAsWarn: true })();
      return this.fallback;
    }
  }

  private limit(): Promise<typeof late> {
    return new Promise((resolve) => void this.clock.after(timeoutMsecs, () => resolve(late)));
  }
}
