import type { ChangeScope } from '#api/messages/client-updates';
import type { AppType } from '#ui/frame/contract/layout';
import type { WhatsNewFeature } from './whats-new/features';

export const navigationApp: AppType = {
  name: 'NavigationComponent',
  load: () => import('./menu/navigation.component').then((file) => file.NavigationComponent),
};

export const logoutApp: AppType = {
  name: 'LogoutComponent',
  load: () => import('./logout/logout.component').then((file) => file.LogoutComponent),
};

export interface ChangeLogAppSettings {
  /** All, while nothing is chosen. */
  readonly filterScope?: readonly ChangeScope[];
  /** Only what this version has. */
  readonly filterClientVersion?: string;
}

export const changeLogApp: AppType<ChangeLogAppSettings> = {
  name: 'ChangeLogApp',
  load: () => import('./change-log/change-log-app.component').then((file) => file.ChangeLogAppComponent),
  createSettings: () => ({}),
};

export interface WhatsNewSettings {
  readonly newFeatures: readonly WhatsNewFeature[];
  readonly olderFeatures: readonly WhatsNewFeature[];
}

export const whatsNewApp: AppType<WhatsNewSettings> = {
  name: 'WhatsNew',
  load: () => import('./whats-new/whats-new.component').then((file) => file.WhatsNewComponent),
};

export const navigationApps: readonly AppType[] = [navigationApp, logoutApp, changeLogApp, whatsNewApp];
