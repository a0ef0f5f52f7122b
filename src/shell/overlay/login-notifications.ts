import { computed, inject, type Signal } from '@angular/core';
import type { LoginNotificationItem } from '#features/login/login-model';
import { TranslateService } from '#foundation/contract/texts';
import { hasLoadingIndicator, type NotificationText } from '#ui/frame/contract/notification';
import { NotificationService } from '#ui/frame/contract/notifications';
import { dataEventToSignal } from '#ui/frame/contract/signals';

/** What the application has to say, in the form in which the login page shows it. */
export function loginNotifications(): Signal<readonly LoginNotificationItem[]> {
  const texts = inject(TranslateService);
  const service = inject(NotificationService);
  const list = dataEventToSignal(service.onChanged, { initialValue: [] });
  const say = ({ msg, key, args }: NotificationText = {}) =>
    [msg, key && texts.getTranslation(key, args)].filter(Boolean).join(', ');
  return computed(() =>
    list().map(
      (notification): LoginNotificationItem => ({
        ...notification,
        message: say(notification.message),
        subMessages: notification.subMessages.map(say),
        iconCssClass: notification.iconCssClass && `icon ${notification.iconCssClass}`,
        showLoadingIndicator: hasLoadingIndicator(notification),
        buttons: notification.buttons.map(({ message, messageKey }, index) => ({
          text: message ?? say({ key: messageKey }),
          action: () => service.triggerButtonByIndex(notification.id, index),
        })),
      }),
    ),
  );
}
