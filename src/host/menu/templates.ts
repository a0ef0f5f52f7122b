import type { ContextMenuParams, MenuItemConstructorOptions } from 'electron';
import type { HostTexts } from '../texts';
import type { MenuItems } from './items';

type Template = MenuItemConstructorOptions[];
type MenuTexts = HostTexts['menu'];

const separator: MenuItemConstructorOptions = { type: 'separator' };

/** Where people go most, in the order of the menu. */
const places = ['search', 'contacts', 'history', 'calls', 'user'] as const;
export type Place = (typeof places)[number];

interface MenuParts {
  readonly items: MenuItems;
  readonly texts: MenuTexts;
  readonly focusedWindowId: number | undefined;
  /** Absent until the user is logged in. */
  readonly openPlace?: (place: Place) => void;
  readonly platform?: string;
}

export interface WindowMenuParts extends MenuParts {
  readonly appName: string;
  readonly openSettings: () => void;
  readonly closeTab: () => void;
  readonly closeWindow: () => void;
}

const isMac = ({ platform = process.platform }: MenuParts) => platform === 'darwin';

function goTo({ texts, openPlace: open }: MenuParts): Template {
  if (!open) return [];
  const submenu = places.map((place) => ({
    id: place,
    label: texts.places[place],
    click: () => open(place),
  }));
  return [{ label: texts.places.title, submenu }];
}

/** The menu bar: on macOS at the top of the screen, elsewhere unseen and there for its keys. */
export function windowMenu(parts: WindowMenuParts): Template {
  const { items, texts, appName, focusedWindowId } = parts;
  const { edit, main, window } = texts;
  const hide: Template = [
    { role: 'hide', label: main.hide },
    { role: 'hideOthers', label: main.hideOthers },
    { role: 'unhide', label: main.unhide },
    separator,
  ];
  const settings = {
    id: 'settings',
    label: main.settings,
    accelerator: 'CmdOrCtrl+,',
    click: parts.openSettings,
  };
  return [
    {
      label: appName,
      submenu: [items.About, separator, settings, separator, ...(isMac(parts) ? hide : []), items.Quit],
    },
    {
      label: edit.title,
      submenu: [
        { role: 'undo', label: edit.undo },
        { role: 'redo', label: edit.redo },
        separator,
        { role: 'cut', label: edit.cut },
        { role: 'copy', label: edit.copy },
        { role: 'paste', label: edit.paste },
        { role: 'selectAll', label: edit.selectAll },
      ],
    },
    ...(isMac(parts) ? goTo(parts) : []),
    {
      label: window.title,
      submenu: [
        { id: 'closeTab', label: window.closeTab, accelerator: 'CmdOrCtrl+W', click: parts.closeTab },
        {
          id: 'closeWindow',
          label: window.close,
          accelerator: 'CmdOrCtrl+Shift+W',
          click: parts.closeWindow,
        },
        items.TileLeft,
        items.TileRight,
        items.OpenDevTools,
        ...withSeparator(items.getUserFocusableWindows(focusedWindowId)),
      ],
    },
  ];
}

/** What the tray icon shows at a glance. */
export type TrayState = 'online' | 'offline' | 'doNotDisturb' | 'ringing';

export interface TrayMenuParts extends MenuParts {
  readonly state: TrayState;
  readonly loginRequired: boolean;
  /** Brings the application forward, or its login. */
  readonly open: () => void;
}

export function trayMenu(parts: TrayMenuParts): Template {
  const { items, texts, state, loginRequired, focusedWindowId, open } = parts;
  const status: Template =
    state === 'online' || loginRequired ? [] : [{ label: texts.tray[state], enabled: false }, separator];
  return [
    ...status,
    { id: 'open', label: loginRequired ? texts.tray.logIn : texts.tray.open, click: open },
    ...(isMac(parts) ? [] : goTo(parts)),
    ...withSeparator(items.getUserFocusableWindows(focusedWindowId)),
    separator,
    items.About,
    items.Quit,
  ];
}

/** So many corrections are offered for a word. */
const maxSuggestions = 6;

/** What can be done with the text under the mouse; empty where there is none. */
export function contextMenu(
  params: Pick<
    ContextMenuParams,
    'isEditable' | 'selectionText' | 'misspelledWord' | 'dictionarySuggestions' | 'editFlags'
  >,
  { edit }: MenuTexts,
  correct: (word: string) => void,
): Template {
  const { isEditable, selectionText, misspelledWord, dictionarySuggestions, editFlags } = params;
  if (!isEditable) return selectionText.trim() ? [{ role: 'copy', label: edit.copy }] : [];
  const suggestions = misspelledWord ? [...new Set(dictionarySuggestions)].slice(0, maxSuggestions) : [];
  return [
    ...suggestions.map((word) => ({ label: word, click: () => correct(word) })),
    ...(suggestions.length ? [separator] : []),
    { role: 'cut', label: edit.cut, enabled: editFlags.canCut },
    { role: 'copy', label: edit.copy, enabled: editFlags.canCopy },
    { role: 'paste', label: edit.paste, enabled: editFlags.canPaste },
    { role: 'selectAll', label: edit.selectAll, enabled: editFlags.canSelectAll },
  ];
}

function withSeparator(items: Template | undefined): Template {
  return items ? [separator, ...items] : [];
}
