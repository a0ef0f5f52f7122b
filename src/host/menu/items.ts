import type { MenuItemConstructorOptions } from 'electron';
import { getLogger } from '#foundation/contract/logging';
import type { WindowType } from '#foundation/contract/windows';
import type { TranslationImpl } from '../texts';
import type { Window } from '../windows/window';

const log = getLogger('Menu');

export interface MenuActions {
  readonly texts: Pick<TranslationImpl, 'keys' | 'getWindowTitle'>;
  readonly dev: boolean;
  /** Those that the user can switch to. */
  readonly windows: () => readonly Window[];
  /** Puts the window that has the focus on that side of its screen. */
  readonly tileWindow: (side: 'Left' | 'Right') => void;
  readonly openDevTools: (windowType?: WindowType) => boolean;
  readonly showAbout: () => void;
  /** False when the user would rather stay. */
  readonly quit: () => Promise<boolean>;
}

/** The entries that several menus share. */
export class MenuItems {
  constructor(private readonly actions: MenuActions) {}

  get OpenDevTools(): MenuItemConstructorOptions {
    const { texts, dev, openDevTools } = this.actions;
    return {
      id: 'openDevTools',
      label: texts.keys.menu.window.openDevTools,
      accelerator: 'CmdOrCtrl+Alt+I',
      visible: dev,
      click: () => openDevTools() || openDevTools('Tq'),
    };
  }

  get About(): MenuItemConstructorOptions {
    const { texts, showAbout } = this.actions;
    return { id: 'about', label: texts.keys.menu.main.about, click: showAbout };
  }

  get Quit(): MenuItemConstructorOptions {
    const { texts } = this.actions;
    return {
      id: 'quit',
      label: texts.keys.menu.main.quit,
      accelerator: 'CmdOrCtrl+Q',
      click: () => void this.askToQuit(),
    };
  }

  get TileLeft(): MenuItemConstructorOptions {
    return this.tileItem('Left', 'CmdOrCtrl+Shift+L');
  }

  get TileRight(): MenuItemConstructorOptions {
    return this.tileItem('Right', 'CmdOrCtrl+Shift+R');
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

  private tileItem(side: 'Left' | 'Right', accelerator: string): MenuItemConstructorOptions {
    const { texts, tileWindow } = this.actions;
    const id = `tile${side}` as const;
    const label = texts.keys.menu.window[id];
    return { id, label, accelerator, enabled: true, click: () => tileWindow(side) };
  }

  private async askToQuit(): Promise<void> {
    log.i('Quit via menu item')();
    try {
      log.i(`Quit via menu item ${(await this.actions.quit()) ? 'confirmed' : 'cancelled'}`)();
    } catch (error) {
      log.e('Quit via menu item failed', error)();
    }
  }
}
