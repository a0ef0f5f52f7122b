/** Devices in the administration: rows of lists, details of forms, filters and actions. */
import {
  bool,
  contents,
  enumeration,
  field,
  Int64,
  id,
  int64,
  list,
  type MemberOf,
  Message,
  mapByNumber,
  OptionalInt64,
  one,
  optionalBool,
  Scalar,
  Text,
  text,
  unordered,
} from '../codec/fields';
import { Company, Person } from './contacts';
import { Device } from './devices';
import { DeviceConnectionStatus } from './phone-status';

/** How a device is connected. */
export type DeviceOnlineType = MemberOf<typeof DeviceOnlineType>;
export const DeviceOnlineType = enumeration('DeviceOnlineType', [
  'SIP',
  'WebRTC',
  'Push',
  'Guest',
  'System',
  'Parallel',
]);

export type DeviceRequestMode = MemberOf<typeof DeviceRequestMode>;
export const DeviceRequestMode = enumeration('DeviceRequestMode', [
  'All',
  'SipPhone',
  'AnsweringMachine',
  'ConferenceRoom',
  'SipClient',
  'Interconnect',
  'Fax',
  'ScriptDevice',
  'Bridge',
]);

export class DeviceRequest extends Message {
  static override className = 'DeviceRequest';
  static override tag = { dr: 'Device' };

  mode = one(DeviceRequestMode, 'mode', 2);
  myDevices = bool('myDevices', 3);
  deviceStatus = unordered(DeviceConnectionStatus, 'deviceStatus', 4);
  autoconfigDeviceId = int64('autoconfigDeviceId', 5);
  routeId = int64('routeId', 6);
  peerHostPort = text('peerHostPort', 7);
  /** Neither yes nor no asks for all. */
  hasRoutes = optionalBool('hasRoutes', 8);
  groupIds = list(Int64, 'groupIds', 9);
  companyId = int64('companyId', 10);
  personId = int64('personId', 11);
  locationId = int64('locationId', 12);
  interconnectFor = int64('icf', 13);
  onlineTypes = unordered(DeviceOnlineType, 'ot', 14);
  registrationSearchText = text('ws', 15);
}

export class DeviceRow extends Message {
  static override className = 'DeviceRow';
  static override wireOrder = [5, 4, 3, 6, 7, 2];

  device = one(Device, 'device', 2);
  company = one(Company, 'company', 3);
  person = one(Person, 'person', 4);
  routesIds = unordered(Int64, 'routesIds', 5);
  teamsIds = unordered(Int64, 'teamsIds', 6);
  serializedId = id('serializedId', 7);

  get id() {
    return this.serializedId;
  }
}

export class DeviceDetails extends Message {
  static override className = 'DeviceDetails';

  device = one(Device, 'de', 2);
  routeIds = list(OptionalInt64, 'rIds', 3);
  routeIdsViaTeams = list(OptionalInt64, 'rtIds', 4);
  autoconfigDeviceIds = list(OptionalInt64, 'adIds', 5);
  outgoingRouteId = int64('orId', 6);
  subscriptionDisplayString = text('sds', 7);
  fromIdentityNormalized = text('fin', 8);
  /** The server sends a text or a flag. */
  dialogOnlyBindings = field(Scalar, 'dob', 9);
  answeringMachineRouteIds = list(OptionalInt64, 'amrIds', 10);
  /** The server's own, among which an account chooses its local address. */
  sipListenAddresses = list(Text, 'sla', 11);
  forceFailoverAllowed = bool('ffa', 12);
  reregisterAllowed = bool('rra', 13);
  deviceWithoutUser = bool('wou', 14);
  deviceWithBannedUser = bool('wbu', 15);
  enableAppAccounts = bool('sad', 16);
  enableMobileAppAccounts = bool('mad', 17);
  fullDisplay = text('fullDisplay', 18);
  serializedId = id('serializedId', 19);

  get id() {
    return this.serializedId;
  }
}

/** The ids of devices by what to do to them; one action at a time. */
export class DeviceDetailsActionRequest extends Message {
  static override className = 'DeviceDetailsActionRequest';
  static override tag = { dr: 'DeviceActionRequest' };

  mode = one(DeviceRequestMode, 'mo', 2);
  unregisterAllBindings = list(Int64, 'ur', 3);
  resendMwi = list(Int64, 'rw', 4);
  deleteAnnouncement = list(Int64, 'da', 5);
  markAllRead = list(Int64, 'mr', 6);
  deleteMessages = list(Int64, 'dm', 7);
  reregister = list(Int64, 'rr', 8);
  forceFailover = list(Int64, 'ff', 9);
}

/** The reason of a failure by device, as a translation key; blank is a success. */
export class DeviceDetailsActionResponse extends Message {
  static override className = 'DeviceDetailsActionResponse';
  static override tag = { dr: 'DeviceDetailsActionResponse' };

  mode = one(DeviceRequestMode, 'mo', 2);
  unregisterAllBindings = mapByNumber(Text, 'ur', 3);
  resendMwi = mapByNumber(Text, 'rw', 4);
  deleteAnnouncement = mapByNumber(Text, 'da', 5);
  markAllRead = mapByNumber(Text, 'mr', 6);
  deleteMessages = mapByNumber(Text, 'dm', 7);
  reregister = mapByNumber(Text, 'rr', 8);
  forceFailover = mapByNumber(Text, 'ff', 9);
}

export class ConferenceRoomProfileRequest extends Message {
  static override className = 'ConferenceRoomProfileRequest';
  static override wireOrder = [3, 2];

  tenantId = int64('tenantId', 2);
  companyId = int64('companyId', 3);
}

contents({
  1020: DeviceRequest,
  1021: DeviceRow,
  1022: DeviceDetails,
  1023: DeviceDetailsActionRequest,
  1024: DeviceDetailsActionResponse,
  1025: ConferenceRoomProfileRequest,
});
