import { activeCallsApp as activeCallsName } from '#features/calls/contract/open-active-calls';
import type { AppType } from '#ui/frame/contract/layout';
import type { UploadSource } from '#ui/frame/contract/upload';

/** The user's calls that concern him now, all of his, or those of everybody he may see. */
export type ActiveCallFilter = 'Active' | 'Own' | 'All';

export interface ActiveCallsAppSettings {
  readonly callFilter: ActiveCallFilter;
}

export const activeCallsApp: AppType<ActiveCallsAppSettings> = {
  name: activeCallsName,
  load: () => import('../screen/active-calls-app.component').then((file) => file.ActiveCallsAppComponent),
  createSettings: () => ({ callFilter: 'Active' }),
  similar: () => true,
};

/** In place of everything else, for whoever comes with an invitation and without an account. */
export const guestApp: AppType = {
  name: 'Guest',
  load: () => import('../guest/guest-app.component').then((file) => file.GuestAppComponent),
};

export interface CallDropPopupSettings {
  readonly sourceCallId: string;
  /** Any call of a conference stands for all of it. */
  readonly targetCallId: string;
}

export const callDropApp: AppType<CallDropPopupSettings> = {
  name: 'CallDropPopupComponent',
  load: () => import('../panels/call-drop.component').then((file) => file.CallDropPopupComponent),
};

export const quickDialApp: AppType = {
  name: 'QuickDialApp',
  load: () => import('../quick-dial/quickdial-app.component').then((file) => file.QuickdialAppComponent),
};

export interface ShareSettings {
  readonly text: string;
  readonly files?: readonly UploadSource[];
}

export const shareApp: AppType<ShareSettings> = {
  name: 'ShareAppComponent',
  load: () => import('../share/share-app.component').then((file) => file.ShareAppComponent),
  createSettings: () => ({ text: '' }),
};

export const notificationAreaApp: AppType = {
  name: 'NotificationAreaComponent',
  load: () => import('../cards/notification-area.component').then((file) => file.NotificationAreaComponent),
};

export const callCardsApp: AppType = {
  name: 'CallCards',
  load: () => import('../cards/call-cards.component').then((file) => file.CallCardsComponent),
};

export const runningCallApp: AppType = {
  name: 'RunningCall',
  load: () => import('../cards/running-call.component').then((file) => file.RunningCallComponent),
};
