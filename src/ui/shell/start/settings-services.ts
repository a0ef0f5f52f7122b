/*
 * Sets up how settings are stored, shown and changed. The store joins browser storage with the
 * server's settings, and features read through it. User settings and telephony settings have their
 * own clients and do not pass through that store. The settings app has two entries with the same
 * key, one for windows that show it themselves and one for windows that leave it to another.
 */
import { inject } from '@angular/core';
import { UserClientService } from '../../../api/clients/entities';
import { SettingsClientService, VoipSettingsClientService } from '../../../api/clients/functions';
import { ApiClientService } from '../../../api/contract/api-client';
import { LoginService } from '../../../api/contract/login';
import { systemClock } from '../../../foundation/clock';
import { BrowserStorageService } from '../../../foundation/contract/storage';
import { WindowManagementService } from '../../../host/contract/windows';
import { newRingtoneApp } from '../../calls/contract/settings-sections';
import { NotificationService } from '../../notifications/contract/notifications';
import { nativeService } from '../../phone-shell/services/native-services';
import { passwordApp } from '../../settings/account/password-app';
import { profilePictureApp } from '../../settings/account/picture-app';
import { secondFactorApp } from '../../settings/account/second-factor-app';
import { MainWindowSettings, SettingsInOtherWindow } from '../../settings/app/opening';
import {
  manageRoutesPopupApp,
  quickDialEditorApp,
  registrationsApp,
  unifiedSettingsApp,
} from '../../settings/contract/apps';
import { UnifiedSettingsService } from '../../settings/contract/settings-app';
import { SettingsStoreService } from '../../settings/contract/settings-store';
import { UserSettingsPersistService } from '../../settings/contract/user-settings';
import { VoipSettingsInfoService, voipSettingsInfoDescription } from '../../settings/contract/voip-settings';
import { VoipSettingsUpdateService } from '../../settings/contract/voip-settings-update';
import {
  ServerSettings,
  ServerSettingsImpl,
  serverSettingsDescription,
} from '../../settings/store/server-settings';
import { SettingsStoreServiceImpl } from '../../settings/store/settings-store-service';
import { UserSettingsPersistServiceImpl } from '../../settings/store/user-settings';
import { VoipSettingsInfoServiceImpl } from '../../settings/telephony/voip-settings-info';
import { VoipSettingsUpdateServiceImpl } from '../../settings/telephony/voip-settings-update';
import { AccessCheckerService } from '../contract/access-checker';
import { LayoutManager } from '../contract/layout';
import { type PlacementTable, place, sessionSeats } from '../contract/placement';
import { RightsService } from '../contract/rights';
import { TypeRegistryService } from '../contract/type-registry';
import { AppFromUrlOpenerService } from '../contract/url-apps';

export const settingsTable: PlacementTable = [
  place({
    key: ServerSettings,
    seats: sessionSeats.serverSettings,
    description: serverSettingsDescription,
    // Has a description while the store built on it has none; the store is created from the token,
    // so it works with whatever instance the placement supplies for ServerSettings.
    create: () =>
      new ServerSettingsImpl(new SettingsClientService(inject(ApiClientService)), inject(LoginService)),
  }),
  place({
    key: SettingsStoreService,
    seats: sessionSeats.settingsStore,
    // Brings both places of storage together: a setting such as the favourite presence groups
    // names 'Server' as its location, and this service gets a back end for either side.
    create: () => new SettingsStoreServiceImpl(inject(BrowserStorageService), inject(ServerSettings)),
  }),
  place({
    key: UserSettingsPersistService,
    seats: sessionSeats.userSettings,
    // The client is made for this service alone, while login and rights are the shared instances.
    create: () =>
      new UserSettingsPersistServiceImpl(
        new UserClientService(inject(ApiClientService)),
        inject(LoginService),
        inject(RightsService),
        systemClock,
      ),
  }),
  place({
    key: UnifiedSettingsService,
    seats: sessionSeats.unifiedSettings,
    // Creating this service has a side effect: it makes the settings apps known to the type
    // registry.
    create: () => {
      // Registered before the service is returned, so whoever holds it can count on these types
      // being known. An app added to the settings belongs in this list as well. Windows that get
      // the other entry do not register them here.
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
      // Opens within this window, which is why it needs the layout and the opener for apps from
      // URLs.
      return new MainWindowSettings(inject(LayoutManager), inject(AppFromUrlOpenerService));
    },
  }),
  place({
    key: UnifiedSettingsService,
    seats: sessionSeats.settingsElsewhere,
    // The counterpart for windows without the settings app: same key, so callers need not know the
    // difference, but it has only the window management to work with. The seats of the two entries
    // must not overlap, or one window would have two candidates for one key.
    create: () => new SettingsInOtherWindow(inject(WindowManagementService)),
  }),
  place({
    key: VoipSettingsInfoService,
    seats: sessionSeats.voipSettingsInfo,
    description: voipSettingsInfoDescription,
    // A second way to get the service, beside create. It is given the access checker and the same
    // description as the entry, so both have to stay in step when the contract changes.
    native: () =>
      nativeService('voipSettingsInfoService', inject(AccessCheckerService), voipSettingsInfoDescription),
    // This variant asks the server itself, through its own client and with the login and the
    // clock.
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
    // Injects the info service by its token, so updating works with the native variant as well as
    // with the one created here. The API client wrapper is a separate object from the one the info
    // service has.
    create: () =>
      new VoipSettingsUpdateServiceImpl(
        new VoipSettingsClientService(inject(ApiClientService)),
        inject(VoipSettingsInfoService),
        inject(LoginService),
        inject(NotificationService),
      ),
  }),
];
