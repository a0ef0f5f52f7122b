/** The part of the browser's local storage that we use. */
export interface KeyValueStore {
  readonly length: number;
  key(index: number): string | null;
  getItem(key: string): string | null;
  setItem(key: string, value: string): void;
  removeItem(key: string): void;
}

/** Stands in where a browser keeps nothing: then values last as long as the page. */
export class MemoryStorage implements KeyValueStore {
  readonly items = new Map<string, string>();

  get length(): number {
    return this.items.size;
  }

  key(index: number): string | null {
    return [...this.items.keys()][index] ?? null;
  }

  getItem(key: string): string | null {
    return this.items.get(key) ?? null;
  }

  setItem(key: string, value: string): void {
    this.items.set(key, value);
  }

  removeItem(key: string): void {
    this.items.delete(key);
  }
}

/** What of a page keeps texts; a test hands over its own. */
export interface Page {
  readonly href: string;
  /** Identifies the window among those that share the storage; survives a reload. */
  name: string;
  title: string;
  readonly startedFromHomeScreen: boolean;

  readonly localStorage?: KeyValueStore;
  readonly history?: {
    readonly state: unknown;
    pushState(state: unknown, unused: string, url: string): void;
    replaceState(state: unknown, unused: string, url: string): void;
  };

  /** The user went back or forward; an entry of somebody else has no state or a foreign one. */
  onNavigation(handler: (state: unknown) => void): void;
  /** Another window wrote this key, or removed it. */
  onStorageChange(handler: (key: string, value: string | null) => void): void;
}

/** The DOM's types are not at hand here, as this layer also runs in workers and in the host. */
interface BrowserWindow extends EventTarget {
  readonly location: { readonly href: string };
  readonly document: { title: string };
  readonly history: Page['history'];
  readonly localStorage: KeyValueStore;
  readonly navigator: { readonly standalone?: boolean };
  name: string;
  matchMedia(query: string): { readonly matches: boolean };
}

export function browserPage(window = globalThis as unknown as BrowserWindow): Page {
  return {
    get href() {
      return window.location.href;
    },
    get name() {
      return window.name;
    },
    set name(name) {
      window.name = name;
    },
    get title() {
      return window.document.title;
    },
    set title(title) {
      window.document.title = title;
    },
    startedFromHomeScreen:
      !!window.navigator.standalone || window.matchMedia('(display-mode: standalone)').matches,
    localStorage: storageOf(window),
    history: window.history,
    onNavigation(handler) {
      window.addEventListener('popstate', (event) => handler((event as StateEvent).state));
    },
    onStorageChange(handler) {
      window.addEventListener('storage', (event) => {
        const { key, newValue } = event as StorageEvent;
        if (key !== null) handler(key, newValue);
      });
    },
  };
}

type StateEvent = Event & { readonly state: unknown };
type StorageEvent = Event & { readonly key: string | null; readonly newValue: string | null };

/** Browsers that refuse to keep data fail already when they are asked for the storage. */
export function storageOf(
  window = globalThis as unknown as Pick<BrowserWindow, 'localStorage'>,
): KeyValueStore | undefined {
  try {
    return window.localStorage ?? undefined;
  } catch {
    return undefined;
  }
}
