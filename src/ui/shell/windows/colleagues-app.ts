/*
 * Names the colleagues app and imports its component on demand.
 */
import type { AppType } from '../contract/layout';

export const colleaguesApp: AppType = {
  name: 'Colleagues',
  load: () => import('./colleagues.component').then((file) => file.ColleaguesComponent),
};
