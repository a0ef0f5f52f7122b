import { expect, it, vi } from 'vitest';
import { DataEventDispatcher } from '#foundation/contract/events';
import type { ProviderAddressbookTree } from '#host/contract/addressbooks';
import type {
  EntryAndAdressbookName,
  LocalAddressbookService,
} from '#host/contract/local-addressbook-service';
import { CachingLocalAddressbookService } from './number-owners';

const ownerNamed = (lastName: string): EntryAndAdressbookName => ({
  entry: { providerId: 'p', entryId: '1', addressbookIds: [], entryType: 'Person', lastName },
});

function createOwners(ask: () => Promise<EntryAndAdressbookName | undefined>) {
  const availableAddressbooks = new DataEventDispatcher<readonly ProviderAddressbookTree[]>([]);
  const findByNumberUncached = vi.fn(ask);
  const service = { availableAddressbooks, findByNumberUncached } as Partial<LocalAddressbookService>;
  const owners = new CachingLocalAddressbookService(service as LocalAddressbookService);
  const lookUp = () => new Promise<void>((loaded) => void owners.findByNumberCached('1', loaded));
  const change = () => availableAddressbooks.trigger([{ providerId: 'p', addressbooks: [] }]);
  return { owners, findByNumberUncached, lookUp, change };
}

it('asks once for a number, and shows the old name while it looks again', async () => {
  let owner = ownerNamed('Adam');
  const { owners, findByNumberUncached, lookUp, change } = createOwners(async () => owner);
  expect(owners.findByNumberCached('1')).toBeUndefined();
  await lookUp();
  expect(owners.findByNumberCached('1')).toBe(owner);
  expect(await owners.findByNumber('1')).toBe(owner);
  expect(findByNumberUncached).toHaveBeenCalledTimes(1);

  const before = owner;
  owner = ownerNamed('Berg');
  change();
  expect(owners.findByNumberCached('1')).toBe(before);
  await lookUp();
  expect(owners.findByNumberCached('1')).toBe(owner);
  expect(findByNumberUncached).toHaveBeenCalledTimes(2);
});

it('a view that asks again whenever something was loaded comes to rest after a failure', async () => {
  const { owners, findByNumberUncached, lookUp } = createOwners(() => Promise.reject('no network'));
  await lookUp();
  expect(owners.findByNumberCached('1')).toBeUndefined();
  expect(findByNumberUncached).toHaveBeenCalledTimes(1);
});

it('looks again when the address books change before there is an answer', async () => {
  let changes = 1;
  const { findByNumberUncached, lookUp, change } = createOwners(async () => {
    if (changes--) change();
    return undefined;
  });
  await lookUp();
  await lookUp();
  expect(findByNumberUncached).toHaveBeenCalledTimes(2);
});
