import { getLogger } from '#foundation/contract/logging';
import type { ApiImpl } from '../api-state';
import { currentDisplays } from './displays';
import type { WindowOptions } from './factory';
import { placeWindow, type WindowPosition, type WindowScreen } from './placement';
import type { Window } from './window';
import type { WindowList } from './window-list';

const log = getLogger('NotificationWindow');

/** Shows calls and messages over everything else; its own page sizes it, and hides it by the size 0. */
export class NotificationWindow {
  private enabled = false;
  private screen: WindowScreen = 'Primary';
  private position: WindowPosition = 'TopRight';
  private ignoreMouseEvents = true;

  constructor(
    private readonly list: WindowList,
    private readonly api: ApiImpl,
    private readonly create: (options: WindowOptions) => Window | undefined,
  ) {}

  createNotificationWindow(): void {
    if (!this.enabled || this.window || !this.api.ready || !this.list.get('Call')) return;
    this.ignoreMouseEvents = true;
    this.create({
      hidden: true,
      preventClose: true,
      worksHidden: true,
      width: 380,
      height: 1,
      position: this.position,
      screen: this.screen,
      movable: true,
      resizable: false,
      fullscreenable: false,
      alwaysOnTop: true,
      // Only Linux gives no keyboard to a window that becomes focusable later.
      focusable: process.platform === 'linux',
      ignoreMouseEvents: process.platform !== 'linux',
      skipTaskBar: true,
      transparent: true,
    });
  }

  /** Called for every notification mode that uses this window. */
  setNotificationWindow(screen: WindowScreen, position: WindowPosition, animate: boolean): void {
    this.enabled = true;
    this.position = position;
    this.screen = screen;
    const { window } = this;
    if (!window) {
      this.createNotificationWindow();
      return;
    }
    if (window.positioning === position && window.screen === screen) return;
    this.applyPlacement(window);
    window.setBounds(placeWindow(position, screen, window.getBounds(), currentDisplays()), animate);
  }

  /** The other notification modes do without it. */
  forceCloseNotificationWindow(): void {
    this.enabled = false;
    this.close();
  }

  close(): void {
    this.window?.close();
  }

  /** The window is larger than what it shows, and clicks beside that belong to what lies below. */
  setIgnoreMouseEvents(ignore: boolean): void {
    this.ignoreMouseEvents = ignore;
    this.applyNotificationWindowIgnoreMouseEvents();
  }

  applyNotificationWindowIgnoreMouseEvents(): void {
    const { window } = this;
    if (process.platform === 'linux' || !window) return;
    log.d(`Set ignoreMouseEvents for notification window to ${this.ignoreMouseEvents}`)();
    window.nativeWindow.setIgnoreMouseEvents(this.ignoreMouseEvents, { forward: true });
  }

  applyPlacement(window: Window): void {
    window.positioning = this.position;
    window.screen = this.screen;
  }

  private get window(): Window | undefined {
    return this.list.get('Notification');
  }
}
