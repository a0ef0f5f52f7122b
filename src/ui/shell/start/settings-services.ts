import { inject } from '@angular/core';
import { SettingsClientService, VoipSettingsClientService } from '../../../api/clients/functions';
import { ApiClientService } from '../../../api/contract/api-client';
import { LoginService } from '../../../api/contract/login';
import { systemClock } from '../../../foundation/clock';
import { BrowserStorageService } from '../../../foundation/contract/storage';
import { NotificationService } from '../../notifications/contract/notifications';
import { SettingsStoreService } from '../../settings/contract/settings-store';
import { VoipSettingsInfoService, voipSettingsInfoDescription } from '../../settings/contract/voip-settings';
import { VoipSettingsUpdateService } from '../../settings/contract/voip-settings-update';
import {
  ServerSettings,
  ServerSettingsImpl,
  serverSettingsDescription,
} from '../../settings/store/server-settings';
import { SettingsStoreServiceImpl } from '../../settings/store/settings-store-service';
import { VoipSettingsInfoServiceImpl } from '../../settings/telephony/voip-settings-info';
import { VoipSettingsUpdateServiceImpl } from '../../settings/telephony/voip-settings-update';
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
    key: VoipSettingsInfoService,
    seats: sessionSeats.voipSettingsInfo,
    description: voipSettingsInfoDescription,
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
