import type { Observer } from 'rxjs';
import { type Clock, systemClock } from '#foundation/clock';
import { EqualityHelper } from '#foundation/contract/equality';

let lastId = 0;

/** Somebody who follows one entity, and hears of it only when it has changed. */
export class EntitySubscription<T> {
  readonly subscriptionId = ++lastId;
  readonly createdTimestamp: number;
  lastSent: T | undefined;

  constructor(
    readonly subscriber: Pick<Observer<T>, 'next'>,
    readonly entityId: number | string,
    /** 0 waits for ever. */
    readonly noUpdateTimeoutMsecs = 0,
    private readonly clock: Clock = systemClock,
  ) {
    this.createdTimestamp = clock.now();
  }

  trigger(value: T): void {
    if (EqualityHelper.equals(value, this.lastSent)) return;
    this.lastSent = value;
    this.subscriber.next(value);
  }

  /** Whether the first value should have come by now; `since` is when the server could first be asked. */
  isTimedOut(since: number): boolean {
    if (this.lastSent !== undefined || this.noUpdateTimeoutMsecs <= 0) return false;
    return this.clock.now() - Math.max(since, this.createdTimestamp) > this.noUpdateTimeoutMsecs;
  }
}
