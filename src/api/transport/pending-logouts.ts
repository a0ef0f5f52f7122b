import { type KeyValueStore, MemoryStorage, storageOf } from '#foundation/storage/page';

export interface PendingLogout {
  readonly removeDevice: boolean;
}

const prefix = 'logout:';

/**
 * Logouts that their servers have yet to hear, by the server's address. They outlive the page, as the cookie does that
 * would log the user in again, and all pages of this browser see them.
 */
export class PendingLogouts {
  constructor(private storage: KeyValueStore = storageOf() ?? new MemoryStorage()) {}

  get(server: string): PendingLogout | undefined {
    const stored = this.storage.getItem(prefix + server);
    return stored === null ? undefined : { removeDevice: stored === 'true' };
  }

  add(server: string, { removeDevice }: PendingLogout): void {
    try {
      this.storage.setItem(prefix + server, `${removeDevice}`);
    } catch {
      // In a full storage only this page knows it.
      this.storage = new MemoryStorage();
      this.storage.setItem(prefix + server, `${removeDevice}`);
    }
  }

  remove(server: string): void {
    this.storage.removeItem(prefix + server);
  }

  /** Calls when another page has added or removed one; the result calls it off. */
  watch(server: string, run: () => void): () => void {
    const heard = (event: Event) => {
      if ((event as Event & { readonly key: string | null }).key === prefix + server) run();
    };
    globalThis.addEventListener?.('storage', heard);
    return () => globalThis.removeEventListener?.('storage', heard);
  }
}
