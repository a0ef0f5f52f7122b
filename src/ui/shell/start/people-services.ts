/*
 * Creates the services for display names, contact cards, presence, avatars, recent chats and the
 * global search. They build on each other through their tokens: displays come first, cards need
 * displays, presence needs both, and recents, search and avatars need presence. A new injection
 * against that direction would make a circle. The longer factories are functions above the table,
 * and they tie helpers made by hand to the DestroyRef, because Angular does not know of those.
 * Values that can change during a session are passed as functions or events, not as snapshots.
 */
import { DestroyRef, Injector, inject } from '@angular/core';
import {
  ContactClientService,
  DeviceClientService,
  RouteClientService,
  RouteRowClientService,
} from '../../../api/clients/entities';
import {
  CallClientService,
  PresenceClientService,
  RouteBuddyListClientService,
} from '../../../api/clients/functions';
import { ApiClientService } from '../../../api/contract/api-client';
import { LoginService } from '../../../api/contract/login';
import { systemClock } from '../../../foundation/clock';
import { IpcWrapper } from '../../../foundation/contract/ipc';
import { BrowserStorageService } from '../../../foundation/contract/storage';
import { TranslateService } from '../../../foundation/contract/texts';
import { WindowHelper } from '../../../foundation/contract/windows';
import { MobileNativeHelper } from '../../../foundation/platform/shell';
import { LocalAddressbookService } from '../../../host/contract/local-addressbook-service';
import { localContactSource } from '../../addressbooks/contract/search';
import { ChatService } from '../../chat/contract/chat';
import { RoomService } from '../../chat/contract/rooms';
import { DocumentationService } from '../../documentation/contract/documentation-service';
import { documentationSource } from '../../documentation/contract/search';
import { AvatarInfoServiceImpl } from '../../people/avatars/avatar-info-service';
import { VcardServiceImpl } from '../../people/cards/vcard-service';
import { AvatarInfoService, shortNameForCompanyEntityDisplay } from '../../people/contract/avatar-info';
import { EntityDisplayService } from '../../people/contract/entity-display';
import { PresenceService } from '../../people/contract/presence';
import { RecentChatsService } from '../../people/contract/recents';
import { GlobalSearchService, type SearchProvider } from '../../people/contract/search';
import { VcardService } from '../../people/contract/vcards';
import { EntityDisplayServiceImpl } from '../../people/displays/entity-displays';
import { shareDisplays } from '../../people/displays/share-displays';
import { createPhoneStatuses } from '../../people/presence/phone-status';
import { PresenceServiceImpl } from '../../people/presence/presence-service';
import { RouteBuddies } from '../../people/presence/route-buddies';
import { RecentChatsServiceImpl } from '../../people/recents/recent-chats-service';
import { GlobalSearchServiceImpl } from '../../people/search/global-search-service';
import { createProvider } from '../../people/search/providers';
import {
  buddySource,
  contactSource,
  navigationSource,
  redialSource,
  roomSource,
  routeSource,
} from '../../people/search/sources';
import { LocalCacheService } from '../../people/shared/local-cache-service';
import { createBridge } from '../../phone-shell/bridge/bridges';
import {
  entityDisplayBridgeDescription,
  NativeEntityDisplayService,
} from '../../phone-shell/services/native-displays';
import { SettingsStoreService, type StoredSettingInfo } from '../../settings/contract/settings-store';
import { VoipSettingsInfoService } from '../../settings/contract/voip-settings';
import { NavigationService } from '../contract/navigation';
import { type PlacementTable, place, sessionSeats } from '../contract/placement';
import { RightsService } from '../contract/rights';

/**
 * The favourites are found again by this key, so renaming it would leave the stored ones behind.
 * Without a stored value the list is empty.
 */
const favouriteGroups: StoredSettingInfo<readonly string[]> = {
  key: 'presence-favorites',
  storeLocation: 'Server',
  defaultValue: [],
};

/**
 * Returns the plain displays in each case; sharing with other windows and with the native shell is
 * attached at the side.
 */
function createDisplays(): EntityDisplayService {
  const displays = new EntityDisplayServiceImpl(inject(ApiClientService));
  // Null in a window without IPC, where there is nobody to share with.
  const ipc = inject(IpcWrapper, { optional: true });
  const ends = inject(DestroyRef);
  // shareDisplays starts at once and returns the function that ends it, which is what onDestroy
  // receives. The last argument tells it whether this is the 'Api' window.
  if (ipc) ends.onDestroy(shareDisplays(displays, ipc, WindowHelper.inWindow('Api')));
  if (MobileNativeHelper.mobileNative) {
    const bridge = createBridge(entityDisplayBridgeDescription);
    // Wraps the same displays for the native side. Nobody else holds on to this object, so the
    // clean-up registered here is what ends it.
    const shared = new NativeEntityDisplayService(displays, bridge, systemClock);
    ends.onDestroy(() => shared.destroy());
  }
  return displays;
}

/**
 * Everything is injected before the service is built, because the functions handed over run later,
 * when inject() is no longer allowed. Login, settings and user are kept as holders, and their
 * value is read at the time of the call.
 */
function createPresence(): PresenceService {
  const api = inject(ApiClientService);
  const login = inject(LoginService);
  const voipSettings = inject(VoipSettingsInfoService).voipSettingsInfo;
  const user = inject(RightsService).onUser;
  const phones = createPhoneStatuses(new PresenceClientService(api));
  // The user id is asked for on each call, so it follows the login; 0 stands in while no user is
  // known.
  const routeBuddies = new RouteBuddies(
    new RouteBuddyListClientService(api),
    () => login.user.value?.userId ?? 0,
    new LocalCacheService(inject(BrowserStorageService)),
  );
  // These helpers are made with new, so Angular would not destroy them. The loop takes every value
  // of phones, which means that whatever createPhoneStatuses returns there needs a destroy method.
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
    texts: inject(TranslateService),
    favourites: inject(SettingsStoreService).dataEvent(favouriteGroups),
    // Devices with the ids 4 and 9 give a set of 4 and 9. Before the settings have arrived the
    // argument is undefined, which makes an empty set and not an error, so no device counts as the
    // user's own until then.
    ownDeviceIds: () => new Set(voipSettings.value?.devices?.map(({ id }) => id)),
    // Without a user or settings the double negation gives false, so sorting by last name is off.
    sortByLastName: () => !!user.value?.settings?.sortRoutesByLastName,
  });
}

/**
 * Collects one provider per source and hands the list to the search together with the rights. The
 * sources get say, a short way to the translations, so they need no service for texts.
 */
function createSearch(): GlobalSearchService {
  const api = inject(ApiClientService);
  const [presence, displays] = [inject(PresenceService), inject(EntityDisplayService)];
  const texts = inject(TranslateService);
  const say = (key: string) => texts.getTranslation(key);
  // The documentation is looked up through the injector when its source asks for it, not while the
  // search is being created. A plain inject() in that function would throw, since it runs after
  // the factory.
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
  // The local address book exists only in some environments. Without it the search has the seven
  // providers above; with it an eighth follows at the end.
  const localContacts = inject(LocalAddressbookService, { optional: true });
  if (localContacts) {
    const user = inject(RightsService).onUser;
    // Persons have a sort setting of their own, separate from the sortRoutesByLastName that
    // presence uses.
    const sortByLastName = () => !!user.value?.settings?.sortPersonsByLastName;
    // The cast switches off the type check for this element, as its provider does not fit the type
    // inferred for the list. The compiler will not notice if localContactSource changes its shape.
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
    // The setting for short company names is passed as an event, so a change can reach the cards
    // without creating them anew. The avatars use the same setting, and both should keep reading
    // the same one, or a company could be shortened in one place and not in the other.
    create: () =>
      new VcardServiceImpl({
        contacts: new ContactClientService(inject(ApiClientService)),
        chat: inject(ChatService),
        displays: inject(EntityDisplayService),
        shortCompanyNames: inject(SettingsStoreService).dataEvent(shortNameForCompanyEntityDisplay),
      }),
  }),
  place({ key: PresenceService, seats: sessionSeats.people, create: createPresence }),
  place({
    key: RecentChatsService,
    seats: sessionSeats.search,
    // Sits with the search in the search seats, while the presence it needs is placed in the
    // people seats.
    create: () =>
      new RecentChatsServiceImpl(inject(ChatService), inject(PresenceService), inject(RoomService)),
  }),
  place({ key: GlobalSearchService, seats: sessionSeats.search, create: createSearch }),
  place({
    key: AvatarInfoService,
    seats: sessionSeats.people,
    // Resolves cards, displays and presence through their tokens, so avatars show the same data as
    // the rest of the window.
    create: () =>
      new AvatarInfoServiceImpl({
        api: inject(ApiClientService),
        chat: inject(ChatService),
        presence: inject(PresenceService),
        vcards: inject(VcardService),
        displays: inject(EntityDisplayService),
        shortCompanyNames: inject(SettingsStoreService).dataEvent(shortNameForCompanyEntityDisplay),
      }),
  }),
];
