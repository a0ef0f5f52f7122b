/*
 * Creates the services through which a window receives requests to open apps, and those that pass
 * such requests on. The URL opener, the main window and the receiver work on the LayoutManager,
 * and the opener and the receiver also look up app types in the registry. The call keys sit beside
 * them and act on call control instead.
 */
import { inject } from '@angular/core';
import { LoginService } from '../../../api/contract/login';
import { CallKeysService, callKeysDescription } from '../../../host/contract/call-keys';
import { MainWindowService, mainWindowDescription } from '../../../host/contract/main-window';
import { CallControlService } from '../../calls/contract/calls';
import { LayoutManager } from '../contract/layout';
import { OpenAppInWindowService } from '../contract/other-windows';
import { type PlacementTable, place, sessionSeats } from '../contract/placement';
import { TypeRegistryService } from '../contract/type-registry';
import { AppFromUrlOpenerService } from '../contract/url-apps';
import { CallKeysServiceImpl } from '../root/call-keys';
import { MainWindowServiceImpl } from '../windows/main-window-service';
import {
  AppReceiver,
  AppReceiverImpl,
  appReceiverDescription,
  OpenAppInWindowServiceImpl,
} from '../windows/open-app-in-window';
import { AppFromUrlOpenerServiceImpl } from './url-apps';

/** How apps get opened from outside of their window. */
export const windowTable: PlacementTable = [
  place({
    key: AppFromUrlOpenerService,
    seats: sessionSeats.urlApps,
    // The list of origins is a function, so a base URL that is set after the creation still
    // counts.
    create: () => {
      const login = inject(LoginService);
      // Gives the page's own origin and that of the server, reduced to scheme, host and port.
      // While the base URL is empty the second element is that empty value, because new URL('')
      // would throw.
      const origins = () => [location.origin, login.baseUrl && new URL(login.baseUrl).origin];
      return new AppFromUrlOpenerServiceImpl(inject(LayoutManager), inject(TypeRegistryService), origins);
    },
  }),
  place({
    key: MainWindowService,
    seats: sessionSeats.mainWindow,
    description: mainWindowDescription,
    // Shares the URL opener with the rest of the window.
    create: () => new MainWindowServiceImpl(inject(LayoutManager), inject(AppFromUrlOpenerService)),
  }),
  place({
    key: AppReceiver,
    seats: sessionSeats.appReceiver,
    description: appReceiverDescription,
    create: () => new AppReceiverImpl(inject(LayoutManager), inject(TypeRegistryService)),
  }),
  place({
    key: OpenAppInWindowService,
    seats: sessionSeats.openAppInWindow,
    // Goes through the AppReceiver token and not to the layout directly, so the placement decides
    // which receiver is reached.
    create: () => new OpenAppInWindowServiceImpl(inject(AppReceiver)),
  }),
  place({
    key: CallKeysService,
    seats: sessionSeats.callKeys,
    description: callKeysDescription,
    // Needs call control, so it can be created only where calls are available.
    create: () => new CallKeysServiceImpl(inject(CallControlService)),
  }),
];
