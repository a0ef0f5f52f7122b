import {
  type EnvironmentProviders,
  inject,
  type Provider,
  provideEnvironmentInitializer,
} from '@angular/core';
import { ApiClientServiceImpl } from '#api/client/api-client-service';
import { ApiClientService } from '#api/contract/api-client';
import type { ApiConnectionFactory } from '#api/contract/connection';
import { LoginService, ThirdPartyLoginService } from '#api/contract/login';
import { type KnownServers, LoginServiceImpl } from '#api/login/login-service';
import { ApiConnectionHostService } from '#api/shared/connection-host';
import { type SharedConnection, sharedConnectionDescription } from '#api/shared/shared-connection';
import { SharedConnectionFactory } from '#api/shared/shared-connection-factory';
import { ApiConnectionFactoryImpl } from '#api/transport/connection-factory';
import edition from '#assets/branding/edition.json';
import { startTexts } from '#assets/i18n/texts';
import { CustomBrandingService } from '#features/login/branding/branding-service';
import { ThirdPartyLoginServiceImpl } from '#features/login/third-party/third-party-login';
import {
  NotificationList,
  NotificationListImpl,
  notificationListDescription,
} from '#features/notifications/notification-list';
import { NotificationServiceImpl } from '#features/notifications/notification-service';
import { systemClock } from '#foundation/clock';
import { environment } from '#foundation/contract/client';
import { DataEventDispatcher, type IDataEvent } from '#foundation/contract/events';
import { IpcWrapper } from '#foundation/contract/ipc';
import { getLogger } from '#foundation/contract/logging';
import { createIpcClient } from '#foundation/contract/messaging';
import { StorageService } from '#foundation/contract/storage';
import {
  LoadedTranslateService,
  languageOfSystem,
  TranslateService,
  TranslationScope,
} from '#foundation/contract/texts';
import { type AppWindow, WindowHelper } from '#foundation/contract/windows';
import { IdGenerator } from '#foundation/format/ids';
import { createWindowBridge } from '#foundation/messaging/window-bridge';
import { DesktopShellFlags, MobileNativeHelper } from '#foundation/platform/shell';
import { MemoryStorage, storageOf } from '#foundation/storage/page';
import { PageStorageService } from '#foundation/storage/property-store';
import { HostProcessService, hostProcessDescription } from '#host/contract/host-process';
import { WindowManagementService, windowManagementDescription } from '#host/contract/windows';
import { AppSettingsService } from '#ui/frame/contract/app-settings';
import { exchangedTexts } from '#ui/frame/contract/language';
import { NotificationService } from '#ui/frame/contract/notifications';
import { ZoomService } from '#ui/frame/contract/zoom';
import { type PlacementTable, place, startSeats } from '../contract/placement';
import { WindowTitleService } from '../contract/window-title';
import { AppSettingsServiceImpl } from './app-settings';
import { connectionSettings } from './connection-settings';
import { placeServices } from './place-services';
import { openProviderPage } from './provider-page';
import { startUp } from './start-up';
import { ZoomServiceImpl } from './zoom';

const log = getLogger('StartServices');

const { customScheme, customSchemes, fixNativeUrls, mobileNative, nativeIos } = MobileNativeHelper;
const { desktopHost } = DesktopShellFlags;

const settings = connectionSettings();
/** Tabs share their login, and each of them is a phone of its own. */
const clientUuid = DesktopShellFlags.clientUuid ?? MobileNativeHelper.clientUuid ?? IdGenerator.createUuid();
/** Reaches the server from this window alone. */
const ownConnection = new ApiConnectionFactoryImpl(clientUuid, desktopHost);

function connectionOfWindow(): ApiConnectionFactory {
  const ipc = inject(IpcWrapper, { optional: true });
  const shared = inject(ApiConnectionHostService, { optional: true });
  return shared ?? (ipc ? new SharedConnectionFactory(ipc) : ownConnection);
}

/** What a window needs before anybody is logged in; each of these counts towards the first page. */
export const startTable: PlacementTable = [
  place({
    key: HostProcessService,
    seats: startSeats.host,
    description: hostProcessDescription,
  }),
  place({
    key: WindowManagementService,
    seats: startSeats.windowManagement,
    description: windowManagementDescription,
  }),
  place({ key: StorageService, seats: startSeats.storage, create: () => new PageStorageService() }),
  place({
    key: TranslateService,
    seats: startSeats.texts,
    create: () =>
      new LoadedTranslateService({
        files: startTexts,
        defaultLanguage: languageOfSystem(navigator.language),
        storage: inject(StorageService),
        replacements: new Map([['{{product}}', edition.name]]),
        suffixes: [`.${TranslationScope.translationScope}`],
        dev: !environment.production,
        // The others are reloaded, but the connection must not be interrupted.
        switchAfterInit: WindowHelper.inWindow('Api'),
      }),
  }),
  place<SharedConnection>({
    key: ApiConnectionHostService,
    seats: startSeats.sharedConnection,
    description: sharedConnectionDescription,
    create: () => new ApiConnectionHostService(inject(IpcWrapper).myWindowId, ownConnection),
  }),
  place({
    key: ApiClientService,
    seats: startSeats.apiClient,
    create: () => new ApiClientServiceImpl(connectionOfWindow(), settings),
  }),
  place({
    key: ThirdPartyLoginService,
    seats: startSeats.thirdPartyLogin,
    create: () =>
      new ThirdPartyLoginServiceImpl(openProviderPage(inject(WindowManagementService, { optional: true }))),
  }),
  place({
    key: LoginService,
    seats: startSeats.login,
    create: () =>
      new LoginServiceImpl(inject(ApiClientService), {
        settings,
        ownConnection,
        storage: inject(StorageService),
        thirdParty: inject(ThirdPartyLoginService),
        native: {
          desktopHost,
          customSchemes: nativeIos ? { plain: customScheme, secure: customSchemes } : undefined,
        },
        // In a browser a link may lead to another server.
        baseUrlProperty: { name: 'apiBaseUrl', storageType: desktopHost || mobileNative ? 'Local' : 'Hash' },
        defaultBaseUrl: desktopHost || mobileNative ? presetServer() : location.origin,
        knownServers: desktopHost || mobileNative ? undefined : serversOfBrowser(),
        appUrlScheme: edition.id,
      }),
  }),
  place({
    key: CustomBrandingService,
    seats: startSeats.branding,
    create: createBrandingService,
  }),
  place({
    key: AppSettingsService,
    seats: startSeats.appSettings,
    create: () => new AppSettingsServiceImpl(inject(StorageService)),
  }),
  place({
    key: ZoomService,
    seats: startSeats.zoom,
    create: () => new ZoomServiceImpl(inject(StorageService), globalThis.hostApi?.pageZoom),
  }),
  place({
    key: WindowTitleService,
    seats: startSeats.windowTitle,
    create: () =>
      new WindowTitleService(
        inject(TranslateService),
        inject(WindowManagementService, { optional: true }) ?? undefined,
      ),
  }),
  place({
    key: NotificationList,
    seats: startSeats.notificationList,
    description: notificationListDescription,
    create: () => new NotificationListImpl(systemClock),
  }),
  place({
    key: NotificationService,
    seats: startSeats.notifications,
    create: () => {
      const windowId = inject(IpcWrapper, { optional: true })?.myWindowId ?? 0;
      return new NotificationServiceImpl(inject(NotificationList), windowId, systemClock);
    },
  }),
];

/** What is installed was started for one server. */
function presetServer(): string | undefined {
  return new URLSearchParams(location.search).get('server') ?? undefined;
}

/** Whoever has agreed to a server once is not asked again. */
function serversOfBrowser(): KnownServers {
  const storage = storageOf() ?? new MemoryStorage();
  const keyOf = (url: string) => `known-server:${url}`;
  return {
    has: (url) => storage.getItem(keyOf(url)) !== null,
    add: (url) => storage.setItem(keyOf(url), 'true'),
  };
}

/** Only what is installed knows it, and few companies have one: not worth a byte of the first page. */
function followConfiguredServer(): IDataEvent<string | undefined> {
  const address = new DataEventDispatcher<string | undefined>();
  const ipc = inject(IpcWrapper, { optional: true });
  if (!ipc && !mobileNative) return address;
  const follow = async () => {
    if (!ipc) {
      const { configuredServer } = await import('#features/phone-shell/login/first-page');
      configuredServer().on((url) => address.triggerIfChanged(url));
      return;
    }
    const { osIntegrationDescription } = await import('#host/contract/os-integration');
    const host = createIpcClient('Host', ipc, osIntegrationDescription);
    host.externalAppConfigParsed.on(({ defaultUrl }) => address.triggerIfChanged(defaultUrl));
  };
  follow().catch((error) => log.reason('Ask for the configured server', error)());
  return address;
}

function createBrandingService(): CustomBrandingService {
  const texts = inject(TranslateService) as LoadedTranslateService;
  const branding = new CustomBrandingService({
    login: inject(LoginService),
    storage: inject(StorageService),
    clock: systemClock,
    fetch: (url) => fetch(fixNativeUrls(url)),
    defaultUrl: followConfiguredServer(),
    pageOrigin: WindowHelper.inWindow('Browser') && !mobileNative ? location.origin : undefined,
  });
  branding.onCustomBranding.on(async ({ i18n = {} }) => {
    await texts.overrideTexts({ de: [i18n.de ?? {}], en: [i18n.en ?? {}] });
    exchangedTexts.update((count) => count + 1);
  });
  return branding;
}

export function startServices(window: AppWindow): (Provider | EnvironmentProviders)[] {
  const ipc = createWindowBridge();
  return [
    ipc ? { provide: IpcWrapper, useValue: ipc } : [],
    placeServices(window, startTable),
    provideEnvironmentInitializer(startUp),
  ];
}
