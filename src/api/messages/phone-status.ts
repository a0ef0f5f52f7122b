/**
 * What the telephones of persons, routes and devices are doing. Each list holds updates of one kind, so the updates
 * carry no type tag. All times are the server's, in milliseconds.
 */
import {
  bool,
  contents,
  enumeration,
  family,
  Int64,
  int32,
  int64,
  list,
  type MemberOf,
  Message,
  mapByNumber,
  OptionalInt64,
  one,
  text,
} from '../codec/fields';
import { CallParticipant } from './active-calls';
import { PresencePresenceStatus } from './presence';

/** The status of a route as a whole. */
export type ModelRouteStatus = MemberOf<typeof ModelRouteStatus>;
export const ModelRouteStatus = enumeration('ModelRouteStatus', [
  'Offline',
  'Online',
  'Dnd',
  'Busy',
  'BusyReworking',
  'AnsweringMachine',
  'Redirected',
  'RedirectedExternal',
]);

/** The status of one device within a route. */
export type StatusRouteStatus = MemberOf<typeof StatusRouteStatus>;
export const StatusRouteStatus = enumeration('StatusRouteStatus', [
  'Offline',
  'Online',
  'Dnd',
  'Busy',
  'BusyReworking',
  'AnsweringMachine',
  'Redirected',
  'RedirectedExternal',
]);

export type DeviceConnectionStatus = MemberOf<typeof DeviceConnectionStatus>;
export const DeviceConnectionStatus = enumeration('DeviceConnectionStatus', ['Offline', 'Online']);

/** The id is that of a person, a route or a device. */
export class PhoneStatusUpdate extends Message {
  static override className = 'PhoneStatusUpdate';

  id = int64('id', 5);
  timestamp = int64('ts', 6);
}

export class DevicePhoneStatusUpdate extends PhoneStatusUpdate {
  static override className = 'DevicePhoneStatusUpdate';

  status = one(DeviceConnectionStatus, 'status', 2);
  details = list(DevicePhoneStatusDetails, 'details', 3);
}

export class PersonPhoneStatusUpdate extends PhoneStatusUpdate {
  static override className = 'PersonPhoneStatusUpdate';

  chatId = text('jid', 2);
  online = bool('on', 3);
  dnd = bool('dnd', 4);
  message = text('msg', 5);
  busyWhileTalking = bool('bwt', 6);
  redirected = bool('red', 7);
  answeringMachine = bool('am', 8);
  redirectedToNumber = text('rtn', 9);
  incoming = bool('in', 10);
  ringing = bool('rin', 11);
  ringingIncomingCall = bool('rIC', 12);
  activeDevice = bool('ad', 13);
  talking = bool('tal', 14);
  externalCall = bool('ec', 15);
  internalCall = bool('ic', 16);
  busyUntil = int64('bu', 17);
  /** The telephony profile that the person has chosen. */
  profileName = text('pn', 18);
  profileSinceDate = int64('pd', 19);
  presenceStatus = one(PresencePresenceStatus, 'ps', 20);
  pickupAllowed = bool('pu', 21);
  pickupCallId = text('pui', 22);
  /** The other party. */
  callParticipant = one(CallParticipant, 'cp', 23);
  callParticipantRouteId = int64('cpr', 24);
  talkingSince = int64('tas', 25);
  ringingIncomingSince = int64('ris', 26);
  bookedTeamIds = list(Int64, 'bt', 27);
  ringingDelay = bool('rd', 28);
}

export class RoutePhoneStatusUpdate extends PhoneStatusUpdate {
  static override className = 'RoutePhoneStatusUpdate';

  message = text('msg', 2);
  routeStatus = one(ModelRouteStatus, 'routeStatus', 3);
  redirectedToNumber = text('rtn', 4);
  incoming = bool('in', 5);
  ringing = bool('rin', 6);
  ringingIncomingCall = bool('rIC', 7);
  activeDevice = bool('ad', 8);
  talking = bool('tal', 9);
  externalCall = bool('ec', 10);
  internalCall = bool('ic', 11);
  busyUntil = int64('bu', 12);
  registrations = text('r', 13);
  pickupAllowed = bool('pu', 14);
  pickupCallId = text('pc', 15);
  /** The other party. */
  callParticipant = one(CallParticipant, 'cp', 16);
  talkingSince = int64('tsi', 17);
  ringingIncomingSince = int64('ris', 18);
  statusLastChangeTime = int64('slc', 19);
  /** Who takes the calls of a group is told by the persons at its devices, or by `allAgentIds` where servers fill it. */
  routeDeviceStatuses = list(RouteDeviceStatus, 'ds', 20);
  availableAgentCount = int32('avag', 21);
  activeAgentCount = int32('acag', 22);
  dndAgentCount = int32('dag', 23);
  reworkingAgentCount = int32('rag', 24);
  allAgentIds = list(OptionalInt64, 'aaid', 25);
  ringingDelay = bool('rd', 26);
}

/** One registration of a device with the server. */
export class DevicePhoneStatusDetails extends Message {
  static override className = 'DevicePhoneStatusDetails';

  connectionStatus = one(DeviceConnectionStatus, 'connectionStatus', 2);
  info = text('info', 3);
  userAgent = text('userAgent', 4);
  lastUpdate = int64('lastUpdate', 5);
  nextUpdate = int64('nextUpdate', 6);
  expires = int64('expires', 7);
}

/** A device of a route, and the person who uses it. */
export class RouteDeviceStatus extends Message {
  static override className = 'RouteDeviceStatus';

  deviceId = int64('deviceId', 2);
  personId = int64('pid', 3);
  talking = bool('ta', 4);
  ringing = bool('ri', 5);
  incomingCall = bool('inc', 6);
  internalCall = bool('int', 7);
  message = text('msg', 8);
  fullDisplay = text('fd', 9);
  profileName = text('pn', 10);
  deviceStatus = one(StatusRouteStatus, 'deviceStatus', 11);
  busyUntil = int64('bu', 12);
  talkingSince = int64('ts', 13);
  ringingIncomingSince = int64('ris', 14);
  statusLastChangeTime = int64('slc', 15);
}

export class DevicePhoneStatusList extends Message {
  static override className = 'DevicePhoneStatusList';

  now = int64('now', 2);
  devicePhoneStatusUpdates = list(DevicePhoneStatusUpdate, 'devicePhoneStatusUpdates', 3);
}

export class PersonPhoneStatusList extends Message {
  static override className = 'PersonPhoneStatusList';

  now = int64('now', 2);
  phoneStatusUpdates = list(PersonPhoneStatusUpdate, 'phoneStatusUpdates', 3);
}

export class RoutePhoneStatusList extends Message {
  static override className = 'RoutePhoneStatusList';

  now = int64('now', 2);
  routePhoneStatusUpdates = list(RoutePhoneStatusUpdate, 'routePhoneStatusUpdates', 3);
}

/** Changes what a subscription watches. */
export class PhoneStatusSubscribeQueryContent extends Message {
  static override className = 'PhoneStatusSubscribeQueryContent';

  subscribeIds = mapByNumber(Int64, 'subscribeIds', 2);
  unsubscribeIds = list(Int64, 'unsubscribeIds', 3);
}

family(PhoneStatusUpdate, {
  2: DevicePhoneStatusUpdate,
  3: PersonPhoneStatusUpdate,
  4: RoutePhoneStatusUpdate,
});

contents({
  540: DevicePhoneStatusList,
  541: PersonPhoneStatusList,
  542: RoutePhoneStatusList,
  543: PhoneStatusSubscribeQueryContent,
});
