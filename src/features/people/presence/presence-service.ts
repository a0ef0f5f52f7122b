import { distinctUntilChanged, Observable, type Subscriber, type Subscription } from 'rxjs';
import type { DeviceClientService, RouteRowClientService } from '#api/clients/entities';
import type { LoggedInUser } from '#api/contract/connection';
import { requestByIds } from '#api/contract/entities';
import type { LoginService } from '#api/contract/login';
import type { Data } from '#api/contract/messages';
import { Device } from '#api/messages/devices';
import type { DevicePhoneStatusUpdate, RoutePhoneStatusUpdate } from '#api/messages/phone-status';
import { RouteRow } from '#api/messages/route-administration';
import type { ChatService } from '#features/chat/contract/chat';
import { type Clock, systemClock } from '#foundation/clock';
import { EqualityHelper } from '#foundation/contract/equality';
import {
  DataEventDispatcher,
  EventDispatcher,
  type Remover,
  readingPaceMsecs,
} from '#foundation/contract/events';
import { firstValueFrom } from '#foundation/contract/helpers';
import type { EntityDisplayService } from '#ui/frame/contract/entity-display';
import type { StoredSetting } from '#ui/frame/contract/settings-store';
import {
  DevicePresence,
  type PersonPresence,
  type PresenceContactList,
  type PresenceList,
  type PresenceSearch,
  PresenceService,
  RoutePresence,
} from '../contract/presence';
import type { VcardService } from '../contract/vcards';
import { within } from '../shared/within';
import { EntityPresences } from './entity-presences';
import { buildContactList } from './groups';
import { PersonPresences } from './person-presences';
import type { PhoneStatuses } from './phone-status';
import type { RouteBuddies } from './route-buddies';
import { isSameResult, searchPresences } from './search';

export interface PresenceSources {
  readonly chat: ChatService;
  readonly routeBuddies: Pick<RouteBuddies, 'onList' | 'onPhoneStatusUpdate'>;
  readonly vcards: VcardService;
  readonly phones: PhoneStatuses;
  readonly displays: EntityDisplayService;
  readonly routeRows: Pick<RouteRowClientService, 'query'>;
  readonly devices: Pick<DeviceClientService, 'query'>;
  readonly login: Pick<LoginService, 'user'>;
  readonly favourites: StoredSetting<readonly string[]>;
  readonly ownDeviceIds: () => ReadonlySet<number>;
  readonly sortByLastName: () => boolean;
  readonly serverNow: () => number;
  readonly clock?: Clock;
}

interface RunningSearch {
  readonly search: PresenceSearch;
  readonly subscriber: Subscriber<PresenceList>;
}

/** Gathers what several sources know, and tells all that has changed in one turn together. */
export class PresenceServiceImpl extends PresenceService {
  private readonly persons: PersonPresences;
  private readonly routes: EntityPresences<RoutePresence, Data<RoutePhoneStatusUpdate>>;
  private readonly devices: EntityPresences<DevicePresence, Data<DevicePhoneStatusUpdate>>;
  private readonly searches = new Set<RunningSearch>();

  private readonly changedPersons = new Set<PersonPresence>();
  private readonly changedRoutes = new Map<number, RoutePresence>();
  private readonly changedDevices = new Map<number, DevicePresence>();
  private stopBatch?: () => void;
  private readonly news = new EventDispatcher();

  private readonly own = new DataEventDispatcher<PersonPresence>();
  readonly onOwnGlobalPersonPresence = this.own.expose();
  private readonly list = new DataEventDispatcher<PresenceContactList>();
  readonly onPresenceContactList = this.list.expose();
  private readonly personUpdates = new EventDispatcher<readonly PersonPresence[]>();
  readonly onPersonPresenceUpdate = this.personUpdates.expose();
  private readonly routeUpdates = new EventDispatcher<readonly RoutePresence[]>();
  readonly onRoutePresenceUpdate = this.routeUpdates.expose();
  private readonly deviceUpdates = new EventDispatcher<readonly DevicePresence[]>();
  readonly onDevicePresenceUpdate = this.deviceUpdates.expose();
  readonly onFavorite: StoredSetting<readonly string[]>;

  private readonly clock: Clock;
  private readonly removers: Remover[];
  private ownPresence?: Subscription;

  constructor(private readonly sources: PresenceSources) {
    super();
    const { chat, routeBuddies, vcards, displays, login, favourites, phones } = sources;
    this.clock = sources.clock ?? systemClock;
    this.onFavorite = favourites;
    this.persons = new PersonPresences({
      chat,
      vcards,
      statuses: phones.persons,
      clock: this.clock,
      serverNow: sources.serverNow,
      onChange: (person) => this.tellSoon(() => this.changedPersons.add(person)),
    });
    this.routes = new EntityPresences('RoutePresence', {
      clock: this.clock,
      create: (id) =>
        new RoutePresence(id, sources.sortByLastName(), undefined, undefined, displays.get('Route', id)),
      observeStatus: (id) => phones.routes.observeStatus(id),
      withStatus: (route, status) => route.withPhoneStatus(status),
      isListed: (id) => !!this.routes.get(id)?.routeBuddy,
      isNamed: (id) => !!this.routes.get(id)?.displayName,
      requestNames: (ids) => this.requestRoutes(ids),
      onChange: (route) => this.tellSoon(() => this.changedRoutes.set(route.routeId, route)),
    });
    this.devices = new EntityPresences('DevicePresence', {
      clock: this.clock,
      create: (id) => new DevicePresence(id, undefined, displays.get('Device', id)),
      observeStatus: (id) => phones.devices.observeStatus(id),
      withStatus: ({ deviceId, device, display }, status) =>
        new DevicePresence(deviceId, device, display, status),
      isListed: () => false,
      isNamed: (id) => !!this.devices.get(id)?.displayName,
      requestNames: (ids) => this.requestDevices(ids),
      onChange: (device) => this.tellSoon(() => this.changedDevices.set(device.deviceId, device)),
    });

    const updateList = () => this.updateContactList();
    this.removers = [
      // Each person is told at once.
      this.news.rateLimited(readingPaceMsecs, () => {
        for (const running of [...this.searches]) this.run(running);
      }),
      chat.onContactList.on(updateList),
      chat.onRecentMessages.on(() => this.tellSoon(() => {})),
      routeBuddies.onList.on(updateList),
      favourites.on(updateList),
      login.user.on((user) => {
        this.followOwn(user);
        this.updateContactList();
      }),
      routeBuddies.onPhoneStatusUpdate.on((statuses) => {
        for (const status of statuses) {
          this.routes.change(status.id, (route) => route.withPhoneStatus(status));
        }
      }),
      displays.onUpdateByType('Route', (display) => {
        const id = Number(display.id);
        if (this.routes.get(id)) this.routes.change(id, (route) => route.withDisplay(display));
      }),
      displays.onUpdateByType('Device', (display) => {
        const id = Number(display.id);
        if (!this.devices.get(id)) return;
        this.devices.change(
          id,
          ({ deviceId, device, phoneStatus }) => new DevicePresence(deviceId, device, display, phoneStatus),
        );
      }),
    ];
  }

  getPersonPresenceCached(jid?: string, personId?: number): PersonPresence | undefined {
    return this.persons.get(jid, personId);
  }

  async getPersonPresence(jid?: string, personId?: number, timeoutMsecs = 60_000): Promise<PersonPresence> {
    return (
      this.persons.get(jid, personId) ??
      firstValueFrom(this.observePersonPresence(jid, personId, timeoutMsecs))
    );
  }

  observePersonPresence(jid?: string, personId?: number, timeoutMsecs = 60_000): Observable<PersonPresence> {
    return this.persons
      .observe(jid, personId)
      .pipe(distinctUntilChanged(), within(timeoutMsecs, `person ${jid ?? personId}`));
  }

  getRoutePresenceCached(routeId: number): RoutePresence | undefined {
    return this.routes.get(routeId);
  }

  async getRoutePresence(timeoutMsecs: number, routeId: number): Promise<RoutePresence> {
    if (!(timeoutMsecs > 0)) throw new Error('you have to specify a timeout for getRoutePresence');
    return this.routes.get(routeId) ?? firstValueFrom(this.observeRoutePresence(timeoutMsecs, routeId));
  }

  observeRoutePresence(timeoutMsecs: number, routeId: number): Observable<RoutePresence> {
    return this.routes.observe(routeId).pipe(within(timeoutMsecs, `line ${routeId}`));
  }

  getDevicePresenceCached(deviceId: number): DevicePresence | undefined {
    return this.devices.get(deviceId);
  }

  async getDevicePresence(timeoutMsecs: number, deviceId: number): Promise<DevicePresence> {
    if (!(timeoutMsecs > 0)) throw new Error('you have to specify a timeout for getDevicePresence');
    return this.devices.get(deviceId) ?? firstValueFrom(this.observeDevicePresence(timeoutMsecs, deviceId));
  }

  observeDevicePresence(timeoutMsecs: number, deviceId: number): Observable<DevicePresence> {
    return this.devices.observe(deviceId).pipe(within(timeoutMsecs, `device ${deviceId}`));
  }

  observePresenceList(timeoutMsecs: number, search: PresenceSearch): Observable<PresenceList> {
    const results = new Observable<PresenceList>((subscriber) => {
      const running = { search, subscriber };
      this.searches.add(running);
      this.run(running);
      return () => void this.searches.delete(running);
    });
    return results.pipe(distinctUntilChanged(isSameResult), within(timeoutMsecs, 'the presence search'));
  }

  getPresenceList(timeoutMsecs: number, search: PresenceSearch): Promise<PresenceList> {
    return firstValueFrom(this.observePresenceList(timeoutMsecs, search));
  }

  destroy(): void {
    for (const remove of this.removers) remove();
    this.stopBatch?.();
    this.ownPresence?.unsubscribe();
    this.persons.destroy();
    this.routes.destroy();
    this.devices.destroy();
    for (const { subscriber } of [...this.searches]) subscriber.complete();
  }

  private followOwn(user: LoggedInUser | undefined): void {
    this.ownPresence?.unsubscribe();
    this.ownPresence = this.persons
      .observe(user?.userChatId, user?.userPersonId)
      .subscribe((person) => this.own.trigger(person));
  }

  private updateContactList(): void {
    const { chat, routeBuddies, favourites, login } = this.sources;
    const user = login.user.value;
    // Somebody who only phones never gets a contact list.
    const contacts = chat.onContactList.value ?? (user && !user.userChatId ? [] : undefined);
    const routes = routeBuddies.onList.value;
    if (!user || !contacts || !routes) return;
    const list = buildContactList(contacts, routes, favourites.value);
    if (EqualityHelper.equals(list, this.list.value)) return;
    const former = new Set(this.list.value?.routes.map(({ routeId }) => routeId));
    this.list.trigger(list);
    this.persons.setContacts(list.contacts);
    for (const entry of list.routes) {
      former.delete(entry.routeId);
      this.routes.change(entry.routeId, (route) => route.withRouteBuddyListEntry(entry));
    }
    for (const id of former) this.routes.change(id, (route) => route.withRouteBuddyListEntry(undefined));
    this.routes.update();
    this.tellSoon(() => {});
  }

  private async requestRoutes(ids: readonly number[]): Promise<void> {
    const { full } = await this.sources.routeRows.query(requestByIds(ids));
    for (const row of full ?? []) {
      if (!(row instanceof RouteRow) || !row.route) continue;
      this.routes.change(row.route.id, (route) => route.withRoute(row.route, row));
    }
  }

  private async requestDevices(ids: readonly number[]): Promise<void> {
    const { full } = await this.sources.devices.query(requestByIds(ids));
    for (const device of full ?? []) {
      if (!(device instanceof Device)) continue;
      this.devices.change(
        device.id,
        ({ deviceId, display, phoneStatus }) => new DevicePresence(deviceId, device, display, phoneStatus),
      );
    }
  }

  private tellSoon(note: () => void): void {
    note();
    this.stopBatch ??= this.clock.after(1, () => this.tell());
  }

  private tell(): void {
    this.stopBatch = undefined;
    const [persons, routes, devices] = [this.changedPersons, this.changedRoutes, this.changedDevices].map(
      (changed) => [...changed.values()],
    ) as [PersonPresence[], RoutePresence[], DevicePresence[]];
    this.changedPersons.clear();
    this.changedRoutes.clear();
    this.changedDevices.clear();

    // Only the last state of each counts.
    const latest = [...new Set(persons.flatMap((one) => this.persons.get(one.jid, one.personId) ?? []))];
    if (latest.length) this.personUpdates.trigger(latest);
    this.persons.deliver(latest);
    for (const route of routes) this.routes.deliver(route.routeId, route);
    if (routes.length) this.routeUpdates.trigger(routes);
    for (const device of devices) this.devices.deliver(device.deviceId, device);
    if (devices.length) this.deviceUpdates.trigger(devices);
    this.news.trigger();
  }

  private run({ search, subscriber }: RunningSearch): void {
    const list = this.list.value;
    if (!list) return;
    const recents = this.sources.chat.onRecentMessages.value;
    const result = searchPresences(
      {
        list,
        personOf: ({ jid, personId }) => this.persons.get(jid, personId),
        routeOf: (id) => this.routes.get(id),
        ownDeviceIds: this.sources.ownDeviceIds(),
        recentMessagesLoading: recents?.loading ?? true,
      },
      search,
    );
    subscriber.next(result);
  }
}
