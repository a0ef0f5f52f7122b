import { hostname } from 'node:os';
import { join } from 'node:path';
import { app, BrowserWindow, type BrowserWindowConstructorOptions } from 'electron';
import { getLogger } from '#foundation/contract/logging';
import type { AppWindow, WindowType } from '#foundation/contract/windows';
import type { Router } from '#foundation/messaging/router';
import { translatedArgument } from '#foundation/platform/shell';
import type { WindowColors } from '../contract/windows';
import { clientUuid, iconPath } from '../start/installation';
import { type Frame, windowColorsToSet } from './colors';
import { currentDisplays } from './displays';
import type { LinkGuard } from './link-guard';
import { loadBrowserWinUrlRetry } from './page-loading';
import {
  type Bounds,
  getWindowDefaultDimensions,
  keepReachable,
  placeWindow,
  type WindowPosition,
  type WindowScreen,
} from './placement';
import { restoreState, StateFile, type WindowState } from './state-file';
import { Window } from './window';

const log = getLogger('WindowFactory');

export interface WindowOptions {
  readonly hidden?: boolean;
  /** Closing by the user only hides the window. */
  readonly preventClose?: boolean;
  /** What is begun in it would be lost, so the user may stay. */
  readonly asksBeforeClose?: boolean;

  readonly position?: WindowPosition;
  readonly screen?: WindowScreen;
  readonly width?: number;
  readonly height?: number;
  readonly minWidth?: number;
  readonly minHeight?: number;
  readonly stateFileName?: string;

  readonly alwaysOnTop?: boolean;
  readonly movable?: boolean;
  readonly resizable?: boolean;
  readonly fullscreenable?: boolean;
  readonly focusable?: boolean;
  readonly skipTaskBar?: boolean;
  readonly transparent?: boolean;
  readonly ignoreMouseEvents?: boolean;

  /** The page draws the title bar, and the window's buttons too. */
  readonly hideTitleBar?: boolean;
  readonly hideTitleBarOverlay?: boolean;
  readonly openDevTools?: boolean;
  /** Timers go on at full speed while nobody sees the window. */
  readonly worksHidden?: boolean;

  readonly afterClose?: () => void;
}

export interface WindowFactoryOptions {
  /** Where the user interface is served. */
  readonly pagesUrl: string;
  /** Offered to whoever has not chosen a server yet. */
  readonly serverUrl: string | undefined;
  readonly router: Router;
  readonly defaultTitle: (type: WindowType) => string;
  readonly colors: () => WindowColors;
  readonly links: Pick<LinkGuard, 'watch'>;
  readonly isQuitting: () => boolean;
  readonly mayClose: (window: Window) => Promise<boolean>;
  readonly safeFocus: (window: Window, focus: () => void) => void;
  readonly opened: (window: Window) => void;
  readonly closed: (window: Window) => void;
  readonly crashed: (window: Window) => void;
}

/** Makes the windows that show our own pages, all of them in the same way. */
export class WindowFactory {
  constructor(private readonly options: WindowFactoryOptions) {}

  createSomeWindow(windowType: AppWindow, options: WindowOptions): Window {
    const { position = 'Centered', screen = 'Primary' } = options;
    const displays = currentDisplays();
    const size = getWindowDefaultDimensions(position, screen, options, displays);
    const usual = placeWindow(position, screen, size, displays);
    const path = options.stateFileName && join(app.getPath('userData'), options.stateFileName);
    const minimum = { width: options.minWidth, height: options.minHeight };
    const state = restoreState(path && StateFile.read(path), usual, minimum, displays);

    const frame = frameOf(options);
    const { backgroundColor } = windowColorsToSet(this.options.colors(), frame);
    const nativeWindow = new BrowserWindow({
      ...nativeOptions(options, state.bounds),
      // Until its page has loaded, nothing else is seen of a window.
      ...(backgroundColor && { backgroundColor }),
    });
    if (options.ignoreMouseEvents) nativeWindow.setIgnoreMouseEvents(true, { forward: true });
    const url = this.pageUrl(windowType, nativeWindow, options);
    const afterLoadPromise = loadBrowserWinUrlRetry(
      () => nativeWindow.loadURL(url),
      () => nativeWindow.isDestroyed(),
    );
    afterLoadPromise.catch((error) => log.e(`No page in the ${windowType} window`, error)());

    const window = new Window({
      windowType,
      nativeWindow,
      afterLoadPromise,
      positioning: position,
      screen,
      frame,
      focusable: options.focusable ?? true,
      defaultTitle: () => this.options.defaultTitle(windowType),
      fixBounds: (bounds) => keepReachable(bounds, currentDisplays()),
      safeFocus: this.options.safeFocus,
    });
    this.options.router.registerWindow(windowType, window.webContentsId);
    this.follow(window, options);
    this.options.links.watch(nativeWindow.webContents, this.options.pagesUrl);
    if (path) keepState(window, path);
    if (state.maximized && !options.hidden) nativeWindow.maximize();
    if (state.fullscreen && !options.hidden) nativeWindow.setFullScreen(true);
    if (options.openDevTools) nativeWindow.webContents.openDevTools({ mode: 'detach' });
    this.options.opened(window);
    return window;
  }

  private pageUrl(windowType: AppWindow, nativeWindow: BrowserWindow, options: WindowOptions): string {
    const url = new URL(this.options.pagesUrl);
    const query = {
      windowtype: windowType.toLowerCase(),
      windowId: String(nativeWindow.id),
      webContentsId: String(nativeWindow.webContents.id),
      hostName: hostname(),
      ...(this.options.serverUrl && { server: this.options.serverUrl }),
      ...(options.hideTitleBar && { titlehidden: 'true' }),
      ...(options.hideTitleBarOverlay && { hidetitlebaroverlay: 'true', showMinMaxButtons: 'true' }),
    };
    for (const [name, value] of Object.entries(query)) url.searchParams.set(name, value);
    return url.href;
  }

  private follow(window: Window, { preventClose, asksBeforeClose, afterClose }: WindowOptions): void {
    const { nativeWindow } = window;
    let open = true;
    const closed = () => {
      if (!open) return;
      open = false;
      log.i(`Closed ${window}`)();
      this.options.router.removeWindow(window.webContentsId);
      window.closed();
      afterClose?.();
      this.options.closed(window);
    };
    nativeWindow.on('close', (event) => {
      if (window.closeRequested || this.options.isQuitting()) return;
      if (preventClose || asksBeforeClose) event.preventDefault();
      if (preventClose) window.hide();
      else if (asksBeforeClose) void this.closeIfAllowed(window);
    });
    nativeWindow.on('closed', closed);
    nativeWindow.webContents.on('render-process-gone', (_event, { reason }) => {
      if (!open || reason === 'clean-exit') return;
      log.e(`The page of ${window} has gone: ${reason}`)();
      closed();
      nativeWindow.destroy();
      if (!this.options.isQuitting()) this.options.crashed(window);
    });
  }

  private async closeIfAllowed(window: Window): Promise<void> {
    const may = await this.options.mayClose(window).catch((error) => {
      log.reason(`Nobody can say whether ${window} may close`, error)();
      return true;
    });
    if (may) window.close();
  }
}

function nativeOptions(options: WindowOptions, bounds: Bounds): BrowserWindowConstructorOptions {
  return {
    ...bounds,
    icon: iconPath,
    show: !options.hidden,
    // All of them are given, as Electron reads a key without a value as "no".
    minWidth: options.minWidth ?? 0,
    minHeight: options.minHeight ?? 0,
    alwaysOnTop: options.alwaysOnTop ?? false,
    movable: options.movable ?? true,
    resizable: options.resizable ?? true,
    fullscreenable: options.fullscreenable ?? true,
    focusable: options.focusable ?? true,
    skipTaskbar: options.skipTaskBar ?? false,
    transparent: options.transparent ?? false,
    frame: !options.transparent,
    titleBarStyle: options.hideTitleBar ? 'hidden' : 'default',
    autoHideMenuBar: true,
    webPreferences: {
      preload: join(import.meta.dirname, 'preload.cjs'),
      additionalArguments: [
        `uuid=${clientUuid}`,
        ...(app.runningUnderARM64Translation ? [translatedArgument] : []),
      ],
      backgroundThrottling: !options.worksHidden,
    },
  };
}

function frameOf(options: WindowOptions): Frame {
  return {
    transparent: !!options.transparent,
    windowBackgroundTransparent: false,
    hideTitleBar: !!options.hideTitleBar,
    titlebarOverlay: !!options.hideTitleBar && !options.hideTitleBarOverlay,
  };
}

function keepState(window: Window, path: string): void {
  const { nativeWindow } = window;
  let form: Omit<WindowState, 'bounds'>;
  const look = () => {
    // A minimized window comes back as it was.
    if (form && nativeWindow.isMinimized()) return;
    form = { maximized: nativeWindow.isMaximized(), fullscreen: nativeWindow.isFullScreen() };
  };
  look();
  const file = new StateFile(path, () => {
    look();
    return { bounds: nativeWindow.getNormalBounds(), ...form };
  });
  const changed = () => {
    look();
    file.changed();
  };
  for (const event of ['move', 'resize', 'maximize', 'unmaximize'] as const)
    nativeWindow.on(event as 'move', changed);
  nativeWindow.on('close', () => file.write());
  nativeWindow.on('closed', () => file.end());
}
