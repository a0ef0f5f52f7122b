import type { AppType } from '../../shell/contract/layout';
import type { SettingsAppView } from './settings-app';

export const unifiedSettingsApp: AppType<unknown, SettingsAppView> = {
  name: 'UnifiedSettingsApp',
  load: () => import('../app/settings-app.component').then((file) => file.SettingsAppComponent),
};
