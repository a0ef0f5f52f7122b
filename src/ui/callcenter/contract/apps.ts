import type { AppType } from '../../shell/contract/layout';

export interface CallCenterDashboardSettings {
  /** The one that was shown last, unless given. */
  readonly selectedConfigId?: number;
}

export const callCenterDashboardApp: AppType<CallCenterDashboardSettings> = {
  name: 'CallCenterDashboard',
  load: () => import('../dashboard/dashboard.component').then((file) => file.CallCenterDashboardComponent),
  createSettings: () => ({}),
};

export const callCenterApps: readonly AppType[] = [callCenterDashboardApp];
