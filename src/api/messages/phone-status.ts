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
  one,
  text,
} from '../codec/fields';
import { CallParticipant } from './active-calls';
import { PresencePresenceStatus } from './presence';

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

export class PhoneStatusUpdate extends Message {
  static override className = 'PhoneStatusUpdate';

  id = int64('id', 5);
  timestamp = int64('timestamp', 6);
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
  profileName = text('pn', 18);
  profileSinceDate = int64('pd', 19);
  presenceStatus = one(PresencePresenceStatus, 'ps', 20);
  pickupAllowed = bool('pu', 21);
  pickupCallId = text('pui', 22);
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
  pickupAllowed = bool('pu', 13);
  pickupCallId = text('pc', 14);
  callParticipant = one(CallParticipant, 'cp', 15);
  talkingSince = int64('tsi', 16);
  ringingIncomingSince = int64('ris', 17);
  statusLastChangeTime = int64('slc', 18);
  routeDeviceStatuses = list(RouteDeviceStatus, 'ds', 19);
  availableAgentCount = int32('avag', 20);
  activeAgentCount = int32('acag', 21);
  dndAgentCount = int32('dag', 22);
  reworkingAgentCount = int32('rag', 23);
  allAgentIds = list(Int64, 'aaid', 24);
  ringingDelay = bool('rd', 25);
}

export class DevicePhoneStatusDetails extends Message {
  static override className = 'DevicePhoneStatusDetails';

  connectionStatus = one(DeviceConnectionStatus, 'connectionStatus', 2);
  info = text('info', 3);
  userAgent = text('userAgent', 4);
  lastUpdate = int64('lastUpdate', 5);
  nextUpdate = int64('nextUpdate', 6);
  expires = int64('expires', 7);
}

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

export class PhoneStatusSubscribeQueryContent extends Message {
  static override className = 'PhoneStatusSubscribeQueryContent';

  subscribeIds = mapByNumber(Int64, 'subscribeIds', 2);
  unsubscribeIds = list(Int64, 'unsubscribeIds', 3);
}

family(
  PhoneStatusUpdate,
  { 2: DevicePhoneStatusUpdate, 3: PersonPhoneStatusUpdate, 4: RoutePhoneStatusUpdate },
  { standsAlone: false },
);

contents({
  540: PhoneStatusUpdate,
  541: DevicePhoneStatusList,
  542: PersonPhoneStatusList,
  543: RoutePhoneStatusList,
  544: PhoneStatusSubscribeQueryContent,
});
