import { lastValueFrom } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { testBook } from '../testing';
import { macContacts } from './mac-contacts';
import { outlook } from './outlook';
import { ProgramDriver } from './program-driver';

const contact = (entryId: string, lastName: string) => ({
  entryId,
  entryType: 'Person',
  lastName,
  address: { phone1: `0431 / 555 01-2${entryId}` },
});
const folders = [
  { id: 'f1', name: 'Contacts', contacts: [contact('1', 'Adam'), contact('2', 'Berg')] },
  { id: 'f2', name: 'Friends', contacts: [contact('2', 'Berg')] },
];

it.each([
  ['Outlook', outlook, 'powershell.exe'],
  ['MacContacts', macContacts, 'osascript'],
] as const)('reads the contacts of %s folder by folder', async (name, program, command) => {
  const run = vi.fn(async () => JSON.stringify(folders));
  const driver = new ProgramDriver(program(() => 'All', run));
  const store = { storeConfig: async () => {} };
  const provider = await driver.createProvider('p', name, {}, store);
  expect(run).toHaveBeenCalledWith(command, expect.any(Array));
  expect(driver.available.value).toEqual([]);

  const { list: books } = await lastValueFrom(provider.findAddressbooks(false));
  expect(books.map((book) => [book.addressbookId, book.name, book.numberOfContacts])).toEqual([
    ['all', 'All', 2],
    ['f1', 'Contacts', 2],
    ['f2', 'Friends', 1],
  ]);
  const find = (text: string | undefined, ids: string[] | undefined, first: number, size: number) =>
    lastValueFrom(
      provider.findByText(
        text,
        ids?.map((id) => testBook(id)),
        first,
        size,
        false,
        new Map(),
      ),
    );
  expect(await find(undefined, ['f2'], 0, 10)).toMatchObject({
    list: [{ lastName: 'Berg', addressbookIds: ['all', 'f1', 'f2'] }],
    haveMore: false,
  });
  expect(await find(undefined, undefined, 0, 1)).toMatchObject({ list: [{ entryId: '1' }], haveMore: true });
  for (const text of ['ber', '04315550122', '+49 431 55501-22', '0431 / 555 01-22'])
    expect((await find(text, undefined, 0, 10)).list, text).toMatchObject([{ lastName: 'Berg' }]);

  await provider.onDestroy();
  expect(driver.available.value).toEqual([{ driverName: name }]);
});

it('can be connected later when access was refused', async () => {
  const driver = new ProgramDriver(
    macContacts(
      () => 'All',
      () => Promise.reject(new Error('not allowed')),
    ),
  );
  const store = { storeConfig: async () => {} };
  await expect(driver.createProvider('p', 'MacContacts', {}, store)).rejects.toThrow('not allowed');
  expect(driver.available.value).toHaveLength(1);
});
