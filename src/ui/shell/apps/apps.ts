import type { AppType } from '../contract/layout';

export const welcomeApp: AppType = {
  name: 'WelcomeScreen',
  load: () => import('./welcome/welcome.component').then((file) => file.WelcomeComponent),
};

export const shellApps: readonly AppType[] = [welcomeApp];
