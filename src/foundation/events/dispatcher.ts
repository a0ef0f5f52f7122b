import type { EventDispatcherSettings, Handler } from '../contract/events';

type Resolved = EventDispatcherSettings & Required<Pick<EventDispatcherSettings, keyof typeof defaults>>;
type Delivery<T> = (handler: Handler<T>) => void;

const defaults = {
  triggerMode: 'Sync',
  asyncDelayMsecs: 0,
  retriggerWithSameData: true,
  bufferEvents: false,
  maxHandlers: 5000,
} as const satisfies EventDispatcherSettings;

/** The handler list inside every event. */
export class Dispatcher<T> {
  readonly settings: Resolved;
  private handlers: readonly Handler<T>[] = [];
  private collapsed: ReturnType<typeof setTimeout> | undefined;

  constructor(settings: EventDispatcherSettings = {}) {
    this.settings = { ...defaults, ...settings, maxHandlers: settings.maxHandlers ?? defaults.maxHandlers };
    const limit = settings.setterCallLimit;
    if (limit && !(limit.count > 0 && limit.intervalMsecs > 0)) {
      throw new Error(`invalid setterCallLimit count ${limit.count} intervalmsecs ${limit.intervalMsecs}`);
    }
  }

  get handlerCount(): number {
    return this.handlers.length;
  }

  /** Answers whether this is the first handler, for which buffered data may wait. */
  on(handler: Handler<T>): boolean {
    if (this.handlers.includes(handler)) {
      console.error(new Error('Handler registered multiple times'));
      return false;
    }
    const count = this.handlers.length;
    if (count > this.settings.maxHandlers) {
      console.error(new Error(`There are already ${count} handlers registered, now adding another one`));
    }
    this.handlers = [...this.handlers, handler];
    this.settings.registerCallback?.(this.handlers.length, handler);
    return count === 0;
  }

  off(handler: Handler<T>): void {
    if (!this.handlers.includes(handler)) {
      console.warn("Can't unregister handler", new Error('Handler is not registered'));
    }
    this.handlers = this.handlers.filter((other) => other !== handler);
    this.settings.unregisterCallback?.(this.handlers.length, handler);
  }

  trigger(delivery: Delivery<T>): void {
    const { triggerMode, asyncDelayMsecs } = this.settings;
    if (triggerMode === 'Sync') this.doTrigger(delivery);
    else if (triggerMode === 'Async') setTimeout(() => this.doTrigger(delivery), asyncDelayMsecs);
    else if (triggerMode === 'Collapse') {
      clearTimeout(this.collapsed);
      this.collapsed = setTimeout(() => this.doTrigger(delivery), asyncDelayMsecs);
    } else throw new Error('Unknown trigger mode');
  }

  /** One failing handler must not hide the data from the others. */
  private doTrigger(delivery: Delivery<T>): void {
    const failures: unknown[] = [];
    for (const handler of this.handlers) {
      try {
        delivery(handler);
      } catch (error) {
        failures.push(error);
      }
    }
    if (failures.length) throw failures[0];
  }
}
