import { entityApp } from '../../forms/contract/entity-screen';

/** The screens for whatever describes the company. */
export const organisationApps = [
  entityApp('Category', () => import('../categories').then((file) => file.categoryScreen)),
];
