import { computed, effect, inject, type Signal } from '@angular/core';
import type { AppNotification, NotificationType } from '../../../notifications/contract/notification';
import { NotificationService } from '../../../notifications/contract/notifications';
import { LayoutManager } from '../../contract/layout';
import { dataEventToSignal } from '../../contract/signals';
import { notificationBannerApp } from '../apps';

const important: ReadonlySet<NotificationType> = new Set<NotificationType>([
  'AutoUpdateAvailable',
  'AutoUpdateDownloaded',
  'AutoUpdateInfo',
  'Error',
  'Warn',
  'Info',
  'ConfirmLogout',
  'DownloadInfo',
  'NewHeadset',
  'Mfa',
  'AudioConfigUnavailable',
]);

/** Those that can't wait until somebody looks for them. */
export function importantNotifications(): Signal<readonly AppNotification[]> {
  const all = dataEventToSignal(inject(NotificationService).onChanged, { initialValue: [] });
  return computed(() => all().filter(({ notificationType }) => important.has(notificationType)));
}

/** Opens the banner while there is something to say. */
export function followImportantNotifications(): void {
  const layout = inject(LayoutManager);
  const notifications = importantNotifications();
  const isNeeded = computed(() => notifications().length > 0);
  const appId = 'notificationBanner';
  effect(() => {
    if (isNeeded()) void layout.openApp('PopupImportant', appId, notificationBannerApp);
    else layout.remove(appId);
  });
}
