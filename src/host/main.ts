/** The desktop application's first program: settles what it is, starts its services and opens its windows. */
import { join } from 'node:path';
import { app, Menu, powerSaveBlocker, session } from 'electron';
import { sharedConnectionDescription } from '../api/shared/shared-connection';
import { getLogger } from '../foundation/contract/logging';
import { createIpcClient } from '../foundation/contract/messaging';
import { configureLogging } from '../foundation/log/log-factory';
import { IpcDebug } from '../foundation/messaging/traffic';
import { ApiImpl } from './api-state';
import { offerRestart } from './connection-lost';
import { serveHostProcess } from './host-process';
import { integrations } from './integrations';
import { hostAppender, logStore } from './log-store';
import { createMessageRouter } from './message-router';
import { flushStorageData } from './page-data';
import { servePages } from './page-server';
import { Shutdown } from './shutdown';
import {
  appUserModelId,
  brandedAppNameForDisplay,
  commandLineValue,
  dev,
  flags,
  packedDistPath,
  startArguments,
} from './start/installation';
import { findStartCall } from './start/start-call';
import { serveWindowManagement } from './window-service';
import { WindowManagmentImpl } from './windows/window-manager';

const log = getLogger('Host');

if (app.requestSingleInstanceLock()) await start();
else app.quit();

async function start(): Promise<void> {
  configureLogging({ level: dev ? 'Debug' : 'Info', appender: hostAppender });
  if (dev) logStore.addListener(console.log);
  app.setAppUserModelId(appUserModelId);
  if (flags.preventAppSuspension) powerSaveBlocker.start('prevent-app-suspension');
  // While the user interface is being worked on, its development server shows each change at once.
  const pagesUrl =
    (dev && commandLineValue('pages')) ||
    (await servePages(packedDistPath, join(app.getPath('userData'), 'page-port')));
  const isOwnPage = (url: string) => url.startsWith(pagesUrl);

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
  const connection = createIpcClient('Api', router.host, sharedConnectionDescription);
  connection.state.on((state) => api.triggerApiOnline(state));

  await app.whenReady();
  Menu.setApplicationMenu(null);
  session.defaultSession.setPermissionRequestHandler((_page, _permission, answer, { requestingUrl }) =>
    answer(isOwnPage(requestingUrl)),
  );

  const windows = new WindowManagmentImpl({
    api,
    router,
    pagesUrl,
    serverUrl: commandLineValue('server'),
    appName: brandedAppNameForDisplay,
    defaultTitle: () => brandedAppNameForDisplay,
    apiWindowCrashed: () => {
      api.triggerApiOnline({});
      void offerRestart(told.onLanguageChange.value);
    },
  });
  serveWindowManagement(router.host, windows, {
    clientVersion: app.getVersion(),
    getLogMessages: () => logStore.getLogMessages(),
    quit: () => app.quit(),
  });
  prepareQuit(windows);

  app.on('second-instance', (_event, args) => checkStartCall(args) || windows.activation.reactivateApp());
  app.on('activate', () => windows.activation.reactivateApp());
  app.on('window-all-closed', () => {}); // we go on in the background
  windows.initialize();
  checkStartCall(startArguments);
}

/** Starts a call when the arguments ask for one. */
function checkStartCall(args: readonly string[]): boolean {
  const call = findStartCall(args);
  if (!call || !integrations.initiateCall) return false;
  log.i('Initiate call from the command line')();
  integrations.initiateCall(call.target, call.source);
  return true;
}

/** The first wish to quit ends our services, the second one, which is ours, the windows. */
function prepareQuit(windows: WindowManagmentImpl): void {
  const { quitHandlers } = integrations;
  const shutdown = new Shutdown(() => [
    ['storage data', () => flushStorageData('application shutdown')],
    ['osIntegration', quitHandlers.osIntegration],
    ['osNotification', quitHandlers.osNotification],
    ['headset integration', quitHandlers.headsets],
    ['local addressbook integration', quitHandlers.localAddressbooks],
  ]);
  app.on('before-quit', (event) => {
    if (shutdown.completed) {
      windows.markQuitting();
      return;
    }
    event.preventDefault();
    void shutdown.prepareApplicationShutdown().then(() => app.quit());
  });
}
