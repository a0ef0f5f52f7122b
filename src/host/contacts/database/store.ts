import { call, describeService } from '#foundation/contract/messaging';
import type { NumberContext } from '#foundation/contract/phone-numbers';
import type {
  Addressbook,
  AddressbookEntry,
  ProviderAddressbookFindResult,
  ProviderEntryFindResult,
} from '../../contract/addressbooks';
import type { FindSettingsByAddressbook } from '../service/provider';

/** The database of imported contacts, which works in a thread of its own. */
export abstract class AddressbookDatabaseStore {
  /** False when the database cannot be opened; nothing else works then. */
  abstract isModuleLoaded(): Promise<boolean>;
  abstract storeContacts(
    addressbooks: readonly Addressbook[],
    importRun: string,
    imagesImported: boolean,
    entries: readonly AddressbookEntry[],
  ): Promise<void>;
  abstract cleanupAddressbook(addressbooks: readonly Addressbook[], importRun: string): Promise<void>;
  abstract deleteAddressbooks(addressbooks: readonly Addressbook[], recursive: boolean): Promise<void>;
  abstract findAddressbooks(): Promise<ProviderAddressbookFindResult>;
  abstract findByText(
    addressbooks: readonly Addressbook[] | undefined,
    text: string | undefined,
    firstIndex: number,
    pageSize: number,
    settings: FindSettingsByAddressbook,
  ): Promise<ProviderEntryFindResult>;
  abstract findByNumber(
    number: string,
    addressbooks: readonly Addressbook[] | undefined,
    settings: FindSettingsByAddressbook,
  ): Promise<AddressbookEntry | undefined>;
  abstract updateNumberContext(context: NumberContext): Promise<void>;
  abstract onDestroy(): Promise<void>;
}

export const databaseStoreDescription = describeService(AddressbookDatabaseStore, 'addressbook-database', {
  isModuleLoaded: call(),
  storeContacts: call(),
  cleanupAddressbook: call(),
  deleteAddressbooks: call(),
  findAddressbooks: call(),
  findByText: call(),
  findByNumber: call(),
  updateNumberContext: call(),
  onDestroy: call(),
});

/** Which database the thread opens. */
export interface DatabaseWorkerData {
  readonly path: string;
  readonly userKey?: string;
  /** Begins anew. */
  readonly deleteStore: boolean;
}
