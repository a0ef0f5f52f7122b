import { from } from 'rxjs';
import { DataEventDispatcher } from '#foundation/contract/events';
import type { ProviderReady } from '../../contract/addressbooks';
import type { AddressbookDatabaseProvider } from '../service/provider';
import type { AddressbookDatabaseStore } from './store';

const ready: ProviderReady = {
  requiresAuth: false,
  readyForListAddressbooks: true,
  providerCapabilities: {
    listAllSupport: 'ArbitraryAddressbooks',
    textSearchSupport: 'ArbitraryAddressbooks',
    numberSearchSupport: 'ArbitraryAddressbooks',
    maxPageSize: 1000,
  },
};

/** Lets the service ask the database like any other provider. */
export function createDatabaseProvider(
  store: AddressbookDatabaseStore,
  ended: () => void,
): AddressbookDatabaseProvider {
  return {
    readyToUse: new DataEventDispatcher(ready),
    findAddressbooks: () => from(store.findAddressbooks()),
    findByText: (text, addressbooks, firstIndex, pageSize, _countAll, settings) =>
      from(store.findByText(addressbooks, text, firstIndex, pageSize, settings)),
    findByNumber: (...args) => store.findByNumber(...args),
    storeContacts: (...args) => store.storeContacts(...args),
    cleanupAddressbook: (...args) => store.cleanupAddressbook(...args),
    deleteAddressbooks: (...args) => store.deleteAddressbooks(...args),
    updateNumberContext: (context) => store.updateNumberContext(context),
    onDestroy: () => store.onDestroy().finally(ended),
  };
}
