import type { SettingsSection } from '../../settings/contract/sections';

export const headsetsSection: SettingsSection = {
  id: 'headsets',
  storage: 'Local',
  load: () => import('../settings/headsets.component').then((file) => file.HeadsetsComponent),
};
