import type { SettingsSectionDescriptor } from '#features/settings/contract/sections';

export const notificationSection: SettingsSectionDescriptor = {
  id: 'notificationsVisual',
  storageLocation: 'Local',
  load: () =>
    import('../settings/manage-notifications.component').then((file) => file.ManageNotificationsComponent),
};
