import { join } from 'node:path';
import { Worker } from 'node:worker_threads';
import { getLogger } from '../../../foundation/contract/logging';
import { createIpcClient } from '../../../foundation/contract/messaging';
import { createWorkerLink } from '../../../foundation/messaging/port-messenger';
import type { AddressbookDatabaseProvider } from '../service/provider';
import { createDatabaseProvider } from './database-provider';
import { type DatabaseWorkerData, databaseStoreDescription } from './store';

const log = getLogger('AddressbookDatabase');

/** Nothing, when this computer cannot keep contacts; the address books then work without imports. */
export async function startAddressbookDatabase(
  workerData: DatabaseWorkerData,
  lost: () => void,
  script = join(import.meta.dirname, 'contacts-worker.js'),
): Promise<AddressbookDatabaseProvider | undefined> {
  const worker = new Worker(script, { name: 'worker-addressbook-database', workerData });
  const link = createWorkerLink({
    onmessage: (callback) => worker.on('message', callback),
    postMessage: (message) => worker.postMessage(message),
  });
  let ending = false;
  worker.on('error', (error) => log.e('The thread of the contact database has failed', error)());
  worker.on('exit', () => {
    link.partnerLost();
    if (!ending) lost();
  });
  const end = () => {
    ending = true;
    void worker.terminate();
  };
  const store = createIpcClient('Host', link, databaseStoreDescription);
  if (await store.isModuleLoaded().catch(() => false)) return createDatabaseProvider(store, end);
  log.w('Not enabling addressbook database: failed to load database')();
  end();
  return undefined;
}
