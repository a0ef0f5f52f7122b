import type { Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { DownloadInfo } from '#host/contract/downloads';
import type { OsIntegrationService } from '#host/contract/os-integration';
import type { NotificationText } from '#ui/frame/contract/notification';
import type { NewNotification, NotificationService } from '#ui/frame/contract/notifications';

const log = getLogger('Downloads');

const tones: { readonly [S in DownloadInfo['state']]: string } = {
  progressing: 'accent',
  paused: 'neutral',
  complete: 'success',
  cancelled: 'neutral',
  interrupted: 'danger',
  fail: 'danger',
};

/** Shows how far each file has come, which the desktop application's windows would not show by themselves. */
export function tellOfDownloads(
  notifications: NotificationService,
  host: Pick<OsIntegrationService, 'onDownloadInfo' | 'downloadAction'>,
): Remover {
  const running = new Map<string, string>();
  const cancel = (id: string) => () => log.reason('Cancel a download', host.downloadAction(id, 'cancel'))();
  return host.onDownloadInfo.on((info) => {
    const shown = running.get(info.id);
    const isRunning = info.state === 'progressing' || info.state === 'paused';
    const notification: NewNotification = {
      type: 'DownloadInfo',
      iconCssClass: `icon-download tone-${tones[info.state]}`,
      lines: [{ msg: info.filename || info.url }, stateLine(info)],
      ...(isRunning
        ? { buttons: [{ messageKey: 'generic.cancel', run: cancel(info.id) }] }
        : { expiresAfterDisplayedMs: 5000 }),
    };
    if (isRunning && shown) {
      // Whoever closed it does not want to see it again before the end.
      notifications.publishChange(shown, notification);
      return;
    }
    if (shown) notifications.remove(shown);
    const id = notifications.publishNotification(notification);
    if (isRunning) running.set(info.id, id);
    else running.delete(info.id);
  });
}

function stateLine({ state, receivedBytes = -1, totalBytes = 0 }: DownloadInfo): NotificationText {
  const key = `downloadInfo.${state}`;
  if (state !== 'progressing' || receivedBytes < 0) return { key };
  if (totalBytes > 0)
    return { key: `${key}.percentage`, args: Math.round((100 * receivedBytes) / totalBytes) };
  return { key: `${key}.megabyte`, args: Math.round(receivedBytes / 1_000_000) };
}
