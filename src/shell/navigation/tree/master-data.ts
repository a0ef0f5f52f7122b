import type { PlannedEntry } from './planned-entry';

/** Who belongs to the company, and what they may do. */
const userSettings: PlannedEntry = {
  id: 'navigation.masterdata.userSettings',
  when: (at) => at.isEnabled('masterDataExtended'),
  entries: [
    {
      id: 'app.tenant.list',
      translationKey: 'navigation.access.tenant',
      iconCssClass: 'icon-tenant',
      opens: 'TenantApp',
      right: 'AccessTenantPage',
    },
    {
      id: 'app.user.list',
      translationKey: 'navigation.access.user',
      iconCssClass: 'icon-person',
      opens: 'UserApp',
      right: 'AccessUserPage',
    },
    {
      id: 'app.role.list',
      translationKey: 'navigation.access.role',
      iconCssClass: 'icon-role',
      opens: 'RoleApp',
      right: 'AccessRolePage',
    },
    {
      id: 'app.team.list',
      translationKey: 'navigation.access.team',
      iconCssClass: 'icon-team',
      opens: 'TeamApp',
      right: 'AccessTeamPage',
    },
    {
      id: 'app.group.list',
      translationKey: 'navigation.access.group',
      iconCssClass: 'icon-group',
      opens: 'GroupApp',
      right: 'AccessGroupPage',
    },
    {
      id: 'app.division.list',
      translationKey: 'navigation.access.division',
      iconCssClass: 'icon-division',
      opens: 'DivisionApp',
      right: 'AccessDivisionPage',
    },
  ],
};

export const masterData: PlannedEntry = {
  id: 'navigation.masterdata',
  right: 'AccessBaseData',
  entries: [
    {
      id: 'app.contact.list',
      iconCssClass: 'icon-contacts',
      opens: 'ContactApp',
      right: 'AccessCompanyPage',
    },
    {
      id: 'app.addressbookintegration.contacts.list',
      iconCssClass: 'icon-laptop',
      opens: 'AddressbookIntegrationContactApp',
      right: 'LocalAddressbookIntegration',
      when: (at) => at.hasLocalAddressbooks && at.isEnabled('localContactList'),
    },
    {
      id: 'app.addressBook.list',
      iconCssClass: 'icon-book',
      opens: 'AddressBookApp',
      right: 'AccessAddressBookPage',
    },
    userSettings,
  ],
};
