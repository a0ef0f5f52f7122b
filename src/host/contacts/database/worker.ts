/** The thread of the contact database. */
import { mkdirSync, rmSync } from 'node:fs';
import { dirname } from 'node:path';
import { parentPort, workerData } from 'node:worker_threads';
import { createIpcServer } from '../../../foundation/contract/messaging';
import { createWorkerLink } from '../../../foundation/messaging/port-messenger';
import { ContactDatabase } from './contact-database';
import { type AddressbookDatabaseStore, type DatabaseWorkerData, databaseStoreDescription } from './store';

/** A damaged file, or one of another key, holds nothing that the next import does not bring again. */
function open({ path, userKey, deleteStore }: DatabaseWorkerData): ContactDatabase {
  const remove = () => {
    for (const ending of ['', '-wal', '-shm']) rmSync(path + ending, { force: true });
  };
  mkdirSync(dirname(path), { recursive: true });
  if (deleteStore) remove();
  try {
    return new ContactDatabase(path, userKey);
  } catch {
    remove();
    return new ContactDatabase(path, userKey);
  }
}

let database: ContactDatabase | undefined;
let failure: unknown;
try {
  database = open(workerData);
} catch (error) {
  failure = error;
  console.error(error);
}

const opened = (): ContactDatabase => {
  if (!database) throw failure;
  return database;
};

const store: AddressbookDatabaseStore = {
  isModuleLoaded: async () => !!database,
  storeContacts: async (...args) => opened().storeContacts(...args),
  cleanupAddressbook: async (books, run) => opened().cleanupAddressbook(books, run),
  deleteAddressbooks: async (...args) => opened().deleteAddressbooks(...args),
  findAddressbooks: async () => opened().findAddressbooks(),
  findByText: async (books, text, ...rest) => opened().findByText(text, books, ...rest),
  findByNumber: async (...args) => opened().findByNumber(...args),
  updateNumberContext: async (context) => opened().updateNumberContext(context),
  onDestroy: async () => {
    database?.close();
    database = undefined;
  },
};

const port = parentPort!;
const link = createWorkerLink({
  onmessage: (callback) => port.on('message', callback),
  postMessage: (message) => port.postMessage(message),
});
createIpcServer(link, store, databaseStoreDescription);
