import type { AppWindow } from '../../../foundation/contract/windows';
import { activeCallsApp, callCardsApp, callDropApp, callPanelApp } from '../../call-screens/contract/apps';
import { showCallCards } from '../../call-screens/show-call-cards';
import { callCenterApps, callCenterDashboardApp } from '../../callcenter/contract/apps';
import { notificationViewerApp } from '../../notifications/area/viewer-app';
import {
  addBuddyApp,
  groupEditorApp,
  newGroupApp,
  presenceListApp,
  presenceMenuApp,
} from '../../people/contract/apps';
import { dialCardApp } from '../../people/contract/dial-card';
import { screenChoiceApp } from '../../webrtc/contract/screen-choice';
import { dropdownApp } from '../shared/dropdown';
import { openSamples, wantedSamples } from './dev-samples';
import { openMainWindow } from './main-window';
import { openPrintPage, printsPage } from './print';
import { openSmallWindow, pageColors } from './small-windows';

const browser = () => {
  if (wantedSamples) return openSamples(wantedSamples);
  return printsPage ? openPrintPage() : openMainWindow();
};

/** Sets up the layout of each kind of window; runs where `inject` works. */
export const windowLayouts: { readonly [W in AppWindow]?: () => Promise<void> } = {
  Browser: browser,
  Tq: browser,
  Call: () =>
    openSmallWindow({
      areas: ['Center', 'Popup'],
      main: activeCallsApp,
      opens: [callPanelApp, callDropApp, dialCardApp, screenChoiceApp].map((type) => [type, 'Popup']),
    }),
  Presence: () =>
    openSmallWindow({
      areas: ['Center', 'LeftBar', 'Popup'],
      main: presenceListApp,
      opens: [presenceMenuApp, groupEditorApp, newGroupApp, addBuddyApp, dialCardApp, dropdownApp].map(
        (type) => [type, 'Popup'],
      ),
      colors: pageColors,
    }),
  CcDashboard: () =>
    openSmallWindow({
      areas: ['Center', 'Popup'],
      main: callCenterDashboardApp,
      opens: [...callCenterApps.slice(1), dropdownApp, dialCardApp].map((type) => [type, 'Popup']),
      colors: pageColors,
    }),
  Notification: () => {
    const opened = openSmallWindow({
      areas: ['PopupImportant', 'Popup'],
      opens: [
        [callCardsApp, 'PopupImportant'],
        [notificationViewerApp, 'Popup'],
      ],
    });
    showCallCards();
    return opened;
  },
};
