import { lastValueFrom, type Observable, tap } from 'rxjs';
import type { Clock } from '#foundation/clock';
import { EqualityHelper } from '#foundation/contract/equality';
import { DataEventDispatcher, type IDataEvent } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { NumberContext } from '#foundation/contract/phone-numbers';
import {
  Addressbook,
  type AddressbookSettings,
  databaseId,
  type ImportProgress,
  type ProviderAddressbooks,
  ProviderAddressbookTree,
  type ProviderEntryFindResult,
  type ProviderStatus,
} from '../../contract/addressbooks';
import type {
  AvailableDriver,
  EntryAndAdressbookName,
  LocalAddressbookService,
  ProviderConfig,
  UnavailableDriver,
} from '../../contract/local-addressbook-service';
import { askAll } from './fan-out';
import { ContactFinder, withNames } from './find';
import { ImportQueue } from './import';
import type {
  AddressbookConfigStore,
  AddressbookDatabaseProvider,
  ContactSource,
  LocalAddressbookDriver,
} from './provider';
import { ProviderConnections } from './provider-connections';
import { buildForest, emptyForest } from './tree';

const log = getLogger('LocalAddressbookServiceImpl');
const { globalId, sourceId } = Addressbook;

/** How often we look whether an import is due. */
const checkIntervalMsecs = 60_000;

/**
 * Runs wherever the contacts are: in the desktop host, or in the window of a phone shell. After `onDestroy` it can begin
 * anew, for the next user.
 */
export class LocalAddressbookServiceImpl implements LocalAddressbookService {
  readonly unavailableDrivers = new DataEventDispatcher<readonly UnavailableDriver[]>([]);
  readonly availableAddressbooks = new DataEventDispatcher<readonly ProviderAddressbookTree[]>([]);
  readonly cachedAddressbooksWithoutProvider = new DataEventDispatcher<readonly ProviderAddressbooks[]>([]);

  readonly settingsUnreadable = new DataEventDispatcher(false);

  readonly availableDrivers: IDataEvent<readonly AvailableDriver[]>;
  readonly providers: IDataEvent<readonly ProviderStatus[]>;
  readonly importQueue: IDataEvent<readonly Addressbook[]>;
  readonly currentImport: IDataEvent<ImportProgress | undefined>;

  private readonly connections: ProviderConnections;
  private readonly finder: ContactFinder;
  private readonly imports: ImportQueue;

  private databaseProvider: AddressbookDatabaseProvider | undefined;
  private numberContext: NumberContext | undefined;
  private found: ReadonlyMap<string, readonly Addressbook[]> = new Map();
  private readonly settings = new Map<string, AddressbookSettings>();
  private forest = emptyForest;
  private lastScan = 0;
  private latestResult = 0;
  private stopChecking: (() => void) | undefined;

  /** Without a store, nothing can be connected. */
  constructor(
    private readonly clock: Clock,
    private readonly configStore?: AddressbookConfigStore,
  ) {
    this.connections = new ProviderConnections({
      configStore,
      hasDatabase: () => !!this.databaseProvider,
      numberContext: () => this.numberContext,
      changed: () => void this.rescan(),
    });
    const around = { sources: () => this.sources(), forest: () => this.forest };
    this.finder = new ContactFinder(around);
    this.imports = new ImportQueue({
      ...around,
      clock,
      finder: this.finder,
      database: () => this.databaseProvider,
      changed: () => this.buildForest(),
      rescan: () => this.rescan(),
      storedSettings: (book) => this.settings.get(globalId(book)),
      updateSettings: (book, change) => this.updateSettings(book, change),
    });
    this.availableDrivers = this.connections.availableDrivers;
    this.providers = this.connections.statuses;
    this.importQueue = this.imports.importQueue;
    this.currentImport = this.imports.currentImport;
  }

  /** Imports need it. */
  set database(database: AddressbookDatabaseProvider | undefined) {
    this.databaseProvider = database;
    if (this.numberContext) {
      log.reason('updateNumberContext', database?.updateNumberContext(this.numberContext))();
    }
    this.connections.publishStatuses();
  }

  registerDriver(...drivers: readonly (LocalAddressbookDriver | undefined)[]): void {
    this.connections.registerDriver(...drivers);
  }

  async loadFromStore(): Promise<void> {
    const stored = await this.configStore?.listProviderStores();
    this.settingsUnreadable.triggerIfChanged(!!this.configStore && !stored);
    for (const { providerId, addressbookId, ...settings } of stored?.addressbookSettings ?? []) {
      this.settings.set(`${addressbookId}@${providerId}`, settings);
    }
    await this.connections.connectStored(stored?.providers ?? [], stored?.driverNamesWithoutProviders ?? []);
    this.checkRegularly();
  }

  async onDestroy(): Promise<void> {
    this.stopChecking?.();
    this.stopChecking = undefined;
    this.imports.cancelAll();
    const database = this.databaseProvider;
    this.databaseProvider = undefined;
    await this.connections.onDestroy();
    this.settings.clear();
    this.latestResult = this.lastScan;
    this.found = new Map();
    this.buildForest();
    await database?.onDestroy();
  }

  async addProvider(driverName: string, config: ProviderConfig, allowInteractive: boolean) {
    return this.connections.add(driverName, config, allowInteractive);
  }

  async reconfigureProvider(id: string, config: ProviderConfig): Promise<ProviderStatus> {
    const connection = this.connections.find(id);
    await connection.provider.reconfigure(config);
    return connection.status;
  }

  async performAuthentication(id: string): Promise<void> {
    await this.connections.find(id).provider.performAction('authenticate');
  }

  async loadProviderConfig(id: string): Promise<ProviderConfig | undefined> {
    const stored = await this.configStore?.listProviderStores();
    const found = stored?.providers.find(({ providerId }) => providerId === id);
    // What opens the account stays in this process.
    return found && { ...found.config, tokenCache: undefined };
  }

  removeProvider(id: string): Promise<void> {
    return this.connections.remove(id);
  }

  async rescanAddressbooks(force: boolean): Promise<void> {
    const ready = [...this.sources()].filter(([, { readyToUse }]) => {
      const { readyForListAddressbooks, requiresAuth } = readyToUse.value ?? {};
      return readyForListAddressbooks && !requiresAuth;
    });
    const scan = ++this.lastScan;
    const found = new Map<string, readonly Addressbook[]>();
    const lists = askAll(new Map(ready), (source) => source.findAddressbooks(force)).pipe(
      tap(({ providerId, list }) => found.set(providerId, list)),
    );
    try {
      await lastValueFrom(lists, { defaultValue: undefined });
    } finally {
      if (scan > this.latestResult) {
        this.latestResult = scan;
        this.found = this.withSilentProviders(found);
        this.buildForest();
      }
    }
  }

  /** Without a network, what has been imported is still there. */
  private withSilentProviders(
    found: ReadonlyMap<string, readonly Addressbook[]>,
  ): ReadonlyMap<string, readonly Addressbook[]> {
    const silent = [...this.sources().keys()].filter((id) => !found.has(id));
    const known = silent.map(
      (id) => [id, this.found.get(id) ?? originalsOf(id, found.get(databaseId))] as const,
    );
    return new Map([...found, ...known]);
  }

  findByText(
    searchText: string,
    addressbooks: readonly Addressbook[] | undefined,
    firstIndex: number,
    pageSize: number,
    countAll: boolean,
    noCache: boolean,
  ): Observable<ProviderEntryFindResult> {
    const books = this.forest.forTextSearch.limit(addressbooks);
    return withNames(this.finder.findByText(searchText, books, { firstIndex, pageSize, countAll }, noCache));
  }

  async findByTextInImported(
    searchText: string,
    addressbooks: readonly Addressbook[] | undefined,
    firstIndex: number,
    pageSize: number,
  ): Promise<ProviderEntryFindResult> {
    const books = this.forest.forTextSearch.limit(addressbooks);
    return this.finder.findInImported(searchText, books, { firstIndex, pageSize, countAll: true });
  }

  async findByNumberUncached(
    number: string,
    addressbooks?: readonly Addressbook[],
  ): Promise<EntryAndAdressbookName | undefined> {
    const books = this.forest.forNumberSearch.limit(addressbooks);
    const entry = await this.finder.findByNumber(number, books);
    if (!entry) return undefined;
    const addressbookName = this.namesOf(entry.addressbookIds, entry.providerId);
    return { entry, addressbookName: addressbookName || undefined };
  }

  async getAddressBookNamesFor(addressbookIds: readonly string[]): Promise<string> {
    return this.namesOf(addressbookIds);
  }

  async updateNumberContext(context: NumberContext | undefined): Promise<void> {
    if (!context) return;
    // Contacts hold numbers without the prefix that is dialled here.
    const { cityCode, countryCode } = context;
    if (EqualityHelper.equals({ cityCode, countryCode }, this.numberContext)) return;
    this.numberContext = { cityCode, countryCode };
    for (const source of this.sources().values()) await source.updateNumberContext(this.numberContext);
  }

  async importAddressbooks(addressbooks: readonly Addressbook[]): Promise<void> {
    this.imports.add(addressbooks);
  }

  async cancelAllImports(): Promise<void> {
    this.imports.cancelAll();
  }

  async deleteImportedAddressbooks(
    addressbooks: readonly Addressbook[],
    deleteRecursive: boolean,
  ): Promise<void> {
    if (!this.databaseProvider) throw new Error('no database');
    await this.databaseProvider
      .deleteAddressbooks(addressbooks, deleteRecursive)
      .finally(() => this.rescan());
  }

  async deleteImportedWithoutProvider(): Promise<void> {
    for (const { addressbooks } of this.cachedAddressbooksWithoutProvider.value ?? []) {
      await this.deleteImportedAddressbooks(addressbooks, true);
    }
  }

  async updateSettings(book: Addressbook, change: AddressbookSettings): Promise<void> {
    const given = Object.entries(change).filter(([, value]) => value !== undefined);
    const settings = { ...this.settings.get(globalId(book)), ...Object.fromEntries(given) };
    this.settings.set(globalId(book), settings);
    this.buildForest();
    await this.configStore?.storeImportConfig(sourceId(book), book.addressbookId, settings);
    this.imports.addDue();
  }

  private sources(): ReadonlyMap<string, ContactSource> {
    const database = this.databaseProvider;
    return new Map<string, ContactSource>([
      ...(database ? [[databaseId, database] as const] : []),
      ...this.connections.providers,
    ]);
  }

  private rescan(): Promise<void> {
    return this.rescanAddressbooks(false).catch((error) => log.w('Cannot scan addressbooks', error)());
  }

  private buildForest(): void {
    this.forest = buildForest({
      found: this.found,
      importing: this.imports.importing,
      settings: this.settings,
      hasDatabase: !!this.databaseProvider,
    });
    this.availableAddressbooks.triggerIfChanged(this.forest.trees);
    this.cachedAddressbooksWithoutProvider.triggerIfChanged(this.forest.withoutProvider);
  }

  /** Two providers can use the same ids. */
  private namesOf(ids: readonly string[], providerId?: string): string {
    return this.forest.trees
      .filter((tree) => !providerId || tree.providerId === providerId)
      .flatMap((tree) => ProviderAddressbookTree.flattened(tree))
      .flatMap(({ node: { addressbook } }) =>
        ids.includes(addressbook.addressbookId) ? addressbook.name : [],
      )
      .sort()
      .join(', ');
  }

  private checkRegularly(): void {
    this.stopChecking?.();
    const check = () => {
      this.imports.addDue();
      this.checkRegularly();
    };
    this.stopChecking = this.clock.after(checkIntervalMsecs, check);
  }
}

/** The address books of a provider as far as they have been imported. */
function originalsOf(providerId: string, imported: readonly Addressbook[] = []): readonly Addressbook[] {
  const own = imported.filter((book) => sourceId(book) === providerId);
  const ids = new Set(own.map(({ addressbookId }) => addressbookId));
  return own.map(({ cachedFromProviderId: _, ...book }) => ({
    ...book,
    providerId,
    parentAddressbookId: ids.has(book.parentAddressbookId ?? '') ? book.parentAddressbookId : undefined,
  }));
}
