import { of } from 'rxjs';
import { DataEventDispatcher } from '#foundation/contract/events';
import {
  type Addressbook,
  type AddressbookEntry,
  type ProviderCapabilities,
  type ProviderReady,
} from '../contract/addressbooks';
import type { LocalAddressbookDriver, LocalAddressbookProvider } from './service/provider';

export const testBook = (addressbookId: string, more: Partial<Addressbook> = {}): Addressbook => ({
  providerId: 'p',
  addressbookId,
  name: addressbookId.toUpperCase(),
  containsSubAddressbookContacts: false,
  imagesImported: false,
  capabilities: {
    importAllowed: true,
    searchText: true,
    reverseLookup: true,
    loadImages: true,
    contactCount: 'Exact',
  },
  ...more,
});

export const testEntry = (entryId: string, more: Partial<AddressbookEntry> = {}): AddressbookEntry => ({
  providerId: 'p',
  entryId,
  addressbookIds: ['a'],
  entryType: 'Person',
  lastName: entryId,
  ...more,
});

/** An account with contacts in memory, whose questions are kept. */
export class TestProvider implements LocalAddressbookProvider {
  readonly readyToUse: DataEventDispatcher<ProviderReady>;
  readonly questions: string[] = [];
  fails = false;
  /** It can't even be connected. */
  isAway = false;

  constructor(
    readonly id: string,
    public books: readonly Addressbook[],
    public entries: readonly AddressbookEntry[],
    capabilities: ProviderCapabilities = {
      listAllSupport: 'ArbitraryAddressbooks',
      textSearchSupport: 'ArbitraryAddressbooks',
      numberSearchSupport: 'ArbitraryAddressbooks',
    },
  ) {
    this.readyToUse = new DataEventDispatcher<ProviderReady>({
      requiresAuth: false,
      readyForListAddressbooks: true,
      providerCapabilities: capabilities,
    });
  }

  findAddressbooks = () => {
    if (this.fails) throw new Error('no network');
    return of({ providerId: this.id, list: this.books });
  };

  findByText: LocalAddressbookProvider['findByText'] = (text = '', books, firstIndex, pageSize) => {
    const ids = books?.map(({ addressbookId }) => addressbookId);
    this.questions.push(`${text}|${ids ?? 'everything'}|${firstIndex}`);
    if (this.fails) throw new Error('no network');
    const found = this.entries.filter(
      (entry) =>
        (!ids || entry.addressbookIds.some((id) => ids.includes(id))) &&
        JSON.stringify(entry).toLowerCase().includes(text.toLowerCase()),
    );
    return of({
      providerId: this.id,
      list: found.slice(firstIndex, firstIndex + pageSize),
      queriedAddressbooks: books ?? this.books,
      haveMore: found.length > firstIndex + pageSize,
      imagesLoaded: true,
    });
  };

  findByNumber = async (number: string) => {
    this.questions.push(number);
    return this.entries.find((entry) => entry.address?.phone1 === number);
  };

  updateNumberContext = async () => {};
  reconfigure = async () => {};
  performAction = async () => {};
  onDestroy = async () => {};
}

export const testDriver = (provider: TestProvider): LocalAddressbookDriver => ({
  available: new DataEventDispatcher([{ driverName: provider.id }]),
  getDriverNames: () => [provider.id],
  autoCreateProviderConfig: () => ({}),
  singletonProviderId: (name) => name,
  createProvider: async () => (provider.isAway ? undefined : provider),
  onDestroy: async () => {},
});
