import { expect, it } from 'vitest';
import { IndexedDbFactory } from './indexed-db';

/** One database in memory, as far as the application uses it. */
function createFactory() {
  const entries = new Map<string, unknown>();
  const request = <T>(result: T) => {
    const answered = { result, onsuccess: () => {} };
    queueMicrotask(() => answered.onsuccess());
    return answered;
  };
  const store = {
    put: (value: unknown, key: string) => request(entries.set(key, value)),
    get: (key: string) => request(entries.get(key)),
    clear: () => request(entries.clear()),
  };
  const database = { transaction: () => ({ objectStore: () => store }) };
  return { entries, factory: { open: () => request(database) } as unknown as IDBFactory };
}

it('after the logout, nothing that was still to be written is on this device', async () => {
  const { entries, factory } = createFactory();
  const databases = new IndexedDbFactory(
    () => ({ userName: 'anna', baseUrl: 'https://x.example/' }),
    factory,
  );
  const timelines = databases.database('timeline');
  await timelines.put('jonas', 'Hallo');
  expect(await timelines.get('jonas')).toBe('Hallo');
  const underWay = timelines.put('jonas', 'Bis morgen');
  await Promise.all([databases.end(), underWay, timelines.put('lena', 'Tschüss')]);
  expect([...entries]).toEqual([]);
});
