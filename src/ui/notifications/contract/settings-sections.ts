import type { SettingsSection } from '../../settings/contract/sections';

export const notificationSection: SettingsSection = {
  id: 'notificationsVisual',
  storage: 'Local',
  load: () =>
    import('../settings/notification-settings.component').then((file) => file.NotificationSettingsComponent),
};
