import { DestroyRef, inject, untracked } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { CallInitiationHelper } from '#features/calls/contract/call-initiation';
import { CallControlService } from '#features/calls/contract/calls';
import { dialCardApp } from '#features/people/contract/dial-card';
import { osIntegrationSettings } from '#features/settings/contract/os-integration-settings';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { VoipSettingsUpdateService } from '#features/settings/contract/voip-settings-update';
import { CallKeysService, callKeysDescription } from '#host/contract/call-keys';
import { MainWindowService, mainWindowDescription } from '#host/contract/main-window';
import { LayoutManager } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { AppFromUrlOpenerService } from '#ui/frame/contract/url-apps';
import { isOurs } from '#ui/frame/shared/web-page';
import { OpenAppInWindowService } from '../contract/other-windows';
import { type PlacementTable, place, sessionSeats } from '../contract/placement';
import { rightsFor } from '../navigation/tree/planned-tree';
import { CallKeysServiceImpl } from '../root/call-keys';
import { inCanonicalForm, setActiveRouteFromNumber } from '../root/start-call';
import { MainWindowServiceImpl } from '../windows/main-window-service';
import {
  AppReceiver,
  AppReceiverImpl,
  appReceiverDescription,
  OpenAppInWindowServiceImpl,
} from '../windows/open-app-in-window';
import { AppFromUrlOpenerServiceImpl } from './url-apps';

function createStartCall(): (target: string, source?: string) => Promise<void> {
  const dialling = inject(CallInitiationHelper);
  const [voipSettings, updates] = [inject(VoipSettingsInfoService), inject(VoipSettingsUpdateService)];
  const [rights, layout] = [inject(RightsService), inject(LayoutManager)];
  const store = inject(SettingsStoreService);
  const asks = store.dataEvent(osIntegrationSettings.confirmDialout);
  const normalizes = store.dataEvent(osIntegrationSettings.normalizeDialout);
  for (const setting of [asks, normalizes]) inject(DestroyRef).onDestroy(() => setting.destroy());
  return async (given, source = '') => {
    const target = (await normalizes.awaitTriggered()) ? await inCanonicalForm(given, voipSettings) : given;
    await setActiveRouteFromNumber(source, voipSettings, updates, rights);
    if (!(await asks.awaitTriggered())) {
      dialling.call(target);
      return;
    }
    await layout.awaitFullyLoaded();
    const settings = { phoneNumber: target, options: { autoFocus: 'DialoutButton' } } as const;
    const search = untracked(() => layout.getAppRef('app.globalSearch'));
    const field = search?.elementRef.nativeElement.querySelector<HTMLElement>('.search');
    await layout.openPopup(field ?? undefined, `dp-${target}`, dialCardApp, settings);
  };
}

/** How windows are told what to do from outside. */
export const windowTable: PlacementTable = [
  place({
    key: AppFromUrlOpenerService,
    seats: sessionSeats.urlApps,
    create: () => {
      const login = inject(LoginService);
      const isHere = (url: string) => isOurs(url, login.baseUrl);
      const rights = inject(RightsService);
      const notifications = inject(NotificationService);
      const mayOpen = async (appName: string) => {
        const ways = rightsFor(appName);
        if (!ways.length) return true;
        const own = await rights.onRights.awaitDefined();
        const isAllowed = ways.some((needed) => needed.every((right) => own.has(right)));
        if (!isAllowed) notifications.publishWarn([{ key: 'generic.error.notEnoughRights' }]);
        return isAllowed;
      };
      return new AppFromUrlOpenerServiceImpl(
        inject(LayoutManager),
        inject(TypeRegistryService),
        isHere,
        mayOpen,
      );
    },
  }),
  place({
    key: MainWindowService,
    seats: sessionSeats.mainWindow,
    description: mainWindowDescription,
    create: () =>
      new MainWindowServiceImpl(inject(LayoutManager), inject(AppFromUrlOpenerService), createStartCall()),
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
    create: () => new OpenAppInWindowServiceImpl(inject(AppReceiver)),
  }),
  place({
    key: CallKeysService,
    seats: sessionSeats.callKeys,
    description: callKeysDescription,
    create: () => new CallKeysServiceImpl(inject(CallControlService)),
  }),
];
