import type { SettingsSection } from '../../settings/contract/sections';

export const headsetsSection: SettingsSection = {
  id: 'headsets',
  storage: 'Local',
  when: ({ phone }) => !phone,
  load: () => import('../settings/headsets.component').then((file) => file.HeadsetsComponent),
};
