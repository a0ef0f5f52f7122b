import { describe, expect, it } from 'vitest';
import type { StorageProperty, StorageType } from '../contract/storage';
import { PageStorageService } from './property-store';
import { FakePage, FakeStorage } from './testing';

const language = (storageType: StorageType): StorageProperty => ({ name: 'language', storageType });

function page(address: string, stored: Record<string, string> = {}): FakePage {
  const storage = new FakeStorage();
  for (const [key, value] of Object.entries(stored)) storage.setItem(key, value);
  return new FakePage(`http://localhost${address}`, storage);
}

describe('a property', () => {
  it.each<[StorageType, boolean, string, string]>([
    ['Hash', true, '/#a=b+c&language=de', 'de'],
    ['Hash', true, '/#a=b', ''],
    ['UrlQuery', true, '/x/index.html?language=fr%20', 'fr '],
    ['UrlQuery', true, '/?language=%', '%'],
    ['Local', true, '/#language=de', 'en'],
    ['Local', false, '/#language=de', 'de'],
    ['UrlPath', true, '/app/de', 'de'],
    ['UrlPath', true, '/app/index-x.html', ''],
  ])('kept in %s (local storage allowed: %j) of %s starts with "%s"', (type, allowed, address, expected) => {
    const store = new PageStorageService(allowed, page(address, { language: 'en' }));
    const seen: string[] = [];
    store.addStorageProperty(language(type), (property, value) => seen.push(`${property.name}=${value}`));
    expect(seen).toEqual([`language=${expected}`, `language=${expected}`]);
  });

  it('lives in local storage when the page was started from a home screen', () => {
    const opened = page('/de', { language: 'en' });
    opened.startedFromHomeScreen = true;
    const store = new PageStorageService(true, opened);
    store.addStorageProperty(language('UrlPath'));
    store.addStorageProperty({ name: 'other', storageType: 'UrlPath' });
    expect(store.getValue('language')).toBe('en');
    store.setProperty('other', 'x');
    expect([opened.localStorage?.getItem('other'), opened.href]).toEqual(['x', 'http://localhost/de']);
  });

  it('cannot be redefined otherwise, nor share the path', () => {
    const store = new PageStorageService(true, page('/'));
    store.addStorageProperty({ ...language('Hash'), storageName: 'first' });
    store.addStorageProperty({ ...language('Hash'), storageName: 'second' });
    store.setProperty('language', 'de');
    expect(() => store.addStorageProperty(language('Local'))).toThrow(
      'Cannot update property language from {"name":"language"',
    );
    store.addStorageProperty({ name: 'a', storageType: 'UrlPath' });
    expect(() => store.addStorageProperty({ name: 'b', storageType: 'UrlPath' })).toThrow(
      'Cannot set property b to urlpath  existing: {"name":"a"',
    );
    expect(() => store.setProperty('c', '')).toThrow('Property c not found');
  });
});

it('writes into the address and follows the way back', () => {
  const opened = page('/app/index.html?windowtype=tq&page=old#x=1');
  const store = new PageStorageService(true, opened);
  const seen: string[] = [];
  store.addStorageProperty({ name: 'path', storageType: 'UrlPath', browserHistory: true });
  store.addStorageProperty({ name: 'page', storageType: 'UrlQuery', browserHistory: true });
  store.addStorageProperty({ name: 'mark', storageType: 'Hash' });
  store.addStorageProperty(language('Local'));
  store.registerUpdate('page', (_, value) => seen.push(value));

  store.setProperties({ path: 'home', page: 'one' });
  store.setProperties({ page: 'two & more', mark: 'here' }, false);
  store.setProperty('language', 'de');
  expect(opened.entries.map(({ href }) => href)).toEqual([
    'http://localhost/app/home?windowtype=tq&page=one#x=1',
    'http://localhost/app/home?windowtype=tq&page=two+%26+more#x=1&mark=here',
  ]);
  opened.go(-1);
  expect(['path', 'page', 'language'].map((name) => store.getValue(name))).toEqual(['home', 'one', 'de']);
  expect(seen).toEqual(['old', 'one', 'two & more', 'one']);
});

it('follows other windows, but not when they clear what is stored', () => {
  const opened = page('/', { language: 'en' });
  const store = new PageStorageService(true, opened);
  store.addStorageProperty(language('Local'));
  const changes: string[] = [];
  store.onLocalPropertyChange.on((name) => changes.push(name));
  store.onSpecificLocalPropertyChange('language').on((value) => changes.push(value));
  opened.hear('language', 'de');
  opened.hear('other', 'x');
  opened.hear('language', null);
  store.clear();
  expect(changes).toEqual(['language', 'de']);
  expect([store.getValue('language'), opened.localStorage?.length]).toEqual(['de', 0]);
});

it('goes on when the storage is full or missing', () => {
  for (const storage of [new FakeStorage(3), undefined]) {
    const store = new PageStorageService(true, new FakePage('http://localhost/', storage));
    store.addStorageProperty(language('Local'));
    store.setProperty('language', 'de');
    store.clear();
    expect(store.getValue('language')).toBe('de');
  }
});
