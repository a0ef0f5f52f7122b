import type { NotificationService } from '../contract/notifications';

type Notices = Pick<NotificationService, 'publishNotification' | 'removeMatches'>;

const look = { expiresAfterDisplayedMs: 25_000 } as const;

/** With a way to take it, it is a question; without one, it is in use already. */
export function publishNewHeadset(notifications: Notices, label: string, activate?: () => void): string {
  notifications.removeMatches(({ notificationType: type }) => type === 'AudioConfigUnavailable');
  const key = `audioDeviceConfig.newHeadset.${activate ? 'question' : 'connected'}`;
  return notifications.publishNotification({
    ...look,
    type: 'NewHeadset',
    iconCssClass: 'icon-headset',
    lines: [{ key, args: label }],
    buttons: activate && [{ messageKey: 'audioDeviceConfig.newHeadset.activate', run: activate }],
  });
}

/** What the user has chosen is not plugged in, so that sound comes from somewhere else. */
export function publishAudioConfigUnavailable(notifications: Notices, openSettings: () => void): string {
  // There is never more than one, and what it says outdates the news of a headset.
  notifications.removeMatches(
    ({ notificationType: type }) => type === 'AudioConfigUnavailable' || type === 'NewHeadset',
  );
  return notifications.publishNotification({
    ...look,
    type: 'AudioConfigUnavailable',
    iconCssClass: 'icon-warning tone-warning',
    lines: [{ key: 'audioDeviceConfig.unavailable' }, { key: 'audioDeviceConfig.unavailable.instead' }],
    buttons: [{ messageKey: 'generic.open-settings', run: openSettings }],
  });
}
