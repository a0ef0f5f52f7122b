import type { IEvent } from './contract/events';
import { EventDispatcher } from './events/event-dispatcher';

interface Entry<T> {
  readonly content: T;
  readonly expires: number;
}

/** Drops what was used longest ago when it is full, and what was set longer ago than its lifetime. */
export class LruCache<K, T> {
  /** In the order of use, as a map keeps the order of insertion. */
  private readonly entries = new Map<K, Entry<T>>();
  private readonly deleted = new EventDispatcher<{ readonly content: T }>();

  constructor(
    private readonly maxLength: number,
    private readonly maxAgeMsecs = Number.POSITIVE_INFINITY,
  ) {}

  /** For contents that have to be ended when they are dropped; registered before the first one is set. */
  get onDelete(): IEvent<{ readonly content: T }> {
    return this.deleted;
  }

  has(key: K): boolean {
    return this.find(key) !== undefined;
  }

  get(key: K): T | undefined {
    const entry = this.find(key);
    if (!entry) return undefined;
    this.entries.delete(key);
    this.entries.set(key, entry);
    return entry.content;
  }

  set(key: K, content: T): void {
    this.entries.delete(key);
    this.entries.set(key, { content, expires: Date.now() + this.maxAgeMsecs });
    if (this.entries.size > this.maxLength) this.drop(this.entries.keys().next().value as K);
    // Somebody waits for the end, so it must not wait for the next access.
    if (this.deleted.handlerCount() && Number.isFinite(this.maxAgeMsecs)) {
      setTimeout(() => this.dropExpired(), this.maxAgeMsecs);
    }
  }

  values(): T[] {
    this.dropExpired();
    return Array.from(this.entries.values(), ({ content }) => content);
  }

  clear(): void {
    for (const key of [...this.entries.keys()]) this.drop(key);
  }

  private find(key: K): Entry<T> | undefined {
    const entry = this.entries.get(key);
    if (entry && entry.expires <= Date.now()) this.drop(key);
    return this.entries.get(key);
  }

  private dropExpired(): void {
    for (const key of [...this.entries.keys()]) this.find(key);
  }

  private drop(key: K): void {
    const entry = this.entries.get(key);
    this.entries.delete(key);
    if (entry) this.deleted.trigger(entry);
  }
}
