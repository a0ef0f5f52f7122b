import type { IDataEvent } from '#foundation/contract/events';
import type { CallNotificationOption } from '#host/contract/external-app-config';
import type { NotificationSettingsService } from '../contract/notification-settings';

/** What the user wants to be told in one place. */
export interface Wishes {
  readonly calls: CallNotificationOption;
  /** Whoever speaks through this computer sees the call, too, and not only while it rings; `OnceShown` waits until one of those displayed is a talk. */
  readonly talks?: boolean | 'OnceShown';
  readonly chat: boolean;
  readonly onlineOffline: boolean;
  readonly autoUpdate: boolean;
  readonly others: boolean;
}

export const silence: Wishes = {
  calls: 'None',
  chat: false,
  onlineOffline: false,
  autoUpdate: false,
  others: false,
};

/** In the application's own windows. */
export const internalWishes = (settings: NotificationSettingsService): Wishes => ({
  calls: settings.forcedCallNotifications.value ?? settings.internalCallNotifications.value ?? 'None',
  chat: !!settings.internalChatEnabled.value,
  onlineOffline: !!settings.internalOnlineOfflineEnabled.value,
  autoUpdate: true,
  others: true,
});

/** Over other programs. `osDnd` is true while the operating system keeps notifications back. */
export function externalWishes(settings: NotificationSettingsService, osDnd: boolean): Wishes {
  const forced = settings.forcedCallNotifications.value;
  const isOn = forced ? forced !== 'None' : settings.externalNotifications.value;
  if (!isOn) return silence;
  const calls = forced ?? settings.externalCallNotifications.value ?? 'None';
  // Who wants to see all calls uses them to work with, not to be told.
  if (osDnd && !settings.notificationsDuringOsDnd.value)
    return { ...silence, calls: calls === 'All' ? 'All' : 'None' };
  return {
    calls,
    chat: !!settings.externalChatEnabled.value,
    onlineOffline: !!settings.externalOnlineOfflineEnabled.value,
    autoUpdate: !!settings.externalAutoUpdateEnabled.value,
    others: true,
  };
}

export const allWishes = (settings: NotificationSettingsService): readonly IDataEvent<unknown>[] => [
  settings.forcedCallNotifications,
  settings.internalCallNotifications,
  settings.internalChatEnabled,
  settings.internalOnlineOfflineEnabled,
  settings.externalNotifications,
  settings.externalCallNotifications,
  settings.externalChatEnabled,
  settings.externalOnlineOfflineEnabled,
  settings.externalAutoUpdateEnabled,
  settings.notificationsDuringOsDnd,
];
