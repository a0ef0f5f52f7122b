import type { Data } from '#api/contract/messages';
import type { EntityDisplay } from '#api/messages/data-access';
import type { Device } from '#api/messages/devices';
import type { DevicePhoneStatusUpdate, RoutePhoneStatusUpdate } from '#api/messages/phone-status';
import type { RouteRow } from '#api/messages/route-administration';
import type { Route } from '#api/messages/routes';
import type { RouteBuddyListEntry } from '#api/messages/user-lists';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';

/** Everything that is known about one line right now; a change makes a new object. */
export class RoutePresence {
  readonly routeBuddy?: Data<RouteBuddyListEntry>;
  readonly phoneStatus?: Data<RoutePhoneStatusUpdate>;

  constructor(
    readonly routeId: number,
    readonly sortByLastName = false,
    readonly route?: Data<Route>,
    readonly routeRow?: Data<RouteRow>,
    readonly display?: Data<EntityDisplay>,
  ) {}

  get displayName(): string {
    const { routeBuddy, display, entity } = this;
    const sortName = this.sortByLastName ? entity?.sortName : undefined;
    return (
      routeBuddy?.displayName ||
      sortName ||
      display?.shortDisplay ||
      display?.fullDisplay ||
      entity?.name ||
      ''
    );
  }

  get internalNumber(): string {
    return this.routeBuddy?.internalNumber || this.entity?.internalNumber || '';
  }

  get numbers(): readonly string[] {
    const { routeBuddy, routeRow } = this;
    return routeBuddy?.numbers ?? routeRow?.formattedNumbers ?? this.entity?.destinations ?? [];
  }

  /** Several people answer there, each with phones of their own. */
  get isOfGroup(): boolean {
    return [this.routeBuddy?.routeType, this.display?.type].includes('GroupRoute');
  }

  get groups(): readonly string[] {
    return this.routeBuddy?.groups ?? [];
  }

  isInGroup(name: string): boolean {
    return this.groups.includes(name);
  }

  searchFieldValues(): string[] {
    const numbers = [this.internalNumber, ...this.numbers];
    return [this.displayName, ...numbers, ...numbers.map(PhonenumberHelper.getOnlyDigits)];
  }

  withRouteBuddyListEntry(routeBuddy: Data<RouteBuddyListEntry> | undefined): RoutePresence {
    return this.with({ routeBuddy });
  }

  withPhoneStatus(phoneStatus: Data<RoutePhoneStatusUpdate> | undefined): RoutePresence {
    return this.with({ phoneStatus });
  }

  withRoute(route: Data<Route> | undefined, routeRow: Data<RouteRow> | undefined): RoutePresence {
    return this.with({ route, routeRow });
  }

  withDisplay(display: Data<EntityDisplay> | undefined): RoutePresence {
    return this.with({ display });
  }

  private get entity(): Data<Route> | undefined {
    return this.route ?? this.routeRow?.route;
  }

  private with(changes: Partial<RoutePresence>): RoutePresence {
    return Object.assign(Object.create(RoutePresence.prototype), this, changes);
  }
}

/** What is known about one telephone right now. */
export class DevicePresence {
  constructor(
    readonly deviceId: number,
    readonly device?: Data<Device>,
    readonly display?: Data<EntityDisplay>,
    readonly phoneStatus?: Data<DevicePhoneStatusUpdate>,
  ) {}

  get displayName(): string {
    return this.display?.shortDisplay || this.display?.fullDisplay || this.device?.name || '';
  }
}
