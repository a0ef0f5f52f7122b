import { EventDispatcher } from '#foundation/contract/events';
import type { WindowType } from '#foundation/contract/windows';
import type { Window } from './window';

/** The order in which windows are searched. */
const order: readonly WindowType[] = [
  'Api',
  'Login',
  'Tq',
  'ErrorReport',
  'Call',
  'Presence',
  'CcDashboard',
  'Notification',
];

/** All windows that are open, outside pages included. */
export class WindowList {
  /** A window opened or closed. */
  readonly onWindowListChanged = new EventDispatcher();
  private windows: Window[] = [];

  add(window: Window): void {
    this.windows.push(window);
    this.onWindowListChanged.trigger();
  }

  remove(window: Window): void {
    this.windows = this.windows.filter((other) => other !== window);
    this.onWindowListChanged.trigger();
  }

  /** In the order of their opening. */
  all(type: WindowType): Window[] {
    return this.windows.filter((window) => window.windowType === type && !window.destroyed);
  }

  get(type: WindowType): Window | undefined {
    return this.all(type)[0];
  }

  /** Our own windows. */
  get allWindows(): Window[] {
    return order.flatMap((type) => this.all(type));
  }

  /** Those that the user can switch to. */
  get userFocusable(): Window[] {
    const whileVisible = (['Call', 'Presence', 'CcDashboard'] as const).flatMap((type) => this.all(type));
    return [
      ...this.all('Login'),
      ...this.all('Tq'),
      ...this.all('ErrorReport'),
      ...whileVisible.filter((window) => window.visible),
      ...this.all('GenericChromeWindow'),
    ];
  }

  /** Outside pages included, as they can have the keyboard, too. */
  byId(windowId: number | undefined): Window | undefined {
    return this.windows.find((window) => window.windowId === windowId && !window.destroyed);
  }

  getWindowByWebContentsId(id: number): Window | undefined {
    return this.allWindows.find((window) => window.webContentsId === id);
  }
}
