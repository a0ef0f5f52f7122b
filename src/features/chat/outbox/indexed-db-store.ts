import type { WaitingMessage } from '../contract/outbox';
import type { OutboxStore } from './outbox';

interface StoredMessage extends WaitingMessage {
  /** The window that sends it. */
  readonly owner: string;
}

const table = 'messages';

/**
 * Keeps messages in the browser's database, which all windows of a login share. Each window sends its own; what a
 * closed window has left behind goes to the next one that asks.
 */
export class IndexedDbOutboxStore implements OutboxStore {
  private readonly owner = crypto.randomUUID();
  private database: Promise<IDBDatabase> | undefined;
  private hasAdopted = false;

  constructor(private readonly name: string) {
    // Held for as long as the window lives, which is how the others know.
    void navigator.locks?.request(this.lockOf(this.owner), () => new Promise(() => {}));
  }

  async adopt(): Promise<readonly WaitingMessage[]> {
    const { locks } = navigator;
    if (locks) return locks.request(`${this.name} adoption`, () => this.takeOver());
    // Nobody knows which windows live, and those that have just written something certainly do.
    return this.hasAdopted ? [] : this.takeOver();
  }

  private async takeOver(): Promise<readonly WaitingMessage[]> {
    this.hasAdopted = true;
    const { held = [] } = (await navigator.locks?.query()) ?? {};
    const alive = new Set(held.map(({ name }) => name));
    const stored = await this.run<StoredMessage[]>('readonly', (messages) => messages.getAll());
    const known = new Set(stored.map(({ id }) => id));
    const hurried = this.hurried().filter(({ id }) => !known.has(id));
    const orphans = [...stored, ...hurried].filter(({ owner }) => !alive.has(this.lockOf(owner)));
    for (const message of orphans) await this.put(message);
    return orphans.map(({ owner: _, ...message }) => message);
  }

  async put(message: WaitingMessage): Promise<void> {
    const stored: StoredMessage = { ...message, owner: this.owner };
    const key = this.hurriedKey(message.id);
    try {
      // The database takes a moment, in which a reload of the page would lose the message.
      localStorage.setItem(key, JSON.stringify(stored));
    } catch {
      // It is full, so only that moment stays at risk.
    }
    await this.run('readwrite', (messages) => messages.put(stored));
    localStorage.removeItem(key);
  }

  async remove(id: string): Promise<void> {
    localStorage.removeItem(this.hurriedKey(id));
    await this.run('readwrite', (messages) => messages.delete(id));
  }

  async clear(): Promise<void> {
    for (const { id } of this.hurried()) localStorage.removeItem(this.hurriedKey(id));
    await this.run('readwrite', (messages) => messages.clear());
  }

  private readonly hurriedKey = (id: string) => `${this.name} ${id}`;

  /** What has not reached the database. */
  private hurried(): readonly StoredMessage[] {
    return Object.entries(localStorage).flatMap(([key, text]) =>
      key.startsWith(this.hurriedKey('')) ? JSON.parse(text) : [],
    );
  }

  private readonly lockOf = (owner: string) => `${this.name} ${owner}`;

  /** Fails where the browser has no database, such as in some private windows. */
  private async open(): Promise<IDBDatabase> {
    const request = indexedDB.open(this.name, 1);
    request.onupgradeneeded = () => request.result.createObjectStore(table, { keyPath: 'id' });
    return outcomeOf(request);
  }

  private async run<T>(mode: IDBTransactionMode, ask: (messages: IDBObjectStore) => IDBRequest): Promise<T> {
    this.database ??= this.open();
    const database = await this.database;
    return outcomeOf(ask(database.transaction(table, mode).objectStore(table)));
  }
}

const outcomeOf = <T>(request: IDBRequest): Promise<T> =>
  new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
