import { inject } from '@angular/core';
import { activeCallsApp, callCardsApp, callDropApp, guestApp } from '#features/call-screens/contract/apps';
import { showCallCards } from '#features/call-screens/show-call-cards';
import { callCenterApps, callCenterDashboardApp } from '#features/callcenter/contract/apps';
import { CcConfigService, CcHelperService } from '#features/callcenter/contract/configs';
import {
  addBuddyApp,
  groupEditorApp,
  newGroupApp,
  presenceListApp,
  presenceMenuApp,
} from '#features/people/contract/apps';
import { dialCardApp } from '#features/people/contract/dial-card';
import { screenChoiceApp } from '#features/webrtc/contract/screen-choice';
import type { AppWindow } from '#foundation/contract/windows';
import { WindowManagementService } from '#host/contract/windows';
import { RightsService } from '#ui/frame/contract/rights';
import { sizeForFingers } from '#ui/frame/shared/density';
import { dropdownApp } from '#ui/frame/shared/dropdown';
import { isGuest } from '../contract/guest';
import { openSamples, wantedSamples } from './dev-samples';
import { openMainWindow } from './main-window';
import { openPrintPage, printsPage } from './print';
import { openSmallWindow, pageColors } from './small-windows';
import { leadBack } from './way-back';

const browser = () => {
  if (isGuest()) {
    leadBack();
    sizeForFingers();
    return openSmallWindow({ areas: ['Center', 'Popup'], main: guestApp });
  }
  if (wantedSamples) return openSamples(wantedSamples);
  return printsPage ? openPrintPage() : openMainWindow();
};

/** Whoever was logged in before may have left the window open. */
function closeWithoutCallCenter(): void {
  const { callCenterDashboardAccessAllowed: allowed } = inject(CcHelperService);
  const windows = inject(WindowManagementService);
  const look = () => allowed.value || windows.closeWindow();
  // The dashboards that others share decide for most people.
  if (inject(RightsService).hasRight('AccessVoipQueues')) inject(CcConfigService).configs.once(look);
  else look();
}

/** Sets up the layout of each kind of window; runs where `inject` works. */
export const windowLayouts: { readonly [W in AppWindow]?: () => Promise<void> } = {
  Browser: browser,
  Tq: browser,
  Call: () =>
    openSmallWindow({
      areas: ['Center', 'Popup'],
      main: activeCallsApp,
      opens: [callDropApp, dialCardApp, dropdownApp, screenChoiceApp].map((type) => [type, 'Popup']),
      opensEntities: true,
    }),
  Presence: () =>
    openSmallWindow({
      areas: ['Center', 'LeftBar', 'Popup'],
      main: presenceListApp,
      opens: [presenceMenuApp, groupEditorApp, newGroupApp, addBuddyApp, dialCardApp, dropdownApp].map(
        (type) => [type, 'Popup'],
      ),
      opensEntities: true,
      colors: pageColors,
    }),
  CcDashboard: async () => {
    closeWithoutCallCenter();
    await openSmallWindow({
      areas: ['Center', 'Popup'],
      main: callCenterDashboardApp,
      opens: [...callCenterApps.slice(1), dropdownApp, dialCardApp].map((type) => [type, 'Popup']),
      opensEntities: true,
      colors: pageColors,
    });
  },
  Notification: () => {
    const opened = openSmallWindow({
      areas: ['PopupImportant'],
      opens: [[callCardsApp, 'PopupImportant']],
    });
    showCallCards();
    return opened;
  },
};
