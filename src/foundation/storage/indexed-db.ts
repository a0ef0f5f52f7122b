import type { StorageLogin } from '../contract/storage';

const store = 'entries';

/** Keeps large records of one login by their keys. Where the browser has no database, it forgets at once. */
export interface UserIndexedDb {
  put(key: string, value: unknown): Promise<void>;
  get(key: string): Promise<unknown>;
  clear(): Promise<void>;
}

/** The databases of one login on this device. */
export class IndexedDbFactory {
  private readonly databases = new Map<string, OpenedDatabase>();
  private ended = false;

  constructor(
    private readonly login: () => StorageLogin | undefined,
    private readonly factory: IDBFactory | undefined = globalThis.indexedDB,
  ) {}

  database(name: string): UserIndexedDb {
    const known =
      this.databases.get(name) ??
      new OpenedDatabase(
        () => this.open(name),
        () => !this.ended,
      );
    this.databases.set(name, known);
    return known;
  }

  /** Forgets everything for good: what wants to be kept at the last moment would stay behind after the logout. */
  async end(): Promise<void> {
    this.ended = true;
    await Promise.all(Array.from(this.databases.values(), (database) => database.clear()));
  }

  private async open(name: string): Promise<IDBDatabase | undefined> {
    const login = this.login();
    if (!login || !this.factory) return undefined;
    const { userName, baseUrl, originalUserName = '' } = login;
    const request = this.factory.open(JSON.stringify([name, userName, baseUrl, originalUserName]));
    request.onupgradeneeded = () => request.result.createObjectStore(store);
    const database = await done(request);
    // Another window wants to delete or renew it.
    database.onversionchange = () => database.close();
    return database;
  }
}

class OpenedDatabase implements UserIndexedDb {
  private opened?: Promise<IDBDatabase | undefined>;

  constructor(
    private readonly open: () => Promise<IDBDatabase | undefined>,
    private readonly keeps: () => boolean,
  ) {}

  async put(key: string, value: unknown): Promise<void> {
    if (this.keeps()) await this.run('readwrite', (entries) => entries.put(value, key));
  }

  get(key: string): Promise<unknown> {
    return this.run('readonly', (entries) => entries.get(key));
  }

  async clear(): Promise<void> {
    await this.run('readwrite', (entries) => entries.clear());
  }

  private async run<T>(
    mode: IDBTransactionMode,
    act: (entries: IDBObjectStore) => IDBRequest<T>,
  ): Promise<T | undefined> {
    this.opened ??= this.open();
    const database = await this.opened.catch((error) => {
      this.opened = undefined;
      throw error;
    });
    return database && done(act(database.transaction(store, mode).objectStore(store)));
  }
}

const done = <T>(request: IDBRequest<T>): Promise<T> =>
  new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
