import { inject, type Provider } from '@angular/core';
import { systemClock } from '#foundation/clock';
import { OsIntegrationService } from '#host/contract/os-integration';
import { WindowManagementService } from '#host/contract/windows';
import { GlobalHotkeys, HotkeyService } from '#ui/frame/contract/hotkeys';
import { NavigationService } from '#ui/frame/contract/navigation';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { type PlacementTable, place, sessionSeats } from '../contract/placement';
import { HotkeyServiceImpl } from './hotkeys/hotkey-service';
import { MenuChoices } from './menu/menu-choices';
import { NavigationServiceImpl } from './navigation-service';
import { OpenAtLoginService } from './side-bars/open-at-login';
import { CustomLayoutService } from './views/custom-layouts';
import { WhatsNewService } from './whats-new/whats-new';

export const navigationTable: PlacementTable = [
  place({
    key: GlobalHotkeys,
    seats: sessionSeats.globalHotkeys,
    create: () => {
      const host = inject(OsIntegrationService);
      return {
        register: (accelerator) => host.registerHotkey(accelerator),
        unregister: (accelerator) => host.unregisterHotkey(accelerator),
        onPressed: host.onHotkey,
      };
    },
  }),
  place({
    key: HotkeyService,
    seats: sessionSeats.hotkeys,
    create: () =>
      new HotkeyServiceImpl({
        clock: systemClock,
        store: inject(SettingsStoreService),
        windows: inject(WindowManagementService, { optional: true }) ?? undefined,
        global: inject(GlobalHotkeys, { optional: true }) ?? undefined,
      }),
  }),
];

/** What the menu needs beside `frameServices`. */
export const navigationServices: Provider[] = [
  { provide: NavigationService, useClass: NavigationServiceImpl },
  CustomLayoutService,
  MenuChoices,
  OpenAtLoginService,
  WhatsNewService,
];
