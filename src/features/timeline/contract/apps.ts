import type { AppType } from '#ui/frame/contract/layout';
import { ownTimelineSettings } from '../service/timeline-settings';
import { type TimelineSettings, type TimelineView, timelineApp } from './open';

export { renewTimelineSettings } from '../service/timeline-settings';

/** The user's own calls, the latest first. */
export const callHistoryApp: AppType<TimelineSettings, TimelineView> = {
  name: 'PersonalCallHistory',
  load: timelineApp.load,
  createSettings: () => ownTimelineSettings('Calls', true),
};

export interface CallErrorReportSettings {
  readonly voipCallId: number;
  /** Names the call to whoever reads the report. */
  readonly voipCallDisplay: string;
}

/** Tells the administration that something was wrong with a call. */
export const callErrorReportApp: AppType<CallErrorReportSettings> = {
  name: 'CallErrorReport',
  load: () =>
    import('../problem/call-error-report-app.component').then((file) => file.CallErrorReportAppComponent),
};

export interface TasksSettings {
  readonly jid: string;
  readonly isChatRoom: boolean;
}

/** The tasks of one conversation. */
export const tasksApp: AppType<TasksSettings> = {
  name: 'TasksApp',
  load: () => import('../tasks/tasks.component').then((file) => file.TasksAppComponent),
};

export interface SendFaxSettings {
  /** One a line. */
  readonly targetNumber?: string;
}

export const sendFaxApp: AppType<SendFaxSettings> = {
  name: 'SendFaxApp',
  load: () => import('../fax/send-fax.component').then((file) => file.SendFaxAppComponent),
  createSettings: () => ({}),
};
