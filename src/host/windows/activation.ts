import { app, BrowserWindow } from 'electron';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import type { WindowType } from '#foundation/contract/windows';
import type { ApiImpl } from '../api-state';
import type { MainWindowService } from '../contract/main-window';
import type { AppWindows } from './app-windows';
import type { CallWindow } from './call-window';
import { currentDisplays } from './displays';
import type { FocusTracker } from './focus';
import { chooseForward, findFocusedWindowIn, latestMainWindow } from './forward';
import { tileWindow } from './tiling';
import type { Window } from './window';
import type { WindowList } from './window-list';

const log = getLogger('Activation');

/** These the user gets to see again, so the close shortcuts only hide them. */
const onlyHidden: readonly WindowType[] = ['Call', 'Notification', 'Presence', 'CcDashboard', 'Api'];

export interface ActivationParts {
  readonly api: ApiImpl;
  readonly list: WindowList;
  readonly focus: FocusTracker;
  readonly windows: AppWindows;
  readonly callWindow: CallWindow;
  readonly createNotificationWindow: () => void;
  readonly hasActiveCalls: () => boolean;
  readonly serviceOf: (window: Window) => MainWindowService;
}

/** Which window comes forward, and which one goes. */
export class Activation {
  private initDone = false;

  constructor(private readonly parts: ActivationParts) {}

  initialized(): void {
    this.initDone = true;
  }

  /** The user started the program again, or clicked its icon. */
  reactivateApp(): void {
    if (!this.initDone) {
      log.w("Can't reactivate app. Init not complete.")();
      return;
    }
    const { api, list, focus, windows } = this.parts;
    windows.createApiWindow();
    windows.createCallWindow();
    this.parts.createNotificationWindow();
    const forward = chooseForward<Window>({
      userLoggedIn: api.userLoggedIn,
      mfaRequired: api.mfaRequired,
      // A hidden Call window leaves the calls to the main window.
      hasActiveCalls: this.parts.hasActiveCalls() && !!list.get('Call')?.visible,
      lastFocusedWindowId: focus.lastFocusedWindowId,
      window: (type) => list.get(type),
    });
    if (forward === 'Login') windows.createLoginWindow(true);
    else if (forward === 'Tq') this.getOrCreateNewTqWindow('reactivate app');
    else this.focus(forward.windowId);
  }

  /** None while the Login window is in the way; that one comes forward instead. */
  getOrCreateNewTqWindow(reason: string, focus = true): Window | undefined {
    const { list, windows } = this.parts;
    if (windows.createLoginWindow()) return undefined;
    const window = latestMainWindow(list.all('Tq'), this.parts.focus.lastFocusedTqWindowId);
    if (!window) return windows.createTqWindow(reason);
    if (focus) {
      app.focus({ steal: true });
      window.focus();
    }
    return window;
  }

  /** A main window that has loaded. */
  async getTqWindow(reason: string, focus = true): Promise<Window> {
    if (this.parts.api.loginOrMfaRequired) throw new Error('Login or MFA required');
    for (let attempt = 1; attempt <= 11; attempt++) {
      const isNew = !this.parts.list.get('Tq');
      const window = this.getOrCreateNewTqWindow(reason, focus);
      if (window) {
        await window.afterLoadPromise;
        if (focus) window.show();
        // A new page needs a moment until its apps can be opened.
        if (isNew) await PromiseHelper.delay(1000);
        return window;
      }
      await PromiseHelper.delay(250);
    }
    throw new Error('Repeated failure to create TQ window');
  }

  focus(windowId: number): void {
    const window = this.parts.list.byId(windowId);
    const always: readonly (WindowType | undefined)[] = ['Tq', 'Login', 'ErrorReport'];
    if (!window) log.w(`Focus window ${windowId} not possible. Not found`)();
    else if (always.includes(window.windowType) || (window.windowType !== 'Api' && window.visible))
      window.focus();
  }

  /** Once more makes it wider, and again narrower. */
  tileFocusedWindow(side: 'Left' | 'Right'): void {
    const window = this.parts.focus.focusedWindow;
    if (!window?.focused) return;
    // A maximised window keeps its size whatever it is told.
    if (window.maximized) window.nativeWindow.unmaximize();
    window.setBounds(tileWindow(side, window.getBounds(), currentDisplays()), true);
  }

  closeFocusedWindow(): void {
    if (this.closeDataWindow()) return;
    const { focus } = this.parts;
    const window = focus.focusedWindow;
    if (!window) return;
    if (onlyHidden.includes(window.windowType)) window.hide();
    // As with its own button, so that the user can be asked.
    else window.nativeWindow.close();
    focus.lastFocusedWindowId = undefined;
  }

  async closeFocusedWindowTab(): Promise<void> {
    if (this.closeDataWindow()) return;
    const window = this.parts.focus.focusedWindow;
    switch (window?.windowType) {
      case 'Tq':
        try {
          if (!(await this.parts.serviceOf(window).closeCurrentTab())) window.nativeWindow.close();
        } catch (error) {
          log.e('Close tab: Failed', error)();
        }
        break;
      case 'Call':
        this.parts.callWindow.hideCallWindow('Close tab on Call window');
        break;
      case 'Presence':
      case 'CcDashboard':
      case 'ErrorReport':
      case 'GenericChromeWindow':
        window.close();
    }
  }

  /** Without a section the settings open where they were. */
  openSettingsWindow(): void {
    const { api, list, windows, serviceOf } = this.parts;
    const all = list.all('Tq');
    const open = all.find(({ focused }) => focused) ?? all[0];
    const window = open ?? (api.ready ? windows.createTqWindow('settings') : undefined);
    if (!window) return;
    serviceOf(window).openSettings();
    window.focus();
  }

  triggerFocusGlobalSearch(): void {
    const { focusedWindow } = this.parts.focus;
    // Whoever is in a call stays there.
    const target =
      focusedWindow?.focused && ['Call', 'Tq'].includes(focusedWindow.windowType)
        ? focusedWindow
        : this.getOrCreateNewTqWindow('Focus global search');
    if (target) this.parts.serviceOf(target).focusGlobalSearch();
    else log.w("Can't focus global search, because there is no target window")();
  }

  /** Without a type, those of the window that has the focus. */
  openDevTools(windowType?: WindowType): boolean {
    const { list } = this.parts;
    const target = findFocusedWindowIn(
      windowType ? list.all(windowType) : list.allWindows.filter((w) => w.focused),
    );
    if (target) target.nativeWindow.webContents.openDevTools();
    else log.w(`Can't open dev tools. Unknown focused window for type ${windowType}`)();
    return !!target;
  }

  /** A document from the server, shown in a window of its own. */
  private closeDataWindow(): boolean {
    const window = BrowserWindow.getFocusedWindow();
    if (!window || !this.parts.api.isMyDataUrl(window.webContents.getURL())) return false;
    window.close();
    return true;
  }
}
