import { getLogger } from '#foundation/contract/logging';
import { startWorkerService } from '../../service-worker';
import type { AddressbookDatabaseProvider } from '../service/provider';
import { createDatabaseProvider } from './database-provider';
import { type DatabaseWorkerData, databaseStoreDescription } from './store';

const log = getLogger('AddressbookDatabase');

/** Nothing, when this computer cannot keep contacts; the address books then work without imports. */
export async function startAddressbookDatabase(
  data: DatabaseWorkerData,
  lost: () => void,
): Promise<AddressbookDatabaseProvider | undefined> {
  const { service, ended, end } = startWorkerService(databaseStoreDescription, {
    file: 'contacts-worker.js',
    name: 'worker-addressbook-database',
    logOrigin: 'WAD',
    data,
  });
  let ending = false;
  void ended.then(() => {
    if (!ending) lost();
  });
  const stop = () => {
    ending = true;
    void end();
  };
  if (await service.isModuleLoaded().catch(() => false)) return createDatabaseProvider(service, stop);
  log.w('Not enabling addressbook database: failed to load database')();
  stop();
  return undefined;
}
