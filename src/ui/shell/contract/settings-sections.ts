import type { SettingsSection } from '../../settings/contract/sections';

export const layoutSection: SettingsSection = {
  id: 'applicationLayout',
  storage: 'Server',
  load: () =>
    import('../navigation/quick-bar/layout-settings.component').then((file) => file.LayoutSettingsComponent),
};
