import type { LogoutReason } from '#host/contract/logout';
import type { NotificationService } from '#ui/frame/contract/notifications';

/** Somebody logs in with the user's account, who has to say whether that is right. */
export function publishMfa(
  notifications: NotificationService,
  origin: readonly [string, string, string],
  accept: () => unknown,
  /** Answers whether the server has taken it. */
  decline: () => Promise<boolean>,
): string {
  const declined = async () => {
    if (!(await decline())) return;
    notifications.publishNotification({
      type: 'Mfa',
      iconCssClass: 'icon-key tone-danger',
      lines: [
        { key: 'info.mfaNotification.warnDeclined.title' },
        { key: 'info.mfaNotification.warnDeclined' },
      ],
      expiresAfterDisplayedMs: 30_000,
    });
  };
  return notifications.publishNotification({
    type: 'Mfa',
    iconCssClass: 'icon-key tone-warning',
    lines: [{ key: 'info.mfaNotification.title' }, { key: 'info.mfaNotification', args: origin }],
    buttons: [
      { messageKey: 'info.mfaNotification.accept', run: accept },
      { messageKey: 'info.mfaNotification.decline', run: declined },
    ],
  });
}

/** Asks in whichever window the user looks at, naming the first thing that would be lost; no answer means no. */
export function publishLogoutWarning(
  notifications: NotificationService,
  reason: LogoutReason,
  messages: readonly string[],
  obsolete: AbortSignal,
): Promise<boolean> {
  return new Promise((resolve) => {
    const id = notifications.publishNotification({
      type: 'ConfirmLogout',
      iconCssClass: 'icon-warning tone-warning',
      lines: [{ key: `logoutConfirmation.notification.${reason}` }, { msg: messages[0] }],
      buttons: [
        { messageKey: `logoutConfirmation.confirm.${reason}`, run: () => resolve(true) },
        { messageKey: 'logoutConfirmation.deny', run: () => resolve(false) },
      ],
      onUnanswered: () => resolve(false),
    });
    obsolete.addEventListener('abort', () => notifications.remove(id));
  });
}
