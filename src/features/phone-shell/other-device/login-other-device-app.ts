import type { AppType } from '#ui/frame/contract/layout';

export interface LoginOtherDeviceSettings {
  /** Under this name the other device waits at the server. */
  readonly loginUuid: string;
}

export const loginOtherDeviceApp: AppType<LoginOtherDeviceSettings> = {
  name: 'LoginOtherDevice',
  load: () => import('./login-other-device.component').then((file) => file.LoginOtherDeviceComponent),
};
