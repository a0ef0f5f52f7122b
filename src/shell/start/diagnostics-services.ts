import { DestroyRef, Injector, inject } from '@angular/core';
import { CallClientService } from '#api/clients/functions';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import { ErrorReportService } from '#features/diagnostics/contract/error-report';
import { windowLog } from '#features/diagnostics/log/window-log';
import { ErrorReportServiceImpl } from '#features/diagnostics/report/error-report-service';
import { getVoipCallInfos, isLastKnownWebRtcCall } from '#features/diagnostics/report/recent-calls';
import { NativeIntegrationService } from '#features/phone-shell/contract/native-integration';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { TourService } from '#features/tour/contract/tour';
import { TourServiceImpl } from '#features/tour/tour-service';
import { lastKnownCalls } from '#features/webrtc/signalling/last-known-calls';
import { systemClock } from '#foundation/clock';
import { EmbeddedInfo } from '#foundation/contract/client';
import { TranslateService } from '#foundation/contract/texts';
import { MobileNativeHelper } from '#foundation/platform/shell';
import { ServerClockService } from '#foundation/server-clock';
import { WindowManagementService } from '#host/contract/windows';
import { iframePopupApp } from '#ui/forms/shared/iframe-popup';
import { LayoutManager } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { injectSetting } from '#ui/frame/contract/settings-store';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { type PlacementTable, place, sessionSeats } from '../contract/placement';

/** What helps people to find their way, and to find out what went wrong. */
export const diagnosticsTable: PlacementTable = [
  place({
    key: ErrorReportService,
    seats: sessionSeats.errorReport,
    create: () => {
      const [api, rights, texts] = [
        inject(ApiClientService),
        inject(RightsService),
        inject(TranslateService),
      ];
      const known = injectSetting(lastKnownCalls);
      const clock = new ServerClockService(inject(VoipSettingsInfoService));
      inject(DestroyRef).onDestroy(() => clock.destroy());
      const calls = new CallClientService(api);
      const injector = inject(Injector);
      const since = systemClock.now();
      return new ErrorReportServiceImpl({
        login: inject(LoginService),
        api,
        language: () => texts.usedLanguage,
        windows: inject(WindowManagementService, { optional: true }) ?? undefined,
        logLines: () => windowLog.getLines(),
        mayOfferCalls: () => rights.hasRight('SendProblemReports'),
        getVoipCallInfos: () =>
          getVoipCallInfos({
            calls,
            clock: systemClock,
            since,
            isKnown: (call) => isLastKnownWebRtcCall(call, known.value ?? [], clock.serverClockDelta),
            german: texts.usedLanguage === 'de',
          }),
        // A browser that plays a phone has no such window.
        phone: MobileNativeHelper.mobileNative ? inject(NativeIntegrationService) : undefined,
        openPage: (url) => {
          if (!EmbeddedInfo.embedded) return !!open(url);
          injector.get(TypeRegistryService).addAppType(iframePopupApp);
          void injector
            .get(LayoutManager)
            .openPopup(document.body, 'error-report', iframePopupApp, { iframeUrl: url });
          return true;
        },
      });
    },
  }),
  place({ key: TourService, seats: sessionSeats.tour, create: () => new TourServiceImpl() }),
];
