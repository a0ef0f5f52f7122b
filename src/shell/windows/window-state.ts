import { environment } from '#foundation/contract/client';
import { getLogger } from '#foundation/contract/logging';
import type { BrowserStorageService, StoredEvent } from '#foundation/contract/storage';

const log = getLogger('WindowState');

/**
 * Keeps what a main window shows. Each one finds its own state after a reload; the first one that is open also keeps it
 * for the next start, when windows have new names. A window that a link has opened never does: it shows but one thing.
 */
export class StoredWindowState {
  private readonly own: StoredEvent<unknown>;
  private readonly last: StoredEvent<unknown>;
  private readonly version: StoredEvent<string>;

  static async open(storage: BrowserStorageService, byLink: boolean): Promise<StoredWindowState> {
    const openedByLink = storage.dataEvent('window-opened-by-link', 'BrowserWindow', false);
    if (byLink) await openedByLink.set(true).catch((error) => log.reason('A reload will not know', error)());
    const isFirst = !byLink && !(await openedByLink.awaitTriggered()) && (await becomeFirst());
    return new StoredWindowState(storage, isFirst);
  }

  private constructor(
    storage: BrowserStorageService,
    private readonly isFirst: boolean,
    private readonly currentVersion = environment.version,
  ) {
    this.own = storage.dataEvent('window-layout', 'BrowserWindow', undefined);
    this.last = storage.dataEvent('last-window-layout', 'Browser', undefined);
    this.version = storage.dataEvent('last-known-version', 'Browser', '');
  }

  /** A new version starts afresh, as its apps may have changed. */
  async load(): Promise<unknown> {
    if ((await this.version.awaitTriggered()) !== this.currentVersion) return undefined;
    return this.own.value ?? (this.isFirst ? this.last.value : undefined);
  }

  /** A layout that finds no room costs itself, never the settings beside it. */
  async save(state: unknown): Promise<void> {
    try {
      if (this.version.value !== this.currentVersion) await this.version.set(this.currentVersion);
      await this.own.set(state);
      if (this.isFirst) await this.last.set(state);
    } catch (error) {
      log.reason('The layout is not kept', error)();
      await this.last.set(undefined);
      await this.own.set(undefined);
    }
  }
}

/** True in one window at a time, until it closes. */
function becomeFirst(): Promise<boolean> {
  return new Promise((resolve) => {
    const locks = navigator.locks as LockManager | undefined;
    if (!locks) resolve(true);
    const held = locks?.request('first-main-window', { ifAvailable: true }, (lock) => {
      resolve(!!lock);
      return lock && new Promise(() => {});
    });
    // Browsers that keep nothing refuse it.
    held?.catch(() => resolve(true));
  });
}
