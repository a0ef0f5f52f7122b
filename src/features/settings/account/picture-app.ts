import type { AppType } from '#ui/frame/contract/layout';

export const profilePictureApp: AppType = {
  name: 'ProfilePicture',
  load: () => import('./profile-picture-editor.component').then((file) => file.ProfilePictureEditorComponent),
};
