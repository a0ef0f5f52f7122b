/** Lines in the administration: rows of lists, details of forms, filters and actions. */
import {
  bool,
  contents,
  enumeration,
  Int64,
  id,
  int64,
  list,
  type MemberOf,
  Message,
  map,
  mapByNumber,
  OptionalInt64,
  one,
  optionalBool,
  optionalInt64,
  Text,
  text,
  unordered,
} from '../codec/fields';
import { StatusRouteStatus } from './phone-status';
import { GroupRouteType, Route } from './routes';
import { User } from './users';

/** Whether the network traffic of its calls is recorded. */
export type RoutePcapFilter = MemberOf<typeof RoutePcapFilter>;
export const RoutePcapFilter = enumeration('RoutePcapFilter', ['All', 'Full', 'Yes', 'No']);

export type RouteRequestMode = MemberOf<typeof RouteRequestMode>;
export const RouteRequestMode = enumeration('RouteRequestMode', [
  'All',
  'PersonRoute',
  'GroupRoute',
  'OutgoingRoute',
]);

export class RouteRequest extends Message {
  static override className = 'RouteRequest';
  static override tag = { dr: 'Route' };

  mode = one(RouteRequestMode, 'mode', 2);
  myRoutes = bool('myRoutes', 3);
  /** The lines of one person. */
  routesByPersonId = int64('routesByPersonId', 4);
  routeStatus = unordered(StatusRouteStatus, 'routeStatus', 5);
  hasCallRecording = optionalBool('hasCallRecording', 6);
  groupRouteType = unordered(GroupRouteType, 'groupRouteType', 7);
  companyId = optionalInt64('cid', 8);
  locationId = optionalInt64('lid', 9);
  voipDomainId = optionalInt64('did', 10);
  groupId = optionalInt64('gid', 11);
  teamIds = unordered(OptionalInt64, 'tid', 12);
  callPositionGroupId = optionalInt64('cpid', 13);
  idsToRemove = unordered(OptionalInt64, 'idsr', 14);
  onlyWritable = optionalBool('fwfna', 15);
  routePcapFilter = one(RoutePcapFilter, 'pf', 16);
  multiselect = optionalBool('ms', 17);
}

export class RouteRow extends Message {
  static override className = 'RouteRow';

  route = one(Route, 'route', 2);
  formattedNumbers = list(Text, 'formattedNumbers', 3);
  pcapTraceAllowed = bool('pcapTraceAllowed', 4);
  callRecordingAllowed = bool('callRecordingAllowed', 5);
  dialplanId = int64('dialplanId', 6);
  myRoute = bool('myRoute', 7);
  user = one(User, 'user', 8);
  serializedId = id('serializedId', 9);

  get id() {
    return this.serializedId;
  }
}

export class RouteDetails extends Message {
  static override className = 'RouteDetails';

  route = one(Route, 'ro', 2);
  addSipPhoneForAutoconfigDeviceIds = list(OptionalInt64, 'asIds', 3);
  callRecordingAllowed = bool('cra', 4);
  myRoute = bool('mr', 5);
  pcapDumpEnabled = bool('pde', 6);
  /** The phones that can be made for the line: names by key. */
  deviceTypes = map(Text, 'dts', 7);
  /** Replaces one value by another in all the lines of a form; likewise the pairs below. */
  oldDestination = text('od', 8);
  newDestination = text('nd', 9);
  addNewDestination = bool('ad', 10);
  oldPreferredIdentity = text('opi', 11);
  newPreferredIdentity = text('npi', 12);
  oldVipPreferredIdentity = text('ovpi', 13);
  newVipPreferredIdentity = text('nvpi', 14);
  oldFromIdentity = text('ofi', 15);
  newFromIdentity = text('nfi', 16);
  oldInternalNumber = text('oin', 17);
  newInternalNumber = text('nin', 18);
  serializedId = id('serializedId', 19);

  get id() {
    return this.serializedId;
  }
}

/** Does one of two things to several lines at once. */
export class RouteActionRequest extends Message {
  static override className = 'RouteActionRequest';
  static override wireOrder = [4, 3, 2];

  routeIds = unordered(Int64, 'routeIds', 2);
  updatePersonNumbers = one(RouteActionUpdatePersonNumbers, 'updatePersonNumbers', 3);
  createAutoConfigDevices = one(RouteActionCreateAutoConfigDevices, 'createAutoConfigDevices', 4);
}

/** What happens to a phone number of the people whose lines these are. */
export type RouteActionUpdatePersonNumberType = MemberOf<typeof RouteActionUpdatePersonNumberType>;
export const RouteActionUpdatePersonNumberType = enumeration('RouteActionUpdatePersonNumberType', [
  'None',
  'Set',
  'Clear',
]);

/** Gives people the numbers of their lines. */
export class RouteActionUpdatePersonNumbers extends Message {
  static override className = 'RouteActionUpdatePersonNumbers';
  static override wireOrder = [3, 4, 5, 2];

  phone1 = one(RouteActionUpdatePersonNumberType, 'phone1', 2);
  phone2 = one(RouteActionUpdatePersonNumberType, 'phone2', 3);
  phone3 = one(RouteActionUpdatePersonNumberType, 'phone3', 4);
  internalNumber = bool('internalNumber', 5);
}

export class RouteActionCreateAutoConfigDevices extends Message {
  static override className = 'RouteActionCreateAutoConfigDevices';
  static override wireOrder = [3, 2, 4, 5];

  autoconfigDeviceTemplateId = int64('autoconfigDeviceTemplateId', 2);
  deviceType = text('deviceType', 3);
  label = text('label', 4);
  hotdeskingId = text('hotdeskingId', 5);
}

export class RouteActionResponse extends Message {
  static override className = 'RouteActionResponse';

  /** The reason of a failure by line, a translation key or plain text; blank is a success. */
  routeIds = mapByNumber(Text, 'routeIds', 2);
}

contents({
  1060: RouteRequest,
  1061: RouteRow,
  1062: RouteDetails,
  1063: RouteActionRequest,
  1064: RouteActionResponse,
});
