import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { IntervalRegistry } from '../async/interval-registry';
import type { StorageLocation } from '../contract/storage';
import { cacheGroup, LocalBrowserStorage } from './browser-storage';
import { FakePage, FakeStorage } from './testing';

const anna = { userName: 'anna', baseUrl: 'http://localhost/' };
const bert = { ...anna, userName: 'bert' };
const HOUR = 3_600_000;

let local: FakeStorage;
beforeEach(() => {
  vi.useFakeTimers({ now: 1000 * HOUR });
  local = new FakeStorage();
});
afterEach(() => {
  IntervalRegistry.stopAll();
  vi.useRealTimers();
});

function open(login: typeof anna | null = anna, name = ''): LocalBrowserStorage {
  const page = new FakePage(undefined, local);
  page.name = name;
  const storage = new LocalBrowserStorage(page);
  storage.updateLogin(login ?? undefined);
  return storage;
}

/** All values that an event has shown. */
function follow<T>(
  storage: LocalBrowserStorage,
  key: string,
  initial: T,
  location: StorageLocation = 'Browser',
) {
  const event = storage.dataEvent<T>(key, location, initial);
  const seen: T[] = [];
  event.on((value) => seen.push(value));
  return { event, seen };
}

/** What is stored under the key for each window. */
const entriesOf = (key: string) =>
  JSON.parse([...local.items].find(([name]) => name.endsWith(`:${key}`))?.[1] ?? '{}');

describe('a value that all windows share', () => {
  it('reaches the other windows, also when it is deleted', async () => {
    const [here, there] = [open(), open()];
    const first = follow(here, 'size', new Map([['x', 1]]));
    const second = follow(there, 'size', new Map([['x', 1]]));
    await first.event.set(new Map([['x', 2]]));
    await here.storeObject('', 'size', false, new Map([['x', 3]]));
    expect(second.seen).toHaveLength(1);
    vi.advanceTimersByTime(1000);
    expect(second.seen.at(-1)).toEqual(new Map([['x', 3]]));
    await there.storeObject('', 'size', false, undefined);
    vi.advanceTimersByTime(1000);
    for (const { seen } of [first, second]) expect(seen.at(-1)).toEqual(new Map([['x', 1]]));
    expect([first.seen.length, second.seen.length]).toEqual([4, 3]);
  });

  it('belongs to one login', async () => {
    const storage = open(null);
    const { event, seen } = follow(storage, 'size', 1);
    await storage.storeString('', 'size', false, 'unseen');
    const setting = event.set(2);
    await vi.advanceTimersByTimeAsync(5000);
    expect([seen, local.length]).toEqual([[], 0]);
    storage.updateLogin(anna);
    expect(await setting).toBe(2);
    storage.updateLogin(undefined);
    storage.updateLogin(bert);
    storage.updateLogin(anna);
    expect(seen).toEqual([1, 2, 1, 2]);
  });

  it('is written once, and again after a failure', async () => {
    const { event } = follow(open(), 'size', 1);
    const write = vi.spyOn(local, 'setItem');
    await event.set(1);
    expect(write).not.toHaveBeenCalled();
    local.limit = 0;
    await expect(event.set(2)).rejects.toThrow('full');
    await expect(event.set(2)).rejects.toThrow('full');
    local.limit = 1000;
    expect([await event.set(2), event.value]).toEqual([2, 2]);
    event.destroy();
    await open().storeObject('', 'size', false, 3);
    vi.advanceTimersByTime(1000);
    expect(event.value).toBe(2);
  });

  it('can be a text with a group', async () => {
    const storage = open();
    const seen: unknown[] = [];
    storage.onUpdate('timeline-x', false, (value) => seen.push(value));
    await storage.storeString('timeline', 'x', false, 'text');
    expect([await storage.fetchString('timeline', 'x', false), seen]).toEqual(['text', [undefined, 'text']]);
    storage.clear();
    expect([seen.at(-1), local.length]).toEqual([undefined, 0]);
  });

  it('that is damaged counts as none', async () => {
    const storage = open();
    await storage.storeObject('', 'size', false, 5);
    const stored = [...local.items.keys()].find((key) => key.endsWith(':size'))!;
    local.items.set(stored, '{');
    expect(follow(open(), 'size', 1).seen).toEqual([1]);
  });
});

describe('a value of each window', () => {
  it('is nobody else’s', async () => {
    const first = follow(open(anna, 'first'), 'size', 1, 'BrowserWindow');
    const second = follow(open(anna, 'second'), 'size', 1, 'BrowserWindow');
    await first.event.set(2);
    vi.advanceTimersByTime(1000);
    expect([first.seen, second.seen]).toEqual([[1, 2], [1]]);
    expect(follow(open(anna, 'first'), 'size', 1, 'BrowserWindow').seen).toEqual([2]);
    expect(entriesOf('size')).toEqual({ first: { c: 2, t: 1000 * HOUR } });
  });

  it('stays while ten others come and go', async () => {
    const own = open(anna, 'own');
    await own.storeObject('', 'size', true, 0);
    for (let i = 1; i <= 11; i++) {
      vi.advanceTimersByTime(1);
      await open(anna, `w${i}`).storeObject('', 'size', true, i);
    }
    expect(await own.fetchString('', 'size', true)).toBe(0);
    expect(Object.keys(entriesOf('size'))).toEqual([
      'own',
      ...[3, 4, 5, 6, 7, 8, 9, 10, 11].map((i) => `w${i}`),
    ]);
  });

  it('goes two days after it was written, not after its window was opened', async () => {
    const old = open(anna, String(Date.now()));
    await open(anna, 'gone').storeString('', 'size', true, 'x'.repeat(200));
    vi.setSystemTime(1047 * HOUR);
    await old.storeObject('', 'size', true, 2);
    vi.setSystemTime(1049 * HOUR);
    local.limit = [...local.items].flat().join('').length;
    await old.storeObject('', 'needs room', false, 1);
    expect(Object.values(entriesOf('size'))).toEqual([{ c: 2, t: 1047 * HOUR }]);
  });

  it('stays when the storage is full, where what the server can tell again makes room', async () => {
    await open(anna, 'earlier').storeString('', 'size', true, 'open tabs');
    await open(anna, 'earlier').storeString(cacheGroup, 'cards', false, 'x'.repeat(200));
    vi.advanceTimersByTime(HOUR);
    local.limit = [...local.items].flat().join('').length;
    const next = open(anna, 'next');
    await next.storeObject('', 'size', true, 2);
    expect(Object.keys(entriesOf('size'))).toEqual(['earlier', 'next']);
    expect(await next.fetchString(cacheGroup, 'cards', false)).toBeUndefined();
  });
});
