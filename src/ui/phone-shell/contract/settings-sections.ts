import { MobileNativeHelper } from '../../../foundation/platform/shell';
import type { SettingsSection } from '../../settings/contract/sections';

export const androidIntegrationSection: SettingsSection = {
  id: 'androidIntegration',
  storage: 'Local',
  when: () => MobileNativeHelper.nativeAndroid,
  load: () =>
    import('../settings/android-integration.component').then((file) => file.AndroidIntegrationComponent),
};
