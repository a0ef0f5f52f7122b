import type { MenuItemConstructorOptions } from 'electron';
import { getLogger } from '../../foundation/contract/logging';
import type { WindowType } from '../../foundation/contract/windows';
import type { TranslationImpl } from '../texts';
import type { Bounds } from '../windows/placement';
import type { Window } from '../windows/window';
import { type Side, tile } from './tiling';

const log = getLogger('Menu');

export interface MenuActions {
  readonly texts: Pick<TranslationImpl, 'keys' | 'getWindowTitle'>;
  readonly dev: boolean;
  /** Those that the user can switch to. */
  readonly windows: () => readonly Window[];
  /** The free area of the screen that a point lies on. */
  readonly screenAt: (point: Bounds) => Bounds;
  readonly openDevTools: (windowType?: WindowType) => boolean;
  readonly showAbout: () => void;
  /** False when the user would rather stay. */
  readonly quit: () => Promise<boolean>;
}

/** The entries that several menus share. */
export class MenuItems {
  constructor(private readonly actions: MenuActions) {}

  get openDevTools(): MenuItemConstructorOptions {
    const { texts, dev, openDevTools } = this.actions;
    return {
      id: 'openDevTools',
      label: texts.keys.menu.window.openDevTools,
      accelerator: 'CmdOrCtrl+Alt+I',
      visible: dev,
      click: () => openDevTools() || openDevTools('Tq'),
    };
  }

  get about(): MenuItemConstructorOptions {
    const { texts, showAbout } = this.actions;
    return { id: 'about', label: texts.keys.menu.main.about, click: showAbout };
  }

  get quit(): MenuItemConstructorOptions {
    const { texts } = this.actions;
    return {
      id: 'quit',
      label: texts.keys.menu.main.quit,
      accelerator: 'CmdOrCtrl+Q',
      click: () => void this.askToQuit(),
    };
  }

  get tileLeft(): MenuItemConstructorOptions {
    return this.tileItem('tileLeft', 'left', 'CmdOrCtrl+Shift+L');
  }

  get tileRight(): MenuItemConstructorOptions {
    return this.tileItem('tileRight', 'right', 'CmdOrCtrl+Shift+R');
  }

  getUserFocusableWindows(focusedWindowId: number | undefined): MenuItemConstructorOptions[] | undefined {
    const { windows, texts } = this.actions;
    const items = windows().map((window): MenuItemConstructorOptions => {
      const { windowId, menuTitle, title, windowType } = window;
      return {
        id: `window.windowId-${windowId}`,
        label: menuTitle || title || texts.getWindowTitle(windowType),
        type: 'radio',
        checked: windowId === focusedWindowId,
        click: () => {
          log.i(`Selected window with id to display ${windowId}`)();
          window.focus();
        },
      };
    });
    return items.length ? items : undefined;
  }

  private tileItem(
    id: 'tileLeft' | 'tileRight',
    side: Side,
    accelerator: string,
  ): MenuItemConstructorOptions {
    const label = this.actions.texts.keys.menu.window[id];
    return { id, label, accelerator, enabled: true, click: () => this.tile(side) };
  }

  private async askToQuit(): Promise<void> {
    log.i('Quit via menu item')();
    try {
      log.i(`Quit via menu item ${(await this.actions.quit()) ? 'confirmed' : 'cancelled'}`)();
    } catch (error) {
      log.e('Quit via menu item failed', error)();
    }
  }

  private tile(side: Side): void {
    const window = this.actions.windows().find(({ nativeWindow }) => nativeWindow.isFocused());
    if (!window) return;
    // A maximised window keeps its size whatever it is told.
    if (window.maximized) window.nativeWindow.unmaximize();
    const bounds = window.getBounds();
    window.setBounds(tile(bounds, this.actions.screenAt(bounds), side), true);
  }
}
