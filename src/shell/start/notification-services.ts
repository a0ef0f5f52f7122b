import { DestroyRef, Injector, inject } from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import type { Call } from '#features/calls/contract/call-model';
import { CallControlService } from '#features/calls/contract/calls';
import { OpenActiveCallsService, PickedCall } from '#features/calls/contract/open-active-calls';
import { ChatService } from '#features/chat/contract/chat';
import { conversationOpener } from '#features/notifications/area/open-conversation';
import { messageReader } from '#features/notifications/area/read-message';
import { ChatNotificationServiceImpl } from '#features/notifications/chat/chat-notification-service';
import { ChatNotificationService } from '#features/notifications/contract/chat-notifications';
import {
  type Displayed,
  NotificationDisplayService,
} from '#features/notifications/contract/notification-display';
import { NotificationSettingsService } from '#features/notifications/contract/notification-settings';
import { NotificationDisplayServiceImpl } from '#features/notifications/display/notification-display';
import {
  allWishes,
  externalWishes,
  internalWishes,
  silence,
  type Wishes,
} from '#features/notifications/display/wishes';
import { BrowserNotificationService } from '#features/notifications/os/browser-notifications';
import { DesktopNotificationService } from '#features/notifications/os/desktop-notification-service';
import { pictureFinder } from '#features/notifications/os/picture';
import { NotificationSettingsServiceImpl } from '#features/notifications/settings/notification-settings-service';
import { AvatarInfoService } from '#features/people/contract/avatar-info';
import { systemClock } from '#foundation/clock';
import { EmbeddedInfo } from '#foundation/contract/client';
import { DataEventDispatcher, type IDataEvent } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { WindowHelper, type WindowType } from '#foundation/contract/windows';
import { AutoUpdateService, autoUpdateDescription } from '#host/contract/auto-update';
import { OsIntegrationService, osIntegrationDescription } from '#host/contract/os-integration';
import { OsNotificationService, osNotificationDescription } from '#host/contract/os-notifications';
import { RemoteControlService, remoteControlDescription } from '#host/contract/remote-control';
import { WindowManagementService } from '#host/contract/windows';
import { NotificationService } from '#ui/frame/contract/notifications';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { type PlacementTable, place, sessionSeats } from '../contract/placement';
import { LastUsedTab } from './last-used-tab';
import { roomEntrance } from './room-entrance';

const inTeams = EmbeddedInfo.embeddedType === 'Teams';

/** `elsewhere` is what the user sees already, in another place. */
function createDisplay(
  wishes: (settings: NotificationSettingsService) => Wishes,
  changes: readonly IDataEvent<unknown>[] = [],
  elsewhere?: IDataEvent<Displayed>,
): NotificationDisplayServiceImpl {
  const settings = inject(NotificationSettingsService);
  const { user } = inject(LoginService);
  const { forwards, ownActiveCalls } = inject(CallControlService);
  return new NotificationDisplayServiceImpl({
    calls: ownActiveCalls,
    forwards,
    notifications: inject(NotificationService).onChanged,
    viewer: () => {
      const { userPersonId = 0, userVisibleGroupIds } = user.value ?? {};
      return { personId: userPersonId, groupIds: new Set(userVisibleGroupIds) };
    },
    wishes: () => ({ ...wishes(settings), ...(inTeams && { calls: 'None', onlineOffline: false }) }),
    wishesChange: [...allWishes(settings), ...changes],
    elsewhere,
  });
}

/** These show a talk with all that can be done in it. */
const showTalks: readonly (WindowType | undefined)[] = ['Tq', 'Call'];

/** What lies over other programs, as long as `isHere` holds; `front` is the window that the user sees anyway. */
function createExternalDisplay(
  isHere: (settings: NotificationSettingsService) => boolean,
  changes: readonly IDataEvent<unknown>[] = [],
  front?: IDataEvent<WindowType | undefined>,
): NotificationDisplayServiceImpl {
  const osDnd = inject(OsIntegrationService, { optional: true })?.osDoNotDisturbMode;
  // A press brings the notification window in front, and must find there what it was meant for.
  const talks = () =>
    !!front && (front.value === 'Notification' ? 'OnceShown' : !showTalks.includes(front.value));
  return createDisplay(
    (settings) =>
      isHere(settings) ? { ...externalWishes(settings, !!osDnd?.value), talks: talks() } : silence,
    osDnd ? [osDnd, ...changes] : changes,
  );
}

/** Whether the window in front shows the talk at this computer, or a card over other programs. */
export function injectTalkSeen(): () => boolean {
  const windows = inject(WindowManagementService, { optional: true });
  if (!windows) return () => true;
  const settings = inject(NotificationSettingsService);
  const osDnd = inject(OsIntegrationService, { optional: true })?.osDoNotDisturbMode;
  return () =>
    showTalks.includes(windows.focusedWindowType.value) ||
    (hasNotificationWindow(settings) && externalWishes(settings, !!osDnd?.value).calls !== 'None');
}

const hasNotificationWindow = ({ externalNotificationMode }: NotificationSettingsService) =>
  !!externalNotificationMode.value?.startsWith('NotificationWindow');

function createDisplayOfWindow(): NotificationDisplayServiceImpl {
  if (!WindowHelper.inWindow('Notification', 'Tq')) return createDisplay(internalWishes);
  const { focusedWindowType: front, onWindowTypeOpenStateChanged: open } = inject(WindowManagementService);
  if (WindowHelper.inWindow('Notification')) return createExternalDisplay(() => true, [front], front);
  // The notification window is on top of this one, so both would say the same.
  const external = createExternalDisplay(
    (settings) => hasNotificationWindow(settings) && !!open.value?.get('Notification'),
    [front, open],
    front,
  );
  return createDisplay(internalWishes, [], external.onChange);
}

/** A browser only tells of what happens while the user is elsewhere. */
function followAttention(): IDataEvent<boolean> {
  const here = new DataEventDispatcher(document.hasFocus());
  const look = () => here.triggerIfChanged(document.hasFocus());
  addEventListener('focus', look);
  addEventListener('blur', look);
  return here;
}

function createDesktopNotifications(): DesktopNotificationService {
  const injector = inject(Injector);
  const windows = inject(WindowManagementService, { optional: true });
  const avatars = inject(AvatarInfoService, { optional: true });
  const attention = windows ? undefined : followAttention();
  const { isThis: isLastUsed } = inject(LastUsedTab);
  const displayed = attention
    ? createExternalDisplay(() => !attention.value && !!isLastUsed.value, [attention, isLastUsed])
    : createExternalDisplay(({ externalNotificationMode }) => externalNotificationMode.value === 'NativeOs');
  inject(DestroyRef).onDestroy(() => displayed.destroy());
  const calls = inject(CallControlService);
  const { callId: picked } = inject(PickedCall);
  const openCalls = async ({ callId }: Call) => {
    await picked.set(callId);
    if (windows) await windows.showCallWindow(true, 'DesktopNotification');
    else injector.get(OpenActiveCallsService).openActiveCalls('DesktopNotification');
  };
  return new DesktopNotificationService(displayed.onChange, inject(OsNotificationService), {
    texts: inject(TranslateService),
    notifications: inject(NotificationService),
    forwards: calls.forwards,
    calls: {
      reject: (...args) => calls.reject(...args),
      accept: (...args) => calls.accept(...args),
    },
    findPicture: avatars ? pictureFinder(avatars, !!windows) : undefined,
    openConversation: conversationOpener(),
    openCalls: (call) => void openCalls(call),
  });
}

export const notificationTable: PlacementTable = [
  place({
    key: OsIntegrationService,
    seats: sessionSeats.osIntegration,
    description: osIntegrationDescription,
  }),
  place({ key: AutoUpdateService, seats: sessionSeats.autoUpdate, description: autoUpdateDescription }),
  place({
    key: RemoteControlService,
    seats: sessionSeats.remoteControl,
    description: remoteControlDescription,
  }),
  place({
    key: OsNotificationService,
    seats: sessionSeats.osNotifications,
    description: osNotificationDescription,
    create: () => new BrowserNotificationService(),
  }),
  place({
    key: NotificationSettingsService,
    seats: sessionSeats.notificationSettings,
    create: () =>
      new NotificationSettingsServiceImpl({
        store: inject(SettingsStoreService),
        clock: systemClock,
        host: inject(OsIntegrationService, { optional: true }) ?? undefined,
        tellsHost: WindowHelper.inWindow('Api'),
      }),
  }),
  place({
    key: NotificationDisplayService,
    seats: sessionSeats.notificationDisplay,
    create: createDisplayOfWindow,
  }),
  place({
    key: ChatNotificationService,
    seats: sessionSeats.chatNotifications,
    create: () =>
      new ChatNotificationServiceImpl({
        notifications: inject(NotificationService),
        chat: inject(ChatService),
        enterRoom: roomEntrance(),
        markRead: messageReader(),
        clock: systemClock,
      }),
  }),
  place({
    key: LastUsedTab,
    seats: sessionSeats.desktopNotifications,
    create: () => {
      const { baseUrl, onConnectionReady } = inject(ApiClientService);
      return new LastUsedTab(baseUrl, onConnectionReady);
    },
  }),
  place({
    key: DesktopNotificationService,
    seats: sessionSeats.desktopNotifications,
    create: createDesktopNotifications,
  }),
];
