import { inject } from '@angular/core';
import type { ApiClientServiceImpl } from '#api/client/api-client-service';
import { simulateConnectionProblem, suspendWhileHidden } from '#api/client/pauses';
import { ClockQueryHandler } from '#api/client/test-data';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import { ApiConnectionHostService } from '#api/shared/connection-host';
import { offerGlobals } from '#api/transport/legacy/globals';
import { inSources } from '#features/diagnostics/log/in-sources';
import { LogForwarder, type Send } from '#features/diagnostics/log/log-forwarding';
import { windowLog } from '#features/diagnostics/log/window-log';
import { logToShell } from '#features/phone-shell/bridge/shell-log';
import { clientPlatformLabel, environment, PlatformInfo } from '#foundation/contract/client';
import { DataEventDispatcher } from '#foundation/contract/events';
import { getLogger, interceptConsoleMethods } from '#foundation/contract/logging';
import { TranslateService } from '#foundation/contract/texts';
import { WindowHelper } from '#foundation/contract/windows';
import { configureLogging } from '#foundation/log/log-factory';
import { MobileNativeHelper } from '#foundation/platform/shell';
import { storageOf } from '#foundation/storage/page';
import { HostProcessService } from '#host/contract/host-process';
import { NotificationService } from '#ui/frame/contract/notifications';
import { UserInteractionDetector } from '#ui/frame/contract/user-interaction';
import { disableMediaKeys } from './media-keys';
import { watchPageEnd } from './page-end';

const log = getLogger('StartUp');

/** Connects the services of the first page with each other and with what surrounds the window. */
export function startUp(): void {
  configureLogging({ level: environment.production ? 'Info' : 'Debug' });
  const host = inject(HostProcessService, { optional: true });
  if (host) tellHost(host, inject(TranslateService));
  // Developers want the console to name the line that wrote.
  else if (MobileNativeHelper.mobileNative) keepLog(new LogForwarder(logToShell));
  else if (environment.production) keepLog();
  if (!WindowHelper.inWindow('Api')) disableMediaKeys();
  UserInteractionDetector.init();
  offerGlobals();
  forgetFormerLayouts();

  const api = inject(ApiClientService) as ApiClientServiceImpl;
  const login = inject(LoginService);
  inject(ApiConnectionHostService, { optional: true })?.onConnectWithBaseUrl.on((baseUrl) =>
    login.connectWithBaseUrl(baseUrl),
  );
  if (!environment.production) helpDevelopers(api, inject(TranslateService), inject(NotificationService));
  watchPageEnd(WindowHelper.inWindow('Browser', 'Api') ? api : undefined);
  // The shell of a phone tells better when the page sleeps.
  const ownPage = WindowHelper.inWindow('Browser') && !MobileNativeHelper.mobileNative;
  if (ownPage && PlatformInfo.isIos()) suspendWhileHidden(api, followVisibility());
  // Whoever comes to this tab may have logged in in another one.
  const lookAgain = () => login.onLoggedInChanged.value === 'NotLoggedIn' && void api.forceRecheck();
  if (ownPage) addEventListener('focus', lookAgain);
  login.connect();
}

/** They once held what people had typed in forms, PINs included. */
function forgetFormerLayouts(): void {
  const storage = storageOf();
  for (const key of Object.keys(storage ?? {})) if (key.endsWith('window-state')) storage?.removeItem(key);
}

function helpDevelopers(
  api: ApiClientServiceImpl,
  texts: TranslateService,
  notifications: NotificationService,
): void {
  api.testData.addTestdataProvider('/clock', new ClockQueryHandler());
  // For the browser's console.
  Object.assign(globalThis, {
    simulateConnectionProblem: (delayMsecs = 5000, newConnection = false) =>
      simulateConnectionProblem(api, delayMsecs, newConnection),
  });
  texts.onMissingTranslationKey.on((key) => {
    log.e(`Missing translation key found: '${key}'`)();
    notifications.publishError(`Missing translation key '${key}'`);
  });
}

function keepLog(alsoTo?: LogForwarder): void {
  interceptConsoleMethods((level) => ({
    interceptFunction(...args) {
      windowLog.add(level, args);
      alsoTo?.forwardToHost(level, args);
    },
  }));
  log.i(clientPlatformLabel())();
}

function tellHost(host: HostProcessService, texts: TranslateService): void {
  const send: Send = (level, line) => host.log(level, line);
  const forwarder = new LogForwarder(environment.production ? send : inSources(send));
  interceptConsoleMethods((level) => ({
    interceptFunction: (...args) => forwarder.forwardToHost(level, args),
  }));
  if (WindowHelper.inWindow('Api')) {
    host.setEnvironment(environment);
    return;
  }
  texts.onInitDone.on((done) => done && host.setLanguage(texts.usedLanguage));
  texts.onLanguageChange.on((language) => host.setLanguage(language));
}

function followVisibility(): DataEventDispatcher<boolean> {
  const hidden = new DataEventDispatcher(document.hidden);
  document.addEventListener('visibilitychange', () => hidden.triggerIfChanged(document.hidden));
  return hidden;
}
