import { DestroyRef, Injector, inject } from '@angular/core';
import {
  ContactClientService,
  DeviceClientService,
  RouteClientService,
  RouteRowClientService,
} from '#api/clients/entities';
import {
  CallClientService,
  PresenceClientService,
  RouteBuddyListClientService,
} from '#api/clients/functions';
import { ApiClientService } from '#api/contract/api-client';
import { LoginService } from '#api/contract/login';
import { localContactSource } from '#features/addressbooks/contract/search';
import { ChatService } from '#features/chat/contract/chat';
import { RoomService } from '#features/chat/contract/rooms';
import { DocumentationService } from '#features/documentation/contract/documentation-service';
import { documentationSource } from '#features/documentation/contract/search';
import { AvatarInfoServiceImpl } from '#features/people/avatars/avatar-info-service';
import { VcardServiceImpl } from '#features/people/cards/vcard-service';
import { AvatarInfoService, shortNameForCompanyEntityDisplay } from '#features/people/contract/avatar-info';
import { groupNameOf } from '#features/people/contract/groups';
import { PresenceService } from '#features/people/contract/presence';
import { RecentChatsService } from '#features/people/contract/recents';
import { GlobalSearchService, type SearchProvider } from '#features/people/contract/search';
import { VcardService } from '#features/people/contract/vcards';
import { EntityDisplayServiceImpl } from '#features/people/displays/entity-displays';
import { shareDisplays } from '#features/people/displays/share-displays';
import { createPhoneStatuses } from '#features/people/presence/phone-status';
import { PresenceServiceImpl } from '#features/people/presence/presence-service';
import { RouteBuddies } from '#features/people/presence/route-buddies';
import { RecentChatsServiceImpl } from '#features/people/recents/recent-chats-service';
import { GlobalSearchServiceImpl } from '#features/people/search/global-search-service';
import { createProvider } from '#features/people/search/providers';
import {
  buddySource,
  contactSource,
  navigationSource,
  redialSource,
  roomSource,
  routeSource,
} from '#features/people/search/sources';
import { LocalCacheService } from '#features/people/shared/local-cache-service';
import { createBridge } from '#features/phone-shell/bridge/bridges';
import {
  entityDisplayBridgeDescription,
  NativeEntityDisplayService,
} from '#features/phone-shell/services/native-displays';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { systemClock } from '#foundation/clock';
import { IpcWrapper } from '#foundation/contract/ipc';
import { BrowserStorageService } from '#foundation/contract/storage';
import { TranslateService } from '#foundation/contract/texts';
import { WindowHelper } from '#foundation/contract/windows';
import { MobileNativeHelper } from '#foundation/platform/shell';
import { LocalAddressbookService } from '#host/contract/local-addressbook-service';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { NavigationService } from '#ui/frame/contract/navigation';
import { RightsService } from '#ui/frame/contract/rights';
import { injectSetting, type StoredSettingInfo } from '#ui/frame/contract/settings-store';
import { isGuest } from '../contract/guest';
import { type PlacementTable, place, sessionSeats } from '../contract/placement';

const favouriteGroups: StoredSettingInfo<readonly string[]> = {
  key: 'presence-favorites',
  storeLocation: 'Server',
  defaultValue: [],
  fromJson: (names) => (names as string[]).map(groupNameOf),
};

function createDisplays(): EntityDisplayService {
  const displays = new EntityDisplayServiceImpl(inject(ApiClientService));
  const ipc = inject(IpcWrapper, { optional: true });
  const ends = inject(DestroyRef);
  if (ipc) ends.onDestroy(shareDisplays(displays, ipc, WindowHelper.inWindow('Api')));
  if (MobileNativeHelper.mobileNative) {
    const bridge = createBridge(entityDisplayBridgeDescription);
    const shared = new NativeEntityDisplayService(displays, bridge, systemClock);
    ends.onDestroy(() => shared.destroy());
  }
  return displays;
}

function createPresence(): PresenceService {
  const api = inject(ApiClientService);
  const login = inject(LoginService);
  const { voipSettingsInfo: voipSettings, serverClockDelta } = inject(VoipSettingsInfoService);
  const user = inject(RightsService).onUser;
  const phones = createPhoneStatuses(new PresenceClientService(api));
  const routeBuddies = new RouteBuddies(
    new RouteBuddyListClientService(api),
    () => login.user.value?.userId ?? 0,
    new LocalCacheService(inject(BrowserStorageService)),
  );
  inject(DestroyRef).onDestroy(() => {
    for (const service of [routeBuddies, ...Object.values(phones)]) service.destroy();
  });
  return new PresenceServiceImpl({
    chat: inject(ChatService),
    vcards: inject(VcardService),
    displays: inject(EntityDisplayService),
    routeBuddies,
    phones,
    routeRows: new RouteRowClientService(api),
    devices: new DeviceClientService(api),
    login,
    favourites: injectSetting(favouriteGroups),
    ownDeviceIds: () => new Set(voipSettings.value?.devices?.map(({ id }) => id)),
    sortByLastName: () => !!user.value?.settings?.sortRoutesByLastName,
    serverNow: () => systemClock.now() - (serverClockDelta.value ?? 0),
  });
}

function createSearch(): GlobalSearchService {
  const api = inject(ApiClientService);
  const [presence, displays] = [inject(PresenceService), inject(EntityDisplayService)];
  const texts = inject(TranslateService);
  const say = (key: string) => texts.getTranslation(key);
  const injector = inject(Injector);
  const providers = [
    createProvider(buddySource(presence, say)),
    createProvider(contactSource(new ContactClientService(api), say)),
    createProvider(routeSource(presence, new RouteClientService(api), displays, say)),
    createProvider(roomSource(inject(RoomService), say)),
    createProvider(redialSource(new CallClientService(api), say)),
    createProvider(navigationSource(inject(NavigationService), say)),
    createProvider(documentationSource(() => injector.get(DocumentationService), say)),
  ];
  const localContacts = inject(LocalAddressbookService, { optional: true });
  if (localContacts) {
    const user = inject(RightsService).onUser;
    const sortByLastName = () => !!user.value?.settings?.sortPersonsByLastName;
    providers.push(createProvider(localContactSource(localContacts, say, sortByLastName)) as never);
  }
  return new GlobalSearchServiceImpl(providers as SearchProvider[], inject(RightsService));
}

/** Who people are, and who can be reached. */
export const peopleTable: PlacementTable = [
  place({ key: EntityDisplayService, seats: sessionSeats.people, create: createDisplays }),
  place({
    key: VcardService,
    seats: sessionSeats.people,
    create: () =>
      new VcardServiceImpl({
        contacts: isGuest() ? undefined : new ContactClientService(inject(ApiClientService)),
        answers: inject(ApiClientService).onQueryContentFromServer,
        chat: inject(ChatService),
        displays: inject(EntityDisplayService),
        shortCompanyNames: injectSetting(shortNameForCompanyEntityDisplay),
      }),
  }),
  place({ key: PresenceService, seats: sessionSeats.people, create: createPresence }),
  place({
    key: RecentChatsService,
    seats: sessionSeats.search,
    create: () =>
      new RecentChatsServiceImpl(inject(ChatService), inject(PresenceService), inject(RoomService)),
  }),
  place({ key: GlobalSearchService, seats: sessionSeats.search, create: createSearch }),
  place({
    key: AvatarInfoService,
    seats: sessionSeats.people,
    create: () =>
      new AvatarInfoServiceImpl({
        api: inject(ApiClientService),
        chat: inject(ChatService),
        presence: inject(PresenceService),
        vcards: inject(VcardService),
        displays: inject(EntityDisplayService),
        shortCompanyNames: injectSetting(shortNameForCompanyEntityDisplay),
      }),
  }),
];
