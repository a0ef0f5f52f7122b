import {
  bool,
  contents,
  date,
  entities,
  enumeration,
  family,
  Int64,
  int32,
  int64,
  list,
  type MemberOf,
  Message,
  one,
  optionalBool,
  optionalDouble,
  optionalInt32,
  optionalInt64,
  Text,
  text,
  unordered,
} from '../codec/fields';
import { CustomSoundFieldDefinition, CustomStringFieldDefinition } from './custom-fields';
import { DeviceConnectionStatus, StatusRouteStatus } from './phone-status';
import { GroupRouteType } from './routes';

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

export type RoutePcapFilter = MemberOf<typeof RoutePcapFilter>;
export const RoutePcapFilter = enumeration('RoutePcapFilter', ['All', 'Full', 'Yes', 'No']);

export type RouteRequestMode = MemberOf<typeof RouteRequestMode>;
export const RouteRequestMode = enumeration('RouteRequestMode', [
  'All',
  'PersonRoute',
  'GroupRoute',
  'OutgoingRoute',
]);

export type NumberListType = MemberOf<typeof NumberListType>;
export const NumberListType = enumeration('NumberListType', ['Block', 'Vip']);

export class MimeDocument extends Message {
  static override className = 'MimeDocument';

  id = int64('id', 5);
  name = text('name', 6);
  created = date('created', 7);
}

export class Audio extends MimeDocument {
  static override className = 'Audio';
}

export class Image extends MimeDocument {
  static override className = 'Image';
}

export class Video extends MimeDocument {
  static override className = 'Video';
}

export class LiveCallStats extends Message {
  static override className = 'LiveCallStats';

  id = int64('id', 2);
  timestamp = date('lcst', 3);
  accepted = int32('lcsacc', 4);
  hungUp = int32('lcshu', 5);
  rejected = int32('lcsrej', 6);
  answeringMachine = int32('lcsam', 7);
  failed = int32('lcsf', 8);
  other = int32('lcsoth', 9);
  open = int32('lcsop', 10);
  excellent = int32('lcsex', 11);
  good = int32('lcsgo', 12);
  poor = int32('lcspr', 13);
  noAudio = int32('lcsna', 14);
  noStats = int32('lcsns', 15);
}

export class ButtonConfiguration extends Message {
  static override className = 'ButtonConfiguration';

  id = int64('id', 2);
  autoconfigDeviceId = int64('aid', 3);
  key = text('ke', 4);
  name = text('na', 5);
  sipPhoneId = int64('sid', 6);
  routeId = int64('rid', 7);
  teamId = int64('tid', 8);
  groupId = int64('gid', 9);
  number = text('nu', 10);
  buttonType = text('bt', 11);
}

export class CallCenterConfig extends Message {
  static override className = 'CallCenterConfig';

  id = int64('id', 2);
  name = text('name', 3);
  global = bool('global', 4);
  superiorId = int64('superiorId', 5);
  groupsIds = unordered(Int64, 'groupsIds', 6);
  json = text('json', 7);
  ownerId = int64('ownerId', 8);
  exportMail = text('exportMail', 9);
}

export class CallPositionAnnouncement extends Message {
  static override className = 'CallPositionAnnouncement';
  static override wireOrder = [5, 6, 3, 4, 2];

  id = int64('id', 2);
  name = text('name', 3);
  tenantId = int64('tenantId', 4);
  companyId = int64('companyId', 5);
  positionSoundFilesIds = unordered(Int64, 'positionSoundFilesIds', 6);
}

export class CallPositionGroup extends Message {
  static override className = 'CallPositionGroup';

  id = int64('id', 2);
  name = text('na', 3);
  companyId = int64('co', 4);
  announcementId = int64('an', 5);
  interruptPlayingFile = bool('ipf', 6);
  playDuringRingingDelay = bool('pdrd', 7);
  playDuringRinging = bool('pdr', 8);
  countOpen = bool('cno', 9);
  countRinging = bool('cnr', 10);
  minimumDelayMsecs = int64('mdms', 11, 10000);
  repeatPositionIntervalMsecs = int64('rpms', 12);
}

export class PositionAnnouncementSoundFile extends Message {
  static override className = 'PositionAnnouncementSoundFile';

  id = int64('id', 2);
  lastModifiedAt = date('lma', 3);
  fromPos = optionalInt32('fp', 4);
  insertSilence = int32('is', 5);
  highpassFrequency = int32('hf', 6);
  lowpassFrequency = int32('lf', 7);
  dbfs = optionalDouble('dbfs', 8);
  callPositionAnnouncementId = int64('cp', 9);
  mimeDocumentId = int64('mi', 10);
  mimeDocuments = list(PositionAnnouncementSoundFileMimeDoc, 'mds', 11);
}

export class PositionAnnouncementSoundFileMimeDoc extends Message {
  static override className = 'PositionAnnouncementSoundFileMimeDoc';
  static override wireOrder = [4, 3, 2, 5];

  id = int64('id', 2);
  index = optionalInt32('index', 3);
  mimeDocumentId = int64('mimeDocumentId', 4);
  positionAnnouncementSoundFileId = int64('positionAnnouncementSoundFileId', 5);
}

export class DialplanEntry extends Message {
  static override className = 'DialplanEntry';

  id = int64('id', 2);
  dialplanId = int64('dialplanId', 3);
  plaintextDestinations = text('plaintextDestinations', 4);
  destinations = unordered(Text, 'destinations', 5);
  finished = bool('finished', 6);
  longest = bool('longest', 7);
  matches = text('matches', 8);
  replace = text('replace', 9);
  description = text('description', 10);
  routeViaId = int64('routeViaId', 11);
}

export class DialplanEntryRequest extends Message {
  static override className = 'DialplanEntryRequest';
  static override tag = { di: 'DialplanEntryRequest' };

  dialplanId = int64('dialplanId', 2);
}

export class NumberList extends Message {
  static override className = 'NumberList';

  id = int64('id', 2);
  name = text('name', 3);
  tenantId = int64('tenantId', 4);
  companyId = int64('companyId', 5);
  personId = int64('personId', 6);
  numberListType = one(NumberListType, 'numberListType', 7, 'Block');
  parentsIds = unordered(Int64, 'parentsIds', 8);
  plaintextNumbers = text('plaintextNumbers', 9);
  numbers = unordered(Text, 'numbers', 10);
}

export class PersonalIvrConfiguration extends Message {
  static override className = 'PersonalIvrConfiguration';

  id = int64('id', 2);
  name = text('nm', 3);
  tenantId = int64('te', 4);
  companyId = int64('co', 5);
  personId = int64('pe', 6);
  parentId = int64('pa', 7);
  personalIvrConfigurationSoundFilesIds = unordered(Int64, 'sf', 8);
}

export class ScriptTemplate extends Message {
  static override className = 'ScriptTemplate';

  id = int64('id', 2);
  name = text('na', 3);
  description = text('des', 4);
  companyId = int64('co', 5);
  customStringFields = list(CustomStringFieldDefinition, 'csf', 6);
  customSoundfileFields = list(CustomSoundFieldDefinition, 'csff', 7);
  script = text('sr', 8);
  nameResolution = bool('nameResolution', 9);
}

export class TimedProfile extends Message {
  static override className = 'TimedProfile';

  id = int64('id', 2);
  profileId = int64('pr', 3);
  active = bool('ac', 4, true);
  time = date('ti', 5);
  dayTypeMo = bool('mo', 6);
  dayTypeTu = bool('tu', 7);
  dayTypeWe = bool('we', 8);
  dayTypeTh = bool('th', 9);
  dayTypeFr = bool('fr', 10);
  dayTypeSa = bool('sa', 11);
  dayTypeSu = bool('su', 12);
  dayTypeHoliday = bool('ho', 13);
  userId = int64('userId', 14);
}

export class TimedSoundFileRequest extends Message {
  static override className = 'TimedSoundFileRequest';
  static override tag = { ti: 'TimedSoundFileRequest' };

  soundFileId = int64('soundFileId', 2);
}

export class DeviceRequest extends Message {
  static override className = 'DeviceRequest';
  static override tag = { dr: 'Device' };

  mode = one(DeviceRequestMode, 'mode', 2);
  myDevices = bool('myDevices', 3);
  deviceStatus = unordered(DeviceConnectionStatus, 'deviceStatus', 4);
  autoconfigDeviceId = int64('autoconfigDeviceId', 5);
  routeId = int64('routeId', 6);
  peerHostPort = text('peerHostPort', 7);
  hasRoutes = optionalBool('hasRoutes', 8);
  groupIds = list(Int64, 'groupIds', 9);
  companyId = int64('companyId', 10);
  personId = int64('personId', 11);
  locationId = int64('locationId', 12);
  interconnectFor = int64('icf', 13);
  onlineTypes = unordered(DeviceOnlineType, 'ot', 14);
  registrationSearchText = text('ws', 15);
}

export class RouteRequest extends Message {
  static override className = 'RouteRequest';
  static override tag = { dr: 'Route' };

  mode = one(RouteRequestMode, 'mode', 2);
  myRoutes = bool('myRoutes', 3);
  routesByPersonId = int64('routesByPersonId', 4);
  routeStatus = unordered(StatusRouteStatus, 'routeStatus', 5);
  hasCallRecording = optionalBool('hasCallRecording', 6);
  groupRouteType = unordered(GroupRouteType, 'groupRouteType', 7);
  companyId = optionalInt64('cid', 8);
  locationId = optionalInt64('lid', 9);
  voipDomainId = optionalInt64('did', 10);
  groupId = optionalInt64('gid', 11);
  teamIds = unordered(Int64, 'tid', 12);
  callPositionGroupId = optionalInt64('cpid', 13);
  idsToRemove = unordered(Int64, 'idsr', 14);
  onlyWritable = optionalBool('fwfna', 15);
  routePcapFilter = one(RoutePcapFilter, 'pf', 16);
  multiselect = optionalBool('ms', 17);
}

export class UserDevicePushReg extends Message {
  static override className = 'UserDevicePushReg';

  id = int64('id', 2);
  userDeviceId = int64('userDeviceId', 3);
  sipPhoneIds = unordered(Int64, 'dev', 4);
  appId = text('appId', 5);
  pushMfaCodes = bool('pushMfaCodes', 6);
  voipToken = text('voipToken', 7);
  standardToken = text('standardToken', 8);
  pushErrorCount = int32('pushErrorCount', 9);
  pushMissedCallCount = int32('pushMissedCallCount', 10);
  pushUnreadVoiceBoxCount = int32('pushUnreadVoiceBoxCount', 11);
  pushUnreadFaxCount = int32('pushUnreadFaxCount', 12);
  pushMissedChatCount = int32('pushMissedChatCount', 13);
  androidSupportsMissedCallDataNotification = bool('androidSupportsMissedCallDataNotification', 14);
  online = bool('online', 15);
  offlineSince = int64('offlineSince', 16);
}

export class ChatMessageMarkRead extends Message {
  static override className = 'ChatMessageMarkRead';

  sequenceNumber = int64('sequenceNumber', 2);
  jid = text('jid', 3);
  date = int64('date', 4);
}

family(MimeDocument, { 2: Audio, 3: Image, 4: Video });

contents({
  900: DialplanEntryRequest,
  901: TimedSoundFileRequest,
  902: DeviceRequest,
  903: RouteRequest,
  904: ChatMessageMarkRead,
});

entities({
  925: MimeDocument,
  926: LiveCallStats,
  927: ButtonConfiguration,
  928: CallCenterConfig,
  929: CallPositionAnnouncement,
  930: CallPositionGroup,
  931: PositionAnnouncementSoundFile,
  932: DialplanEntry,
  933: NumberList,
  934: PersonalIvrConfiguration,
  935: ScriptTemplate,
  936: TimedProfile,
  937: UserDevicePushReg,
});
