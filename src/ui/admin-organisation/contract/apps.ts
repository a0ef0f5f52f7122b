import { type EntityApp, entityApp } from '../../forms/contract/entity-screen';

/** People and companies, which other entities refer to by their own names. */
export const contactApp: EntityApp = entityApp(
  'Contact',
  () => import('../contacts').then((file) => file.contactScreen),
  { pageSize: 15, classes: { Person: { listType: 'Person' }, Company: { listType: 'Company' } } },
);

/** The screens for whatever describes the company. */
export const organisationApps: readonly EntityApp[] = [
  contactApp,
  entityApp('Category', () => import('../categories').then((file) => file.categoryScreen)),
  entityApp('Location', () => import('../locations').then((file) => file.locationScreen)),
  entityApp('Tenant', () => import('../tenants').then((file) => file.tenantScreen)),
];
