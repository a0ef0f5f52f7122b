import { entityApp } from '../../forms/contract/entity-screen';

/** The screens for lines, devices and whatever they use. */
export const telephonyApps = [
  entityApp('NumberList', () => import('../number-lists').then((file) => file.numberListScreen)),
];
