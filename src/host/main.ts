/** The desktop application's first program: settles what it is, starts its services and opens its windows. */
import { app, nativeTheme, powerSaveBlocker, protocol, session, shell } from 'electron';
import { sharedConnectionDescription } from '#api/shared/shared-connection';
import edition from '#assets/branding/edition.json';
import { systemClock } from '#foundation/clock';
import { getLogger } from '#foundation/contract/logging';
import { createIpcClient, createIpcServer } from '#foundation/contract/messaging';
import { configureLogging } from '#foundation/log/log-factory';
import type { Messenger } from '#foundation/messaging/messenger';
import { IpcDebug } from '#foundation/messaging/traffic';
import { ApiImpl } from './api-state';
import { showBadge } from './badge';
import { offerRestart } from './connection-lost';
import { createDrivers } from './contacts/create-drivers';
import { startLocalAddressbooks } from './contacts/start';
import { autoUpdateDescription } from './contract/auto-update';
import { headsetIntegrationDescription } from './contract/headsets';
import { type LogoutService, logoutDescription } from './contract/logout';
import { osNotificationDescription } from './contract/os-notifications';
import { loadHeadsetDrivers } from './headsets/load-drivers';
import { HeadsetIntegrationImpl } from './headsets/shared/headset-integration';
import { serveHostProcess } from './host-process';
import { integrations } from './integrations';
import { isOwnLink } from './link-schemes';
import { hostAppender, logStore } from './log-store';
import { MenuImpl } from './menu/menus';
import { createMessageRouter } from './message-router';
import { NetworkMonitorImpl } from './network-monitor';
import { OsIntegrationImpl } from './os/os-integration';
import { OsNotificationServiceImpl } from './os/os-notifications';
import { answerPage, ownPagesUrl, pageScheme } from './own-pages';
import { flushStorageData } from './page-data';
import { describeForeground, loadInputAutomation } from './remote-control/automation';
import { RemoteControlServiceImpl } from './remote-control/remote-control';
import { serveScreenCapture } from './screen-capture';
import { Shutdown } from './shutdown';
import { checkSpelling } from './spellcheck';
import { isFirstRun } from './start/first-run';
import {
  appUserModelId,
  brandedAppNameForDisplay,
  commandLineFlag,
  commandLineValue,
  dev,
  flags,
  iconPath,
  packedDistPath,
  startArguments,
} from './start/installation';
import { findStartCall, parseNumberFromTelLink } from './start/start-call';
import { TranslationImpl } from './texts';
import { AutoUpdateImpl } from './updates/auto-update';
import { createInstaller } from './updates/installer';
import { activateUpdateViaDialog } from './updates/questions';
import { serveWindowManagement } from './window-service';
import { WindowManagmentImpl } from './windows/window-manager';

/** Systems that shut down wait for a few seconds only. */
const systemPatienceMsecs = 5000;

const log = getLogger('Host');

if (!app.requestSingleInstanceLock()) {
  app.quit();
} else {
  // Not awaited here: the application only gets ready once this file has run.
  const started = start().catch((error) => {
    console.error('The application cannot start.', error);
    app.exit(1);
  });
  // Heard from the beginning, as macOS hands over the link that starts us before anything is ready.
  app.on('open-url', (event, url) => {
    event.preventDefault();
    void started.then(() => openLink([url]));
  });
}

async function start(): Promise<void> {
  configureLogging({ level: dev ? 'Debug' : 'Info', appender: hostAppender });
  if (dev) logStore.addListener(console.log);
  // A fault in one part must not end the calls of all others.
  process.on('uncaughtException', (error) => log.e('Uncaught error', error)());
  process.on('unhandledRejection', (reason) => log.e('Unhandled rejection', reason)());
  app.setAppUserModelId(appUserModelId);
  // Wayland gives keys for all programs through the desktop only, and the browser engine reads this at its start.
  if (process.platform === 'linux') app.commandLine.appendSwitch('enable-features', 'GlobalShortcutsPortal');
  const firstRun = isFirstRun(app.getPath('userData'));
  // Whoever reads the log of a problem wants to know whether it came with the installation.
  void firstRun.then((first) => first && log.i('First start here')());
  if (flags.preventAppSuspension) powerSaveBlocker.start('prevent-app-suspension');
  // While the user interface is being worked on, its development server shows each change at once.
  const development = dev && commandLineValue('pages');
  const pagesUrl = development ? new URL(development).href : ownPagesUrl;
  const isOwnPage = (url: string) => url.startsWith(pagesUrl);
  protocol.registerSchemesAsPrivileged([pageScheme]);

  const api = new ApiImpl({
    wentOnline: () => void flushStorageData('online change'),
    cameBackOnline: () => logStore.resetErrorPresent(),
  });
  const router = createMessageRouter({
    isOwnPage,
    openTqWindow: () => windows.activation.getOrCreateNewTqWindow('message to a main window')?.webContentsId,
    traffic:
      flags.debugIpc || flags.debugIpcVerbose ? new IpcDebug('host', flags.debugIpcVerbose) : undefined,
  });
  const told = serveHostProcess(router.host, logStore);
  const texts = new TranslationImpl(told.onLanguageChange, brandedAppNameForDisplay);
  const connection = createIpcClient('Api', router.host, sharedConnectionDescription);
  connection.state.on((state) => api.triggerApiOnline(state));

  await app.whenReady();
  protocol.handle(pageScheme.scheme, (request) => answerPage(packedDistPath, request));
  const serverUrl = async () => {
    const { baseUrl = '' } = await connection.state.awaitChecked((state) => !!state.baseUrl);
    return baseUrl;
  };
  checkSpelling(session.defaultSession, serverUrl, api.onOnline);
  trustPages(isOwnPage);

  const logout = createIpcClient('Api', router.host, logoutDescription);
  const quit = () => {
    windows.markQuitting();
    app.quit();
  };
  const windows = new WindowManagmentImpl({
    api,
    router,
    pagesUrl,
    serverUrl: commandLineValue('server'),
    appName: brandedAppNameForDisplay,
    defaultTitle: (type) => texts.getWindowTitle(type),
    inCall: told.inCall,
    connectionLost: () => void offerRestart(texts.keys),
    // Without anybody logged in, nothing runs that could be lost.
    mayClose: async ({ webContentsId }) => !api.userLoggedIn || logout.confirmWindowClose(webContentsId),
  });
  serveWindowManagement(router.host, windows, {
    getLogMessages: () => logStore.getLogMessages(),
    describeMessages: () => router.durations.report(),
    quit,
  });
  integrations.initiateCall ??= (target, source) => void windows.outsideCalls.initiateCall(target, source);
  integrations.appOpenUrl ??= (url) => {
    const number = parseNumberFromTelLink(url);
    if (number) integrations.initiateCall?.(number);
    else void windows.content.openAppUrl(url);
  };
  const shutdown = prepareQuit();
  askBeforeQuit({ api, logout, quit, windows });
  const endServices = () => shutdown.prepareApplicationShutdown();
  const osIntegration = new OsIntegrationImpl({ api, windows, texts, firstRun, endServices });
  osIntegration.serve(router.host);
  integrations.quitHandlers.osIntegration = () => osIntegration.appWillQuit();
  const osNotifications = new OsNotificationServiceImpl();
  createIpcServer(router.host, osNotifications, osNotificationDescription);
  integrations.quitHandlers.osNotification = () => osNotifications.appWillQuit();
  startHeadsets(router.host);
  const automation = loadInputAutomation();
  integrations.foregroundWindow = () => describeForeground(automation);
  new RemoteControlServiceImpl(automation, systemClock).serve(router.host);
  integrations.quitHandlers.localAddressbooks = startLocalAddressbooks({
    ipc: router.host,
    connection: connection.state,
    folder: app.getPath('userData'),
    createDrivers: async () =>
      createDrivers({
        texts,
        config: await osIntegration.externalAppConfigParsed.awaitDefined(),
        commandLineFlag: (name) => commandLineFlag(name, undefined),
        openBrowser: (url) => shell.openExternal(url),
        contactsFile: dev ? commandLineValue('contacts') : undefined,
      }),
    resetCache: flags.deleteAddressbookCache,
    resetConfig: flags.resetAddressbooks,
  });
  const updates = new AutoUpdateImpl({
    installer: await createInstaller(),
    texts,
    clock: systemClock,
    confirmQuit: async () => !api.userLoggedIn || logout.confirmLogoutOrClose('AutoUpdateInstall'),
    markQuitting: () => windows.markQuitting(),
    stay: () => windows.stay(),
  });
  createIpcServer(router.host, updates, autoUpdateDescription);
  activateUpdateViaDialog(
    updates,
    texts,
    () => !api.userLoggedIn,
    () => !osIntegration.externalAppConfigParsed.value?.autoUpdateAsInfo,
  );
  connection.state.on(({ baseUrl = '' }) => baseUrl && updates.start(baseUrl));
  const menus = new MenuImpl({
    ...told,
    texts,
    api,
    windows,
    dev,
    appName: brandedAppNameForDisplay,
    iconPath,
    quit: async () => {
      if (api.userLoggedIn) return logout.quit(true);
      quit(); // nothing runs that could be lost
      return true;
    },
  });
  menus.initialize();
  showBadge(told.badgeCount, { list: windows.list, texts, setAppBadge: (count) => app.setBadgeCount(count) });
  new NetworkMonitorImpl().onNetworkChange.on((change) => log.i(`Network: ${change}`)());

  app.on('second-instance', (_event, args) => {
    if (!checkStartCall(args) && !openLink(args)) windows.activation.reactivateApp();
  });
  app.on('activate', () => windows.activation.reactivateApp());
  app.on('window-all-closed', () => {}); // we go on in the background
  windows.appearance.setBackgroundColor(nativeTheme.shouldUseDarkColors);
  windows.initialize();
  if (!checkStartCall(startArguments)) openLink(startArguments);
}

/** Only ours may use the camera, the screen and the like. */
function trustPages(isOwnPage: (url: string) => boolean): void {
  session.defaultSession.setPermissionRequestHandler((_page, permission, answer, { requestingUrl }) =>
    // Pages reach other programs through the host alone, which looks at the address.
    answer(permission !== 'openExternal' && isOwnPage(requestingUrl)),
  );
  session.defaultSession.setPermissionCheckHandler((_page, _permission, origin) =>
    isOwnPage(URL.parse('/', origin)?.href ?? ''),
  );

  serveScreenCapture(isOwnPage);
}

/** The Dock and the system ask for the end as well, and know nothing of calls and of what is half written. */
function askBeforeQuit({ api, logout, quit, windows }: Quitting): void {
  const forceQuit = () => {
    logout.forceQuit();
    // In case nobody is left to answer.
    setTimeout(quit, systemPatienceMsecs);
  };
  app.on('before-quit', (event) => {
    if (windows.isQuitting) return;
    if (!api.userLoggedIn) return windows.markQuitting();
    event.preventDefault();
    logout.quit(true).catch(forceQuit);
  });
  // Whoever ends all programs doesn't wait for people, but calls are to be hung up.
  process.on('SIGTERM', () => {
    app.quit();
    setTimeout(forceQuit, systemPatienceMsecs);
  });
}

interface Quitting {
  readonly api: ApiImpl;
  readonly logout: LogoutService;
  readonly quit: () => void;
  readonly windows: WindowManagmentImpl;
}

function startHeadsets(host: Messenger): void {
  const headsets = new HeadsetIntegrationImpl();
  const forgetCalls = () => void headsets.forgetCalls();
  createIpcServer(host, headsets, headsetIntegrationDescription, (caller) => ({
    // Only the window that phones tells of them; its calls end with its page.
    updateMediaDevices: (inputs, outputs) => {
      if (typeof caller === 'number') host.registerOnWindowReset(caller, forgetCalls);
      return headsets.updateMediaDevices(inputs, outputs);
    },
  }));
  loadHeadsetDrivers(headsets, flags, brandedAppNameForDisplay);
  integrations.quitHandlers.headsets = () => headsets.destroy();
}

/** Starts a call when the arguments ask for one. */
function checkStartCall(args: readonly string[]): boolean {
  const call = findStartCall(args);
  if (!call || !integrations.initiateCall) return false;
  log.i('Initiate call from the command line')();
  integrations.initiateCall(call.target, call.source);
  return true;
}

/** The system starts us with the links that we have registered for. */
function openLink(args: readonly string[]): boolean {
  const link = args.find((arg) => isOwnLink(arg, edition.id));
  if (!link || !integrations.appOpenUrl) return false;
  integrations.appOpenUrl(link);
  return true;
}

/** Windows close first; what runs beside them ends only once none is left that could keep the application running. */
function prepareQuit(): Shutdown {
  const { quitHandlers } = integrations;
  const shutdown = new Shutdown(() => [
    ['storage data', () => flushStorageData('application shutdown')],
    ['osIntegration', quitHandlers.osIntegration],
    ['osNotification', quitHandlers.osNotification],
    ['headset integration', quitHandlers.headsets],
    ['local addressbook integration', quitHandlers.localAddressbooks],
  ]);
  app.on('will-quit', (event) => {
    if (shutdown.shutdownCompleted) return;
    event.preventDefault();
    void shutdown.prepareApplicationShutdown().then(() => app.quit());
  });
  return shutdown;
}
