import { DocuPageId } from '#features/documentation/contract/pages';
import type { SettingsSectionDescriptor } from '#features/settings/contract/sections';

export const connectedAddressbooksSection: SettingsSectionDescriptor = {
  id: 'localAddressbooksDriver',
  storageLocation: 'Local',
  help: DocuPageId.ADDRESS_BOOKS,
  isAllowed: (at) => at.desktop,
  load: () => import('../settings/drivers.component').then((file) => file.LocalAddressbookDriversComponent),
};

export const addressbookUseSection: SettingsSectionDescriptor = {
  id: 'localAddressbooksConfig',
  storageLocation: 'Local',
  isAllowed: (at) => at.desktop,
  load: () =>
    import('../settings/addressbooks.component').then((file) => file.LocalAddressbookSettingsComponent),
};
