import { from, map, type Observable, of } from 'rxjs';
import { DataEventDispatcher, type Remover } from '#foundation/contract/events';
import type { LocalAddressbookDriver, LocalAddressbookProvider } from '#host/contacts/service/provider';
import { type FindSettingsByAddressbook, isLoadImages } from '#host/contacts/service/provider';
import {
  type Addressbook,
  type AddressbookEntry,
  allContacts,
  type ProviderEntryFindResult,
  type ProviderReady,
} from '#host/contract/addressbooks';
import type { AvailableDriver } from '#host/contract/local-addressbook-service';
import type { ContactsBridge, MobileContact } from '../bridge/contacts-bridge';

const driverName = 'MobileLocalAddressbookDriver';
const driver: AvailableDriver = { driverName };

/** Offers the one address book that every phone has; it connects by itself. */
export class MobileLocalAddressbookDriver implements LocalAddressbookDriver {
  readonly available = new DataEventDispatcher<readonly AvailableDriver[]>([driver]);
  private readonly stop: Remover;

  constructor(
    private readonly contacts: ContactsBridge,
    private readonly name: string,
    onContactsChanged: () => void,
  ) {
    this.stop = contacts.contactsRevision.on(onContactsChanged);
  }

  getDriverNames = () => [driverName];
  autoCreateProviderConfig = () => ({});
  singletonProviderId = () => `Provider${driverName}`;

  async createProvider(id: string): Promise<MobileLocalAddressbookProvider> {
    this.available.trigger([]);
    return new MobileLocalAddressbookProvider(id, this.name, this.contacts, () =>
      this.available.trigger([driver]),
    );
  }

  async onDestroy(): Promise<void> {
    this.stop();
  }
}

/** The phone's contacts, which it searches by itself. */
class MobileLocalAddressbookProvider implements LocalAddressbookProvider {
  readonly readyToUse = new DataEventDispatcher<ProviderReady>({
    requiresAuth: false,
    readyForListAddressbooks: true,
    providerCapabilities: {
      listAllSupport: 'NoAddressbookQuery',
      textSearchSupport: 'NoAddressbookQuery',
      numberSearchSupport: 'NoAddressbookQuery',
    },
  });
  private readonly book: Addressbook;

  constructor(
    private readonly id: string,
    name: string,
    private readonly contacts: ContactsBridge,
    private readonly onEnd: () => void,
  ) {
    this.book = {
      providerId: id,
      addressbookId: allContacts,
      name,
      containsSubAddressbookContacts: true,
      imagesImported: false,
      capabilities: {
        importAllowed: false,
        searchText: true,
        reverseLookup: true,
        loadImages: true,
        contactCount: 'Unsupported',
      },
    };
  }

  findAddressbooks = () => of({ providerId: this.id, list: [this.book] });

  findByText(
    searchText: string | undefined,
    _books: readonly Addressbook[] | undefined,
    firstIndex: number,
    pageSize: number,
    _countAll: boolean,
    settings: FindSettingsByAddressbook,
  ): Observable<ProviderEntryFindResult> {
    const imagesLoaded = isLoadImages(settings, [allContacts], this.id);
    const found = this.contacts.findByText(searchText, firstIndex, pageSize, imagesLoaded);
    return from(found).pipe(
      map(({ contacts, haveMore }) => ({
        providerId: this.id,
        list: contacts.map((contact) => toEntry(contact, this.id)),
        queriedAddressbooks: [this.book],
        haveMore,
        imagesLoaded,
      })),
    );
  }

  async findByNumber(
    number: string,
    _books: readonly Addressbook[] | undefined,
    settings: FindSettingsByAddressbook,
  ): Promise<AddressbookEntry | undefined> {
    const loadImages = isLoadImages(settings, [allContacts], this.id);
    const contact = await this.contacts.findByNumber(number, loadImages);
    return contact && toEntry(contact, this.id);
  }

  async reconfigure(): Promise<void> {}
  async performAction(): Promise<void> {}
  async updateNumberContext(): Promise<void> {}

  async onDestroy(): Promise<void> {
    this.onEnd();
  }
}

function toEntry(contact: MobileContact, providerId: string): AddressbookEntry {
  const { firstName, lastName, organizationName: companyName, phoneNumbers, emailAddresses } = contact;
  const [phone1, phone2, phone3] = phoneNumbers;
  return {
    providerId,
    entryId: contact.identifier,
    addressbookIds: [allContacts],
    entryType: firstName || lastName ? 'Person' : 'Company',
    companyName,
    firstName,
    lastName,
    thumbnailUrl: contact.thumbnailUrl,
    address: {
      streetAndNumber: contact.street,
      location: contact.city,
      postalCode: contact.postalCode,
      country: contact.country,
      website: contact.website,
      email: emailAddresses[0],
      phone1,
      phone2,
      phone3,
    },
  };
}
