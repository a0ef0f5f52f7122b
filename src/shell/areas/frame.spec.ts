import { Component, inject, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, screen, within } from '@testing-library/dom';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { LoginService } from '#api/contract/login';
import { OwnCallbacks } from '#features/call-screens/callbacks/own-automatic-callback-requests';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import { AppSettingsService } from '#ui/frame/contract/app-settings';
import { HotkeyService } from '#ui/frame/contract/hotkeys';
import { AppRef, type AppType } from '#ui/frame/contract/layout';
import { NavigationService } from '#ui/frame/contract/navigation';
import { RightsService } from '#ui/frame/contract/rights';
import { appTypeOf, openTestWindow } from '../layout/testing';
import { frameApps } from './apps';
import { WayBack } from './back';
import { BarContents } from './bar-contents';
import { MainFrame } from './main-frame';
import { frameServices } from './provide';

@Component({ template: '<input [attr.aria-label]="app.appSettings().name" />' })
class RoomApp {
  protected readonly app: AppRef<{ name: string }> = inject(AppRef);

  constructor() {
    this.app.setTitle(this.app.appSettings().name);
  }
}
const room: AppType<{ name: string }, RoomApp> = appTypeOf(RoomApp);

@Component({ template: '<button type="button">First room</button>' })
class RoomListApp {
  constructor() {
    const app = inject(AppRef);
    app.setTitle('Rooms');
    app.setTitleFunctions({ supportsSearch: true, supportsMinimize: true });
  }
}
const roomList = appTypeOf(RoomListApp, 'Rooms');

const windowHotkeys = Object.fromEntries(
  ['NextTab', 'PrevTab', 'NextHistoryTab', 'PrevHistoryTab', 'CycleAreas'].map((name) => [
    `hotkey${name}`,
    new DataEventDispatcher(name),
  ]),
);

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
  TestBed.resetTestingModule();
});

async function setUp(windowWidth = 1200) {
  vi.stubGlobal('innerWidth', windowWidth);
  const topBar = new BarContents().topBar.filter(({ type }) => frameApps.includes(type));
  const rooms = { appId: 'Rooms', type: roomList, area: 'LeftBar', label: 'Chat', iconCssClass: 'icon-chat' };
  const forOthers = { ...rooms, appId: 'Users', label: 'Users', right: 'WriteAllUsers' };
  const contents = {
    topBar,
    bottomBar: [{ ...rooms, resumes: true, chat: true, count: () => signal(3) }, forOthers],
  };
  const commands = new Map<string, () => void>();
  const hotkeys = {
    register: (hotkey: string, run: () => void) => {
      commands.set(hotkey, run);
      return () => commands.delete(hotkey);
    },
  };
  const user = new DataEventDispatcher({ userChatId: 'anna' });
  const login = { user, onBeforeLogout: new EventDispatcher() };
  const window = await openTestWindow(
    [
      frameServices,
      { provide: BarContents, useValue: contents },
      { provide: HotkeyService, useValue: hotkeys },
      { provide: AppSettingsService, useValue: { windowHotkeys } },
      {
        provide: RightsService,
        useValue: { onRights: new DataEventDispatcher(new Set()), hasRight: () => false },
      },
      { provide: LoginService, useValue: login },
      { provide: NavigationService, useValue: { hasChatUser: () => true, hasCallDevice: () => true } },
      { provide: OwnCallbacks, useValue: { count: () => 0 } },
    ],
    [],
  );
  const { layout, open, registry, settle } = window;
  await TestBed.inject(MainFrame).show();
  registry.addAppType(room);
  const list = await open(roomList, undefined, 'LeftBar');

  const openRoom = async (name: string, from?: AppRef) => {
    const app = await layout.openApp('Center', name, room, { name });
    app?.backToTarget.set(from);
    await settle();
    return app!;
  };
  const press = async (key: string, more: KeyboardEventInit = {}) => {
    fireEvent.keyDown(document.activeElement ?? document.body, { key, ...more });
    await settle();
  };
  /** Popups load when they open. */
  const find = async (role: string, name: string | RegExp) => {
    const found = await screen.findByRole(role, { name });
    await settle();
    return found;
  };
  const command = async (name: string) => {
    commands.get(name)?.();
    await settle();
  };
  const click = async (name: string | RegExp, role = 'button') => {
    fireEvent.click(await find(role, name));
    await settle();
  };
  const textOf = (element: HTMLElement) => element.textContent?.trim();
  const tabs = () => screen.queryAllByRole('tab').map(textOf);
  const center = () => layout.centerAppRef()?.appId;
  return { ...window, center, click, command, find, list, openRoom, press, tabs, textOf };
}

describe('the tabs', () => {
  it('show what is open in the center, and name what is in front', async () => {
    const { openRoom, tabs } = await setUp();
    await openRoom('Sales');
    const support = await openRoom('Support');
    await support.openAssociateApp('Center', 'files', room, { name: 'Files' });
    await openRoom('Canteen');
    expect(tabs()).toEqual(['Sales', 'Support', 'Files', 'Canteen']);
    expect(screen.getByRole('tab', { selected: true }).textContent).toContain('Canteen');
    expect(within(screen.getByRole('main', { name: 'Canteen' })).getByLabelText('Canteen')).toBeTruthy();
  });

  it('lead back and forward, and at last to where an app was opened', async () => {
    const { center, click, command, layout, list, openRoom } = await setUp();
    await openRoom('Sales', list);
    await openRoom('Support');
    await click('Back');
    expect(center()).toBe('Sales');
    await command('NextHistoryTab');
    expect(center()).toBe('Support');
    await click('Back');
    await click('Back');
    expect(layout.getAppRefsSortedByFocus()[0]).toBe(list);
  });

  it('are reached from their neighbours, around the end', async () => {
    const { center, command, openRoom } = await setUp();
    for (const name of ['Sales', 'Support', 'Canteen']) await openRoom(name);
    await command('NextTab');
    expect(center()).toBe('Sales');
    await command('PrevTab');
    expect(center()).toBe('Canteen');
  });

  it('can be put into another order', async () => {
    const { openRoom, settle, tabs } = await setUp();
    for (const name of ['Sales', 'Support', 'Canteen']) await openRoom(name);
    const drag = async (name: string, over: string) => {
      fireEvent.dragStart(screen.getByRole('tab', { name }));
      fireEvent.dragEnter(screen.getByRole('tab', { name: over }));
      fireEvent.dragEnd(screen.getByRole('tab', { name }));
      await settle();
      return tabs();
    };
    expect(await drag('Canteen', 'Sales')).toEqual(['Canteen', 'Sales', 'Support']);
    expect(await drag('Canteen', 'Support')).toEqual(['Sales', 'Support', 'Canteen']);
  });

  it('close with the Delete key, one at a time, and the keyboard stays among them', async () => {
    const { openRoom, press, tabs, textOf } = await setUp();
    for (const name of ['Sales', 'Support', 'Canteen']) await openRoom(name);
    (await openRoom('Alarm')).closeProhibited.set(true);
    screen.getByRole('tab', { name: 'Support' }).focus();
    await press('Delete');
    expect([tabs(), textOf(document.activeElement as HTMLElement)]).toEqual([
      ['Sales', 'Canteen', 'Alarm'],
      'Canteen',
    ]);
    await press('Delete', { repeat: true });
    await press('ArrowRight');
    await press('x');
    expect(tabs()).toEqual(['Sales', 'Canteen', 'Alarm']);
  });

  it('are listed, to choose one or to keep only one', async () => {
    const { center, click, find, openRoom, tabs } = await setUp();
    for (const name of ['Sales', 'Support', 'Canteen']) await openRoom(name);
    await click('3 open tabs');
    fireEvent.click(within(await find('dialog', 'Open tabs')).getByText('Sales'));
    await vi.waitFor(() => expect(center()).toBe('Sales'));
    await click('3 open tabs');
    await click('Close others');
    expect([tabs(), screen.queryByRole('dialog')]).toEqual([['Sales'], null]);
  });

  it('are not closed together with what was opened from them, as long as that has to stay', async () => {
    const { click, layout, openRoom, settle, tabs } = await setUp();
    await openRoom('Support');
    const sales = await openRoom('Sales');
    await sales.openAssociateApp('Center', 'files', room, { name: 'Files' });
    await settle();
    await click('3 open tabs');
    await click('Close others');
    expect(tabs()).toEqual(['Sales', 'Files']);

    const form = await sales.openAssociatePopup(undefined, 'form', room, { name: 'Form' });
    form?.closeProhibited.set(true);
    await settle();
    await click('2 open tabs');
    await click('Close all');
    expect([tabs(), layout.getAllAppRefs('Popup')]).toEqual([['Sales'], [form]]);
  });

  it('hide the bars beside them', async () => {
    const { click, layout, openRoom } = await setUp();
    await openRoom('Sales');
    await click('Sidebars');
    await click('Show sidebars', 'switch');
    expect(layout.areaVisible('LeftBar')).toBe(false);
    fireEvent.doubleClick(screen.getByRole('tab', { name: 'Sales' }));
    await vi.waitFor(() => expect(layout.areaVisible('LeftBar')).toBe(true));
  });
});

it('a hotkey leads from area to area, and after a while starts again', async () => {
  const { command, layout, openRoom } = await setUp();
  vi.useFakeTimers({ toFake: ['Date'] });
  await openRoom('Sales');
  const areas: unknown[] = [];
  for (const waitMs of [0, 0, 0, 0, 6000]) {
    vi.setSystemTime(Date.now() + waitMs);
    await command('CycleAreas');
    const inside = document.activeElement?.closest<HTMLElement>('[data-area]');
    areas.push(inside?.dataset.area);
  }
  expect(areas).toEqual(['TopBar', 'LeftBar', 'TabBar', 'Center', 'TopBar']);
  expect(layout.centerAppRef()?.appId).toBe('Sales');
});

describe('the title of a side bar’s app', () => {
  it('folds and opens it', async () => {
    const { click, list } = await setUp();
    await click('Rooms');
    expect(list.layoutInfo().visible).toBe(false);
    await click('Rooms');
    expect(list.layoutInfo().visible).toBe(true);
  });

  it('is reached by the Tab key in its place from the top, also while it is folded', async () => {
    const { click, layout, settle } = await setUp();
    const users = await layout.openApp('LeftBar', 'Users', roomList);
    users?.setTitle('Users');
    users?.setLayoutingImportance(1);
    await settle();
    await click('Users');
    const titles = [...document.querySelectorAll('.titlebar')].map((bar) => bar.textContent?.trim());
    expect(titles).toEqual(['Users', 'Rooms']);
  });

  it('gives way to a search, which begins with the first letter and ends with Escape', async () => {
    const { list, press, settle } = await setUp();
    await press('s');
    const field = screen.getByRole('searchbox');
    expect(document.activeElement).toBe(field);
    fireEvent.input(field, { target: { value: 'sal' } });
    expect(list.searchTerm()).toBe('sal');
    await press('Escape');
    await settle();
    expect([list.searchTerm(), screen.queryByRole('searchbox')]).toEqual(['', null]);
    expect(document.activeElement).toBe(screen.getByRole('button', { name: 'Search' }));
  });
});

describe('a small window', () => {
  it('names the app that is shown, the way back, and all that is open', async () => {
    const { center, click, find, list, openRoom } = await setUp(400);
    await openRoom('Sales', list);
    expect(screen.getByRole('main', { name: 'Sales' })).toBeTruthy();
    await click('Sales');
    const open = within(await find('dialog', 'Open tabs'));
    expect(open.getAllByRole('button', { name: /^(Rooms|Sales)$/ })).toHaveLength(2);
    await click('Back');
    expect(center()).toBe('Rooms');
  });

  it('has its ways in at the bottom, one of which leads to what was last used there', async () => {
    const { center, click, layout, list, openRoom } = await setUp(400);
    const chat = /^Chat/;
    expect(screen.getByRole('button', { name: chat }).textContent).toContain('3');
    expect(screen.queryByRole('button', { name: 'Users' })).toBeNull();
    await openRoom('Sales', list);
    await openRoom('Alarm');
    await click(chat);
    expect(center()).toBe('Sales');
    await click(chat);
    expect(center()).toBe('Rooms');
    layout.remove('Rooms');
    await click(chat);
    await vi.waitFor(() => expect(center()).toBe('Rooms'));
  });

  it('shows what was chosen while it still started, whatever it opened by itself', async () => {
    const { center, click, layout, openRoom } = await setUp(400);
    layout.onFullyLoaded.trigger(false);
    await click(/^Chat/);
    await openRoom('Welcome');
    layout.markFullyLoaded();
    await vi.waitFor(() => expect(center()).toBe('Rooms'));
  });
});

it.each([
  ['upright', 400, 'Rooms'],
  ['turned', 840, false],
])(
  'the way back of a phone that is %s closes what is open last, then leads to what was before',
  async (_, width, first) => {
    const { center, layout, list, openRoom, settle } = await setUp(width);
    const way = TestBed.inject(WayBack);
    await settle();
    fireEvent.pointerDown(document.body);
    const go = async () => {
      const went = way.go();
      await settle();
      return went && center();
    };
    await openRoom('Sales');
    const support = await openRoom('Support', list);
    for (const name of ['Sales', 'Support']) await openRoom(name);
    const card = await layout.openPopup(undefined, 'card', room, { name: 'Card' });
    await layout.openPopup(undefined, 'form', room, { name: 'Form' });
    card?.closeProhibited.set(true);
    await settle();
    expect([await go(), await go(), layout.getAllAppRefs('Popup')]).toEqual(['Support', 'Support', [card]]);
    card?.close();
    support.backToTarget.set(undefined);
    expect([await go(), await go()]).toEqual(['Sales', first]);
  },
);
