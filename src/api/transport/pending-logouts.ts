import { PromiseHelper } from '#foundation/contract/promises';
import { type KeyValueStore, MemoryStorage, storageOf } from '#foundation/storage/page';

export interface PendingLogout {
  readonly removeDevice: boolean;
}

const prefix = 'logout:';

/** So long a change of the storage may take to the other pages. */
const tellingMsecs = 200;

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

  /** Whoever comes later learns what the first one has reached; only over secure lines can browsers tell pages to wait. */
  inTurn<T>(server: string, run: () => Promise<T>): Promise<T> {
    const { locks } = globalThis.navigator ?? {};
    if (!locks) return run();
    return new Promise((resolve, reject) => {
      const runAndTell = async () => {
        await run().then(resolve, reject);
        await PromiseHelper.delay(tellingMsecs);
      };
      locks.request(prefix + server, runAndTell).catch(reject);
    });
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
