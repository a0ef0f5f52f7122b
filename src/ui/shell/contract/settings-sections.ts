import type { SettingsSectionDescriptor } from '../../settings/contract/sections';

export const layoutSection: SettingsSectionDescriptor = {
  id: 'applicationLayout',
  storageLocation: 'Server',
  load: () =>
    import('../navigation/quick-bar/layout-settings.component').then((file) => file.LayoutSettingsComponent),
};
