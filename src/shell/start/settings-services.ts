import { DestroyRef, inject } from '@angular/core';
import { UserClientService } from '#api/clients/entities';
import { SettingsClientService, VoipSettingsClientService } from '#api/clients/functions';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import { newRingtoneApp } from '#features/calls/contract/settings-sections';
import { nativeService } from '#features/phone-shell/services/native-services';
import { passwordApp } from '#features/settings/account/password-app';
import { profilePictureApp } from '#features/settings/account/picture-app';
import { secondFactorApp } from '#features/settings/account/second-factor-app';
import { MainWindowSettings, SettingsInOtherWindow } from '#features/settings/app/opening';
import {
  manageRoutesPopupApp,
  quickDialEditorApp,
  registrationsApp,
  unifiedSettingsApp,
} from '#features/settings/contract/apps';
import { UnifiedSettingsService } from '#features/settings/contract/settings-app';
import { UserSettingsPersistService } from '#features/settings/contract/user-settings';
import {
  VoipSettingsInfoService,
  voipSettingsInfoDescription,
} from '#features/settings/contract/voip-settings';
import { VoipSettingsUpdateService } from '#features/settings/contract/voip-settings-update';
import {
  ServerSettings,
  ServerSettingsImpl,
  serverSettingsDescription,
} from '#features/settings/store/server-settings';
import { SettingsStoreServiceImpl } from '#features/settings/store/settings-store-service';
import { UserSettingsPersistServiceImpl } from '#features/settings/store/user-settings';
import { VoipSettingsInfoServiceImpl } from '#features/settings/telephony/voip-settings-info';
import { VoipSettingsUpdateServiceImpl } from '#features/settings/telephony/voip-settings-update';
import { systemClock } from '#foundation/clock';
import { onPageEnd } from '#foundation/contract/helpers';
import { BrowserStorageService } from '#foundation/contract/storage';
import { WindowManagementService } from '#host/contract/windows';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { LayoutManager } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { AppFromUrlOpenerService } from '#ui/frame/contract/url-apps';
import { type PlacementTable, place, sessionSeats } from '../contract/placement';

export const settingsTable: PlacementTable = [
  place({
    key: ServerSettings,
    seats: sessionSeats.serverSettings,
    description: serverSettingsDescription,
    create: () =>
      new ServerSettingsImpl(new SettingsClientService(inject(ApiClientService)), inject(LoginService)),
  }),
  place({
    key: SettingsStoreService,
    seats: sessionSeats.settingsStore,
    create: () => new SettingsStoreServiceImpl(inject(BrowserStorageService), inject(ServerSettings)),
  }),
  place({
    key: UserSettingsPersistService,
    seats: sessionSeats.userSettings,
    create: () => {
      const service = new UserSettingsPersistServiceImpl(
        new UserClientService(inject(ApiClientService)),
        inject(LoginService),
        inject(RightsService),
        systemClock,
      );
      inject(DestroyRef).onDestroy(onPageEnd.on(() => service.persist()));
      return service;
    },
  }),
  place({
    key: UnifiedSettingsService,
    seats: sessionSeats.unifiedSettings,
    create: () => {
      inject(TypeRegistryService).addAppType(
        unifiedSettingsApp,
        quickDialEditorApp,
        registrationsApp,
        manageRoutesPopupApp,
        newRingtoneApp,
        passwordApp,
        profilePictureApp,
        secondFactorApp,
      );
      return new MainWindowSettings(inject(LayoutManager), inject(AppFromUrlOpenerService));
    },
  }),
  place({
    key: UnifiedSettingsService,
    seats: sessionSeats.settingsElsewhere,
    create: () => new SettingsInOtherWindow(inject(WindowManagementService)),
  }),
  place({
    key: VoipSettingsInfoService,
    seats: sessionSeats.voipSettingsInfo,
    description: voipSettingsInfoDescription,
    native: () =>
      nativeService('voipSettingsInfoService', inject(AccessCheckerService), voipSettingsInfoDescription),
    create: () =>
      new VoipSettingsInfoServiceImpl(
        new VoipSettingsClientService(inject(ApiClientService)),
        inject(LoginService),
        systemClock,
      ),
  }),
  place({
    key: VoipSettingsUpdateService,
    seats: sessionSeats.voipSettingsUpdate,
    create: () =>
      new VoipSettingsUpdateServiceImpl(
        new VoipSettingsClientService(inject(ApiClientService)),
        inject(VoipSettingsInfoService),
        inject(LoginService),
        inject(NotificationService),
      ),
  }),
];
