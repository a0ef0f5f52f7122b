import { DestroyRef, inject } from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import { NotificationService } from '#ui/frame/contract/notifications';
import type { LayoutManagerImpl } from '../layout/layout-manager';
import { isServerThere } from '../start/server-there';

/** A window that stays open while the server is updated can no longer fetch what it has not shown yet. */
export function tellOfMissingParts(layout: LayoutManagerImpl): void {
  const notifications = inject(NotificationService);
  const api = inject(ApiClientService);
  const stop = layout.events.onPartMissing.on(async () => {
    const online = await isServerThere(api);
    notifications.publishNotification({
      id: 'missing-part',
      type: 'Warn',
      iconCssClass: 'icon-warning tone-warning',
      lines: [
        { key: 'window.partMissing' },
        { key: online ? 'window.partMissing.updated' : 'connection.offline' },
      ],
      buttons: online ? [{ messageKey: 'window.reload', run: () => location.reload() }] : [],
      expiresAfterDisplayedMs: 25_000,
    });
  });
  inject(DestroyRef).onDestroy(stop);
}
