import { app, powerMonitor } from 'electron';
import type { IDataEvent } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { createIpcClient } from '#foundation/contract/messaging';
import type { WindowType } from '#foundation/contract/windows';
import type { Router } from '#foundation/messaging/router';
import type { ApiImpl } from '../api-state';
import type { HostSettings } from '../contract/host-settings';
import { type MainWindowService, mainWindowDescription } from '../contract/main-window';
import { integrations } from '../integrations';
import { flags } from '../start/installation';
import { closeExternalSplashIfAny } from '../start/splash';
import { Activation } from './activation';
import { AppWindows, createSafely, workWindow } from './app-windows';
import { Appearance } from './appearance';
import { CallWindow, showCallWithoutWindow } from './call-window';
import { currentDisplays } from './displays';
import { WindowFactory } from './factory';
import { FocusTracker } from './focus';
import { Hotkeys } from './hotkeys';
import { LinkGuard } from './link-guard';
import { LoginFlow } from './login-flow';
import { diagnoseNativeOperations } from './native-diagnostics';
import { NotificationWindow } from './notification-window';
import { OpenContent } from './open-content';
import { OutsideCalls } from './outside-calls';
import { OutsideWindows } from './outside-windows';
import { PublishedState } from './published-state';
import { ScreenLock } from './screen-lock';
import { SettingsWindow } from './settings-window';
import { SizeRequests } from './size-requests';
import { WindowTitles } from './titles';
import type { Window } from './window';
import { WindowList } from './window-list';

const log = getLogger('WindowManager');

const reopenMsecs = 5000;

/** Whatever crashes again so soon would do so for ever. */
const steadyMsecs = 60_000;

export interface WindowManagerOptions {
  readonly api: ApiImpl;
  readonly router: Router;
  readonly pagesUrl: string;
  readonly serverUrl: string | undefined;
  readonly appName: string;
  readonly defaultTitle: (type: WindowType) => string;
  /** The window with the server connection does not stay open. */
  readonly connectionLost: () => void;
  /** Asks the user when something would be lost with it. */
  readonly mayClose: (window: Window) => Promise<boolean>;
  /** Whether the user speaks through this computer. */
  readonly inCall: IDataEvent<boolean>;
}

/** The host's one window manager: each part knows one subject, and here they meet. */
export class WindowManagmentImpl {
  readonly list = new WindowList();
  readonly focus = new FocusTracker(this.list);
  readonly state = new PublishedState(this.list, () => this.quitting);
  readonly appearance = new Appearance(this.list);
  readonly sizes = new SizeRequests(currentDisplays);
  readonly callWindow = new CallWindow(
    () => this.list.get('Call'),
    () => !!this.focus.appFocused.value,
  );
  readonly lock = new ScreenLock(() => this.notification.applyNotificationWindowIgnoreMouseEvents());

  readonly hotkeys: Hotkeys;
  readonly titles: WindowTitles;
  readonly outside: OutsideWindows;
  readonly windows: AppWindows;
  readonly notification: NotificationWindow;
  readonly presence: SettingsWindow;
  readonly ccDashboard: SettingsWindow;
  readonly activation: Activation;
  readonly login: LoginFlow;
  readonly content: OpenContent;
  readonly outsideCalls: OutsideCalls;

  private quitting = false;
  private apiCrashedAt = Number.NEGATIVE_INFINITY;
  private alwaysOnTop: { readonly [Type in WindowType]?: boolean } = {};

  constructor(private readonly options: WindowManagerOptions) {
    const { api, appName } = options;
    const { list, focus, callWindow } = this;
    const events = {
      opened: (window: Window) => this.opened(window),
      closed: (window: Window) => this.closed(window),
      safeFocus: (window: Window, action: () => void) => this.lock.run('focus', window.windowId, action),
    };
    const links = new LinkGuard({
      isMyDataUrl: (url) => api.isMyDataUrl(url),
      showFile: (url) =>
        this.outside.openChromeWindow(url, { reopenExisting: true, guard: (page) => links.watch(page) }),
    });
    const factory = new WindowFactory({
      ...options,
      ...events,
      links,
      colors: () => this.appearance.getWindowColors(),
      isQuitting: () => this.quitting,
      crashed: (window) => this.reopenWindowAfterCrash(window.windowType),
    });

    this.titles = new WindowTitles(appName);
    this.hotkeys = new Hotkeys((window, ended) =>
      options.router.host.registerOnWindowReset(window.webContentsId, ended),
    );
    this.outside = new OutsideWindows({
      ...options,
      ...events,
      loaded: (window) => focus.setLastFocusedWindow(window),
    });
    this.windows = new AppWindows(list, api, factory, {
      isStateKnown: () => this.login.loginStateKnown,
      windowClosed: () => void this.login.loginWindowClosed(),
    });
    this.notification = new NotificationWindow(list, api, (own) =>
      createSafely(factory, 'Notification', own),
    );
    this.presence = new SettingsWindow('Presence', list, api, (own) =>
      createSafely(factory, 'Presence', {
        ...workWindow,
        stateFileName: 'tq-presence-win-state.json',
        ...own,
      }),
    );
    const wide = { position: 'FullScreen', width: undefined, height: undefined, minHeight: 190 } as const;
    this.ccDashboard = new SettingsWindow('CcDashboard', list, api, (own) =>
      createSafely(factory, 'CcDashboard', {
        ...workWindow,
        ...wide,
        stateFileName: 'tq-ccDashboard-win-state.json',
        ...own,
      }),
    );

    const serviceOf = (window: Window) => this.serviceOf(window);
    this.activation = new Activation({
      ...options,
      hasActiveCalls: () => !!options.inCall.value,
      list,
      focus,
      callWindow,
      serviceOf,
      windows: this.windows,
      createNotificationWindow: () => this.notification.createNotificationWindow(),
    });
    this.login = new LoginFlow(
      {
        createLoginWindow: (skipApiCheck) => this.windows.createLoginWindow(skipApiCheck),
        loginWindow: () => list.get('Login'),
        openMainWindow: (reason) => this.activation.getOrCreateNewTqWindow(reason),
        closeWorkWindows: () => {
          for (const type of ['Tq', 'Presence', 'CcDashboard'] as const)
            for (const window of list.all(type)) window.close();
        },
      },
      api,
    );
    this.content = new OpenContent(
      {
        service: serviceOf,
        all: () => list.all('Tq'),
        create: (reason) => this.windows.createTqWindow(reason),
        login: () => void this.windows.createLoginWindow(),
      },
      api,
    );
    this.outsideCalls = new OutsideCalls(api, {
      login: () => this.windows.createLoginWindow(),
      main: async (reason) => serviceOf(await this.activation.getTqWindow(reason)),
    });
  }

  /** Opens the Api window; what else opens depends on who is logged in. */
  initialize(): void {
    this.options.api.onOnline.on((online) => online && this.createOnlineWindows());
    this.options.api.onLoginOrMfaRequired.on((required) => required && this.closePersonal());
    this.list.onWindowListChanged.on(() => this.state.refresh());
    const { onVisibleWindowsChanged, onWindowTypeOpenStateChanged } = this.state;
    showCallWithoutWindow(this.options.inCall, onVisibleWindowsChanged, onWindowTypeOpenStateChanged, () => {
      // Whoever hides the whole application on macOS wants it hidden.
      if (process.platform === 'darwin' && app.isHidden()) return;
      this.callWindow.showCallWindow(false, 'the last window closed during a call');
    });
    powerMonitor.on('lock-screen', () => this.lock.lock());
    powerMonitor.on('unlock-screen', () => this.lock.unlock());
    this.activation.initialized();
    this.activation.reactivateApp();
    void this.login.started(this.list.get('Api')?.afterLoadPromise);
  }

  /** The user's wishes, as the pages keep them. */
  updateSettings(settings: HostSettings): void {
    this.presence.updateSettings(settings.presenceWindowSettings);
    this.ccDashboard.updateSettings(settings.ccDashboardWindowSettings);
    this.alwaysOnTop = { Call: settings.activeCallWindowAlwaysOnTop, Tq: settings.tqWindowAlwaysOnTop };
    for (const type of ['Call', 'Tq'] as const) {
      for (const { nativeWindow } of this.list.all(type))
        nativeWindow.setAlwaysOnTop(!!this.alwaysOnTop[type]);
    }
    const { openTqWindowOnOnline, zoomFactor } = settings;
    if (openTqWindowOnOnline !== undefined) {
      this.login.openTqWindowOnOnline.triggerIfChanged(openTqWindowOnOnline);
    }
    if (zoomFactor) this.appearance.zoomHasChanged(zoomFactor);
  }

  get isQuitting(): boolean {
    return this.quitting;
  }

  /** From now on windows really close. */
  markQuitting(): void {
    this.quitting = true;
  }

  /** The application was to end and did not: what has closed by then opens again. */
  stay(): void {
    this.quitting = false;
    this.state.refresh();
    this.activation.reactivateApp();
  }

  private createOnlineWindows(): void {
    this.windows.createCallWindow();
    this.notification.createNotificationWindow();
    this.presence.open();
    this.ccDashboard.open();
  }

  /** Notifications and documents were for the one who was logged in; all other windows cover themselves. */
  private closePersonal(): void {
    this.notification.close();
    for (const window of this.list.all('GenericChromeWindow')) {
      if (!this.outside.isThirdPartyLogin(window)) window.close();
    }
  }

  private opened(window: Window): void {
    const { focus } = this;
    const { nativeWindow } = window;
    const refresh = () => this.state.refresh();
    nativeWindow.on('focus', () => focus.setLastFocusedWindow(window));
    nativeWindow.on('blur', () => focus.lost(window));
    nativeWindow.on('show', () => this.titles.show(window));
    nativeWindow.on('show', refresh);
    nativeWindow.on('hide', () => focus.hidden(window));
    nativeWindow.on('hide', refresh);
    nativeWindow.on('maximize', refresh);
    nativeWindow.on('unmaximize', refresh);
    nativeWindow.on('page-title-updated', (event, title) => {
      event.preventDefault();
      this.titles.updateWindowTitle(window, undefined, title);
    });
    this.appearance.opened(window);
    this.list.add(window);
    if (this.alwaysOnTop[window.windowType]) nativeWindow.setAlwaysOnTop(true);
    // It waits for this one, also after both have crashed.
    if (window.windowType === 'Call') this.notification.createNotificationWindow();
    if (window.windowType === 'Notification' && flags.notificationWindowDiagnosticsEnabled) {
      diagnoseNativeOperations(window, () => integrations.foregroundWindow?.());
    }
    // Whoever starts in the background sees none of them.
    const loaded = () => window.windowType !== 'Api' && closeExternalSplashIfAny();
    void window.afterLoadPromise.then(loaded, loaded);
  }

  private closed(window: Window): void {
    this.sizes.forget(window);
    this.lock.forget(window.windowId);
    if (window.focused) this.focus.lost(window);
    this.list.remove(window);
  }

  /** Its page has gone; a new window takes its place if it would open now. */
  private reopenWindowAfterCrash(windowType: WindowType): void {
    if (windowType === 'Api') {
      this.reconnect();
      return;
    }
    const reopen: Partial<Record<WindowType, () => void>> = {
      Call: () => this.windows.createCallWindow(),
      Notification: () => this.notification.createNotificationWindow(),
      Login: () => this.windows.createLoginWindow(),
      Tq: () => this.windows.createTqWindow('reopen window after crash'),
      Presence: () => this.presence.open(true),
      CcDashboard: () => this.ccDashboard.open(true),
    };
    log.w(`Reopening the crashed ${windowType} window`)();
    setTimeout(() => !this.quitting && reopen[windowType]?.(), reopenMsecs);
  }

  /** Everybody waits for the server connection, while calls go on without it. */
  private reconnect(): void {
    this.options.api.triggerApiOnline({});
    const before = this.apiCrashedAt;
    this.apiCrashedAt = performance.now();
    if (this.apiCrashedAt - before < steadyMsecs) this.options.connectionLost();
    else this.windows.createApiWindow();
  }

  private serviceOf(window: Window): MainWindowService {
    return createIpcClient(window.webContentsId, this.options.router.host, mainWindowDescription);
  }
}
