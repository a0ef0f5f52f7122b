import type { Clock } from '#foundation/clock';
import { getLogger } from '#foundation/contract/logging';
import { LocalAddressbookServiceImpl } from '#host/contacts/service/local-addressbook-service';
import type { AddressbookConfigStore } from '#host/contacts/service/provider';
import type { ContactsBridge } from '../bridge/contacts-bridge';
import { MobileLocalAddressbookDriver } from './mobile-addressbook';

const log = getLogger('LocalAddressbookServiceImpl');

/** A phone has nothing to connect, so there is nothing to keep. */
const MobileAddressbookConfigStore: AddressbookConfigStore = {
  listProviderStores: async () => ({
    providers: [],
    addressbookSettings: [],
    driverNamesWithoutProviders: [],
  }),
  createProviderStore: async () => ({ storeConfig: async () => {} }),
  deleteProviderStore: async () => {},
  storeImportConfig: async () => {},
};

/** The contacts of the phone, where the desktop application has all address books of its computer. */
export function contactsOfPhone(
  contacts: ContactsBridge,
  name: string,
  clock: Clock,
  onChanged: () => void,
): LocalAddressbookServiceImpl {
  const service = new LocalAddressbookServiceImpl(clock, MobileAddressbookConfigStore);
  service.registerDriver(new MobileLocalAddressbookDriver(contacts, name, onChanged));
  service.loadFromStore().catch((error) => log.w('Cannot initialize mobile address book', error)());
  return service;
}
