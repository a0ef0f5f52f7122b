import type { Observable } from 'rxjs';
import type { Data } from '#api/contract/messages';
import type { ContactListItem } from '#api/messages/presence';
import type { RouteBuddyListEntry } from '#api/messages/user-lists';
import type { IDataEvent, IEvent } from '#foundation/contract/events';
import type { StoredSetting } from '#ui/frame/contract/settings-store';
import type { PersonPresence } from './person-presence';
import type { DevicePresence, RoutePresence } from './route-presence';

export * from './chat-status';
export * from './person-presence';
export * from './route-presence';
export type { ChatStatus } from './status-messages';

/** `Online` means by chat or phone; whoever wrote to the user is shown in any case. */
export type PresenceOnlineFilter = 'All' | 'Online' | 'ChatOnline' | 'UnreadMessages';

export type RouteOnlineFilter = 'All' | 'Online' | 'OnlineDnd';

/** `Own` are the lines that ring at one of the user's own devices. */
export type RoutePresenceFilter = 'All' | 'None' | 'Own';

export interface PresenceGroup {
  readonly name: string;
}

/** Everybody and every line that the user keeps in the list, in the order of their names. */
export interface PresenceContactList {
  readonly contacts: readonly Data<ContactListItem>[];
  readonly routes: readonly Data<RouteBuddyListEntry>[];
  readonly groups: readonly PresenceGroup[];
}

/** What a search among them has found. */
export interface PresenceList {
  readonly presences: readonly PersonPresence[];
  readonly routePresences: readonly RoutePresence[];
  /** Those of the groups that hold somebody who was found. */
  readonly groups: readonly PresenceGroup[];
  readonly otherGroups: readonly PresenceGroup[];
  readonly haveMore: boolean;
  readonly recentMessagesLoading: boolean;
}

export interface PresenceSearch {
  readonly searchTerm?: string;
  /** Like the next one, only for lists without a search term: who searches wants to find everybody. */
  readonly onlineFilter?: PresenceOnlineFilter;
  readonly routeOnlineFilter?: RouteOnlineFilter;
  readonly routeFilter?: RoutePresenceFilter;
  /** For whoever looks for lines. */
  readonly withoutPersons?: boolean;
  /** For persons only. */
  readonly groupFilter?: string;
  readonly withPhoneNumberOnly?: boolean;
  readonly maxResults?: number;
}

/**
 * Who can be reached. Whoever shows somebody for as long as the view is open waits without limit, which is a timeout of
 * 0; everything else ends when nothing was known in time.
 */
export abstract class PresenceService {
  abstract getPersonPresenceCached(jid?: string, personId?: number): PersonPresence | undefined;
  abstract getPersonPresence(jid?: string, personId?: number, timeoutMsecs?: number): Promise<PersonPresence>;
  abstract observePersonPresence(
    jid?: string,
    personId?: number,
    timeoutMsecs?: number,
  ): Observable<PersonPresence>;

  abstract getRoutePresenceCached(routeId: number): RoutePresence | undefined;
  abstract getRoutePresence(timeoutMsecs: number, routeId: number): Promise<RoutePresence>;
  abstract observeRoutePresence(timeoutMsecs: number, routeId: number): Observable<RoutePresence>;

  abstract getDevicePresenceCached(deviceId: number): DevicePresence | undefined;
  abstract getDevicePresence(timeoutMsecs: number, deviceId: number): Promise<DevicePresence>;
  abstract observeDevicePresence(timeoutMsecs: number, deviceId: number): Observable<DevicePresence>;

  abstract observePresenceList(timeoutMsecs: number, search: PresenceSearch): Observable<PresenceList>;
  abstract getPresenceList(timeoutMsecs: number, search: PresenceSearch): Promise<PresenceList>;

  abstract readonly onOwnGlobalPersonPresence: IDataEvent<PersonPresence>;
  abstract readonly onPresenceContactList: IDataEvent<PresenceContactList>;
  /** Names of groups that come first, the latest at the top. */
  abstract readonly onFavorite: StoredSetting<readonly string[]>;

  /** What has changed at about the same time comes together. */
  abstract readonly onPersonPresenceUpdate: IEvent<readonly PersonPresence[]>;
  abstract readonly onRoutePresenceUpdate: IEvent<readonly RoutePresence[]>;
  abstract readonly onDevicePresenceUpdate: IEvent<readonly DevicePresence[]>;
}
