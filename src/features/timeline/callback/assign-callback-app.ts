import type { AppType } from '#ui/frame/contract/layout';

export interface AssignCallbackSettings {
  readonly callbackRequestId: number;
}

export const assignCallbackApp: AppType<AssignCallbackSettings> = {
  name: 'AssignCallback',
  load: () => import('./assign-callback.component').then((file) => file.AssignCallbackComponent),
};
