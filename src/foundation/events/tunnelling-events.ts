import { Observable } from 'rxjs';
import type { Handler, IDataEvent, IEvent, Remover } from '../contract/events';
import { onceOnly } from './remover';

/** Stands in for an event that does not exist yet; what is asked of it meanwhile is made up for. */
class BaseTunnellingEvent<T, E extends IEvent<T> = IEvent<T>> implements IEvent<T> {
  protected real: E | undefined;
  private readonly queue = new Set<(real: E) => void>();
  private readonly registrations = new Map<Handler<T>, (real: E) => void>();
  private readonly view = new Observable<T>((subscriber) => this.on((data) => subscriber.next(data)));

  set orig(event: E | undefined) {
    if (!event) return;
    if (this.real) throw new Error('Dispatcher was already set beforehand');
    this.real = event;
    for (const action of this.queue) {
      try {
        action(event);
      } catch (error) {
        console.warn('Failed to process queue item', error);
      }
    }
    this.queue.clear();
    this.registrations.clear();
  }

  on(handler: Handler<T>): Remover {
    if (this.real) return this.real.on(handler);
    if (!this.register(handler, (real) => real.on(handler))) return () => {};
    return onceOnly(() => this.off(handler));
  }

  once(handler: Handler<T>): void {
    if (this.real) this.real.once(handler);
    else this.register(handler, (real) => real.once(handler));
  }

  off(handler: Handler<T>): void {
    if (this.real) {
      this.real.off(handler);
      return;
    }
    const action = this.registrations.get(handler);
    this.registrations.delete(handler);
    if (action) this.queue.delete(action);
  }

  rateLimited(minDelayMsecs: number, handler: Handler<T>): Remover {
    if (this.real) return this.real.rateLimited(minDelayMsecs, handler);
    let remove: Remover | undefined;
    const action = (real: E) => {
      remove = real.rateLimited(minDelayMsecs, handler);
    };
    this.queue.add(action);
    return () => {
      this.queue.delete(action);
      remove?.();
    };
  }

  awaitNextEvent(): Promise<T> {
    return this.later((real) => real.awaitNextEvent());
  }

  observe(): Observable<T> {
    return this.view;
  }

  /** Asks the real event, as soon as there is one. */
  protected later<R>(ask: (real: E) => Promise<R>): Promise<R> {
    if (this.real) return ask(this.real);
    return new Promise((resolve, reject) => {
      this.queue.add((real) => ask(real).then(resolve, reject));
    });
  }

  private register(handler: Handler<T>, action: (real: E) => void): boolean {
    if (this.registrations.has(handler)) return false;
    this.registrations.set(handler, action);
    this.queue.add(action);
    return true;
  }
}

export class TunnellingDataEvent<T> extends BaseTunnellingEvent<T, IDataEvent<T>> implements IDataEvent<T> {
  get value(): T | undefined {
    return this.real?.value;
  }

  get triggered(): boolean {
    return this.real?.triggered ?? false;
  }

  awaitDefined(): Promise<NonNullable<T>> {
    return this.later((real) => real.awaitDefined());
  }

  awaitTriggered(): Promise<T> {
    return this.later((real) => real.awaitTriggered());
  }

  awaitChecked(check: (value: T) => boolean): Promise<NonNullable<T>> {
    return this.later((real) => real.awaitChecked(check));
  }

  awaitValue(value: T): Promise<void> {
    return this.later((real) => real.awaitValue(value));
  }
}
