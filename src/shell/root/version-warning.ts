import type { ApiConnectionStatus } from '#api/contract/api-client';
import type { IDataEvent, Remover } from '#foundation/contract/events';
import type { NotificationService } from '#ui/frame/contract/notifications';

/** Once for each login: the server still understands this version, but will not for long. */
export function warnOfOldVersion(
  status: IDataEvent<ApiConnectionStatus>,
  notifications: NotificationService,
): Remover {
  let warned = false;
  return status.on(({ clientDeprecated }) => {
    if (!clientDeprecated || warned) return;
    warned = true;
    notifications.publishNotification({
      type: 'ApiDeprecated',
      iconCssClass: 'icon-warning tone-warning',
      lines: [{ key: 'api.deprecationWarning' }, { key: 'api.deprecationWarning.sub' }],
    });
  });
}
