import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { AddressbookConfigStoreFile, type StoreOwner, storeFileName } from './config-store';

const anna: StoreOwner = { userName: ' Front-Desk 01 ', userId: 7, userCompanyId: 2, userKey: 'top secret' };
let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'store-'));
});
afterEach(() => rmSync(folder, { recursive: true }));

async function logIn(owner: StoreOwner, reset?: boolean) {
  const store = new AddressbookConfigStoreFile();
  await store.login(folder, owner, reset);
  return store;
}
const read = (owner: StoreOwner) => readFileSync(join(folder, storeFileName(owner)), 'utf8');

it('each user, company and key has a file of its own', () => {
  const others = [{}, { userId: 8 }, { userCompanyId: 3 }, { userKey: 'other' }, { userKey: undefined }];
  const names = others.map((change) => storeFileName({ ...anna, ...change }));
  expect(new Set(names).size).toBe(others.length);
  for (const name of names) expect(name).toMatch(/^addressbooks-frontdesk01_[A-Za-z\d]{1,12}\.json$/);
});

it('writes nothing that others can read, and reads it after the next login', async () => {
  const store = await logIn(anna);
  expect(readdirSync(folder)).toEqual([]);
  const account = await store.createProviderStore('p', 'MsGraph', {});
  await Promise.all([
    account.storeConfig({ tokenCache: 'token' }),
    store.storeImportConfig('p', 'a', { useForSearch: true }),
    store.storeImportConfig('p', 'b', {}),
    store.storeImportConfig('p', 'a', { useForSearch: false }),
  ]);
  expect(Object.keys(JSON.parse(read(anna)))).toEqual(['encrypted']);
  expect(await (await logIn(anna)).listProviderStores()).toEqual({
    providers: [{ providerId: 'p', driverName: 'MsGraph', config: { tokenCache: 'token' } }],
    addressbookSettings: [
      { providerId: 'p', addressbookId: 'b' },
      { providerId: 'p', addressbookId: 'a', useForSearch: false },
    ],
    driverNamesWithoutProviders: [],
  });
  expect(await (await logIn(anna, true)).listProviderStores()).toMatchObject({ providers: [] });
});

it('without a key, tokens stay in memory', async () => {
  const owner = { ...anna, userKey: undefined };
  const store = await logIn(owner);
  await store.createProviderStore('p', 'MsGraph', { tokenCache: 'token', disableProfilePics: true });
  expect(JSON.parse(read(owner)).providers[0].config).toEqual({ disableProfilePics: true });
  expect((await store.listProviderStores())?.providers[0]?.config.tokenCache).toBe('token');
});

it('what one user still had to store does not reach the next one', async () => {
  const store = await logIn(anna);
  const account = await store.createProviderStore('p', 'MsGraph', {});
  const before = read(anna);
  await store.logout();
  await store.deleteProviderStore('p', 'MsGraph');
  await store.login(folder, { ...anna, userId: 8 });
  await account.storeConfig({ tokenCache: 'token' });
  expect(read(anna)).toBe(before);
  expect(readdirSync(folder)).toHaveLength(1);
});

it('remembers which drivers the user has disconnected', async () => {
  const store = await logIn(anna);
  const names = async () => (await store.listProviderStores())?.driverNamesWithoutProviders;
  for (const id of ['1', '2']) await store.createProviderStore(id, 'Outlook', {});
  await store.deleteProviderStore('1', 'Outlook');
  expect(await names()).toEqual([]);
  await store.deleteProviderStore('2', 'Outlook');
  expect(await names()).toEqual(['Outlook']);
  await store.createProviderStore('3', 'Outlook', {});
  expect(await names()).toEqual([]);
});

it.each(['no JSON', '{"encrypted":"00_11"}'])('begins anew behind a file with %s', async (text) => {
  writeFileSync(join(folder, storeFileName(anna)), text);
  const store = await logIn(anna);
  expect(await store.listProviderStores()).toBeUndefined();
  await store.createProviderStore('p', 'Outlook', {});
  expect((await (await logIn(anna)).listProviderStores())?.providers).toHaveLength(1);
});

it('never writes over a file that could not be read', async () => {
  const account = await (await logIn(anna)).createProviderStore('p', 'MsGraph', {});
  await account.storeConfig({ tokenCache: 'token' });
  const [path, before] = [join(folder, storeFileName(anna)), read(anna)];

  rmSync(path);
  mkdirSync(path);
  const store = await logIn(anna);
  rmSync(path, { recursive: true });
  writeFileSync(path, before);
  expect(await store.listProviderStores()).toBeUndefined();
  await expect(store.createProviderStore('q', 'Outlook', {})).rejects.toMatchObject({
    titleKey: 'localAddressbook.unreadable',
  });
  expect(read(anna)).toBe(before);

  await store.login(folder, anna);
  await store.deleteProviderStore('p', 'MsGraph');
  expect(read(anna)).not.toBe(before);
});
