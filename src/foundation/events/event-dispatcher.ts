import { Observable } from 'rxjs';
import type { EventDispatcherSettings, Handler, IEvent, Remover } from '../contract/events';
import { Dispatcher } from './dispatcher';
import { onceOnly } from './remover';

/** For the owner of an event alone; everybody else gets `expose()`, typed as the read side. */
export class EventDispatcher<T = void> implements IEvent<T> {
  protected readonly dispatcher: Dispatcher<T>;
  private readonly lastData = new Map<Handler<T>, T>();
  private buffered: { readonly data: T } | undefined;
  private view: Observable<T> | undefined;

  constructor(settings?: EventDispatcherSettings) {
    this.dispatcher = new Dispatcher(settings);
  }

  /** Reaches every handler, and fails afterwards with the first failure of one of them. */
  trigger(data: T): void {
    if (this.dispatcher.handlerCount > 0) {
      this.dispatcher.trigger((handler) => this.triggerHandler(handler, data));
    } else if (this.dispatcher.settings.bufferEvents) {
      this.buffered = { data };
    }
  }

  triggerHandler(handler: Handler<T>, data: T): void {
    if (!this.dispatcher.settings.retriggerWithSameData) {
      const last = this.lastData.get(handler);
      this.lastData.set(handler, data);
      if (last === data) return;
    }
    handler(data);
  }

  handlerCount(): number {
    return this.dispatcher.handlerCount;
  }

  expose(): IEvent<T> {
    return this;
  }

  on(handler: Handler<T>): Remover {
    return this.register(handler);
  }

  once(handler: Handler<T>): void {
    this.registerOnce(handler);
  }

  off(handler: Handler<T>): void {
    this.lastData.delete(handler);
    this.dispatcher.off(handler);
  }

  /** At most one call per interval, always ending with the latest data. */
  rateLimited(minDelayMsecs: number, handler: Handler<T>): Remover {
    if (!(minDelayMsecs > 0)) return this.on(handler);
    let lastDelivery = Number.NEGATIVE_INFINITY;
    let latest: T;
    let pending: ReturnType<typeof setTimeout> | undefined;
    const deliver = () => {
      pending = undefined;
      lastDelivery = Date.now();
      handler(latest);
    };
    const remove = this.on((data) => {
      latest = data;
      if (pending !== undefined) return;
      const wait = lastDelivery + minDelayMsecs - Date.now();
      // A clock that was set back must not silence the handler.
      if (wait > 1) pending = setTimeout(deliver, Math.min(wait, minDelayMsecs));
      else deliver();
    });
    return () => {
      clearTimeout(pending);
      remove();
    };
  }

  observe(): Observable<T> {
    this.view ??= new Observable((subscriber) => {
      // A function of its own for each subscription, as handlers are told apart by identity.
      const remove = this.on((data) => subscriber.next(data));
      return remove;
    });
    return this.view;
  }

  awaitNextEvent(): Promise<T> {
    return new Promise((resolve) => this.registerOnce(resolve));
  }

  /** Registers for what comes; a data event's `on` adds the present value. */
  protected register(handler: Handler<T>): Remover {
    const first = this.dispatcher.on(handler);
    const { buffered } = this;
    if (first && buffered) {
      this.buffered = undefined;
      this.trigger(buffered.data);
    }
    return onceOnly(() => this.off(handler));
  }

  protected registerOnce(handler: Handler<T>): void {
    let called = false;
    const wrapper = (data: T) => {
      if (called) {
        // After a trigger from within a handler, the outer one still has this handler on its list.
        console.error(new Error('ERROR: .once triggered more than once'));
        return;
      }
      called = true;
      this.off(wrapper);
      handler(data);
    };
    this.register(wrapper);
  }
}
