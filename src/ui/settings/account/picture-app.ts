import type { AppType } from '../../shell/contract/layout';

export const profilePictureApp: AppType = {
  name: 'ProfilePicture',
  load: () => import('./picture.component').then((file) => file.ProfilePictureComponent),
};
