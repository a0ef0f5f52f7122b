import type { Remover } from '../contract/events';
import { equals } from '../equality/equals';
import { onceOnly } from '../events/remover';

type Listener<T> = (value: T) => void;

/** The latest values, and listeners that get the stored ones first. */
abstract class RecentValues<T> implements Iterable<T> {
  private entries: { readonly value: T; readonly size: number }[] = [];
  private size = 0;
  private readonly listeners = new Set<{ readonly call: Listener<T> }>();

  constructor(
    readonly maxLength: number,
    readonly maxSize = Number.POSITIVE_INFINITY,
  ) {}

  get length(): number {
    return this.entries.length;
  }

  hasListeners(): boolean {
    return this.listeners.size > 0;
  }

  addListener(call: Listener<T>): Remover {
    const listener = { call };
    this.listeners.add(listener);
    for (const value of this) call(value);
    return onceOnly(() => this.listeners.delete(listener));
  }

  getAll(): T[] {
    return this.entries.map(({ value }) => value);
  }

  /** None asked for means all. */
  getLast(count: number): T[] {
    return this.getAll().slice(-count);
  }

  contains(value: T): boolean {
    return this.entries.some((entry) => equals(entry.value, value));
  }

  clear(): void {
    this.entries = [];
    this.size = 0;
  }

  [Symbol.iterator](): Iterator<T> {
    return this.getAll()[Symbol.iterator]();
  }

  protected store(value: T, size: number): void {
    this.entries.push({ value, size });
    this.size += size;
    while (this.entries.length > this.maxLength || this.size > this.maxSize) {
      this.size -= this.entries.shift()?.size ?? 0;
    }
    for (const { call } of [...this.listeners]) call(value);
  }
}

export class SimpleRingBuffer<T> extends RecentValues<T> {
  add(...values: T[]): void {
    for (const value of values) this.store(value, 0);
  }
}

/** Also limited by the sizes that come with the values; one that is too large is only passed on. */
export class BoundedBuffer<T> extends RecentValues<T> {
  add(size: number, value: T): void {
    this.store(value, size);
  }
}
