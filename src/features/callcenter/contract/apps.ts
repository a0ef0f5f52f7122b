import { type EntityApp, entityApp } from '#ui/forms/contract/entity-screen';
import type { AppType } from '#ui/frame/contract/layout';
import type { CallCenterConfigurationComponent } from '../configuration/configuration.component';

export interface CallCenterDashboardSettings {
  /** The one that was shown last, unless given. */
  readonly selectedConfigId?: number;
}

export const callCenterDashboardApp: AppType<CallCenterDashboardSettings> = {
  name: 'CallCenterDashboard',
  load: () => import('../dashboard/dashboard.component').then((file) => file.CallCenterDashboardComponent),
  createSettings: () => ({}),
};

export interface CallCenterConfigurationAppSettings {
  /** Absent for a new dashboard. */
  readonly configId?: number;
}

export const callCenterConfigurationApp: AppType<
  CallCenterConfigurationAppSettings,
  CallCenterConfigurationComponent
> = {
  name: 'CallCenterConfiguration',
  load: () =>
    import('../configuration/configuration.component').then((file) => file.CallCenterConfigurationComponent),
  createSettings: () => ({}),
};

export interface TeamSelectionPopupSettings {
  readonly personId: number;
}

export const teamSelectionPopupApp: AppType<TeamSelectionPopupSettings> = {
  name: 'TeamSelectionPopupComponent',
  load: () => import('../items/team-selection.component').then((file) => file.TeamSelectionPopupComponent),
};

export const callCenterApps = [
  callCenterDashboardApp,
  callCenterConfigurationApp,
  teamSelectionPopupApp,
] as readonly AppType[];

export const liveCallStatsApp: EntityApp = entityApp('LiveCallStats', () =>
  import('../live-stats/live-call-stats').then((file) => file.liveCallStatsScreen),
);
