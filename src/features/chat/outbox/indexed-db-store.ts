import { getLogger } from '#foundation/contract/logging';
import { DatabaseTable } from '#foundation/storage/indexed-db';
import type { WaitingMessage } from '../contract/outbox';
import type { OutboxStore } from './outbox-store';

/** With the window that sends it. */
type Stored<T> = T & { readonly owner: string };

const log = getLogger('OutboxStore');

function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** Whatever else is on this device may have been cut off or changed. */
function isWhole<T extends WaitingMessage>(stored: unknown): stored is Stored<T> {
  const { id, createdAt, message } = (stored ?? {}) as Partial<WaitingMessage>;
  const isWritten = typeof message?.receiverUri === 'string' && typeof message.text === 'string';
  return isWritten && typeof id === 'string' && Number.isFinite(createdAt);
}

/**
 * Keeps messages in the browser's database, which all windows of a login share. Each window sends its own; what a
 * closed window has left behind goes to the next one that asks.
 */
export class IndexedDbOutboxStore<T extends WaitingMessage = WaitingMessage> implements OutboxStore<T> {
  private readonly owner = crypto.randomUUID();
  private readonly ended = Promise.withResolvers<void>();
  private readonly table: DatabaseTable;
  private hasAdopted = false;

  constructor(private readonly name: string) {
    this.table = new DatabaseTable(name, 'messages', { keyPath: 'id' });
    // Held for as long as somebody here sends them, which is how the others know. Browsers that keep nothing refuse it.
    navigator.locks?.request(this.lockOf(this.owner), () => this.ended.promise).catch(() => {});
  }

  /** The login has ended, and the window may live on: whoever opens the outbox next takes over what is left. */
  close(): void {
    this.ended.resolve();
  }

  async adopt(): Promise<readonly T[]> {
    const { locks } = navigator;
    if (locks) return locks.request(`${this.name} adoption`, () => this.takeOver());
    // Nobody knows which windows live, and those that have just written something certainly do.
    return this.hasAdopted ? [] : this.takeOver();
  }

  private async takeOver(): Promise<readonly T[]> {
    this.hasAdopted = true;
    const { held = [] } = (await navigator.locks?.query()) ?? {};
    const alive = new Set(held.map(({ name }) => name));
    const stored = await this.stored();
    const known = new Set(stored.map(({ id }) => id));
    const hurried = this.hurried().filter(({ id }) => !known.has(id));
    const orphans = [...stored, ...hurried].filter(({ owner }) => !alive.has(this.lockOf(owner)));
    for (const message of orphans) {
      await this.put(message).catch((error) => log.reason('An unsent message cannot be stored', error)());
    }
    return orphans.map(({ owner: _, ...message }) => message as unknown as T);
  }

  /** Without the database there is still what has not reached it. */
  private async stored(): Promise<readonly Stored<T>[]> {
    try {
      const found = await this.table.run<unknown[]>('readonly', (messages) => messages.getAll());
      for (const damaged of found.filter((one) => !isWhole(one))) {
        log.w('An unsent message was damaged')();
        await this.remove((damaged as T).id);
      }
      return found.filter(isWhole<T>);
    } catch (error) {
      log.reason('Unsent messages cannot be read', error)();
      return [];
    }
  }

  async put(message: T): Promise<void> {
    const stored: Stored<T> = { ...message, owner: this.owner };
    const key = this.hurriedKey(message.id);
    try {
      // The database takes a moment, in which a reload of the page would lose the message.
      localStorage.setItem(key, JSON.stringify(stored));
    } catch {
      // It is full, so only that moment stays at risk.
    }
    await this.table.run('readwrite', (messages) => messages.put(stored));
    localStorage.removeItem(key);
  }

  async remove(id: string): Promise<void> {
    localStorage.removeItem(this.hurriedKey(id));
    await this.table.run('readwrite', (messages) => messages.delete(id));
  }

  async clear(): Promise<void> {
    for (const { id } of this.hurried()) localStorage.removeItem(this.hurriedKey(id));
    await this.table.run('readwrite', (messages) => messages.clear());
  }

  private readonly hurriedKey = (id: string) => `${this.name} ${id}`;

  /** What has not reached the database. */
  private hurried(): readonly Stored<T>[] {
    return Object.entries(localStorage).flatMap(([key, text]) => {
      if (!key.startsWith(this.hurriedKey(''))) return [];
      const message = parsed(text);
      if (isWhole<T>(message)) return message;
      log.w('An unsent message was damaged')();
      localStorage.removeItem(key);
      return [];
    });
  }

  private readonly lockOf = (owner: string) => `${this.name} ${owner}`;
}
