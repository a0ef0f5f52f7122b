import type { EventDispatcherSettings, ISettableDataEvent } from '../contract/events';
import { DataEventDispatcher } from './data-event-dispatcher';

export type Setter<T> = (value: T) => Promise<T>;

export class SettableDataEventDispatcher<T> extends DataEventDispatcher<T> implements ISettableDataEvent<T> {
  private calls = { since: Number.NEGATIVE_INFINITY, count: 0 };

  /** Without `triggerAfterSet` the new value is expected to come back through the event itself. */
  constructor(
    private readonly setter: Setter<T> = async (value) => value,
    private readonly triggerAfterSet = true,
    value?: T,
    settings?: EventDispatcherSettings,
  ) {
    super(value, settings);
  }

  async set(value: T): Promise<T> {
    this.countCall();
    const stored = await this.setter(value);
    if (this.triggerAfterSet) this.trigger(stored);
    return stored;
  }

  override expose(): ISettableDataEvent<T> {
    return this;
  }

  /** The interval is fixed: it begins with the first call after the last one has ended. */
  private countCall(): void {
    const limit = this.dispatcher.settings.setterCallLimit;
    if (!limit) return;
    const now = Date.now();
    if (now > this.calls.since + limit.intervalMsecs) {
      this.calls = { since: now, count: 1 };
    } else if (++this.calls.count > limit.count) {
      throw new Error(`Setter call limit of ${limit.count} calls per ${limit.intervalMsecs}ms exceeded`);
    }
  }
}
