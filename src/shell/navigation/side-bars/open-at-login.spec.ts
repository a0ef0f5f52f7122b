import type { Provider } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { LoginService } from '#api/contract/login';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { openNavigationWindow } from '../testing';
import { OpenAtLoginService } from './open-at-login';
import { sideBarApps } from './side-bar-apps';

afterEach(() => TestBed.resetTestingModule());

async function setUp(providers: readonly Provider[] = []) {
  const window = await openNavigationWindow({ rights: ['ReadOwnChatRooms'], providers });
  const { known, layout, registry, settle } = window;
  for (const { type } of sideBarApps) registry.addAppType({ ...type, load: known.get('Docu')!.load });
  const info = {
    key: 'open-at-login',
    storeLocation: 'Local',
    defaultValue: [] as readonly unknown[],
  } as const;
  const kept = TestBed.inject(SettingsStoreService).dataEvent(info);
  const service = TestBed.inject(OpenAtLoginService);
  const reopen = async () => {
    await service.reopenApps();
    await settle();
    return layout.getAllAppRefs().map(({ appId, createdInArea }) => [appId, createdInArea]);
  };
  return { ...window, kept, reopen, service };
}

it.each<[string, { readonly userChatId?: string }, readonly string[], readonly string[]]>([
  ['everybody who chats', { userChatId: 'anna' }, [], ['app.notification', 'app.rooms', 'app.presence']],
  ['those who only phone', {}, ['Phone'], ['app.notification', 'app.presence']],
  ['those who do neither', {}, [], ['app.notification']],
])('at the first login, what helps %s stands beside the center', async (_, user, deviceTypes, expected) => {
  const { reopen } = await setUp([
    {
      provide: LoginService,
      useValue: { user: new DataEventDispatcher(user), onBeforeLogout: new EventDispatcher() },
    },
    {
      provide: CallControlSettingsService,
      useValue: { availableCallDeviceSettings: new DataEventDispatcher({ deviceTypes }) },
    },
  ]);
  expect((await reopen()).map(([appId]) => appId)).toEqual(expected);
});

it('what stands beside the center comes back, except for apps that are gone or damaged', async () => {
  const { known, kept, layout, reopen, service, settle } = await setUp();
  service.follow();
  await layout.openApp('RightBar', 'groups', known.get('GroupApp')!, { open: 'Sales' });
  await layout.openApp('Center', 'roles', known.get('RoleApp')!);
  const groups = {
    id: 'groups',
    area: 'RightBar',
    type: 'GroupApp',
    settings: { open: 'Sales' },
    folded: false,
  };
  await vi.waitFor(() => expect(kept.value).toEqual([groups]));
  layout.toggleMinimize('groups');
  await vi.waitFor(() => expect(kept.value).toEqual([{ ...groups, folded: true }]));

  layout.remove('groups');
  layout.remove('roles');
  await settle();
  await vi.waitFor(() => expect(kept.value).toEqual([]));
  await kept.set([null, {}, groups, { ...groups, id: 'old', type: 'GoneApp' }]);
  expect(await reopen()).toEqual([['groups', 'RightBar']]);
});
