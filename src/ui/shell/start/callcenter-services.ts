/*
 * Builds the call center's configuration, helper and statistics services, placed under the same
 * seats. The factories call inject(), so they have to run inside an Angular injection context. The
 * helper and the statistics are put together from contract tokens, while the API clients are plain
 * wrappers made on the spot around the shared ApiClientService.
 */
import { inject } from '@angular/core';
import { CallCenterConfigClientService, VoipCallClientService } from '../../../api/clients/entities';
import { ApiClientService } from '../../../api/contract/api-client';
import { systemClock } from '../../../foundation/clock';
import { CcConfigService, CcHelperService } from '../../callcenter/contract/configs';
import { CcHelperServiceImpl } from '../../callcenter/model/access-service';
import { CcConfigServiceImpl } from '../../callcenter/model/config-service';
import { RecentVoipCallStatsService } from '../../callcenter/statistics/recent-stats';
import { CallCenterStatisticsService } from '../../callcenter/statistics/statistics-service';
import { CallControlService } from '../../calls/contract/calls';
import { PresenceService } from '../../people/contract/presence';
import { SettingsStoreService } from '../../settings/contract/settings-store';
import { AccessCheckerService } from '../contract/access-checker';
import { type PlacementTable, place, sessionSeats } from '../contract/placement';
import { RightsService } from '../contract/rights';

export const callCenterTable: PlacementTable = [
  place({
    key: CcConfigService,
    seats: sessionSeats.callCenter,
    // SettingsStoreService comes from the settings table, so this entry works only in a window
    // where that one can be resolved too.
    create: () =>
      new CcConfigServiceImpl(
        new CallCenterConfigClientService(inject(ApiClientService)),
        inject(SettingsStoreService),
      ),
  }),
  place({
    key: CcHelperService,
    seats: sessionSeats.callCenter,
    // Takes the configuration through its token instead of building one, so helper and injector
    // share the same CcConfigService.
    create: () => new CcHelperServiceImpl(inject(RightsService), inject(CcConfigService)),
  }),
  place({
    key: CallCenterStatisticsService,
    seats: sessionSeats.callCenter,
    // The recent call statistics have no entry of their own in this table; this instance is made
    // here and handed to its owner.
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
