import { computed, Injectable, Injector, inject } from '@angular/core';
import { LoginService } from '#api/contract/login';
import edition from '#assets/branding/edition.json';
import { CcHelperService } from '#features/callcenter/contract/configs';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { ErrorReportService } from '#features/diagnostics/contract/error-report';
import { TourService } from '#features/tour/contract/tour';
import { EmbeddedInfo, environment } from '#foundation/contract/client';
import { IdGenerator } from '#foundation/contract/formats';
import { getLogger } from '#foundation/contract/logging';
import { type Language, TranslateService } from '#foundation/contract/texts';
import { DesktopShellFlags, MobileNativeHelper } from '#foundation/platform/shell';
import { LocalAddressbookService } from '#host/contract/local-addressbook-service';
import { WindowManagementService } from '#host/contract/windows';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { LayoutManager } from '#ui/frame/contract/layout';
import { type NavigationEntry, NavigationService } from '#ui/frame/contract/navigation';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { offeredEntries } from './tree/planned-entry';
import { plannedTree } from './tree/planned-tree';
import { WhatsNewService } from './whats-new/whats-new';

const log = getLogger('NavigationService');

@Injectable()
export class NavigationServiceImpl extends NavigationService {
  private readonly layout = inject(LayoutManager);
  private readonly registry = inject(TypeRegistryService);
  private readonly features = inject(AccessCheckerService);
  private readonly whatsNew = inject(WhatsNewService);
  private readonly texts = inject(TranslateService);
  private readonly injector = inject(Injector);
  private readonly windows = inject(WindowManagementService, { optional: true });

  private readonly errorReports = inject(ErrorReportService, { optional: true });

  private readonly localAddressbooks = inject(LocalAddressbookService, { optional: true });

  private readonly login = inject(LoginService);
  private readonly rights = dataEventToSignal(inject(RightsService).onRights);
  private readonly featuresKnown = dataEventToSignal(this.features.onReady);
  private readonly user = dataEventToSignal(this.login.user);
  private readonly callDevices = dataEventToSignal(
    inject(CallControlSettingsService).availableCallDeviceSettings,
  );

  private readonly callCenter = inject(CcHelperService, { optional: true });
  private readonly dashboards =
    this.callCenter && dataEventToSignal(this.callCenter.callCenterDashboardAccessAllowed);

  /** Only the desktop application has any. */
  private readonly addressbooks =
    this.localAddressbooks &&
    dataEventToSignal(this.localAddressbooks.availableAddressbooks, { initialValue: [] });

  readonly hasChatUser = computed(() => !!this.user()?.userChatId);
  readonly hasCallDevice = computed(() => !!this.callDevices()?.deviceTypes.length);

  readonly tree = computed(() => {
    this.featuresKnown();
    const rights = this.rights();
    return offeredEntries(
      {
        hasRight: (right) => !!rights?.has(right),
        isEnabled: (feature) => this.features.isEnabled(feature),
        hasMinApiVersion: (version) => this.features.hasMinApiVersion(version),
        getAppType: (name) => this.registry.getAppType(name),
        hasChatUser: this.hasChatUser(),
        hasCallDevice: this.hasCallDevice(),
        hasDashboard: !!this.dashboards?.(),
        desktop: DesktopShellFlags.desktopHost,
        hasLocalAddressbooks: !!this.addressbooks?.().length,
        embedded: EmbeddedInfo.embedded,
        development: !environment.production,
        experimental: environment.experimentalFeatures,
        ownServer: !!this.login.baseUrl?.includes(edition.makerHost),
        whatsNew: this.whatsNew.createSettings(),
        privacyPolicyUrl: MobileNativeHelper.mobileNative
          ? privacyPolicyUrl(this.texts.usedLanguage)
          : undefined,
        showPresenceWindow: () =>
          log.reason('Show the presence window', this.windows?.showPresenceWindow())(),
        reportError: () =>
          void this.errorReports?.openErrorReportPage((reason) =>
            this.injector.get(NotificationService).publishError(reason, { key: 'app.errorReport.failed' }),
          ),
        startTour: () => log.reason('Start the tour', this.injector.get(TourService).start())(),
      },
      plannedTree,
    );
  });

  async openEntry({ id, clickHandler, app }: NavigationEntry): Promise<void> {
    if (clickHandler || !app) {
      clickHandler?.();
      return;
    }
    const { area = 'Center', type, singletonEntry } = app;
    const appId = singletonEntry ? id : `${id}-${IdGenerator.createId()}`;
    await this.layout.openOrFocus(area, appId, type, app.settings);
  }
}

/** In the other language rather than not at all. */
function privacyPolicyUrl(language: Language): string {
  const { de, en } = edition.privacyPolicyUrl;
  return language === 'de' ? de || en : en || de;
}
