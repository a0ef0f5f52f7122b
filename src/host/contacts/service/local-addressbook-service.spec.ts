import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { lastValueFrom, toArray } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { systemClock } from '#foundation/clock';
import { ProviderAddressbookTree } from '../../contract/addressbooks';
import { FindError } from '../../contract/local-addressbook-service';
import { AddressbookConfigStoreFile } from '../config-store';
import { ContactDatabase } from '../database/contact-database';
import { createDatabaseProvider } from '../database/database-provider';
import { TestProvider, testBook, testDriver, testEntry } from '../testing';
import { LocalAddressbookServiceImpl } from './local-addressbook-service';

const day = 86_400_000;
const owner = { userName: 'anna', userId: 1, userCompanyId: 1, userKey: 'secret' };
let folder: string;
let now: number;
let tick: (() => void) | undefined;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'addressbooks-'));
  now = 100 * day;
  vi.spyOn(Date, 'now').mockImplementation(() => now);
});
afterEach(() => {
  vi.restoreAllMocks();
  rmSync(folder, { recursive: true });
});

const clock = {
  now: () => now,
  after: (_msecs: number, run: () => void) => {
    tick = run;
    return () => {};
  },
};

async function start(...providers: TestProvider[]) {
  const store = new AddressbookConfigStoreFile();
  await store.login(folder, owner);
  const service = new LocalAddressbookServiceImpl(clock ?? systemClock, store);
  const database = new ContactDatabase(join(folder, 'contacts.db'), owner.userKey);
  service.database = createDatabaseProvider(
    {
      isModuleLoaded: async () => true,
      storeContacts: async (...args) => database.storeContacts(...args),
      cleanupAddressbook: async (...args) => database.cleanupAddressbook(...args),
      deleteAddressbooks: async (...args) => database.deleteAddressbooks(...args),
      findAddressbooks: async () => database.findAddressbooks(),
      findByText: async (books, text, ...rest) => database.findByText(text, books, ...rest),
      findByNumber: async (...args) => database.findByNumber(...args),
      updateNumberContext: async (context) => database.updateNumberContext(context),
      onDestroy: async () => database.close(),
    },
    () => {},
  );
  service.registerDriver(...providers.map(testDriver));
  await service.loadFromStore();
  await service.rescanAddressbooks(false).catch(() => {});
  return service;
}

const nodes = (service: LocalAddressbookServiceImpl) =>
  (service.availableAddressbooks.value ?? []).flatMap((tree) => ProviderAddressbookTree.flattened(tree));
const imported = (service: LocalAddressbookServiceImpl) =>
  service.currentImport.awaitChecked((progress) => !!progress && progress.status !== 'Running');
const names = (list: readonly { lastName?: string }[]) => list.map(({ lastName }) => lastName);

const books = [testBook('a'), testBook('b')];
const entries = [
  testEntry('Öz', { address: { phone1: '0221 / 123-456' } }),
  testEntry('Adam', { addressbookIds: ['b'], address: { mobile1: '+49 171 1234567' } }),
];

it('imports what the user chooses, and from then on finds it without the provider', async () => {
  const provider = new TestProvider('p', books, entries);
  const service = await start(provider);
  await service.importAddressbooks([books[0]!]);
  expect(await imported(service)).toMatchObject({ status: 'Done', entriesInCompletedAddressbooks: 1 });
  expect(
    nodes(service).map(({ node: { addressbook, settings } }) => [
      addressbook.addressbookId,
      settings.useForSearch,
      addressbook.numberOfContacts,
    ]),
  ).toEqual([
    ['a', true, 1],
    ['b', false, undefined],
  ]);

  provider.questions.length = 0;
  await service.updateNumberContext({ countryCode: '49', cityCode: '221', prefix: '0' });
  expect(await service.findByNumberUncached('+49221123456')).toMatchObject({
    entry: { lastName: 'Öz' },
    addressbookName: 'A',
  });
  expect(names((await service.findByTextInImported('oz', undefined, 0, 10)).list)).toEqual(['Öz']);
  expect(await service.findByNumberUncached('+491711234567')).toBeUndefined();
  expect(provider.questions).toEqual([]);
  await service.onDestroy();
});

it('knows the imported contacts after a start without a network', async () => {
  const first = await start(new TestProvider('p', books, entries));
  await first.importAddressbooks(books);
  await imported(first);
  await first.onDestroy();

  const provider = new TestProvider('p', books, entries);
  provider.fails = true;
  const service = await start(provider);
  expect(await service.findByNumberUncached('0171 1234567')).toMatchObject({ entry: { lastName: 'Adam' } });
  expect(service.cachedAddressbooksWithoutProvider.value).toEqual([]);
  await service.removeProvider('p');
  await vi.waitFor(() => expect(service.cachedAddressbooksWithoutProvider.value).toHaveLength(1));
  await service.deleteImportedWithoutProvider();
  expect(service.cachedAddressbooksWithoutProvider.value).toEqual([]);
  await service.onDestroy();
});

it('connects again what had worked, also after somebody has tried in vain meanwhile', async () => {
  const provider = new TestProvider('p', books, entries);
  await (await start(provider)).onDestroy();
  provider.isAway = true;
  const vain = await start(provider);
  await expect(vain.addProvider('p', {}, true)).rejects.toThrow();
  await vain.onDestroy();
  provider.isAway = false;
  const service = await start(provider);
  expect(service.providers.value).toMatchObject([{ id: 'p' }]);
  await service.onDestroy();
});

it('forgets at the end what was begun to be connected, and keeps what has connected by itself', async () => {
  const service = await start(new TestProvider('p', books, entries));
  const createProvider = vi.fn(() => new Promise<never>(() => {}));
  const account = testDriver(new TestProvider('account', books, entries));
  service.registerDriver({ ...account, createProvider });
  void service.addProvider('account', {}, true);
  await vi.waitFor(() => expect(createProvider).toHaveBeenCalledOnce());
  await service.onDestroy();
  const store = new AddressbookConfigStoreFile();
  await store.login(folder, owner);
  expect((await store.listProviderStores())?.providers).toMatchObject([{ providerId: 'p' }]);
});

it('a contact that has gone at its provider goes with the next import, and not with one that fails', async () => {
  const provider = new TestProvider('p', books, entries);
  const service = await start(provider);
  await service.importAddressbooks(books);
  await imported(service);
  await service.updateSettings(books[0]!, { importInterval: 'Daily' });
  provider.entries = [entries[1]!];
  const all = async () => names((await service.findByTextInImported('', undefined, 0, 10)).list);

  provider.fails = true;
  now += day - 10_001;
  tick?.();
  expect(service.importQueue.value).toEqual([]);
  now++;
  const { value: ready } = provider.readyToUse;
  provider.readyToUse.trigger({ ...ready!, requiresAuth: true });
  tick?.();
  expect(service.importQueue.value).toEqual([]);
  provider.readyToUse.trigger(ready!);
  tick?.();
  await service.currentImport.awaitChecked((progress) => progress?.status === 'Failed');
  expect(await all()).toEqual(['Adam', 'Öz']);

  provider.fails = false;
  await service.importAddressbooks(books);
  await service.currentImport.awaitChecked((progress) => progress?.status === 'Done');
  expect(await all()).toEqual(['Adam']);
  await service.onDestroy();
});

it('tells what some have found before it says who has failed', async () => {
  const broken = new TestProvider('q', [testBook('x', { providerId: 'q' })], []);
  const service = await start(new TestProvider('p', books, entries), broken);
  broken.fails = true;
  const found: string[] = [];
  const search = service.findByText('adam', undefined, 0, 10, false, false);
  const failure = await new Promise((error) =>
    search.subscribe({ next: ({ providerId }) => found.push(providerId), error }),
  );
  expect(found).toEqual(['p']);
  expect([...(failure as FindError).errorsByProviderId.keys()]).toEqual(['q']);
  await service.onDestroy();
});

it.each([
  ['OneOrNoAddressbook', ['adam|a|0', 'adam|b|0'], 2],
  ['OneAddressbook', [], 0],
  ['NoAddressbookQuery', [], 0],
] as const)('asks a provider that takes %s in its own way', async (textSearchSupport, questions, answers) => {
  const provider = new TestProvider('p', books, entries, { textSearchSupport });
  const service = await start(provider);
  const search = service.findByText('adam', undefined, 0, 10, false, false);
  expect(await lastValueFrom(search.pipe(toArray()))).toHaveLength(answers);
  expect(provider.questions).toEqual(questions);
  await service.onDestroy();
});
