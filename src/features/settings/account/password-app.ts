import type { AppType } from '#ui/frame/contract/layout';

export const passwordApp: AppType = {
  name: 'PasswordChange',
  load: () => import('./password-change.component').then((file) => file.PasswordChangeComponent),
};
