import type { EventDispatcherSettings, Handler, IDataEvent, Remover } from '../contract/events';
import { equals } from '../equality/equals';
import { isDefined } from '../equality/presence';
import { EventDispatcher } from './event-dispatcher';

export class DataEventDispatcher<T> extends EventDispatcher<T> implements IDataEvent<T> {
  private current: T | undefined;
  private wasTriggered: boolean;

  constructor(value?: T, settings?: EventDispatcherSettings) {
    super(settings);
    if (settings?.bufferEvents) throw new Error('bufferEvents option is not allowed for dataevents');
    this.current = value;
    this.wasTriggered = isDefined(value);
  }

  get value(): T | undefined {
    return this.current;
  }

  get triggered(): boolean {
    return this.wasTriggered;
  }

  override expose(): IDataEvent<T> {
    return this;
  }

  override on(handler: Handler<T>): Remover {
    const remove = this.register(handler);
    if (this.triggered) this.triggerHandler(handler, this.current as T);
    return remove;
  }

  override once(handler: Handler<T>): void {
    if (this.triggered) handler(this.current as T);
    else this.registerOnce(handler);
  }

  override trigger(data: T): void {
    if (this.triggered && data === this.current) return;
    this.current = data;
    this.wasTriggered = true;
    super.trigger(data);
  }

  /** A handler may have brought about something newer, and everybody has heard of that by now. */
  override triggerHandler(handler: Handler<T>, data: T): void {
    if (Object.is(data, this.current)) super.triggerHandler(handler, data);
  }

  /** Compares by content, where `trigger` compares by identity. */
  triggerIfChanged(data: T): void {
    if (!this.triggered || !equals(this.current, data)) this.trigger(data);
  }

  awaitDefined(): Promise<NonNullable<T>> {
    return this.awaitWhere(isDefined) as Promise<NonNullable<T>>;
  }

  awaitTriggered(): Promise<T> {
    return this.awaitWhere(() => true);
  }

  awaitChecked(check: (value: T) => boolean): Promise<NonNullable<T>> {
    return this.awaitWhere(check, (value) => isDefined(value) && check(value)) as Promise<NonNullable<T>>;
  }

  async awaitValue(value: T): Promise<void> {
    await this.awaitWhere((current) => equals(current, value));
  }

  private awaitWhere(accept: (value: T) => boolean, acceptLater = accept): Promise<T> {
    if (this.triggered && accept(this.current as T)) return Promise.resolve(this.current as T);
    return new Promise((resolve) => {
      const remove = this.register((data) => {
        if (!acceptLater(data)) return;
        remove();
        resolve(data);
      });
    });
  }
}
