import { defer, from } from 'rxjs';
import { DataEventDispatcher } from '#foundation/contract/events';
import type { NumberContext } from '#foundation/contract/phone-numbers';
import { searchable } from '#foundation/search';
import {
  Address,
  type Addressbook,
  type AddressbookEntry,
  allContacts,
  AddressbookEntry as Entry,
  type ProviderCapabilities,
  type ProviderEntryFindResult,
} from '../../contract/addressbooks';
import type { AvailableDriver, ProviderConfig } from '../../contract/local-addressbook-service';
import { matcherOf, normalizedNumbers } from '../matching';
import type {
  LocalAddressbookDriver,
  LocalAddressbookProvider,
  ProviderConfigStore,
} from '../service/provider';
import { serializeSearchRequests } from './serialize';

export interface ContactFolder {
  readonly id: string;
  readonly name: string;
  readonly contacts: readonly Omit<AddressbookEntry, 'providerId' | 'addressbookIds'>[];
}

/** A program of this computer that has contacts. */
export interface ContactProgram {
  readonly driverName: string;
  /** Of the address book that stands for all folders. */
  readonly name: () => string;
  /** Fails when the program is missing, or the user does not let us. */
  checkAccess(): Promise<unknown>;
  readContacts(): Promise<readonly ContactFolder[]>;
}

/** Asking a program for everything takes its time, so a search does it only now and then. */
const maxAgeMsecs = 5 * 60_000;

const providerCapabilities: ProviderCapabilities = {
  listAllSupport: 'ArbitraryAddressbooks',
  textSearchSupport: 'NoAddressbookQuery',
  maxPageSize: 1000,
};

/** Connects with the program by itself, and once. */
export class ProgramDriver implements LocalAddressbookDriver {
  readonly available: DataEventDispatcher<readonly AvailableDriver[]>;

  constructor(private readonly program: ContactProgram) {
    this.available = new DataEventDispatcher<readonly AvailableDriver[]>([this.description]);
  }

  private get description(): AvailableDriver {
    return { driverName: this.program.driverName };
  }

  getDriverNames = () => [this.program.driverName];
  autoCreateProviderConfig = () => ({});
  singletonProviderId = (driverName: string) => `Provider${driverName}`;

  async createProvider(
    id: string,
    _driverName: string,
    _config: ProviderConfig,
    configStore: ProviderConfigStore,
  ): Promise<LocalAddressbookProvider> {
    this.available.trigger([]);
    const provider = new ProgramProvider(id, this.program, configStore, () =>
      this.available.trigger([this.description]),
    );
    try {
      await this.program.checkAccess();
    } catch (error) {
      await provider.onDestroy();
      throw error;
    }
    return serializeSearchRequests(provider);
  }

  async onDestroy(): Promise<void> {}
}

class ProgramProvider implements LocalAddressbookProvider {
  readonly readyToUse = new DataEventDispatcher({
    requiresAuth: false,
    readyForListAddressbooks: true,
    providerCapabilities,
  });
  private folders: readonly ContactFolder[] = [];
  private entries: readonly AddressbookEntry[] = [];
  private readAt = 0;
  private context: NumberContext = {};

  constructor(
    private readonly id: string,
    private readonly program: ContactProgram,
    private readonly configStore: ProviderConfigStore,
    private readonly destroyed: () => void,
  ) {}

  private async read(maxAge = 0): Promise<void> {
    if (Date.now() - this.readAt < maxAge) return;
    this.folders = await this.program.readContacts();
    this.entries = entriesOf(this.id, this.folders);
    this.readAt = Date.now();
  }

  findAddressbooks(force: boolean) {
    return defer(async () => {
      await this.read(force ? 0 : maxAgeMsecs);
      return { providerId: this.id, list: this.addressbooks() };
    });
  }

  findByText(
    text: string | undefined,
    addressbooks: readonly Addressbook[] | undefined,
    firstIndex: number,
    pageSize: number,
  ) {
    return from(this.find(text, addressbooks, firstIndex, pageSize));
  }

  // A program has no index of numbers: once its contacts have been imported, they are found by them.
  findByNumber = async () => undefined;
  updateNumberContext = async (context: NumberContext) => {
    this.context = context;
  };
  performAction = async () => {};
  reconfigure = (config: ProviderConfig) => this.configStore.storeConfig(config);
  onDestroy = async () => this.destroyed();

  private async find(
    text: string | undefined,
    addressbooks: readonly Addressbook[] | undefined,
    firstIndex: number,
    pageSize: number,
  ): Promise<ProviderEntryFindResult> {
    // An import wants what is there now, and all its pages from the same moment.
    await this.read(text || firstIndex ? maxAgeMsecs : 0);
    const wanted = addressbooks && new Set(addressbooks.map(({ addressbookId }) => addressbookId));
    const matches = matcherOf(text ?? '', this.context);
    const found = this.entries.filter((entry) => {
      if (wanted && !entry.addressbookIds.some((id) => wanted.has(id))) return false;
      return (
        !text ||
        matches({
          text: searchable(Entry.searchFields(entry).join('\n')),
          numbers: normalizedNumbers(Address.numbers(entry.address), this.context),
        })
      );
    });
    return {
      providerId: this.id,
      list: found.slice(firstIndex, firstIndex + pageSize),
      queriedAddressbooks: addressbooks ?? this.addressbooks(),
      fullCount: found.length,
      haveMore: found.length > firstIndex + pageSize,
      imagesLoaded: true,
    };
  }

  private addressbooks(): Addressbook[] {
    const book = (addressbookId: string, name: string, numberOfContacts: number): Addressbook => ({
      providerId: this.id,
      addressbookId,
      name,
      parentAddressbookId: addressbookId === allContacts ? undefined : allContacts,
      containsSubAddressbookContacts: addressbookId === allContacts,
      imagesImported: false,
      numberOfContacts,
      capabilities: {
        importAllowed: true,
        searchText: addressbookId === allContacts,
        reverseLookup: false,
        loadImages: this.entries.some(({ imageDataBase64 }) => !!imageDataBase64),
        contactCount: 'Exact',
      },
    });
    return [
      book(allContacts, this.program.name(), this.entries.length),
      ...this.folders.map(({ id, name, contacts }) => book(id, name, contacts.length)),
    ];
  }
}

/** A contact can lie in several folders. */
function entriesOf(providerId: string, folders: readonly ContactFolder[]): AddressbookEntry[] {
  const entries = new Map<string, AddressbookEntry>();
  for (const { id, contacts } of folders) {
    for (const contact of contacts) {
      const { addressbookIds = [allContacts] } = entries.get(contact.entryId) ?? {};
      entries.set(contact.entryId, { ...contact, providerId, addressbookIds: [...addressbookIds, id] });
    }
  }
  return [...entries.values()];
}
