import { DestroyRef, inject } from '@angular/core';
import { PushClientService } from '#api/clients/functions';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import type { PushRegistrationQueryContent } from '#api/messages/call-signals';
import edition from '#assets/branding/edition.json';
import { activeCallsApp } from '#features/call-screens/contract/apps';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { CallControlService } from '#features/calls/contract/calls';
import { OpenActiveCallsService } from '#features/calls/contract/open-active-calls';
import { AudioNotificationSettingsService } from '#features/calls/contract/sound-settings';
import { ChatService } from '#features/chat/contract/chat';
import { ChatOutbox } from '#features/chat/contract/outbox';
import { StatusAppService } from '#features/chat/contract/own-status';
import { MfaNotificationService } from '#features/login/mfa/mfa-notifications';
import { chatInboxApp } from '#features/people/contract/apps';
import { AvatarInfoService } from '#features/people/contract/avatar-info';
import { RecentChatsService } from '#features/people/contract/recents';
import { appBridge, callBridge, createBridge, pushBridge } from '#features/phone-shell/bridge/bridges';
import { NativeIntegrationService } from '#features/phone-shell/contract/native-integration';
import { NativePushStatusService } from '#features/phone-shell/contract/push-status';
import { EmulatedNativeIntegrationService } from '#features/phone-shell/integration/emulated-native-integration';
import { MobileNativeIntegrationService } from '#features/phone-shell/integration/mobile-native-integration';
import type { IntegrationSurroundings } from '#features/phone-shell/integration/native-integration-base';
import { onNewLogin } from '#features/phone-shell/integration/new-logins';
import { followPushChatStatus } from '#features/phone-shell/push/push-chat-status';
import { androidPush, browserPush, iosPush } from '#features/phone-shell/push/push-platforms';
import { PushRegistration } from '#features/phone-shell/push/push-registration';
import { NativePushStatusServiceImpl } from '#features/phone-shell/push/push-status-service';
import { usesNativeService } from '#features/phone-shell/services/native-services';
import {
  notificationBridgeDescription,
  publishNotices,
} from '#features/phone-shell/services/notification-bridge';
import { VoipMissedAndUnreadService } from '#features/timeline/contract/missed';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { systemClock } from '#foundation/clock';
import { MobileNativeHelper } from '#foundation/platform/shell';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { DarkModeHelper } from '#ui/frame/contract/dark-mode';
import { LayoutManager } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { AppFromUrlOpenerService } from '#ui/frame/contract/url-apps';
import { keepMenusBetweenBars } from '#ui/widgets/menu-room';
import { WayBack } from '../areas/back';
import { NavigationOpener } from '../areas/navigation';
import { type PlacementTable, place, sessionSeats } from '../contract/placement';
import { LayoutManagerImpl } from '../layout/layout-manager';

const { nativeAndroid, mobileNative } = MobileNativeHelper;

function createPushStatus(): NativePushStatusService {
  const api = inject(ApiClientService);
  const client = new PushClientService(api);
  const settings = inject(CallControlSettingsService);
  const features = inject(AccessCheckerService);
  const push = pushBridge();
  const register = (content: PushRegistrationQueryContent) => client.register(content);
  const platform = nativeAndroid
    ? androidPush(push)
    : mobileNative
      ? iosPush(push, register)
      : browserPush(register);
  const registration = new PushRegistration({
    platform,
    callDeviceSettings: settings.callDeviceSettings,
    availableCallDeviceSettings: settings.availableCallDeviceSettings,
    phoneShell: mobileNative,
    connected: api.onConnectionReady,
  });
  const stop = onNewLogin(api, (userName) => void registration.newUserLogin(userName));
  const around = {
    app: appBridge(),
    api,
    registration,
    clock: systemClock,
    shellConnects: () => mobileNative && features.isEnabled('nativeApi'),
  };
  return new NativePushStatusServiceImpl(around, mobileNative ? undefined : 'Foreground', stop);
}

function surroundings(): IntegrationSurroundings {
  const [layout, api, login] = [inject(LayoutManager), inject(ApiClientService), inject(LoginService)];
  const push = inject(NativePushStatusService);
  const calls = inject(CallControlService);
  const approvals = inject(MfaNotificationService);
  const links = inject(AppFromUrlOpenerService);
  const openCalls = inject(OpenActiveCallsService);
  const state = inject(LayoutManagerImpl).state;
  const way = inject(WayBack);
  const awaitApiRecheck = () => push.awaitApiRecheck();
  return {
    api,
    login,
    layout,
    app: appBridge(),
    push: pushBridge(),
    clock: systemClock,
    call: { bridge: callBridge(), calls, notifications: inject(NotificationService), awaitApiRecheck },
    screens: {
      layout,
      timelines: inject(TimelineOpenService),
      outbox: inject(ChatOutbox),
      answerLogin: (id, accepted) => approvals.pushNotificationAction(id, accepted),
      awaitApiRecheck,
      isLoggedIn: () => login.loggedIn,
      openInbox: () => void layout.openApp('LeftBar', 'app.inbox', chatInboxApp),
      openCalls: () => void openCalls.openActiveCalls('MobileNativeOpenTrigger'),
      // Links in messages lead to the server, those of the phone's own to the installed app.
      openLink: (url) => links.openMyUrl(url.replace(new RegExp(`^${edition.id}:`), 'https:')),
    },
    setSafeAreaInsets: (insets) => {
      state.safeAreaInsets.set(insets);
      keepMenusBetweenBars(insets);
    },
    menu: inject(NavigationOpener),
    goBack: () => way.go(),
    recentChats: inject(RecentChatsService),
    avatars: inject(AvatarInfoService),
    chat: inject(ChatService),
    waiting: inject(VoipMissedAndUnreadService).onAllWaiting,
    onMfaResolved: approvals.onMfaResolved,
    sounds: inject(AudioNotificationSettingsService),
    dark: DarkModeHelper.darkModeBool,
    showsConference: () =>
      layout.centerAppRef()?.appType.name === activeCallsApp.name &&
      !!calls.currentWebRtcCall.value?.conferenceId,
    appStatus: push.appStatus,
  };
}

/** How the application works together with the app of a phone in which it runs. */
export const phoneShellTable: PlacementTable = [
  place({ key: NativePushStatusService, seats: sessionSeats.phoneShell, create: createPushStatus }),
  place({
    key: NativeIntegrationService,
    seats: sessionSeats.phoneShell,
    create: () => {
      const service = new (mobileNative ? MobileNativeIntegrationService : EmulatedNativeIntegrationService)(
        surroundings(),
      );
      service.start();
      followPhone();
      void service.getInitialZoomFactor().then(zoomTo(inject(LayoutManagerImpl)));
      return service;
    },
  }),
];

/** The layout works with the lengths that are left. */
const zoomTo = (layout: LayoutManagerImpl) => (factor: number) => {
  document.documentElement.style.zoom = `${factor}`;
  layout.state.zoomPercentage.set(Math.round(factor * 100));
};

/** What the server has to know of a phone that may sleep at any moment. */
function followPhone(): void {
  const [push, chat, rights] = [inject(NativePushStatusService), inject(ChatService), inject(RightsService)];
  const ends = inject(DestroyRef);
  if (usesNativeService('notificationService', inject(AccessCheckerService))) {
    ends.onDestroy(publishNotices(createBridge(notificationBridgeDescription), inject(NotificationService)));
  }
  ends.onDestroy(
    push.appStatus.on((status = 'Terminated') => {
      chat.setSuspensionStatus(status === 'Suspending' ? 'Suspended' : status);
    }),
  );
  ends.onDestroy(
    followPushChatStatus({
      status: inject(StatusAppService),
      chat,
      rights: rights.onRights,
      mayChat: () => rights.hasRight('XmppSend'),
      push,
    }),
  );
}
