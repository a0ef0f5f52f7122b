import { expect, it } from 'vitest';
import { IndexedDbFactory } from './indexed-db';

/** One database in memory, as far as the application uses it; the browser can close it, and its disk be full. */
function createFactory() {
  const entries = new Map<string, unknown>();
  const disk = { isFull: false };
  const later = <T extends object>(steps: T, run: (steps: T) => void) => {
    queueMicrotask(() => run(steps));
    return steps;
  };
  const opened: { isClosed: boolean; onclose(): void }[] = [];
  const open = () => {
    const database = {
      isClosed: false,
      objectStoreNames: { contains: () => true },
      onclose() {},
      transaction() {
        if (database.isClosed) throw new DOMException('The database is closing', 'InvalidStateError');
        const before = new Map(entries);
        const store = {
          put: (value: unknown, key: string) => ({ result: entries.set(key, value) }),
          get: (key: string) => ({ result: entries.get(key) }),
          clear: () => ({ result: entries.clear() }),
        };
        const steps = {
          objectStore: () => store,
          error: undefined as unknown,
          oncomplete() {},
          onabort() {},
        };
        return later(steps, () => {
          if (!disk.isFull) return steps.oncomplete();
          entries.clear();
          for (const [key, value] of before) entries.set(key, value);
          steps.error = new DOMException('full', 'QuotaExceededError');
          steps.onabort();
        });
      },
    };
    opened.push(database);
    return later({ result: database, onsuccess() {} }, (request) => request.onsuccess());
  };
  const close = () => {
    for (const database of opened) {
      database.isClosed = true;
      database.onclose();
    }
  };
  return { entries, disk, close, factory: { open } as unknown as IDBFactory };
}

const login = () => ({ userName: 'anna', baseUrl: 'https://x.example/' });

it('after the logout, nothing that was still to be written is on this device', async () => {
  const { entries, factory } = createFactory();
  const databases = new IndexedDbFactory(login, factory);
  const timelines = databases.database('timeline');
  await timelines.put('jonas', 'Hallo');
  expect(await timelines.get('jonas')).toBe('Hallo');
  const underWay = timelines.put('jonas', 'Bis morgen');
  await Promise.all([databases.end(), underWay, timelines.put('lena', 'Tschüss')]);
  expect([...entries]).toEqual([]);
});

it('what a full disk refuses is told, and a database that the browser has closed opens again', async () => {
  const { disk, close, factory } = createFactory();
  const timelines = new IndexedDbFactory(login, factory).database('timeline');
  await timelines.put('jonas', 'Hallo');
  disk.isFull = true;
  await expect(timelines.put('jonas', 'Bis morgen')).rejects.toMatchObject({ name: 'QuotaExceededError' });
  disk.isFull = false;
  close();
  expect(await timelines.get('jonas')).toBe('Hallo');
});
