import { DocuPageId } from '../../documentation/contract/pages';
import type { SettingsSection } from '../../settings/contract/sections';

export const connectedAddressbooksSection: SettingsSection = {
  id: 'localAddressbooksDriver',
  storage: 'Local',
  help: DocuPageId.ADDRESS_BOOKS,
  when: (at) => at.desktop,
  load: () => import('../settings/drivers.component').then((file) => file.LocalAddressbookDriversComponent),
};

export const addressbookUseSection: SettingsSection = {
  id: 'localAddressbooksConfig',
  storage: 'Local',
  when: (at) => at.desktop,
  load: () =>
    import('../settings/addressbooks.component').then((file) => file.LocalAddressbookSettingsComponent),
};
