import { beforeEach, expect, it, vi } from 'vitest';
import { DataEventDispatcher } from '#foundation/contract/events';
import type { Language } from '#foundation/contract/texts';
import { TranslationImpl } from '../texts';
import { createTestWindow } from '../windows/testing';
import { aboutDetail } from './about';
import { MenuItems } from './items';
import { contextMenu, trayMenu, type WindowMenuParts, windowMenu } from './templates';

const language = new DataEventDispatcher<Language>();
const texts = new TranslationImpl(language, 'Linnet');
const windows = (['Tq', 'Call', 'Tq'] as const).map((type) => createTestWindow(type).window);
const openDevTools = vi.fn((type?: string) => type === 'Tq');
const items = new MenuItems({
  texts,
  openDevTools,
  dev: false,
  windows: () => windows,
  tileWindow: () => {},
  showAbout: () => {},
  quit: async () => true,
});

beforeEach(() => language.trigger('de'));

type Entry = Electron.MenuItemConstructorOptions;
/** Menus as people read them: what is hidden is not there, and "•" marks the window in use. */
const read = (menu: readonly Entry[]): unknown[] =>
  menu
    .filter(({ visible }) => visible !== false)
    .map(({ label, type, checked, submenu }) => {
      if (submenu) return [label, read(submenu as Entry[])];
      return type === 'separator' ? '-' : (checked ? '• ' : '') + label;
    });

it('offers in the menu bar what concerns the program, the text and the windows', () => {
  windows[0]!.menuTitle = 'Chat mit Jonas';
  const actions = { openSettings: () => {}, closeTab: () => {}, closeWindow: () => {} };
  const appMenu = { items, appName: 'Linnet', focusedWindowId: windows[1]!.windowId, ...actions };
  const parts: WindowMenuParts = { ...appMenu, texts: texts.keys.menu, platform: 'linux' };
  expect(read(windowMenu(parts))).toEqual([
    ['Linnet', ['Über diese Anwendung', '-', 'Einstellungen', '-', 'Beenden']],
    [
      'Bearbeiten',
      ['Rückgängig', 'Wiederholen', '-', 'Ausschneiden', 'Kopieren', 'Einfügen', 'Alles auswählen'],
    ],
    [
      'Fenster',
      [
        'Tab schließen',
        'Fenster schließen',
        'Links anordnen',
        'Rechts anordnen',
        '-',
        ...['Chat mit Jonas', '• Anrufe', 'Linnet'],
      ],
    ],
  ]);
});

it('leads to the places that people go to most, where it can be seen', () => {
  const goTo = ['Gehe zu', ['Suche', 'Kontakte', 'Mein Verlauf', 'Anrufe', 'Mein Benutzer']];
  const common = { items, texts: texts.keys.menu, focusedWindowId: undefined, openPlace: () => {} };
  const actions = { openSettings: () => {}, closeTab: () => {}, closeWindow: () => {} };
  const tray = { state: 'online', loginRequired: false, open: () => {} } as const;
  const seen = (platform: string) => [
    read(windowMenu({ ...common, ...actions, appName: 'Linnet', platform }))[2],
    read(trayMenu({ ...common, ...tray, platform }))[1],
  ];
  expect(seen('darwin')).toEqual([goTo, '-']);
  expect(seen('win32')).toEqual([expect.arrayContaining(['Fenster']), goTo]);
});

it.each([
  ['online', false, ['Open', '-', 'Linnet', '• Calls', 'Linnet', '-', 'About this application', 'Quit']],
  ['offline', true, ['Log in', '-', 'Linnet', '• Calls', 'Linnet', '-', 'About this application', 'Quit']],
  ['ringing', false, ['Incoming call', '-', 'Open', '-', expect.any(String)]],
] as const)('says in the tray menu what matters while %s', (state, loginRequired, expected) => {
  language.trigger('en');
  windows[0]!.menuTitle = '';
  const menu = trayMenu({
    items,
    state,
    loginRequired,
    texts: texts.keys.menu,
    focusedWindowId: windows[1]!.windowId,
    open: () => {},
  });
  expect(read(menu).slice(0, expected.length)).toEqual(expected);
});

it('opens the developer tools of a main window when none has the focus', () => {
  items.OpenDevTools.click?.({} as never, undefined, {} as never);
  expect(openDevTools.mock.calls).toEqual([[], ['Tq']]);
});

it('corrects a misspelt word, and offers nothing where there is no text', () => {
  const correct = vi.fn();
  const editFlags = { canCut: false, canCopy: false, canPaste: true, canSelectAll: true } as never;
  const field = { isEditable: true, selectionText: '', editFlags };
  const dictionarySuggestions = ['Haus', 'Maus', 'Haus', 'Laus', 'house', 'mouse', 'hours', 'louse'];
  const menu = contextMenu(
    { ...field, misspelledWord: 'Hauss', dictionarySuggestions },
    texts.keys.menu,
    correct,
  );
  expect(read(menu).slice(0, 8)).toEqual([
    'Haus',
    'Maus',
    'Laus',
    'house',
    'mouse',
    'hours',
    '-',
    'Ausschneiden',
  ]);
  menu[1]!.click?.({} as never, undefined, {} as never);
  expect(correct).toHaveBeenCalledWith('Maus');

  const page = { ...field, isEditable: false, misspelledWord: '', dictionarySuggestions: [] };
  const onText = contextMenu({ ...page, selectionText: 'Hallo' }, texts.keys.menu, correct);
  expect([read(onText), contextMenu(page, texts.keys.menu, correct)]).toEqual([['Kopieren'], []]);
});

it('tells supporters exactly which build this is', () => {
  const environment = { production: true, version: '2.4.65', codename: 'Heron', ownGitRev: 'abc_1' };
  expect(aboutDetail('Linnet', environment, texts.keys).split('\n').slice(0, 5)).toEqual([
    'Linnet',
    'Version 2.4.65, Codename Heron',
    expect.any(String),
    'Revision: abc 1',
    'Controls: unbekannt',
  ]);
});
