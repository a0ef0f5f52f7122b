import { SettableDataEventDispatcher } from '#foundation/contract/events';
import { type OsNotificationMode, osNotificationModes } from '../contract/os-integration';
import type { NotificationWindow } from '../windows/notification-window';
import type { WindowPosition } from '../windows/placement';

const positions: Readonly<Record<string, WindowPosition>> = {
  TopRight: 'TopRight',
  TopLeft: 'TopLeft',
  TopCenter: 'TopCentered',
  BottomRight: 'BottomRight',
  BottomLeft: 'BottomLeft',
};

/** Puts the notification window where the user wants it, or takes it away. */
export const onNewOsNotificationMode = (window: NotificationWindow) =>
  new SettableDataEventDispatcher<OsNotificationMode>(async (mode) => {
    if (!osNotificationModes.includes(mode)) throw new Error('unknown mode');
    const [, screen, place = ''] = /^NotificationWindow(Main|Secondary)Screen(.+)$/.exec(mode) ?? [];
    if (screen) {
      window.setNotificationWindow(screen === 'Main' ? 'Primary' : 'Secondary', positions[place]!, true);
    } else window.forceCloseNotificationWindow();
    return mode;
  });

export const availableModes = (screenCount: number): readonly OsNotificationMode[] =>
  osNotificationModes.filter((mode) => screenCount > 1 || !mode.includes('SecondaryScreen'));
