import type { Observable } from 'rxjs';
import {
  addCustomIpcErrorFromJson,
  addCustomIpcErrorToJson,
  type ErrorRecord,
  errorFromJson,
  errorToJson,
} from '#foundation/contract/errors';
import type { IDataEvent } from '#foundation/contract/events';
import { call, dataEvent, describeService, observable } from '#foundation/contract/messaging';
import type { NumberContext } from '#foundation/contract/phone-numbers';
import type {
  Addressbook,
  AddressbookEntry,
  AddressbookSettings,
  ImportProgress,
  ProviderAddressbooks,
  ProviderAddressbookTree,
  ProviderEntryFindResult,
  ProviderStatus,
} from './addressbooks';

/** A kind of address book that can be connected now. */
export interface AvailableDriver {
  readonly driverName: string;
  /** Contacts leave the user's account, so the user is asked first. */
  readonly needsConsent?: boolean;
}

export interface UnavailableDriver {
  readonly driverName: string;
  readonly unavailableReasonKey: string;
}

export interface EntryAndAdressbookName {
  readonly entry: AddressbookEntry;
  /** Of all address books that hold the entry. */
  readonly addressbookName?: string;
}

/** A driver's own settings for one connection; they may hold what lets it log in by itself. */
export type ProviderConfig = Readonly<Record<string, unknown>>;

/** The address books of this computer and of the user's own accounts; the server knows nothing of them. */
export abstract class LocalAddressbookService {
  abstract readonly availableDrivers: IDataEvent<readonly AvailableDriver[]>;
  abstract readonly unavailableDrivers: IDataEvent<readonly UnavailableDriver[]>;
  abstract readonly providers: IDataEvent<readonly ProviderStatus[]>;
  abstract readonly availableAddressbooks: IDataEvent<readonly ProviderAddressbookTree[]>;
  /** Imported from a provider that the user has disconnected since. */
  abstract readonly cachedAddressbooksWithoutProvider: IDataEvent<readonly ProviderAddressbooks[]>;
  /** What the user has connected is not known, so nothing may be taken for disconnected. */
  abstract readonly settingsUnreadable: IDataEvent<boolean>;
  abstract readonly importQueue: IDataEvent<readonly Addressbook[]>;
  /** The running import, or else the last one. */
  abstract readonly currentImport: IDataEvent<ImportProgress | undefined>;

  abstract addProvider(
    driverName: string,
    config: ProviderConfig,
    allowInteractive: boolean,
  ): Promise<ProviderStatus>;
  abstract reconfigureProvider(providerId: string, config: ProviderConfig): Promise<ProviderStatus>;
  abstract performAuthentication(providerId: string): Promise<void>;
  abstract loadProviderConfig(providerId: string): Promise<ProviderConfig | undefined>;
  abstract removeProvider(providerId: string): Promise<void>;
  /** `force` makes providers look anew instead of telling what they remember. */
  abstract rescanAddressbooks(force: boolean): Promise<void>;

  /** Each value takes the place of what the same provider has said before. Without address books, all are searched. */
  abstract findByText(
    searchText: string,
    addressbooks: readonly Addressbook[] | undefined,
    firstIndex: number,
    pageSize: number,
    countAll: boolean,
    noCache: boolean,
  ): Observable<ProviderEntryFindResult>;
  abstract findByTextInImported(
    searchText: string,
    addressbooks: readonly Addressbook[] | undefined,
    firstIndex: number,
    pageSize: number,
  ): Promise<ProviderEntryFindResult>;
  /** Asks the providers each time; views use `CachingLocalAddressbookService`. */
  abstract findByNumberUncached(
    number: string,
    addressbooks?: readonly Addressbook[],
  ): Promise<EntryAndAdressbookName | undefined>;
  abstract getAddressBookNamesFor(addressbookIds: readonly string[]): Promise<string>;
  abstract updateNumberContext(context: NumberContext | undefined): Promise<void>;

  /** Answers once they are queued. */
  abstract importAddressbooks(addressbooks: readonly Addressbook[]): Promise<void>;
  abstract cancelAllImports(): Promise<void>;
  abstract deleteImportedAddressbooks(
    addressbooks: readonly Addressbook[],
    deleteRecursive: boolean,
  ): Promise<void>;
  abstract deleteImportedWithoutProvider(): Promise<void>;
  /** What is absent stays as it is. */
  abstract updateSettings(addressbook: Addressbook, change: AddressbookSettings): Promise<void>;
}

export const localAddressbookDescription = describeService(LocalAddressbookService, 'addressbooks', {
  availableDrivers: dataEvent(),
  unavailableDrivers: dataEvent(),
  providers: dataEvent(),
  availableAddressbooks: dataEvent(),
  cachedAddressbooksWithoutProvider: dataEvent(),
  settingsUnreadable: dataEvent(),
  importQueue: dataEvent(),
  currentImport: dataEvent(),
  addProvider: call(),
  reconfigureProvider: call(),
  performAuthentication: call(),
  loadProviderConfig: call(),
  removeProvider: call(),
  rescanAddressbooks: call(),
  findByText: observable(),
  findByTextInImported: call(),
  findByNumberUncached: call(),
  getAddressBookNamesFor: call(),
  updateNumberContext: call(),
  importAddressbooks: call(),
  cancelAllImports: call(),
  deleteImportedAddressbooks: call(),
  deleteImportedWithoutProvider: call(),
  updateSettings: call(),
});

/** Some providers have failed; what the others found has been told by then. */
export class FindError extends Error {
  constructor(readonly errorsByProviderId: ReadonlyMap<string, unknown>) {
    super(
      `Address books failed: ${[...errorsByProviderId].map(([id, error]) => `${id}: ${error}`).join(', ')}`,
    );
  }
}

interface FailedProvider {
  readonly id: string;
  readonly err: ErrorRecord;
}

addCustomIpcErrorToJson((error) => {
  if (!(error instanceof FindError)) return undefined;
  const findError = Array.from(
    error.errorsByProviderId,
    ([id, err]): FailedProvider => ({ id, err: errorToJson(err) }),
  );
  return { type: 'FindError', err: { findError } };
});
addCustomIpcErrorFromJson((type, { err }) => {
  if (type !== 'FindError') return undefined;
  const { findError } = err as { findError: readonly FailedProvider[] };
  return new FindError(new Map(findError.map(({ id, err }) => [id, errorFromJson(`findError-${id}`, err)])));
});
