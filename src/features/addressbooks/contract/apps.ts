import type { AppType } from '#ui/frame/contract/app-type';

/** The contacts of this computer, beside those that the company shares. */
export const localContactsApp: AppType = {
  // Stands in saved layouts and in the menu.
  name: 'AddressbookIntegrationContactApp',
  load: () => import('../list/contact-list.component').then((file) => file.ContactListComponent),
};
