/** What the address books of this computer and of the user's own accounts are made of. */
import { EqualityHelper } from '#foundation/contract/equality';

const { hasText } = EqualityHelper;

/** How far the number of contacts can be trusted. */
export type ContactCountSupport = 'Exact' | 'Approximate' | 'Unsupported';
export type ImportStatus = 'Running' | 'Done' | 'Cancelled' | 'Failed';
export type ImportInterval = 'None' | 'Minutely' | 'Hourly' | 'Daily' | 'Weekly';

/** The id of the address book that stands for everything its provider has. */
export const allContacts = 'all';
/** The provider id of what has been imported. */
export const databaseId = 'database';

export interface AddressbookCapabilities {
  readonly importAllowed: boolean;
  readonly searchText: boolean;
  /** Finds whose number it is. */
  readonly reverseLookup: boolean;
  readonly loadImages: boolean;
  readonly contactCount: ContactCountSupport;
}

export interface Addressbook {
  readonly providerId: string;
  /** Unique within its provider. */
  readonly addressbookId: string;
  readonly name: string;
  readonly parentAddressbookId?: string;
  readonly containsSubAddressbookContacts: boolean;
  /** Of an imported address book: where it came from. */
  readonly cachedFromProviderId?: string;
  /** In milliseconds; absent until the first import. */
  readonly lastImportTimestamp?: number;
  readonly imagesImported: boolean;
  readonly numberOfContacts?: number;
  readonly capabilities: AddressbookCapabilities;
}

export const Addressbook = {
  /** Who has the original of an imported address book. */
  sourceId: ({ cachedFromProviderId, providerId }: Addressbook) => cachedFromProviderId || providerId,

  /** The same for an address book and for its imported copy. */
  globalId: (book: Addressbook) => `${book.addressbookId}@${Addressbook.sourceId(book)}`,
};

export interface Address {
  readonly additional?: string;
  readonly streetAndNumber?: string;
  readonly postalCode?: string;
  readonly location?: string;
  readonly country?: string;
  readonly website?: string;
  readonly phoneInternal?: string;
  readonly phone1?: string;
  readonly phone2?: string;
  readonly phone3?: string;
  readonly phonePrivate?: string;
  readonly mobile1?: string;
  readonly mobile2?: string;
  readonly mobilePrivate?: string;
  readonly fax?: string;
  readonly email?: string;
}

const voiceNumbers = [
  'phone1',
  'phone2',
  'phone3',
  'phonePrivate',
  'mobile1',
  'mobile2',
  'mobilePrivate',
] as const satisfies (keyof Address)[];

const texts = (values: readonly (string | undefined)[]) => values.filter((text) => hasText(text)) as string[];

export const Address = {
  numbers: (address: Address | undefined): string[] =>
    texts((['phoneInternal', ...voiceNumbers, 'fax'] as const).map((field) => address?.[field])),
};

export type EntryType = 'Person' | 'Company';

/** One contact. */
export interface AddressbookEntry {
  readonly providerId: string;
  /** Unique within its provider. */
  readonly entryId: string;
  readonly addressbookIds: readonly string[];
  readonly entryType: EntryType;
  readonly companyName?: string;
  readonly firstName?: string;
  readonly lastName?: string;
  readonly imageDataMimeType?: string;
  readonly imageDataBase64?: string;
  readonly address?: Address;
  /** Ready to be shown; wins over the data of the image. */
  readonly thumbnailUrl?: string;
}

export const AddressbookEntry = {
  thumbnailDataUrl({ thumbnailUrl, imageDataMimeType, imageDataBase64 }: AddressbookEntry) {
    if (hasText(thumbnailUrl)) return thumbnailUrl;
    if (!hasText(imageDataMimeType) || !hasText(imageDataBase64)) return undefined;
    return `data:${imageDataMimeType};base64,${imageDataBase64}`;
  },

  getDisplayName(
    { entryType, companyName = '', firstName, lastName }: AddressbookEntry,
    sortByLastName = false,
  ) {
    if (entryType === 'Company') return companyName;
    const name = sortByLastName
      ? texts([lastName, firstName]).join(', ')
      : texts([firstName, lastName]).join(' ');
    return name || companyName;
  },

  /** A person without a name would be an empty row. */
  hasName: ({ entryType, companyName, firstName, lastName }: AddressbookEntry) =>
    entryType === 'Company' ? hasText(companyName) : hasText(firstName) || hasText(lastName),

  searchFields: ({ companyName, firstName, lastName, address }: AddressbookEntry): string[] =>
    texts([companyName, firstName, lastName, ...voiceNumbers.map((field) => address?.[field])]),
};

/** Which address books one query may name; without any, everything is searched. */
export type AddressbookQuerySupport =
  'NoAddressbookQuery' | 'OneAddressbook' | 'OneOrNoAddressbook' | 'ArbitraryAddressbooks';

/** Which queries a provider answers; one that is missing here it doesn't. */
export interface ProviderCapabilities {
  /** Needed for imports. */
  readonly listAllSupport?: AddressbookQuerySupport;
  readonly textSearchSupport?: AddressbookQuerySupport;
  readonly numberSearchSupport?: AddressbookQuerySupport;
  /** Of one batch of an import. */
  readonly maxPageSize?: number;
}

/** What a provider says of itself. */
export interface ProviderReady {
  /** Such as the account. */
  readonly providerName?: string;
  /** The user has to log in there once more. */
  readonly requiresAuth: boolean;
  readonly readyForListAddressbooks: boolean;
  readonly providerCapabilities: ProviderCapabilities;
}

export interface ProviderStatus {
  readonly id: string;
  readonly driverName: string;
  readonly providerName?: string;
  readonly readyForListAddressbooks: boolean;
  readonly readyForImport: boolean;
  readonly requiresAuth: boolean;
  readonly capabilities: ProviderCapabilities;
}

/** A page of what one provider has found. */
export interface ProviderEntryFindResult {
  readonly providerId: string;
  readonly list: readonly AddressbookEntry[];
  /** Those that were searched. */
  readonly queriedAddressbooks: readonly Addressbook[];
  /** Absent where the provider cannot count. */
  readonly fullCount?: number;
  readonly haveMore: boolean;
  readonly imagesLoaded: boolean;
}

export interface ProviderAddressbookFindResult {
  readonly providerId: string;
  readonly list: readonly Addressbook[];
}

export interface ImportProgress {
  readonly status: ImportStatus;
  readonly currentAddressbooks: readonly Addressbook[];
  readonly completedAddressbooks: number;
  readonly entriesInCompletedAddressbooks: number;
  readonly importedInThisAddressbook: number;
  readonly estimatedEntries: number;
  readonly addressbookCount: number;
  /** Why it has failed, in the words of whoever refused. */
  readonly failure?: string;
}

/** What the user has chosen for an address book; what is absent follows from what it can do. */
export interface AddressbookSettings {
  readonly importInterval?: ImportInterval;
  readonly useForReverseLookup?: boolean;
  readonly useForSearch?: boolean;
  readonly loadImages?: boolean;
}

export interface AddressbookImportInfo {
  /** Or about to be. */
  readonly importing: boolean;
  readonly lastImportTimestamp?: number;
  readonly imagesImported: boolean;
  readonly numberOfContacts?: number;
}

export interface AddressbookTreeNode {
  readonly addressbook: Addressbook;
  readonly sub: readonly AddressbookTreeNode[];
  // What holds after all: an imported address book can do more than its provider.
  readonly capabilities: AddressbookCapabilities;
  readonly settings: AddressbookSettings;
  readonly importInfo?: AddressbookImportInfo;
}

export interface ProviderAddressbookTree {
  readonly providerId: string;
  readonly addressbooks: readonly AddressbookTreeNode[];
}

export interface FlatNode {
  readonly level: number;
  readonly node: AddressbookTreeNode;
}

export const ProviderAddressbookTree = {
  /** From top to bottom, as a list shows them. */
  flattened: ({ addressbooks }: ProviderAddressbookTree): FlatNode[] => flatten(addressbooks, 0),
};

const flatten = (nodes: readonly AddressbookTreeNode[], level: number): FlatNode[] =>
  nodes.flatMap((node) => [{ level, node }, ...flatten(node.sub, level + 1)]);

export interface ProviderAddressbooks {
  readonly providerId: string;
  readonly addressbooks: readonly Addressbook[];
}
