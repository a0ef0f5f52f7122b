import { inject } from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import { MfaNotificationService } from '#features/login/mfa/mfa-notifications';
import { publishMfa } from '#features/notifications/shared/questions';
import { createBridge } from '#features/phone-shell/bridge/bridges';
import {
  NativeRightsServiceBridge,
  rightsBridgeDescription,
} from '#features/phone-shell/services/native-rights';
import { usesNativeService } from '#features/phone-shell/services/native-services';
import { systemClock } from '#foundation/clock';
import { IpcWrapper } from '#foundation/contract/ipc';
import { BrowserStorageService } from '#foundation/contract/storage';
import { WindowHelper } from '#foundation/contract/windows';
import { LogoutService, logoutDescription } from '#host/contract/logout';
import { WindowManagementService } from '#host/contract/windows';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { NotificationService } from '#ui/frame/contract/notifications';
import { ReloadHelperService } from '#ui/frame/contract/reload';
import { RightsService, rightsDescription } from '#ui/frame/contract/rights';
import { injectSetting } from '#ui/frame/contract/settings-store';
import { simpleUiChoice, UiModeService } from '#ui/frame/contract/ui-mode';
import { type PlacementTable, place, sessionSeats } from '../contract/placement';
import { AccessCheckerServiceImpl, RightsServiceImpl } from './access';
import { createStorageService } from './browser-storage';
import { createLogoutService } from './logout';
import { MemoryWatcherService } from './memory-watcher';

/** What every feature stands on. */
export const shellTable: PlacementTable = [
  place({
    key: BrowserStorageService,
    seats: sessionSeats.browserStorage,
    create: () => createStorageService(inject(LoginService)),
  }),
  place({
    key: RightsService,
    seats: sessionSeats.rights,
    description: rightsDescription,
    native: () =>
      usesNativeService('rightsService', inject(AccessCheckerService))
        ? new NativeRightsServiceBridge(createBridge(rightsBridgeDescription))
        : undefined,
    create: () => new RightsServiceImpl(inject(ApiClientService)),
  }),
  place({
    key: AccessCheckerService,
    seats: sessionSeats.accessChecker,
    create: () => new AccessCheckerServiceImpl(inject(ApiClientService)),
  }),
  place({
    key: LogoutService,
    seats: sessionSeats.logout,
    description: logoutDescription,
    create: createLogoutService,
  }),
  place({
    key: ReloadHelperService,
    seats: sessionSeats.reload,
    create: () => new ReloadHelperService(inject(IpcWrapper, { optional: true }) ?? undefined),
  }),
  place({
    key: UiModeService,
    seats: sessionSeats.uiMode,
    create: () => new UiModeService(inject(LoginService), undefined, injectSetting(simpleUiChoice)),
  }),
  place({
    key: MfaNotificationService,
    seats: sessionSeats.mfaNotifications,
    create: () => {
      const notifications = inject(NotificationService);
      return new MfaNotificationService(inject(ApiClientService), {
        publishMfa: (...question) => publishMfa(notifications, ...question),
        remove: (id) => notifications.remove(id),
      });
    },
  }),
  place({
    key: MemoryWatcherService,
    seats: sessionSeats.memoryWatcher,
    create: () => {
      const windows = inject(WindowManagementService);
      const takeSnapshot = () => windows.triggerHeapSnapshot(WindowHelper.windowId ?? 0);
      return new MemoryWatcherService(hostApi!.process, takeSnapshot, systemClock);
    },
  }),
];
