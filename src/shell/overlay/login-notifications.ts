import { computed, effect, inject, type Signal } from '@angular/core';
import { sessionTexts } from '#assets/i18n/texts';
import type { LoginNotificationItem } from '#features/login/login-model';
import { getLogger } from '#foundation/contract/logging';
import { type LoadedTranslateService, TranslateService } from '#foundation/contract/texts';
import { exchangedTexts } from '#ui/frame/contract/language';
import { hasLoadingIndicator, type NotificationText } from '#ui/frame/contract/notification';
import { NotificationService } from '#ui/frame/contract/notifications';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { isForEverybody, isUpdate } from '#ui/frame/notification';

const log = getLogger('LoginNotifications');

/** What the application itself has to say, in the form in which the login page shows it. */
export function loginNotifications(): Signal<readonly LoginNotificationItem[]> {
  const texts = inject(TranslateService) as LoadedTranslateService;
  const service = inject(NotificationService);
  const all = dataEventToSignal(service.onChanged, { initialValue: [] });
  const list = computed(() => all().filter(isForEverybody));
  const hasUpdate = computed(() => list().some(isUpdate));
  // Its words come with the application behind the login.
  effect(() => {
    if (!hasUpdate()) return;
    texts.addTexts(sessionTexts).then(
      () => exchangedTexts.update((count) => count + 1),
      (error) => log.reason('The words for updates', error)(),
    );
  });
  const say = ({ msg, key, args }: NotificationText = {}) =>
    [msg, key && texts.getTranslationIfExists(key, args)].filter(Boolean).join(', ');
  return computed(() => {
    exchangedTexts();
    return list().map(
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
    );
  });
}
