import type { StorageLogin } from '../contract/storage';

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

  private open(name: string): DatabaseTable | undefined {
    const login = this.login();
    if (!login || !this.factory) return undefined;
    const { userName, baseUrl, originalUserName = '' } = login;
    return new DatabaseTable(
      JSON.stringify([name, userName, baseUrl, originalUserName]),
      'entries',
      {},
      this.factory,
    );
  }
}

class OpenedDatabase implements UserIndexedDb {
  private table: DatabaseTable | undefined;

  constructor(
    private readonly open: () => DatabaseTable | undefined,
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

  private async run(...question: Parameters<DatabaseTable['run']>): Promise<unknown> {
    this.table ??= this.open();
    return this.table?.run(...question);
  }
}

/** The one table of a database. It opens when it is needed, also after the browser has closed it. */
export class DatabaseTable {
  private opened: Promise<IDBDatabase> | undefined;

  constructor(
    private readonly database: string,
    private readonly name: string,
    private readonly options: IDBObjectStoreParameters,
    private readonly factory?: IDBFactory,
  ) {}

  /** Ends when the outcome is kept: on a full disk, the browser takes back what it has accepted before. */
  async run<T>(
    mode: IDBTransactionMode,
    ask: (entries: IDBObjectStore) => { readonly result: T },
  ): Promise<T> {
    const opened = this.opened ?? this.open();
    this.opened = opened;
    const database = await opened.catch((error) => {
      if (this.opened === opened) this.opened = undefined;
      throw error;
    });
    const transaction = database.transaction(this.name, mode);
    const request = ask(transaction.objectStore(this.name));
    transaction.commit?.();
    await new Promise<void>((resolve, reject) => {
      transaction.oncomplete = () => resolve();
      transaction.onabort = () => reject(transaction.error);
    });
    return request.result;
  }

  private async open(version?: number): Promise<IDBDatabase> {
    const request = (this.factory ?? indexedDB).open(this.database, version);
    request.onupgradeneeded = () => request.result.createObjectStore(this.name, this.options);
    const database = await new Promise<IDBDatabase>((resolve, reject) => {
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => reject(request.error);
    });
    // Browsers that end in the wrong moment leave a database without its table.
    if (!database.objectStoreNames.contains(this.name)) {
      database.close();
      return this.open(database.version + 1);
    }
    const forget = () => {
      this.opened = undefined;
    };
    database.onclose = forget;
    // Another window wants to delete or renew it.
    database.onversionchange = () => {
      database.close();
      forget();
    };
    return database;
  }
}
