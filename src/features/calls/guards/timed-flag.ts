import type { Clock } from '#foundation/clock';
import { DataEventDispatcher } from '#foundation/contract/events';

/** Holds for a while, then lets go by itself. */
export class TimedFlag<T> {
  private readonly current = new DataEventDispatcher<T | undefined>();
  /** Buttons follow it, so that nobody presses in vain. */
  readonly onChange = this.current.expose();
  private cancel?: () => void;

  constructor(
    private readonly msecs: number,
    private readonly clock: Clock,
    private readonly onTimeout?: (value: T) => void,
  ) {}

  get value(): T | undefined {
    return this.current.value;
  }

  /** The result lets go earlier, unless somebody else has started it since. */
  start(value: T): () => void {
    this.cancel?.();
    this.current.trigger(value);
    const cancel = this.clock.after(this.msecs, () => {
      this.reset();
      this.onTimeout?.(value);
    });
    this.cancel = cancel;
    return () => {
      if (this.cancel === cancel) this.reset();
    };
  }

  reset(): void {
    this.cancel?.();
    this.cancel = undefined;
    this.current.trigger(undefined);
  }
}
