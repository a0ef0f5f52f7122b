import { BrowserWindow, type WebContents } from 'electron';
import { getLogger } from '#foundation/contract/logging';
import type { WindowType } from '#foundation/contract/windows';
import type { OpenIdRejectionReason } from '../contract/windows';
import { openIdResult } from './open-id';
import { Window } from './window';

const log = getLogger('OutsideWindows');

const loginMsecs = 300_000;

export interface OutsideWindowOptions {
  readonly opened: (window: Window) => void;
  readonly loaded: (window: Window) => void;
  readonly closed: (window: Window) => void;
  readonly safeFocus: (window: Window, focus: () => void) => void;
  readonly defaultTitle: (type: WindowType) => string;
}

interface OpenOptions {
  /** Shows the window that has this address already. */
  readonly reopenExisting?: boolean;
  readonly type?: 'GenericChromeWindow' | 'ErrorReport';
  /** Decides where its links lead. */
  readonly guard?: (page: WebContents) => void;
  readonly onClose?: () => void;
  /** The page cannot be reached. */
  readonly onFailure?: () => void;
  /** Gets every address that the page is led to. */
  readonly onRedirect?: (url: string) => void;
}

/** Windows for pages that are not ours: sandboxed, and without any way to the host. */
export class OutsideWindows {
  private readonly opened = new Map<string, Window>();
  private thirdPartyLoginWindow: Window | undefined;

  constructor(private readonly options: OutsideWindowOptions) {}

  openChromeWindow(address: string, options: OpenOptions = {}): Window | undefined {
    const url = address.includes('://') ? address : `https://${address}`;
    if (!address || !/^https?:$/.test(URL.parse(url)?.protocol ?? '')) {
      log.w('This is no address of a web page')();
      return undefined;
    }
    const existing = options.reopenExisting && this.opened.get(url);
    if (existing && !existing.destroyed) {
      existing.focus();
      return existing;
    }
    const window = this.create(url, options);
    this.opened.set(url, window);
    window.onClose(() => {
      if (this.opened.get(url) === window) this.opened.delete(url);
    });
    return window;
  }

  /** There somebody is about to log in. */
  isThirdPartyLogin(window: Window): boolean {
    return window === this.thirdPartyLoginWindow;
  }

  /** Ends when the provider leads the page to the result, or the window closes. */
  openThirdPartyLoginWindow(authUrl: string): Promise<void> {
    this.thirdPartyLoginWindow?.close();
    return new Promise((resolve, reject: (reason: OpenIdRejectionReason) => void) => {
      const window = this.openChromeWindow(authUrl, {
        onClose: () => {
          clearTimeout(timer);
          reject('WindowClosed');
        },
        onFailure: () => {
          reject('Error');
          window?.close();
        },
        onRedirect: (url) => {
          const result = openIdResult(url);
          if (!result) return;
          if (result.error) {
            log.w(`The provider refused the login: ${result.error}`)();
            reject('Error');
          }
          // Only the answer to this redirect brings the login cookie.
          window?.nativeWindow.webContents.once('did-finish-load', () => {
            resolve();
            window.close();
          });
        },
      });
      const timer = setTimeout(() => {
        reject('Timeout');
        window?.nativeWindow.destroy();
      }, loginMsecs);
      this.thirdPartyLoginWindow = window;
      if (window) return;
      clearTimeout(timer);
      reject('NoWindow');
    });
  }

  private create(url: string, options: OpenOptions): Window {
    const nativeWindow = new BrowserWindow({
      width: 800,
      height: 600,
      autoHideMenuBar: true,
      webPreferences: { sandbox: true, contextIsolation: true, nodeIntegration: false },
    });
    const { webContents } = nativeWindow;
    // Nobody would be asked whether to leave such a page: its window, and with it the application, could not be closed.
    webContents.on('will-prevent-unload', (event) => event.preventDefault());
    options.guard?.(webContents);
    const { onRedirect } = options;
    if (onRedirect) {
      webContents.on('will-redirect', (event) => onRedirect(event.url));
      webContents.on('will-navigate', (event) => onRedirect(event.url));
    }
    const afterLoadPromise = nativeWindow.loadURL(url).catch((error) => {
      // A page that leads to another one before it is complete counts as aborted.
      if (error.code === 'ERR_ABORTED') return;
      log.w('Outside page', error)();
      options.onFailure?.();
    });
    const { type = 'GenericChromeWindow' } = options;
    const window = new Window({
      windowType: type,
      nativeWindow,
      afterLoadPromise,
      positioning: 'Centered',
      screen: 'Primary',
      frame: {
        transparent: false,
        windowBackgroundTransparent: false,
        hideTitleBar: false,
        titlebarOverlay: false,
      },
      focusable: true,
      defaultTitle: () => this.options.defaultTitle(type),
      fixBounds: (bounds) => bounds,
      safeFocus: this.options.safeFocus,
    });
    void afterLoadPromise.then(() => {
      if (!window.destroyed) this.options.loaded(window);
    });
    nativeWindow.on('closed', () => {
      options.onClose?.();
      window.closed();
      this.options.closed(window);
    });
    this.options.opened(window);
    return window;
  }
}
