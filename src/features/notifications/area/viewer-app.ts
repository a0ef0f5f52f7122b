import type { AppType } from '#ui/frame/contract/layout';
import type { AppNotification } from '#ui/frame/contract/notification';

export interface NotificationViewerPopupSettings {
  readonly notification?: AppNotification;
}

export const notificationViewerApp: AppType<NotificationViewerPopupSettings> = {
  name: 'NotificationViewer',
  load: () => import('./notification-viewer.component').then((file) => file.NotificationViewerPopupComponent),
  createSettings: () => ({}),
};
