/** The thread of the contact database. */
import { mkdirSync, rmSync } from 'node:fs';
import { dirname } from 'node:path';
import { serveFromWorker } from '../../service-worker';
import { ContactDatabase } from './contact-database';
import { type DatabaseWorkerData, databaseStoreDescription } from './store';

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

await serveFromWorker(databaseStoreDescription, async (data: DatabaseWorkerData) => {
  const database = open(data);
  return {
    isModuleLoaded: async () => true,
    storeContacts: async (...args) => database.storeContacts(...args),
    cleanupAddressbook: async (books, run) => database.cleanupAddressbook(books, run),
    deleteAddressbooks: async (...args) => database.deleteAddressbooks(...args),
    findAddressbooks: async () => database.findAddressbooks(),
    findByText: async (books, text, ...rest) => database.findByText(text, books, ...rest),
    findByNumber: async (...args) => database.findByNumber(...args),
    updateNumberContext: async (context) => database.updateNumberContext(context),
    onDestroy: async () => database.close(),
  };
});
