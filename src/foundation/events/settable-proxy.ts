import type { EventDispatcherSettings, IDataEvent, ISettableDataEvent, Remover } from '../contract/events';
import { DataEventDispatcher } from './data-event-dispatcher';
import { instanceOfISettableDataEvent } from './kinds';

/** Mirrors a settable data event that may be exchanged for another, or go away. */
export class SettableDataEventDispatcherProxy<T>
  extends DataEventDispatcher<T | undefined>
  implements ISettableDataEvent<T | undefined>
{
  private mirrored: IDataEvent<T> | undefined;
  private unfollow: Remover | undefined;

  constructor(original?: IDataEvent<T>, settings?: EventDispatcherSettings) {
    super(original?.value, settings);
    if (original) this.original = original;
  }

  get original(): IDataEvent<T> | undefined {
    return this.mirrored;
  }

  set original(original: IDataEvent<T> | undefined) {
    this.unfollow?.();
    this.mirrored = original;
    this.unfollow = original?.on((value) => this.trigger(value));
    if (!original) this.trigger(undefined);
  }

  async set(value: T | undefined): Promise<T | undefined> {
    if (!this.mirrored) throw new Error('Cannot set without original');
    if (!instanceOfISettableDataEvent(this.mirrored)) throw new Error('Cannot set on non dataevent.');
    return (this.mirrored as ISettableDataEvent<T | undefined>).set(value);
  }

  override expose(): ISettableDataEvent<T | undefined> {
    return this;
  }

  destroy(): void {
    this.original = undefined;
  }
}
