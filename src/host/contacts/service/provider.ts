/** What the address book service needs of whoever has contacts, and of where it keeps its settings. */
import type { Observable } from 'rxjs';
import type { IDataEvent } from '#foundation/contract/events';
import type { NumberContext } from '#foundation/contract/phone-numbers';
import type {
  Addressbook,
  AddressbookEntry,
  AddressbookSettings,
  ProviderAddressbookFindResult,
  ProviderEntryFindResult,
  ProviderReady,
} from '../../contract/addressbooks';
import type { AvailableDriver, ProviderConfig } from '../../contract/local-addressbook-service';

/** Whether entries come with their images, by the global id of the address book. */
export type FindSettingsByAddressbook = ReadonlyMap<string, { readonly loadImages?: boolean }>;

/** Loads images if any of the address books wants them, and if none says anything. */
export function isLoadImages(
  settings: FindSettingsByAddressbook | undefined,
  addressbookIds: readonly string[],
  providerId: string,
): boolean {
  const wishes = addressbookIds
    .map((id) => settings?.get(`${id}@${providerId}`)?.loadImages)
    .filter((wish) => wish !== undefined);
  return !wishes.length || wishes.includes(true);
}

/** Whoever can be asked for contacts. */
export interface ContactSource {
  readonly readyToUse: IDataEvent<ProviderReady>;
  findAddressbooks(force: boolean): Observable<ProviderAddressbookFindResult>;
  /** Without a text it lists all entries, without address books it covers all of them. */
  findByText(
    searchText: string | undefined,
    addressbooks: readonly Addressbook[] | undefined,
    firstIndex: number,
    pageSize: number,
    countAll: boolean,
    settings: FindSettingsByAddressbook,
  ): Observable<ProviderEntryFindResult>;
  findByNumber(
    number: string,
    addressbooks: readonly Addressbook[] | undefined,
    settings: FindSettingsByAddressbook,
  ): Promise<AddressbookEntry | undefined>;
  updateNumberContext(context: NumberContext): Promise<void>;
  onDestroy(): Promise<void>;
}

/** One connection that the user has made, such as one account. */
export interface LocalAddressbookProvider extends ContactSource {
  reconfigure(config: ProviderConfig): Promise<void>;
  /** The outcome shows in `readyToUse`. */
  performAction(action: 'authenticate'): Promise<void>;
}

/** A kind of address book. */
export interface LocalAddressbookDriver {
  /** Empty while it cannot make one more connection. */
  readonly available: IDataEvent<readonly AvailableDriver[]>;
  getDriverNames(): readonly string[];
  /** For drivers that connect without being asked. */
  autoCreateProviderConfig?(driver: AvailableDriver): ProviderConfig | undefined;
  /** For drivers with a single connection. */
  singletonProviderId?(driverName: string): string;
  createProvider(
    id: string,
    driverName: string,
    config: ProviderConfig,
    configStore: ProviderConfigStore,
    allowInteractive: boolean,
  ): Promise<LocalAddressbookProvider | undefined>;
  onDestroy(): Promise<void>;
}

/** Where one connection keeps its own settings. */
export interface ProviderConfigStore {
  storeConfig(config: ProviderConfig): Promise<void>;
}

export interface StoredProvider {
  readonly providerId: string;
  readonly driverName: string;
  readonly config: ProviderConfig;
}

export interface StoredAddressbookSettings extends AddressbookSettings {
  readonly providerId: string;
  readonly addressbookId: string;
}

export interface AddressbookConfig {
  readonly providers: readonly StoredProvider[];
  readonly addressbookSettings: readonly StoredAddressbookSettings[];
  /** The user has disconnected them, so they must not connect by themselves. */
  readonly driverNamesWithoutProviders: readonly string[];
}

export interface AddressbookConfigStore {
  /** Nothing, when what is stored cannot be read. */
  listProviderStores(): Promise<AddressbookConfig | undefined>;
  createProviderStore(
    providerId: string,
    driverName: string,
    config: ProviderConfig,
  ): Promise<ProviderConfigStore>;
  deleteProviderStore(providerId: string, driverName: string): Promise<void>;
  storeImportConfig(providerId: string, addressbookId: string, settings: AddressbookSettings): Promise<void>;
}

/** Keeps imported contacts on this computer. */
export interface AddressbookDatabaseProvider extends ContactSource {
  /** One batch; `importRun` tells it from what earlier imports have left. */
  storeContacts(
    addressbooks: readonly Addressbook[],
    importRun: string,
    imagesImported: boolean,
    entries: readonly AddressbookEntry[],
  ): Promise<void>;
  /** Ends an import: what it did not bring is gone. */
  cleanupAddressbook(addressbooks: readonly Addressbook[], importRun: string): Promise<void>;
  deleteAddressbooks(addressbooks: readonly Addressbook[], deleteRecursive: boolean): Promise<void>;
}
