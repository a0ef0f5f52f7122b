/*
 * Keeps one running wrap-up time per person, with a timer from the clock that ends it. Listeners
 * learn just the person's id and call describe for the new state, so the map is changed before the
 * trigger.
 */
import { BusyReworkingResponse } from '#api/messages/callbacks';
import type { Clock } from '#foundation/clock';
import { EventDispatcher } from '#foundation/contract/events';

const usualMsecs = 60_000;

/** The time after a call that agents take for themselves. */
export class WrapUps {
  readonly onChange = new EventDispatcher<number>();
  private readonly ends = new Map<number, { readonly from: number; readonly until: number; stop(): void }>();

  constructor(private readonly clock: Clock) {}

  describe(personId: number): BusyReworkingResponse {
    const running = this.ends.get(personId);
    return BusyReworkingResponse.of({
      personId,
      now: this.clock.now(),
      busyFrom: running?.from,
      busyUntil: running?.until,
      busyReworking: !!running,
      canStartBusyReworking: !running,
      canExtendBusyReworking: !!running,
      canStopBusyReworking: !!running,
    });
  }

  /**
   * Starts a minute or adds one to the end already set: begun at 0 and extended at 20000, it ends
   * at 120000 and the new timer runs 100000. The old timer must be stopped, or it would end the
   * time too early.
   */
  extend(personId: number): void {
    const running = this.ends.get(personId);
    running?.stop();
    const now = this.clock.now();
    const until = (running?.until ?? now) + usualMsecs;
    const stop = this.clock.after(until - now, () => this.end(personId));
    this.ends.set(personId, { from: running?.from ?? now, until, stop });
    this.onChange.trigger(personId);
  }

  end(personId: number): void {
    this.ends.get(personId)?.stop();
    this.ends.delete(personId);
    this.onChange.trigger(personId);
  }
}
