import type { UserRight } from '#api/messages/roles';
import { quickDialApp } from '#features/call-screens/contract/apps';
import { dialpadApp } from '#features/calls/contract/dial-pad';
import { chatInboxApp, presenceApp, roomsApp } from '#features/people/contract/apps';
import type { TimelineOpenService } from '#features/timeline/contract/open';
import type { AppType } from '#ui/frame/contract/layout';

interface PresetApp {
  readonly id: string;
  readonly type: AppType;
  readonly right?: UserRight;
}

/** An arrangement for one kind of work, there from the start. */
export interface Preset {
  /** Of a text in the translation files. */
  readonly label: string;
  readonly iconCssClass: string;
  /** Those that exist here stand left; without any of them, the arrangement makes no sense. */
  readonly leftBarApps: readonly PresetApp[];
  /** Of the other side bar, only the notifications stay. */
  readonly clearsRightBar?: boolean;
  readonly openCenter: (timelines: TimelineOpenService) => Promise<unknown>;
}

const rooms: PresetApp = { id: 'app.rooms', type: roomsApp, right: 'ReadOwnChatRooms' };

export const chatPreset: Preset = {
  label: 'sidebar.chat',
  iconCssClass: 'icon-chat',
  leftBarApps: [{ id: 'app.inbox', type: chatInboxApp }, rooms],
  openCenter: (timelines) => timelines.openMyChatTimeline(),
};

export const presets: readonly Preset[] = [
  {
    label: 'sidebar.phone',
    iconCssClass: 'icon-phone',
    leftBarApps: [
      { id: 'app.dialpad', type: dialpadApp },
      { id: 'app.quickDial', type: quickDialApp },
    ],
    clearsRightBar: true,
    openCenter: (timelines) => timelines.openMyCallsTimeline(),
  },
  chatPreset,
  {
    label: 'sidebar.timeline',
    iconCssClass: 'icon-clock',
    leftBarApps: [{ id: 'app.presence', type: presenceApp }, rooms],
    openCenter: (timelines) => timelines.openMyTimeline(),
  },
];
