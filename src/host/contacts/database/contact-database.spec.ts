import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { testBook, testEntry } from '../testing';
import { ContactDatabase } from './contact-database';

const settings = new Map();
let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'contacts-'));
});
afterEach(() => rmSync(folder, { recursive: true }));

const open = (userKey?: string) => new ContactDatabase(join(folder, 'contacts.db'), userKey);
const names = (database: ContactDatabase, ...ids: string[]) =>
  database
    .findByText(
      undefined,
      ids.map((id) => testBook(id)),
      0,
      10,
      settings,
    )
    .list.map(({ lastName }) => lastName);

it('nothing of the contacts can be read in its files, nor with another key', () => {
  const database = open('key');
  const book = testBook('a', { name: 'Secret customers' });
  database.storeContacts([book], '1', false, [
    testEntry('1', { lastName: 'Lindqvist', address: { phone1: '0221555' } }),
  ]);
  database.cleanupAddressbook([book], '1');
  const content = readdirSync(folder).map((name) => readFileSync(join(folder, name), 'latin1'));
  expect(content.join()).not.toMatch(/lindqvist|0221555|secret customers/i);
  database.close();

  expect(() => open('other')).toThrow();
  const again = open('key');
  expect(names(again, 'a')).toEqual(['Lindqvist']);
  again.close();
});

it('an import of everything fills each address book, and what it did not bring is gone', () => {
  const database = open();
  const all = testBook('all');
  const [first, second] = [
    testEntry('Adam', { addressbookIds: ['all', 'a'] }),
    testEntry('Berg', { addressbookIds: ['all', 'b'] }),
  ];
  database.storeContacts([all], '1', false, [first]);
  database.storeContacts([all], '1', false, [second]);
  expect(names(database, 'all')).toEqual([]);
  database.cleanupAddressbook([all], '1');
  expect([names(database, 'all'), names(database, 'a'), names(database, 'b')]).toEqual([
    ['Adam', 'Berg'],
    ['Adam'],
    ['Berg'],
  ]);
  database.storeContacts([all], '2', false, [{ ...second, addressbookIds: ['all', 'a'] }]);
  database.cleanupAddressbook([all], '2');
  expect([names(database, 'a'), names(database, 'b')]).toEqual([['Berg'], []]);
  database.close();
});

it('deletes an address book with those below it, and leaves contacts that others hold', () => {
  const database = open();
  const books = [testBook('a'), testBook('b', { parentAddressbookId: 'a' }), testBook('c')];
  const entries = [testEntry('Adam'), testEntry('Berg', { addressbookIds: ['b', 'c'] })];
  database.storeContacts(books, '1', false, entries);
  database.cleanupAddressbook(books, '1');
  database.deleteAddressbooks([books[0]!], true);
  expect(database.findAddressbooks().list.map(({ addressbookId }) => addressbookId)).toEqual(['c']);
  expect(names(database, 'a', 'b', 'c')).toEqual(['Berg']);
  database.close();
});

it('two people with one number: the one whose address book counts is found', () => {
  const database = open();
  const books = [testBook('a'), testBook('b')];
  const address = { phone1: '0221 / 555 01' };
  database.storeContacts(books, '1', true, [
    testEntry('Adam', { address }),
    testEntry('Berg', { addressbookIds: ['b'], address, imageDataBase64: 'cGlj' }),
  ]);
  database.cleanupAddressbook(books, '1');
  const find = (number: string, loadImages = true) =>
    database.findByNumber(number, [books[1]!], new Map([['b@p', { loadImages }]]));
  expect(find('+4922155501')).toMatchObject({ lastName: 'Berg', imageDataBase64: 'cGlj' });
  expect(find('+4922155501', false)?.imageDataBase64).toBeUndefined();
  const byText = (text: string) => database.findByText(text, books, 0, 10, settings).fullCount;
  expect(['022155501', '+49 221 55501', '221 / 555', 'adam 555', '5559'].map(byText)).toEqual([
    2, 2, 2, 1, 0,
  ]);
  database.updateNumberContext({ countryCode: '43' });
  expect([find('+4922155501'), find('+4322155501')?.lastName]).toEqual([undefined, 'Berg']);
  database.close();
});
