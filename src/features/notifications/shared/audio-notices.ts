import type { NewNotification, NotificationService } from '#ui/frame/contract/notifications';

type Notices = Pick<NotificationService, 'publishNotification' | 'removeMatches'>;

const look = { expiresAfterDisplayedMs: 25_000 } as const;

/** It is in use already. */
export const publishNewHeadsetConnectedInfo = (notifications: Notices, label: string): string =>
  publishNewHeadset(notifications, [{ key: 'info.newHeadsetConnected', args: label }]);

export const publishActivateNewHeadset = (
  notifications: Notices,
  label: string,
  accept: () => void,
): string =>
  publishNewHeadset(
    notifications,
    [{ key: 'info.newHeadsetConnected.askForActivation', args: label }],
    [{ messageKey: 'info.newHeadsetConnected.activate', run: accept }],
  );

function publishNewHeadset(
  notifications: Notices,
  lines: NewNotification['lines'],
  buttons?: NewNotification['buttons'],
): string {
  notifications.removeMatches(({ notificationType: type }) => type === 'AudioConfigUnavailable');
  return notifications.publishNotification({
    ...look,
    type: 'NewHeadset',
    iconCssClass: 'icon-headset',
    lines,
    buttons,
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
    lines: [
      { key: 'warn.storedAudioConfigNotAvailable.title' },
      { key: 'warn.storedAudioConfigNotAvailable' },
    ],
    buttons: [{ messageKey: 'generic.open-settings', run: openSettings }],
  });
}
