import type { SettingsSectionDescriptor } from '../contract/sections';

export const layoutSection: SettingsSectionDescriptor = {
  id: 'applicationLayout',
  storageLocation: 'Server',
  load: () =>
    import('#shell/navigation/quick-bar/layout-settings.component').then(
      (file) => file.LayoutSettingsComponent,
    ),
};
