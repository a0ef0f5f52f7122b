import { TestBed } from '@angular/core/testing';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { notificationAreaApp } from '#features/call-screens/contract/apps';
import { dialpadApp } from '#features/calls/contract/dial-pad';
import { TimelineOpenService } from '#features/timeline/contract/open';
import type { AppType } from '#ui/frame/contract/layout';
import { openNavigationWindow } from '../testing';
import { CustomLayoutService } from './custom-layouts';

afterEach(() => TestBed.resetTestingModule());

interface Room {
  readonly name: string;
}

async function setUp() {
  const window = await openNavigationWindow();
  const { known, layout, settle } = window;
  const type = (name: string) => known.get(name) as AppType<Room>;
  const openRoom = (id: string, name: string) => layout.openApp('Center', id, type('Docu'), { name });
  const views = TestBed.inject(CustomLayoutService);
  const shown = () =>
    (['LeftBar', 'Center', 'RightBar'] as const).map((area) =>
      layout.getAllAppRefs(area).map(({ appId }) => appId),
    );
  const restore = async (label: string) => {
    const view = views.layouts().find((other) => other.label === label);
    if (!view) throw new Error(`There is no ${label}`);
    await views.open(view);
    await settle();
  };

  await layout.openApp('LeftBar', 'people', type('ContactApp'));
  await openRoom('room', 'Sales');
  await settle();
  await views.saveCustomLayout(' Morning ', 'icon-star');
  return { ...window, openRoom, restore, shown, type, views };
}

describe('a view of the window', () => {
  it('is known as open until something changes, and brings it back', async () => {
    const { layout, restore, settle, shown, type, views } = await setUp();
    expect(views.current()?.label).toBe('Morning');
    await layout.openApp('RightBar', 'groups', type('GroupApp'));
    layout.remove('people');
    await settle();
    expect(views.current()).toBeUndefined();

    await restore('Morning');
    expect(shown()).toEqual([['people'], ['room'], []]);
    expect(views.current()?.label).toBe('Morning');
  });

  it('selects the entry again that was open beside its list', async () => {
    const { layout, restore, settle, type, views } = await setUp();
    const listDetailSettings = { listDetailMode: 'List', currentPage: 1, pageSize: 30 };
    const select = async (id: number) => {
      const list = layout.getAppRef('users')!;
      list.getAssociateAppRef('details')?.close();
      const form = { listDetailSettings: { ...listDetailSettings, selectedIds: [id] } };
      await list.openAssociateApp('Center', 'details', type('UserApp'), form as never);
      await settle();
    };
    await layout.openApp('Center', 'users', type('UserApp'), { listDetailSettings } as never);
    await select(7);
    await views.saveCustomLayout('Seven', 'icon-star');
    await select(8);
    expect(views.current()).toBeUndefined();

    await restore('Seven');
    expect(layout.getAppRef('users')?.getAssociateAppRef('details')?.appSettings()).toMatchObject({
      listDetailSettings: { selectedIds: [7], formMode: 'View' },
    });
    expect(views.current()?.label).toBe('Seven');
  });

  it('leaves alone what the user works on', async () => {
    const { layout, openRoom, restore, settle, shown, type } = await setUp();
    const note = await layout.openApp('LeftBar', 'note', type('GroupApp'));
    note?.closeProhibited.set(true);
    layout.remove('room');
    await openRoom('room', 'Support');
    await settle();
    await restore('Morning');
    expect(shown()).toEqual([['people', 'note'], ['room', 'room-1'], []]);
    expect(layout.centerAppRef()?.appSettings()).toEqual({ name: 'Sales' });
  });

  it('needs a name of its own, and keeps its place when it is changed', async () => {
    const { openRoom, settle, views } = await setUp();
    expect([
      await views.saveCustomLayout('Morning', 'icon-home'),
      await views.saveCustomLayout(' ', 'icon-home'),
    ]).toEqual([false, false]);
    await views.saveCustomLayout('Evening', 'icon-home');
    await openRoom('other', 'Support');
    await settle();
    await views.overwrite('Morning');
    expect(views.layouts().map(({ label, centerApp }) => [label, centerApp?.id])).toEqual([
      ['Morning', 'other'],
      ['Evening', 'room'],
    ]);
    await views.move('Evening', -1);
    await views.move('Evening', -1);
    expect(views.layouts().map(({ label }) => label)).toEqual(['Evening', 'Morning']);
  });
});

it('an arrangement for one kind of work shows what there is for it', async () => {
  const openMyTimeline = vi.fn(async () => undefined);
  const { layout, known, settle, registry } = await openNavigationWindow({
    providers: [{ provide: TimelineOpenService, useValue: { openMyTimeline } }],
  });
  await layout.openApp('LeftBar', 'groups', known.get('GroupApp')!);
  const views = TestBed.inject(CustomLayoutService);
  expect(registry.getAppType('RoomsApp')).toBeUndefined();
  expect(views.offeredPresets().map(({ label }) => label)).not.toContain('sidebar.phone');
  await views.openPreset(views.offeredPresets().find(({ label }) => label === 'sidebar.timeline')!);
  await settle();
  expect(layout.getAllAppRefs('LeftBar').map(({ appId }) => appId)).toEqual(['app.presence']);
  expect(openMyTimeline).toHaveBeenCalledOnce();
});

it('whoever phones has nothing beside it but what rings', async () => {
  const openMyCallsTimeline = vi.fn(async () => undefined);
  const { layout, known, registry } = await openNavigationWindow({
    providers: [{ provide: TimelineOpenService, useValue: { openMyCallsTimeline } }],
  });
  const anyApp = known.get('GroupApp')!;
  const notifications = { ...notificationAreaApp, load: anyApp.load };
  registry.addAppType({ ...dialpadApp, load: anyApp.load }, notifications);
  await layout.openApp('RightBar', 'app.notification', notifications);
  await layout.openApp('RightBar', 'groups', anyApp);
  const edited = await layout.openApp('RightBar', 'draft', anyApp);
  edited?.closeProhibited.set(true);
  const views = TestBed.inject(CustomLayoutService);
  await views.openPreset(views.offeredPresets().find(({ label }) => label === 'sidebar.phone')!);
  expect(layout.getAllAppRefs('RightBar').map(({ appId }) => appId)).toEqual(['app.notification', 'draft']);
});
