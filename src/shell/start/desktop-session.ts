import { DestroyRef, inject } from '@angular/core';
import { Pvx2ClientUpdateInfoClientService } from '#api/clients/functions';
import { ApiClientService } from '#api/contract/api-client';
import { Pvx2ClientUpdateInfoRequest } from '#api/messages/client-updates';
import { askForLogin } from '#features/addressbooks/notices/ask-for-login';
import { CallControlService } from '#features/calls/contract/calls';
import { NumberContextHelper } from '#features/calls/contract/number-context';
import { allowHeadsets } from '#features/headsets/create-headset-integration';
import { tellOfDownloads } from '#features/notifications/desktop/downloads';
import { UpdateNotifications } from '#features/notifications/desktop/updates';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { tellHostOfSettings } from '#features/settings/desktop/host-settings';
import { rememberWindowOpenState } from '#features/settings/desktop/remember-windows';
import { VoipMissedAndUnreadService } from '#features/timeline/contract/missed';
import { systemClock } from '#foundation/clock';
import { environment, PlatformInfo } from '#foundation/contract/client';
import { getLogger } from '#foundation/contract/logging';
import { TranslateService } from '#foundation/contract/texts';
import { DesktopShellFlags } from '#foundation/platform/shell';
import { AutoUpdateService } from '#host/contract/auto-update';
import { HeadsetIntegrationService } from '#host/contract/headsets';
import { HostProcessService } from '#host/contract/host-process';
import { LocalAddressbookService } from '#host/contract/local-addressbook-service';
import { OsIntegrationService } from '#host/contract/os-integration';
import { WindowManagementService } from '#host/contract/windows';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { AppSettingsService } from '#ui/frame/contract/app-settings';
import { NotificationService } from '#ui/frame/contract/notifications';
import { injectSetting, SettingsStoreService } from '#ui/frame/contract/settings-store';
import { ZoomService } from '#ui/frame/contract/zoom';
import { downloadInstaller, type InstallerPlatform } from '#ui/frame/shared/installer';
import { tellHostOfCalls } from '../root/call-information';
import { noReminder, remindOfHiddenWindows } from '../root/hidden-windows';
import { tellHostOfTelephone, tellHostOfWaiting } from '../root/host-state';
import { UpdateDelay } from '../root/update-delay';

const log = getLogger('DesktopSession');

/** The desktop application's hidden window runs as long as somebody is logged in, whatever else is open. */
export function startDesktopSession(notifications: NotificationService): void {
  const ends = inject(DestroyRef);
  const [host, process] = [inject(OsIntegrationService), inject(HostProcessService)];
  const [calls, store] = [inject(CallControlService), inject(SettingsStoreService)];
  allowHeadsets(inject(HeadsetIntegrationService), store);
  followHiddenWindows(notifications);
  followAddressbooks(notifications);
  tellOfUpdates(notifications);
  ends.onDestroy(tellOfDownloads(notifications, host));
  ends.onDestroy(host.errorNotification.on((text) => notifications.publishError(text)));
  ends.onDestroy(
    inject(AppSettingsService).appDarkMode.on((mode) => {
      // Frames and menus are the system's, and follow the same choice.
      void host.appDarkMode.set(mode === 'Default' ? 'SystemDefault' : mode);
    }),
  );
  ends.onDestroy(tellHostOfSettings(host, store, inject(ZoomService).zoomFactor));
  // After the host has heard how these windows are wanted.
  ends.onDestroy(rememberWindowOpenState(notifications, inject(WindowManagementService), store));
  ends.onDestroy(tellHostOfCalls(host, calls));
  ends.onDestroy(tellHostOfTelephone(process, calls, inject(VoipSettingsInfoService)));
  ends.onDestroy(tellHostOfWaiting(process, inject(VoipMissedAndUnreadService)));
}

function followAddressbooks(notifications: NotificationService): void {
  const service = inject(LocalAddressbookService);
  const { voipSettingsInfo } = inject(VoipSettingsInfoService);
  const texts = inject(TranslateService);
  inject(DestroyRef).onDestroy(askForLogin(service, notifications, texts));
  inject(DestroyRef).onDestroy(
    voipSettingsInfo.on((info) => {
      log.reason('Number context', service.updateNumberContext(NumberContextHelper.getNumberContext(info)))();
    }),
  );
}

function followHiddenWindows(notifications: NotificationService): void {
  const allHidden = inject(WindowManagementService).onVisibleWindowsChanged;
  const deactivated = injectSetting(noReminder);
  inject(DestroyRef).onDestroy(remindOfHiddenWindows(notifications, allHidden, deactivated, systemClock));
}

function tellOfUpdates(notifications: NotificationService): void {
  const host = inject(OsIntegrationService);
  const windows = inject(WindowManagementService);
  const api = inject(ApiClientService);
  const features = inject(AccessCheckerService);
  const autoUpdates = inject(AutoUpdateService);
  const delay = new UpdateDelay({
    config: () => host.externalAppConfigParsed.awaitDefined(),
    askServer: async () => {
      await features.onReady.awaitValue(true);
      if (!features.hasMinApiVersion('2.2.248')) return undefined;
      const { version } = environment;
      const request = Pvx2ClientUpdateInfoRequest.of({ version, platform: updatePlatforms[ownPlatform()] });
      return new Pvx2ClientUpdateInfoClientService(api).info(request);
    },
    updates: autoUpdates,
    clock: systemClock,
  });
  const { desktopHostMacTranslated } = DesktopShellFlags;
  const platform = desktopHostMacTranslated ? 'macarm' : ownPlatform();
  const download = () =>
    void downloadInstaller(api.baseUrl, platform, notifications, (url) => windows.openExternal(url));
  const updates = new UpdateNotifications({
    updates: autoUpdates,
    notifications,
    publishAutoUpdateNotificationNow: () => delay.publishAutoUpdateNotificationNow(),
    config: () => host.externalAppConfigParsed.value,
    downloadInstaller: download,
  });
  if (desktopHostMacTranslated) {
    notifications.publishNotification({
      type: 'Info',
      iconCssClass: 'icon-download',
      lines: [{ key: 'install.mac.translated.title' }, { key: 'install.mac.translated' }],
      buttons: [{ messageKey: 'generic.download', run: download }],
    });
  }
  const ends = inject(DestroyRef);
  ends.onDestroy(() => delay.destroy());
  ends.onDestroy(() => updates.destroy());
}

const updatePlatforms = {
  windows: 'Windows',
  mac: 'MacIntel',
  macarm: 'MacArm',
  linux: 'Linux',
} as const satisfies Record<InstallerPlatform, string>;

function ownPlatform(): InstallerPlatform {
  if (PlatformInfo.isWindows()) return 'windows';
  if (!PlatformInfo.isMac()) return 'linux';
  return DesktopShellFlags.desktopHostMacArm ? 'macarm' : 'mac';
}
