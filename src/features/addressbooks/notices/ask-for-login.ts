import type { Remover } from '#foundation/contract/events';
import type { TranslateService } from '#foundation/contract/texts';
import type { ProviderStatus } from '#host/contract/addressbooks';
import type { LocalAddressbookService } from '#host/contract/local-addressbook-service';
import type { NotificationService } from '#ui/frame/contract/notifications';
import { driverNameKey } from '../settings/driver-name';

const suffix = '-requiresAuth';

/** Says which accounts no longer let us in, for as long as that is so. */
export function askForLogin(
  service: LocalAddressbookService,
  notifications: NotificationService,
  texts: Pick<TranslateService, 'getTranslation'>,
): Remover {
  const run = (action: Promise<void>) =>
    void action.catch((error) =>
      notifications.publishError(error, { key: 'localAddressbook.driver.failed' }),
    );
  const publish = ({ id, providerName, driverName }: ProviderStatus) =>
    notifications.publishNotification({
      id: id + suffix,
      type: 'Warn',
      iconCssClass: 'icon-warning tone-warning',
      lines: [
        {
          key: 'localAddressbook.authRequiredNotification.title',
          args: providerName || texts.getTranslation(driverNameKey(driverName)),
        },
        { key: 'localAddressbook.authRequiredNotification' },
      ],
      buttons: [
        {
          messageKey: 'localAddressbook.authRequiredNotification.login',
          run: () => run(service.performAuthentication(id)),
        },
        {
          messageKey: 'localAddressbook.authRequiredNotification.deactivate',
          run: () => run(service.removeProvider(id)),
        },
      ],
    });
  return service.providers.on((providers) => {
    const waiting = providers.filter(({ requiresAuth }) => requiresAuth);
    notifications.removeMatches(
      ({ id }) => id.endsWith(suffix) && !waiting.some((provider) => provider.id + suffix === id),
    );
    waiting.forEach(publish);
  });
}
