// @vitest-environment node
import { concat, defer, of, Subject } from 'rxjs';
import { afterEach, expect, it, vi } from 'vitest';
import { SettingsClientService } from '#api/clients/functions';
import type { ApiClientService } from '#api/contract/api-client';
import { ApiClientError } from '#api/contract/api-client-error';
import {
  UserSettingNodeContent,
  type UserSettingNodeRequest,
  UserSettingNodeResponse,
  type UserSettingNodeUpdateRequest,
  UserSettingNodeUpdateResponse,
} from '#api/messages/user-lists';
import { DataEventDispatcher } from '#foundation/contract/events';
import { createIpcClient, createIpcServer } from '#foundation/contract/messaging';
import { TestHost } from '#foundation/messaging/testing';
import { LocalBrowserStorage } from '#foundation/storage/browser-storage';
import { FakePage, FakeStorage } from '#foundation/storage/testing';
import type { StoredSettingInfo } from '#ui/frame/contract/settings-store';
import { ServerSettingsImpl, serverSettingsDescription } from './server-settings';
import { SettingsStoreServiceImpl } from './settings-store-service';

const filter: StoredSettingInfo<{ view: string; groups?: number[] }> = {
  key: 'app.presence',
  storeLocation: 'Server',
  defaultValue: { view: 'Cards' },
};
const collapsed: StoredSettingInfo<ReadonlySet<number>> = {
  key: 'rooms-app-collapsed',
  storeLocation: 'Local',
  defaultValue: new Set(),
  toJson: (groups) => [...groups],
  fromJson: (json) => new Set(json as number[]),
};

let host: TestHost;
afterEach(() => host.close());

/** The connection window, and others that ask it. */
function setUp(stored?: string, lostAnswers = 0) {
  let node = UserSettingNodeContent.of({ nodeName: filter.key, version: stored ? 4 : 0, content: stored });
  let breaksLine = lostAnswers;
  const changes = new Subject<UserSettingNodeResponse>();
  const answering = new Subject<void>();
  const write = (content: string | undefined, isHeard = true) => {
    node = UserSettingNodeContent.of({ nodeName: filter.key, version: node.version + 1, content });
    if (isHeard) changes.next(UserSettingNodeResponse.of({ updates: [node] }));
  };
  const api = { permanentSubscription: (source: () => unknown) => source() } as unknown as ApiClientService;
  const client = Object.assign(new SettingsClientService(api), {
    settings: async () => UserSettingNodeResponse.of({ updates: [node] }),
    observeSettings: ({ subscribeNodeNames }: UserSettingNodeRequest) => {
      const first = defer(() => {
        const isNews = node.version !== subscribeNodeNames?.get(filter.key);
        return of(UserSettingNodeResponse.of({ updates: isNews ? [node] : [] }));
      });
      return answering.pipe((start) => concat(start, first, changes));
    },
    update: async ({ previousVersion, newContent }: UserSettingNodeUpdateRequest) => {
      const isNewest = previousVersion === node.version;
      if (isNewest) write(newContent);
      if (breaksLine-- > 0) throw new ApiClientError('ConnectionError');
      const result = isNewest ? 'Ok' : 'ConcurrentModificationError';
      return UserSettingNodeUpdateResponse.of({ result, newVersion: node.version });
    },
  });

  host = new TestHost();
  const api1 = host.open('Api').ipc;
  const user = { userId: 1, userName: 'anna' };
  const login = { user: new DataEventDispatcher(user) } as never;
  createIpcServer(api1, new ServerSettingsImpl(client, login), serverSettingsDescription);
  const openWindow = (storage = new FakeStorage()) => {
    const { ipc } = host.open('Tq');
    const device = new LocalBrowserStorage(new FakePage(undefined, storage), false);
    device.updateLogin({ userName: 'anna', baseUrl: 'https://phone.example' });
    return new SettingsStoreServiceImpl(device, createIpcClient('Api', ipc, serverSettingsDescription));
  };
  return { openWindow, answer: () => answering.complete(), otherDevice: write, onServer: () => node.content };
}

it('shows in all windows what one of them stores with the user', async () => {
  const { openWindow, answer, otherDevice, onServer } = setUp('{"view":"Small"}');
  const [here, there] = [openWindow().dataEvent(filter), openWindow().dataEvent(filter)];
  expect(here.value).toEqual({ view: 'Cards' });
  answer();
  expect(await here.awaitTriggered()).toEqual({ view: 'Small' });

  expect(await here.set({ view: 'List' })).toEqual({ view: 'List' });
  await there.awaitValue({ view: 'List' });
  there.destroy();
  otherDevice('{"view":"Cards"}');
  await here.awaitValue({ view: 'Cards' });
  expect(there.value).toEqual({ view: 'List' });
  otherDevice('no json');
  await here.awaitValue(filter.defaultValue);
  expect(onServer()).toBe('no json');
});

it('keeps what is stored when a part is changed before it is known', async () => {
  const { openWindow, answer, onServer } = setUp('{"view":"Small"}');
  const setting = openWindow().dataEvent(filter);
  const changes = [
    setting.update((stored) => ({ ...stored, groups: [7] })),
    setting.update((stored) => ({ ...stored, groups: [...(stored.groups ?? []), 8] })),
  ];
  answer();
  await Promise.all(changes);
  expect(JSON.parse(onServer()!)).toEqual({ view: 'Small', groups: [7, 8] });
});

it('lays a change over what another device has stored unseen', async () => {
  const { openWindow, answer, otherDevice, onServer } = setUp('{"view":"Small"}');
  answer();
  const setting = openWindow().dataEvent(filter);
  await setting.awaitTriggered();
  otherDevice('{"view":"List"}', false);
  await setting.update((stored) => ({ ...stored, groups: [7] }));
  expect(JSON.parse(onServer()!)).toEqual({ view: 'List', groups: [7] });
});

it('lays a change over what another window has stored on the device just before', async () => {
  const storage = new FakeStorage();
  const { openWindow } = setUp();
  const [here, there] = [openWindow(storage), openWindow(storage)].map((store) => store.dataEvent(collapsed));
  await there!.update((groups) => new Set([...groups, 1]));
  await here!.update((groups) => new Set([...groups, 2]));
  expect(here!.value).toEqual(new Set([1, 2]));
});

it('stores the latest choice although the server has not told yet what there is', async () => {
  const { openWindow, onServer } = setUp('{"view":"Small"}');
  await openWindow().dataEvent(filter).set({ view: 'List' });
  expect(onServer()).toBe('{"view":"List"}');
});

it('stores a choice although the line breaks meanwhile', async () => {
  const { openWindow, answer, onServer } = setUp('{"view":"Small"}', 2);
  answer();
  expect(await openWindow().dataEvent(filter).set({ view: 'List' })).toEqual({ view: 'List' });
  expect(onServer()).toBe('{"view":"List"}');
});

it('deletes what the device keeps, in every window, and nothing else', async () => {
  const { openWindow, answer, onServer } = setUp('{"view":"Small"}');
  answer();
  const stores = [openWindow(), openWindow()] as const;
  const rooms = stores.map((store) => store.dataEvent(collapsed));
  await Promise.all(rooms.map((setting) => setting.set(new Set([1, 2]))));
  expect(rooms.map(({ value }) => value)).toEqual([new Set([1, 2]), new Set([1, 2])]);
  // By then, the connection window knows the other one.
  await stores[1].dataEvent(filter).awaitTriggered();
  await stores[0].clear();
  await vi.waitFor(() => expect(rooms.map(({ value }) => value)).toEqual([new Set(), new Set()]));
  expect(onServer()).toBe('{"view":"Small"}');
});
