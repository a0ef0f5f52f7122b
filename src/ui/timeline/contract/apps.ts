import type { AppType } from '../../shell/contract/layout';
import { ownTimelineSettings } from '../service/timeline-settings';
import { type TimelineSettings, type TimelineView, timelineApp } from './open';

/** The user's own calls, the latest first. */
export const callHistoryApp: AppType<TimelineSettings, TimelineView> = {
  name: 'PersonalCallHistory',
  load: timelineApp.load,
  createSettings: () => ownTimelineSettings('Calls', true),
};
