import { inject } from '@angular/core';
import { CallCenterConfigClientService, VoipCallClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { CcConfigService, CcHelperService } from '#features/callcenter/contract/configs';
import { CcHelperServiceImpl } from '#features/callcenter/model/access-service';
import { CcConfigServiceImpl } from '#features/callcenter/model/config-service';
import { RecentVoipCallStatsService } from '#features/callcenter/statistics/recent-stats';
import { CallCenterStatisticsService } from '#features/callcenter/statistics/statistics-service';
import { CallControlService } from '#features/calls/contract/calls';
import { PresenceService } from '#features/people/contract/presence';
import { systemClock } from '#foundation/clock';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { RightsService } from '#ui/frame/contract/rights';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { type PlacementTable, place, sessionSeats } from '../contract/placement';

export const callCenterTable: PlacementTable = [
  place({
    key: CcConfigService,
    seats: sessionSeats.callCenter,
    create: () =>
      new CcConfigServiceImpl(
        new CallCenterConfigClientService(inject(ApiClientService)),
        inject(SettingsStoreService),
      ),
  }),
  place({
    key: CcHelperService,
    seats: sessionSeats.callCenter,
    create: () => new CcHelperServiceImpl(inject(RightsService), inject(CcConfigService)),
  }),
  place({
    key: CallCenterStatisticsService,
    seats: sessionSeats.callCenter,
    create: () =>
      new CallCenterStatisticsService({
        recent: new RecentVoipCallStatsService(
          new VoipCallClientService(inject(ApiClientService)),
          systemClock,
        ),
        presence: inject(PresenceService),
        calls: inject(CallControlService),
        features: inject(AccessCheckerService),
      }),
  }),
];
