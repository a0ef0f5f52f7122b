import type { TimelineOpenService } from '../../../timeline/contract/open';
import type { StoredApp } from './custom-layout';

/** An arrangement for one kind of work, there from the start. */
export interface Preset {
  /** Of a text in the translation files. */
  readonly label: string;
  readonly iconCssClass: string;
  /** Those that exist here stand left; without any of them, the arrangement makes no sense. */
  readonly leftBarApps: readonly StoredApp[];
  readonly openCenter: (timelines: TimelineOpenService) => Promise<unknown>;
}

const rooms: StoredApp = { id: 'app.rooms', type: 'RoomsApp' };

export const presets: readonly Preset[] = [
  {
    label: 'sidebar.phone',
    iconCssClass: 'icon-phone',
    leftBarApps: [
      { id: 'app.dialpad', type: 'Dialpad' },
      { id: 'app.quickDial', type: 'QuickDialApp' },
    ],
    openCenter: (timelines) => timelines.openMyCallsTimeline(),
  },
  {
    label: 'sidebar.chat',
    iconCssClass: 'icon-chat',
    leftBarApps: [{ id: 'app.inbox', type: 'InboxComponent' }, rooms],
    openCenter: (timelines) => timelines.openMyChatTimeline(),
  },
  {
    label: 'sidebar.timeline',
    iconCssClass: 'icon-clock',
    leftBarApps: [{ id: 'app.presence', type: 'PresenceAppComponent' }, rooms],
    openCenter: (timelines) => timelines.openMyTimeline(),
  },
];
