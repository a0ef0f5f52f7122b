import { DestroyRef, inject } from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import { PersonRoute } from '#api/messages/routes';
import { CallControlService } from '#features/calls/contract/calls';
import { HeadsetControlService } from '#features/calls/contract/headset-control';
import { OpenActiveCallsService } from '#features/calls/contract/open-active-calls';
import { QuickdialService } from '#features/calls/contract/quick-dial';
import { ChatService } from '#features/chat/contract/chat';
import { StatusAppService } from '#features/chat/contract/own-status';
import { RoomService } from '#features/chat/contract/rooms';
import { HeldMessages } from '#features/chat/outbox/held-messages';
import { watchResponsiveness } from '#features/diagnostics/log/responsiveness';
import { DocuPageId } from '#features/documentation/contract/pages';
import { MfaNotificationService } from '#features/login/mfa/mfa-notifications';
import { followChats } from '#features/notifications/chat/follow-chats';
import { ChatNotificationService } from '#features/notifications/contract/chat-notifications';
import { DesktopNotificationService } from '#features/notifications/os/desktop-notification-service';
import { PresenceService } from '#features/people/contract/presence';
import { NativeIntegrationService } from '#features/phone-shell/contract/native-integration';
import { openUrlOnCall } from '#features/settings/contract/open-url-on-call';
import { UnifiedSettingsService } from '#features/settings/contract/settings-app';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { openUrlsOnCalls } from '#features/settings/crm/open-urls';
import { systemClock } from '#foundation/clock';
import { PlatformInfo } from '#foundation/contract/client';
import { getLogger } from '#foundation/contract/logging';
import { TranslateService } from '#foundation/contract/texts';
import { type AppWindow, WindowHelper } from '#foundation/contract/windows';
import { MobileNativeHelper } from '#foundation/platform/shell';
import { LogoutService } from '#host/contract/logout';
import { OsIntegrationService } from '#host/contract/os-integration';
import { WindowManagementService } from '#host/contract/windows';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { injectSetting, SettingsStoreService } from '#ui/frame/contract/settings-store';
import { registerCallKeys } from '../root/call-keys';
import { registerDeveloperKeys } from '../root/developer-keys';
import { registerGlobalHotkeys } from '../root/global-hotkeys';
import { checkScreenSharing, screenSharingCheck } from '../root/screen-sharing';
import { warnOfSilence } from '../root/sound-warning';
import { warnOfOldVersion } from '../root/version-warning';
import { registerZoomKeys } from '../root/zoom-keys';
import { startDesktopSession } from './desktop-session';
import { followLanguage } from './language-switch';
import { MemoryWatcherService } from './memory-watcher';
import { isServerThere } from './server-there';

const log = getLogger('Session');

/** Nobody asks for these; they work by being there. */
const selfActing = [
  EntityDisplayService,
  MfaNotificationService,
  MemoryWatcherService,
  HeadsetControlService,
  OpenActiveCallsService,
  QuickdialService,
  UnifiedSettingsService,
  DesktopNotificationService,
  HeldMessages,
  NativeIntegrationService,
];

/** Connects the services behind the login with each other and with those of the first page. */
export function startSession(window: AppWindow): void {
  const inWindow = (...types: readonly AppWindow[]) => types.includes(window);
  for (const service of selfActing) inject(service as never, { optional: true });
  followLanguage(
    inject(TranslateService),
    inject(LogoutService, { optional: true }),
    inWindow('Api'),
    pageComesBack(),
  );
  registerCallKeys();
  registerZoomKeys();
  watchResponsiveness();
  const notifications = inject(NotificationService);
  if (inWindow('Browser', 'Api')) {
    // Colleagues see the status although nobody looks at it here.
    inject(StatusAppService);
    warnOfMfaByEmail(notifications);
    inject(DestroyRef).onDestroy(
      warnOfOldVersion(inject(ApiClientService).onConnectionStatus, notifications),
    );
    tellOfChats(notifications);
  }
  if (inWindow('Browser', 'Tq')) registerDeveloperKeys();
  if (inWindow('Browser')) warnOfSilence(notifications, systemClock);
  if (inWindow('Browser', 'Call')) showPagesOnCalls(notifications);
  if (inWindow('Call')) {
    registerGlobalHotkeys();
    const [host, store] = [inject(OsIntegrationService), inject(SettingsStoreService)];
    const wanted = store.dataEvent(screenSharingCheck);
    const windows = inject(WindowManagementService);
    const explain = () => void windows.openDocumentation(DocuPageId.INSTALLATION_MAC, 'access');
    // Elsewhere, the system asks by itself.
    const help = PlatformInfo.isMac() ? explain : undefined;
    inject(DestroyRef).onDestroy(checkScreenSharing(host, notifications, wanted, systemClock, help));
  }
  if (inWindow('Api')) startDesktopSession(notifications);
}

/** Installed pages always do. */
function pageComesBack(): () => Promise<boolean> {
  const [api, notifications] = [inject(ApiClientService), inject(NotificationService)];
  if (!WindowHelper.inWindow('Browser') || MobileNativeHelper.mobileNative) return async () => true;
  return async () => {
    const comesBack = await isServerThere(api);
    if (!comesBack) notifications.publishInfo([{ key: 'connection.offline' }]);
    return comesBack;
  };
}

/** Such as the caller's record in another program. */
function showPagesOnCalls(notifications: NotificationService): void {
  const windows = inject(WindowManagementService, { optional: true });
  const setting = injectSetting(openUrlOnCall);
  const { voipSettingsInfo } = inject(VoipSettingsInfoService);
  const own = (routeId: number) => {
    const lines = voipSettingsInfo.value?.routeSettings ?? [];
    return lines.some((line) => line.routeId === routeId && line.route instanceof PersonRoute);
  };
  const openPage = (url: string) => {
    // Browsers open a page by themselves only where the user allows it.
    const page = open(url, '_blank');
    if (page) {
      page.opener = null;
      return;
    }
    const run = () => void open(url, '_blank', 'noopener');
    notifications.publishInfo(
      [{ key: 'settings.openUrl.blocked' }],
      [{ messageKey: 'settings.openUrl.open', run }],
    );
  };
  const stop = openUrlsOnCalls({
    calls: inject(CallControlService).ownActiveCalls,
    setting,
    isGroupLine: (routeId) => routeId > 0 && !own(routeId),
    open: (url) => (windows ? log.reason('Open a page', windows.openExternal(url))() : openPage(url)),
  });
  inject(DestroyRef).onDestroy(stop);
}

function tellOfChats(notifications: NotificationService): void {
  const stop = followChats({
    notifications,
    chat: inject(ChatService),
    rooms: inject(RoomService),
    presences: inject(PresenceService),
    login: inject(LoginService),
    told: inject(ChatNotificationService),
  });
  inject(DestroyRef).onDestroy(stop);
}

/** Once for each login. */
function warnOfMfaByEmail(notifications: NotificationService): void {
  const [{ onConnectionStatus }, rights] = [inject(ApiClientService), inject(RightsService)];
  const settings = inject(UnifiedSettingsService, { optional: true });
  const windows = inject(WindowManagementService, { optional: true });
  let told = false;
  const tell = () => {
    const isKnown = !!onConnectionStatus.value?.mfaEmailWarning && !!rights.onInitDone.value;
    if (told || !isKnown || !rights.hasRight('AdminOwnMfaMethods')) return;
    told = true;
    notifications.publishNotification({
      type: 'Mfa',
      iconCssClass: 'icon-mail tone-warning',
      lines: [
        { key: 'info.mfaNotification.email-warning.title' },
        { key: 'info.mfaNotification.email-warning' },
      ],
      buttons: [
        {
          messageKey: 'info.mfaNotification.email-warning.button',
          run: () =>
            void (windows?.openUnifiedSettings('accountSettings') ?? settings?.open('accountSettings')),
        },
      ],
      expiresAfterDisplayedMs: 60_000,
    });
  };
  const removers = [onConnectionStatus.on(tell), rights.onInitDone.on(tell)];
  inject(DestroyRef).onDestroy(() => {
    for (const remove of removers) remove();
  });
}
