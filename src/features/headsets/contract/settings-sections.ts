import type { SettingsSectionDescriptor } from '#features/settings/contract/sections';

export const headsetsSection: SettingsSectionDescriptor = {
  id: 'headsets',
  storageLocation: 'Local',
  isAllowed: ({ phone }) => !phone,
  load: () => import('../settings/headsets.component').then((file) => file.HeadsetsComponent),
};
