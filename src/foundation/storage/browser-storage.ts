import { type Interval, IntervalRegistry } from '../async/interval-registry';
import type { IDataEvent, IEvent, Remover } from '../contract/events';
import type { BrowserStorageService, StorageLocation, StorageLogin, StoredEvent } from '../contract/storage';
import { equals } from '../equality/equals';
import { DataEventDispatcher } from '../events/data-event-dispatcher';
import { EventDispatcher } from '../events/event-dispatcher';
import { onceOnly } from '../events/remover';
import { SettableDataEventDispatcher } from '../events/settable-data-event-dispatcher';
import { getLogger } from '../log/log-factory';
import { MobileNativeHelper } from '../platform/shell';
import { browserPage, type KeyValueStore, MemoryStorage, type Page } from './page';
import { loginPrefix } from './stored-login';
import {
  decodeEntries,
  dropOlderThan,
  dropSurplus,
  encodeEntries,
  fromText,
  toText,
  type WindowEntries,
} from './window-entries';

interface Listener {
  readonly perWindow: boolean;
  readonly call: (value: unknown) => void;
}

const log = getLogger('BrowserStorageService');
const HOUR = 3_600_000;
/** A window that has written nothing for so long is gone. */
const abandonedAfter = 48 * HOUR;
/** Keeps the time of a shared key's last write beside its value; only these times are polled. */
const STAMP = 't#';

/** What the server can tell again: it makes room when the storage is full, and goes at every logout. */
export const cacheGroup = 'cache';

/** Keeps all in the browser's local storage, where the application's windows see each other's values. */
export class LocalBrowserStorage implements BrowserStorageService {
  readonly encrypted = false;
  private readonly storage: KeyValueStore;
  private readonly initialized = new DataEventDispatcher(false);
  private readonly cleared = new EventDispatcher();
  private readonly polling: Interval | undefined;
  private readonly listeners = new Map<string, Set<Listener>>();
  /** The shared keys, each with the time stamp of the value that this window knows. */
  private readonly stamps = new Map<string, number>();
  private prefix = '';

  constructor(
    private readonly page: Page = browserPage(),
    poll = !MobileNativeHelper.mobileNative,
  ) {
    this.storage = page.localStorage ?? new MemoryStorage();
    // Windows that are restored together open within the same millisecond.
    page.name ||= `${Date.now()}${Math.random().toFixed(6).slice(1)}`;
    this.polling = poll
      ? IntervalRegistry.createInterval('BrowserStorage', () => this.checkForChangedSharedKeys(), 1000)
      : undefined;
  }

  /** Its page may live on. */
  destroy(): void {
    IntervalRegistry.stopInterval(this.polling);
  }

  get onInitialized(): IDataEvent<boolean> {
    return this.initialized;
  }

  get onClear(): IEvent {
    return this.cleared;
  }

  updateLogin(login: StorageLogin | undefined): void {
    this.prefix = login ? prefixOf(login) : '';
    this.stamps.clear();
    log.i(`Browser store now ${login ? 'available' : 'unavailable'}`)();
    if (login) {
      for (const key of this.storedKeys()) if (this.stampOf(key)) this.stamps.set(key, this.stampOf(key));
      for (const [key, listeners] of this.listeners) for (const each of listeners) this.tellStored(each, key);
      this.clean(abandonedAfter);
    }
    this.initialized.trigger(!!login);
  }

  clear(group?: string): void {
    const keys = this.storedKeys().filter((key) => !group || key.startsWith(fullKey(group, '')));
    for (const key of keys) this.remove(key);
    for (const key of keys) for (const perWindow of [true, false]) this.tellAll(key, perWindow, undefined);
    if (!group) this.cleared.trigger();
  }

  dataEvent<T>(
    key: string,
    location: StorageLocation,
    defaultValue: T,
    afterWrite: (value: T) => T | Promise<T> = (value) => value,
  ): StoredEvent<T> {
    const perWindow = location === 'BrowserWindow';
    let known: { readonly value: T } | undefined;
    const write = async (value: T): Promise<T> => {
      if (known && equals(known.value, value)) return value;
      const before = known;
      const asked = { value };
      known = asked;
      try {
        await this.initialized.awaitValue(true);
        this.store(key, perWindow, value);
      } catch (error) {
        // Else the next attempt with this value would seem to be done already.
        if (known === asked) known = before;
        throw error;
      }
      return afterWrite(value);
    };
    const event = new SettableDataEventDispatcher(write);
    const destroy = this.onUpdate(key, perWindow, (stored) => {
      const value = stored === undefined ? defaultValue : (stored as T);
      known = { value };
      event.triggerIfChanged(value);
    });
    return Object.assign(event, { destroy, reread: () => this.checkForChangedSharedKeys() });
  }

  onUpdate(key: string, perWindow: boolean, call: (value: unknown) => void): Remover {
    if (!key) throw new Error('Key is mandatory');
    const listener = { perWindow, call };
    if (this.initialized.value && !this.tellStored(listener, key)) return () => {};
    const listeners = this.listeners.get(key) ?? new Set();
    this.listeners.set(key, listeners.add(listener));
    return onceOnly(() => {
      listeners.delete(listener);
      if (!listeners.size) this.listeners.delete(key);
    });
  }

  async storeObject(group: string, key: string, perWindow: boolean, value: unknown): Promise<void> {
    this.store(fullKey(group, key), perWindow, value);
  }

  storeString(group: string, key: string, perWindow: boolean, value?: string): Promise<void> {
    return this.storeObject(group, key, perWindow, value);
  }

  async fetchString(group: string, key: string, perWindow: boolean): Promise<string | undefined> {
    return this.initialized.value ? (this.read(fullKey(group, key), perWindow) as string) : undefined;
  }

  /** Other windows write without telling; the oldest change is told first. */
  private checkForChangedSharedKeys(): void {
    if (!this.initialized.value) return;
    const keys = new Set([...this.stamps.keys(), ...this.listeners.keys()]);
    const changed = Array.from(keys, (key) => ({
      key,
      seen: this.stamps.get(key) ?? 0,
      now: this.stampOf(key),
    }))
      .filter(({ seen, now }) => now > seen || (seen && !now))
      .sort((a, b) => a.now - b.now);
    for (const { key, now } of changed) {
      if (now) this.stamps.set(key, now);
      else this.stamps.delete(key);
      this.tellAll(key, false, this.read(key, false));
    }
  }

  private store(key: string, perWindow: boolean, value: unknown): void {
    if (!key) throw new Error('Key is mandatory');
    if (!this.initialized.value) {
      const refusal = `Cannot store key ${key} until store was initialized`;
      if (perWindow) throw new Error(refusal);
      log.w(refusal)();
      return;
    }
    if (perWindow) this.storeOwn(key, value);
    else if (value === undefined) this.remove(key);
    else {
      // Windows that write within the same millisecond still see each other's values.
      const stamp = Math.max(Date.now(), this.stampOf(key) + 1);
      this.write(key, () => toText(value));
      this.write(STAMP + key, () => String(stamp));
      this.stamps.set(key, stamp);
    }
    this.tellAll(key, perWindow, value);
  }

  private storeOwn(key: string, value: unknown): void {
    // Read again for each attempt, or the entries that made room would come back.
    this.write(key, () => {
      const entries = this.entriesOf(key);
      if (value === undefined) entries.delete(this.page.name);
      else entries.set(this.page.name, { c: value, t: Date.now() });
      return encodeEntries(entries);
    });
  }

  private read(key: string, perWindow: boolean): unknown {
    if (perWindow) {
      const entries = this.entriesOf(key);
      if (dropSurplus(entries, this.page.name)) this.write(key, () => encodeEntries(entries));
      return entries.get(this.page.name)?.c;
    }
    const text = this.stampOf(key) ? this.storage.getItem(this.prefix + key) : null;
    try {
      return text === null ? undefined : fromText(text);
    } catch (error) {
      log.w(`Failed to restore key '${key}'`, error)();
      return undefined;
    }
  }

  private entriesOf(key: string): WindowEntries {
    try {
      return decodeEntries(this.storage.getItem(this.prefix + key));
    } catch (error) {
      log.e(`Stored value for window with key '${key}' is of another kind. Possible key duplicate!`, error)();
      return new Map();
    }
  }

  /** When the storage is full, what belongs to windows that are gone makes room, and then the caches. */
  private write(key: string, text: () => string): void {
    try {
      this.storage.setItem(this.prefix + key, text());
    } catch (error) {
      if ((error as Error).name !== 'QuotaExceededError') throw error;
      log.w('Storage quota exceeded, attempting cleanup.')();
      this.clean(abandonedAfter);
      try {
        this.storage.setItem(this.prefix + key, text());
      } catch {
        this.clear(cacheGroup);
        this.storage.setItem(this.prefix + key, text());
      }
    }
  }

  private remove(key: string): void {
    this.storage.removeItem(this.prefix + key);
    this.storage.removeItem(this.prefix + STAMP + key);
    this.stamps.delete(key);
  }

  /** Windows that are gone leave their entries behind. */
  private clean(maxAgeMsecs: number): void {
    log.i(`Starting cleanup of window-related entries (${maxAgeMsecs / HOUR}h)`)();
    let total = 0;
    for (const key of this.storedKeys()) {
      if (this.stampOf(key)) continue;
      try {
        const entries = decodeEntries(this.storage.getItem(this.prefix + key));
        const dropped = dropOlderThan(entries, Date.now() - maxAgeMsecs, this.page.name);
        if (dropped) this.storage.setItem(this.prefix + key, encodeEntries(entries));
        total += dropped;
      } catch (error) {
        log.w(`Deleting ${key} because of decode error`, error)();
        this.remove(key);
      }
    }
    log.i(`Cleanup done, deleted ${total} window-related entries`)();
  }

  private storedKeys(): string[] {
    const all = Array.from({ length: this.storage.length }, (_, i) => this.storage.key(i) ?? '');
    return all
      .filter((key) => this.prefix && key.startsWith(this.prefix))
      .map((key) => key.slice(this.prefix.length))
      .filter((key) => !key.startsWith(STAMP));
  }

  private stampOf(key: string): number {
    return Number(this.storage.getItem(this.prefix + STAMP + key)) || 0;
  }

  private tellAll(key: string, perWindow: boolean, value: unknown): void {
    for (const listener of [...(this.listeners.get(key) ?? [])]) {
      if (listener.perWindow === perWindow) tell(listener, key, value);
    }
  }

  private tellStored(listener: Listener, key: string): boolean {
    return tell(listener, key, this.read(key, listener.perWindow));
  }
}

function tell({ call }: Listener, key: string, value: unknown): boolean {
  try {
    call(value);
    return true;
  } catch (error) {
    log.e(`A listener of key '${key}' failed`, error)();
    return false;
  }
}

const fullKey = (group: string, key: string) => (group ? `${group}-${key}` : key);

/** Encoded, so that no login's keys begin like those of another. */
function prefixOf({ userName, originalUserName = '', baseUrl }: StorageLogin): string {
  return `${loginPrefix}${[userName, originalUserName, baseUrl].map(encodeURIComponent).join(':')}:`;
}
