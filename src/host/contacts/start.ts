import { createHash } from 'node:crypto';
import { join } from 'node:path';
import type { SharedConnectionState } from '#api/shared/shared-connection';
import { systemClock } from '#foundation/clock';
import type { IDataEvent } from '#foundation/contract/events';
import type { IpcBase } from '#foundation/contract/ipc';
import { getLogger } from '#foundation/contract/logging';
import { createIpcServer } from '#foundation/contract/messaging';
import { PromiseHelper } from '#foundation/contract/promises';
import { localAddressbookDescription } from '../contract/local-addressbook-service';
import type { QuitHandler } from '../integrations';
import { AddressbookConfigStoreFile, type StoreOwner, storeFileName } from './config-store';
import type { ContactDrivers } from './create-drivers';
import { startAddressbookDatabase } from './database/start-worker';
import { LocalAddressbookServiceImpl } from './service/local-addressbook-service';

const log = getLogger('LocalAddressbooks');

interface Surroundings {
  readonly ipc: IpcBase;
  readonly connection: IDataEvent<SharedConnectionState>;
  /** Where each user's own files go. */
  readonly folder: string;
  readonly createDrivers: () => Promise<ContactDrivers>;
  /** Forget what was imported, or all of it, as somebody has asked for at the start. */
  readonly resetCache: boolean;
  readonly resetConfig: boolean;
}

/** Offers the address books of whoever is logged in; each user has settings and imported contacts of their own. */
export function startLocalAddressbooks(at: Surroundings): QuitHandler {
  const store = new AddressbookConfigStoreFile();
  const service = new LocalAddressbookServiceImpl(systemClock, store);
  createIpcServer(at.ipc, service, localAddressbookDescription);

  const steps = PromiseHelper.serialize();
  let current: string | undefined;

  const end = async () => {
    await service.onDestroy();
    await store.logout();
  };
  const begin = async (owner: StoreOwner, server: string) => {
    await store.login(at.folder, owner, at.resetConfig);
    service.database = await startAddressbookDatabase(
      {
        path: join(at.folder, `contacts-${hashOf(owner, server)}.db`),
        userKey: owner.userKey,
        deleteStore: at.resetCache || at.resetConfig,
      },
      () => {
        service.database = undefined;
      },
    );
    const { drivers, unavailable } = await at.createDrivers();
    service.registerDriver(...drivers);
    service.unavailableDrivers.triggerIfChanged(unavailable);
    await service.loadFromStore();
  };
  const change = (owner?: StoreOwner, server = '') => {
    const next = owner && hashOf(owner, server);
    if (next === current) return;
    const previous = current;
    current = next;
    const step = steps.invoke(async () => {
      if (previous) await end();
      if (owner) await begin(owner, server);
    });
    log.reason('Address books', step)();
  };

  at.connection.on((state) => {
    const { userName, userId, userCompanyId = 0, userKey, baseUrl } = state;
    if (state.loginRequired) change();
    // While the connection is lost, the contacts stay.
    else if (userName && userId && !state.mfaRequired) {
      change({ userName, userId, userCompanyId, userKey }, baseUrl);
    }
  });
  return () => steps.invoke(async () => current && end()).then(() => {});
}

/** Tells the same user at two servers apart. */
const hashOf = (owner: StoreOwner, server: string) =>
  createHash('sha256')
    .update(`${storeFileName(owner)} ${server}`)
    .digest('hex')
    .slice(0, 16);
