import type { AppType } from '../../shell/contract/layout';
import type { AppNotification } from '../contract/notification';

export interface NotificationViewerPopupSettings {
  readonly notification?: AppNotification;
}

export const notificationViewerApp: AppType<NotificationViewerPopupSettings> = {
  name: 'NotificationViewer',
  load: () => import('./notification-viewer.component').then((file) => file.NotificationViewerPopupComponent),
  createSettings: () => ({}),
};
