import type { IEvent, Remover } from '../contract/events';
import type { StorageProperty, StorageService, StorageType, StorageUpdate } from '../contract/storage';
import { EventDispatcher } from '../events/event-dispatcher';
import { onceOnly } from '../events/remover';
import { getLogger } from '../log/log-factory';
import { browserPage, type Page } from './page';

const log = getLogger('StorageService');

type Registered = Required<StorageProperty>;

/** Keeps each property where it is meant to live: in the page's address or in local storage. */
export class PageStorageService implements StorageService {
  /** For pages without an address worth keeping: then everything lives in local storage. */
  private readonly storeAllLocal: boolean;
  private readonly opened: Opened;

  private readonly properties = new Map<string, Registered>();
  private readonly values = new Map<string, string | undefined>();
  private readonly updates = new Map<string, Set<StorageUpdate>>();
  private pathProperty: Registered | undefined;

  private readonly localChange = new EventDispatcher<string>();
  private readonly specificChanges = new Map<string, EventDispatcher<string>>();

  constructor(
    private readonly localStorageAllowed = true,
    private readonly page: Page = browserPage(),
  ) {
    this.storeAllLocal = localStorageAllowed && (!page.history || page.startedFromHomeScreen);
    this.opened = readAddress(new URL(page.href));
    if (!this.storeAllLocal) page.onNavigation((state) => this.restore(state));
    page.onStorageChange((key, value) => this.follow(key, value));
  }

  /** Names the property, whichever window changed it. */
  get onLocalPropertyChange(): IEvent<string> {
    return this.localChange;
  }

  /** Brings the new value. */
  onSpecificLocalPropertyChange(name: string): IEvent<string> {
    const event = this.specificChanges.get(name) ?? new EventDispatcher<string>();
    this.specificChanges.set(name, event);
    return event;
  }

  get title(): string {
    return this.page.title;
  }

  set title(title: string) {
    this.page.title = title;
  }

  addStorageProperty(property: StorageProperty, onUpdate?: StorageUpdate): void {
    this.define({
      ...property,
      browserHistory: !!property.browserHistory,
      storageName: storageName(property),
    });
    if (!onUpdate) return;
    this.registerUpdate(property.name, onUpdate);
    // Update functions have to bear a repeated value, and so they meet one from the start.
    this.tell(property.name, [onUpdate]);
  }

  registerUpdate(name: string, onUpdate: StorageUpdate): Remover {
    this.propertyOf(name);
    const updates = this.updates.get(name) ?? new Set();
    this.updates.set(name, updates.add(onUpdate));
    this.tell(name, [onUpdate]);
    return onceOnly(() => updates.delete(onUpdate));
  }

  triggerUpdate(name: string): void {
    this.tell(name, this.updates.get(name) ?? []);
  }

  getValue(name: string): string {
    return this.values.get(name) ?? '';
  }

  setProperty(name: string, value: string): void {
    this.setProperties({ [name]: value });
  }

  /** Without `replace`, the user's way back leads to the values from before. */
  setProperties(values: Readonly<Record<string, string>>, replace = true): void {
    const changed = Object.keys(values)
      .map((name) => this.propertyOf(name))
      .filter(({ name }) => this.values.get(name) !== values[name]);
    for (const { name } of changed) this.values.set(name, values[name]);
    for (const property of changed) if (this.placeOf(property) === 'Local') this.store(property);
    const inAddress = changed.filter((property) => this.placeOf(property) !== 'Local');
    if (inAddress.length) this.writeAddress(inAddress, replace);
    for (const { name } of changed) this.triggerUpdate(name);
  }

  /** Empties local storage; what this window knows stays. */
  clear(): void {
    try {
      for (const property of this.properties.values()) {
        if (this.storeAllLocal || property.storageType === 'Local') {
          this.page.localStorage?.removeItem(property.storageName);
        }
      }
    } catch (error) {
      log.e('Failed to clear StorageService', error)();
    }
  }

  private define(property: Registered): void {
    const { name } = property;
    const place = this.placeOf(property);
    const known = this.properties.get(name);
    if (place === 'UrlPath' && this.pathProperty) {
      const [existing, added] = [this.pathProperty, property].map((each) => JSON.stringify(each));
      throw new Error(`Cannot set property ${name} to urlpath  existing: ${existing} new ${added}`);
    }
    if (known) {
      if (isCompatible(known, property)) return;
      throw new Error(
        `Cannot update property ${name} from ${JSON.stringify(known)} to ${JSON.stringify(property)}`,
      );
    }
    this.properties.set(name, property);
    if (place === 'UrlPath') this.pathProperty = property;
    this.values.set(name, this.initialValue(property));
  }

  private placeOf({ storageType }: Registered): StorageType {
    if (this.storeAllLocal) return 'Local';
    return storageType === 'Local' && !this.localStorageAllowed ? 'Hash' : storageType;
  }

  private initialValue(property: Registered): string {
    const { storageName } = property;
    switch (this.placeOf(property)) {
      case 'UrlPath':
        return this.opened.path;
      case 'UrlQuery':
        return this.opened.query.get(storageName) ?? '';
      case 'Hash':
        return this.opened.hash.get(storageName) ?? '';
      case 'Local':
        return this.load(storageName);
    }
  }

  private load(storageName: string): string {
    const value = this.page.localStorage?.getItem(storageName);
    log.i(`${this.page.localStorage ? 'Loaded from' : 'Not found in'} local ${storageName}=${value ?? ''}`)();
    return value ?? '';
  }

  private propertyOf(name: string): Registered {
    const property = this.properties.get(name);
    if (!property) throw new Error(`Property ${name} not found`);
    return property;
  }

  private tell(name: string, updates: Iterable<StorageUpdate>): void {
    const property = this.properties.get(name);
    if (property) for (const update of [...updates]) update(property, this.getValue(name));
  }

  private store({ name, storageName }: Registered): void {
    try {
      this.page.localStorage?.setItem(storageName, this.getValue(name));
    } catch (error) {
      log.w(`Failed to keep ${storageName} for the next start`, error)();
    }
    this.announce(name);
  }

  private announce(name: string): void {
    this.localChange.trigger(name);
    this.specificChanges.get(name)?.trigger(this.getValue(name));
  }

  private writeAddress(changed: readonly Registered[], replace: boolean): void {
    const { history } = this.page;
    const url = new URL(this.page.href);
    const hash = new URLSearchParams(url.hash.slice(1));
    for (const property of changed) {
      const value = this.getValue(property.name);
      const place = this.placeOf(property);
      if (place === 'UrlPath') url.pathname = `${this.opened.basePath}${value}`;
      else setParameter(place === 'Hash' ? hash : url.searchParams, property.storageName, value);
    }
    url.hash = hash.toString();
    const state = { ...(history?.state as object | null) } as Record<string, string>;
    for (const { name, storageName } of this.properties.values()) state[storageName] = this.getValue(name);
    const keepsPlace = replace || !changed.some(({ browserHistory }) => browserHistory);
    history?.[keepsPlace ? 'replaceState' : 'pushState'](state, '', url.href);
  }

  /** Only what takes part in the history follows it: local storage knows no way back. */
  private restore(state: unknown): void {
    if (typeof state !== 'object' || state === null) return;
    const entry = state as Record<string, string | undefined>;
    const changed = [...this.properties.values()].filter(
      ({ name, storageName, browserHistory }) =>
        browserHistory && this.values.get(name) !== entry[storageName],
    );
    for (const { name, storageName } of changed) this.values.set(name, entry[storageName]);
    for (const { name } of changed) this.triggerUpdate(name);
  }

  /** A removed value stays in use here, as it does in the window that removed it. */
  private follow(key: string, value: string | null): void {
    for (const property of this.properties.values()) {
      const { name, storageName } = property;
      if (value === null || storageName !== key || this.placeOf(property) !== 'Local') continue;
      if (this.values.get(name) === value) continue;
      this.values.set(name, value);
      this.announce(name);
      this.triggerUpdate(name);
    }
  }
}

const storageName = (property: StorageProperty) => property.storageName ?? property.name;

const isCompatible = (a: Registered, b: Registered) =>
  a.name === b.name && a.browserHistory === b.browserHistory && a.storageType === b.storageType;

/** What the page was opened with. */
interface Opened {
  readonly basePath: string;
  readonly path: string;
  readonly query: ReadonlyMap<string, string>;
  readonly hash: ReadonlyMap<string, string>;
}

function readAddress({ pathname, search, hash }: URL): Opened {
  const end = pathname.lastIndexOf('/') + 1;
  const last = pathname.slice(end);
  return {
    basePath: pathname.slice(0, end),
    path: /^index.*\.html$/.test(last) ? '' : last,
    // Forgives what is badly encoded: a broken link must still open the page.
    query: new Map(new URLSearchParams(search)),
    hash: new Map(new URLSearchParams(hash.slice(1))),
  };
}

function setParameter(parameters: URLSearchParams, name: string, value: string): void {
  if (value) parameters.set(name, value);
  else parameters.delete(name);
}
