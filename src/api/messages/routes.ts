import {
  bool,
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
  Text,
  text,
  unordered,
} from '../codec/fields';
import { DeviceSettings, DndUpdate } from './call-actions';
import { TimedDialplan } from './callbacks';

export type RouteRedirectType = MemberOf<typeof RouteRedirectType>;
export const RouteRedirectType = enumeration('RouteRedirectType', ['Always', 'Anonymous', 'NotAnonymous']);

export type GroupRouteType = MemberOf<typeof GroupRouteType>;
export const GroupRouteType = enumeration('GroupRouteType', ['Group', 'Queue']);

export class Route extends Message {
  static override className = 'Route';

  id = int64('id', 5);
  name = text('name', 6);
  sortName = text('sortName', 7);
  sortName2 = text('sortName2', 8);
  comment = text('comment', 9);
  internalNumber = text('internalNumber', 10);
  preferredIdentity = text('preferredIdentity', 11);
  vipPreferredIdentity = text('vipPreferredIdentity', 12);
  fromIdentity = text('fromIdentity', 13);
  privateIdentity = text('privateIdentity', 14);
  plaintextDestinations = text('plaintextDestinations', 15);
  companyId = int64('companyId', 16);
  groupId = int64('groupId', 17);
  answeringMachineId = int64('answeringMachineId', 18);
  nextRouteMsecs = int64('nextRouteMsecs', 19);
  nextDestination = text('nextDestination', 20);
  nextAnsweringMachine = bool('nextAnsweringMachine', 21);
  immediateDestination = text('immediateDestination', 22);
  immediateAnsweringMachine = bool('immediateAnsweringMachine', 23);
  afterTimeMs = int64('afterTimeMs', 24);
  afterTimeDestination = text('afterTimeDestination', 25);
  afterTimeAnsweringMachine = bool('afterTimeAnsweringMachine', 26);
  busyDestination = text('busyDestination', 27);
  busyAnsweringMachine = bool('busyAnsweringMachine', 28);
  dndDestination = text('dndDestination', 29);
  dndAnsweringMachine = bool('dndAnsweringMachine', 30);
  unavailableDestination = text('unavailableDestination', 31);
  unavailableAnsweringMachine = bool('unavailableAnsweringMachine', 32);
  redirectInternalCalls = bool('redirectInternalCalls', 33);
  redirectExternalCalls = bool('redirectExternalCalls', 34);
  redirectToSource = bool('redirectToSource', 35);
  ignoreInternalDnd = bool('ignoreInternalDnd', 36);
  ignoreExternalDnd = bool('ignoreExternalDnd', 37);
  ignoreVipDnd = bool('ignoreVipDnd', 38);
  dontChangeWithProfile = bool('dontChangeWithProfile', 39);
  destinations = list(Text, 'destinations', 40);
  devicesIds = list(Int64, 'devicesIds', 41);
  teamsIds = list(Int64, 'teamsIds', 42);
  blockListIds = list(Int64, 'blockListIds', 43);
  vipListIds = list(Int64, 'vipListIds', 44);
  timedDialplans = list(TimedDialplan, 'timedDialplans', 45);
  timedRedirects = list(TimedRedirect, 'timedRedirects', 46);
  voipRouteRings = list(VoipRouteRing, 'voipRouteRings', 47);
  waitIvrTargets = list(WaitIvrRedirect, 'waitIvrTargets', 48);
}

export class PersonRoute extends Route {
  static override className = 'PersonRoute';

  personId = int64('personId', 2);
}

export class GroupRoute extends Route {
  static override className = 'GroupRoute';
  static override wireOrder = [3, 4, 5, 2];

  routeType = one(GroupRouteType, 'routeType', 2);
  callbackDetectionSeconds = int32('callbackDetectionSeconds', 3);
  originalAgentRingSeconds = int32('originalAgentRingSeconds', 4);
  vip = bool('vip', 5);
}

export class OutgoingRoute extends Route {
  static override className = 'OutgoingRoute';

  dialPrefix = text('dialPrefix', 2);
  outgoingTransformations = list(OutgoingTransformation, 'outgoingTransformations', 3);
  numberblocksIds = list(Int64, 'numberblocksIds', 4);
  externalDomainId = int64('externalDomainId', 5);
  metric = int64('metric', 6);
  defaultRoute = bool('defaultRoute', 7);
  forcedDefaultRoute = bool('forcedDefaultRoute', 8);
  ignoreForcedDefaultRoute = bool('ignoreForcedDefaultRoute', 9);
  recordHistory = bool('recordHistory', 10);
  external = bool('external', 11);
  maximumOutboundCallDurationMsecs = int64('maximumOutboundCallDurationMsecs', 12);
}

export class TimedRedirect extends Message {
  static override className = 'TimedRedirect';

  denotation = text('co', 2);
  endDate = date('ed', 3);
  endTime = date('et', 4);
  fromFilter = text('ff', 5);
  redirectType = one(RouteRedirectType, 'rt', 6);
  startDate = date('sd', 7);
  startTime = date('sti', 8);
  targetNumber = text('tn', 9);
  targetNumberMsecs = int64('tnmsec', 10);
  dayTypeFr = bool('fr', 11);
  dayTypeHoliday = bool('hd', 12);
  dayTypeMo = bool('mo', 13);
  dayTypeSa = bool('sa', 14);
  dayTypeSu = bool('su', 15);
  dayTypeTh = bool('th', 16);
  dayTypeTu = bool('tu', 17);
  dayTypeWe = bool('we', 18);
}

export class WaitIvrRedirect extends Message {
  static override className = 'WaitIvrRedirect';

  digits = text('digits', 2);
  target = text('target', 3);
}

export class VoipRouteRing extends Message {
  static override className = 'VoipRouteRing';

  id = int64('id', 2);
  name = text('name', 3);
  devicesIds = unordered(Int64, 'devicesIds', 4);
  teamsIds = unordered(Int64, 'teamsIds', 5);
  sequentialMsecs = int64('sequentialMsecs', 6);
  busyWait = bool('busyWait', 7, true);
  dndWait = bool('dndWait', 8);
  unavailableWait = bool('unavailableWait', 9);
  nextRingMsecs = int64('nextRingMsecs', 10, 30000);
  soundFileId = int64('soundFileId', 11);
  ringingSoundFileId = int64('ringingSoundFileId', 12);
  waitSoundFileId = int64('waitSoundFileId', 13);
}

export class OutgoingTransformation extends Message {
  static override className = 'OutgoingTransformation';

  regex = text('regex', 2);
  target = text('target', 3);
}

export class RouteNumberContext extends Message {
  static override className = 'RouteNumberContext';

  countryCode = text('countryCode', 2);
  cityCode = text('cityCode', 3);
  prefix = text('prefix', 4);
}

export class RouteSettings extends Message {
  static override className = 'RouteSettings';

  routeId = int64('routeId', 2);
  dnd = bool('dnd', 3);
  busyWhileTalking = bool('busyWhileTalking', 4);
  message = text('message', 5);
  redirectSettingAllowed = bool('redirectSettingAllowed', 6);
  deviceSettings = list(DeviceSettings, 'deviceSettings', 7);
  route = one(Route, 'route', 8);
  context = one(RouteNumberContext, 'context', 9);
}

export class RouteDndUpdate extends Message {
  static override className = 'RouteDndUpdate';

  routeId = int64('routeId', 2);
  dndUpdate = one(DndUpdate, 'dndUpdate', 3);
}

export class RouteDeviceDndUpdate extends Message {
  static override className = 'RouteDeviceDndUpdate';

  routeId = int64('routeId', 2);
  deviceId = int64('deviceId', 3);
  dndUpdate = one(DndUpdate, 'dndUpdate', 4);
}

export class StatusRouteSettings extends Message {
  static override className = 'StatusRouteSettings';

  busyDestination = text('busyDestination', 2);
  dndDestination = text('dndDestination', 3);
  message = text('message', 4);
  nextDestination = text('nextDestination', 5);
  nextRouteMsecs = int64('nextRouteMsecs', 6);
  nextRouteSafeMsecs = int64('nextRouteSafeMsecs', 7);
  routeId = int64('routeId', 8);
  unavailableDestination = text('unavailableDestination', 9);
  busyAnsweringMachine = bool('busyAnsweringMachine', 10);
  busyWait = bool('busyWait', 11);
  busyWhileTalking = bool('busyWhileTalking', 12);
  dnd = bool('dnd', 13);
  dndAnsweringMachine = bool('dndAnsweringMachine', 14);
  dndWait = bool('dndWait', 15);
  ignoreInternalDnd = bool('ignoreInternalDnd', 16);
  ignoreVipDnd = bool('ignoreVipDnd', 17);
  neverIgnoreBusyWhileTalking = bool('neverIgnoreBusyWhileTalking', 18);
  nextAnsweringMachine = bool('nextAnsweringMachine', 19);
  redirectInternalCalls = bool('redirectInternalCalls', 20);
  unavailableAnsweringMachine = optionalBool('unavailableAnsweringMachine', 21);
}

export class SoundFile extends Message {
  static override className = 'SoundFile';

  id = int64('id', 2);
  tenantId = int64('te', 3);
  companyId = int64('co', 4);
  personId = int64('pe', 5);
  name = text('n', 6);
  description = text('description', 7);
  lastModifiedAt = date('lma', 8);
  mimeDocuments = list(SoundFileMimeDoc, 'sf', 9);
  mimeDocumentId = int64('s', 10);
  insertSilence = int32('si', 11, 2);
  defaultOnHold = bool('dh', 12);
  defaultDialout = bool('dd', 13);
  defaultBusy = bool('b', 14);
  defaultCatch = bool('dc', 15);
  defaultRefer = bool('dr', 16);
  defaultAskDialout = bool('da', 17);
  highpassFrequency = int32('hf', 18, 100);
  lowpassFrequency = int32('lf', 19);
  dbfs = optionalDouble('db', 20);
  timezone = text('tz', 21);
}

export class SoundFileMimeDoc extends Message {
  static override className = 'SoundFileMimeDoc';
  static override wireOrder = [5, 3, 4, 2, 6];

  id = int64('id', 2);
  active = bool('active', 3, true);
  index = int32('index', 4);
  mimeDocumentId = int64('mimeDocumentId', 5);
  soundFileId = int64('soundFileId', 6);
}

export class TimedSoundFile extends Message {
  static override className = 'TimedSoundFile';

  id = int64('id', 2);
  lastModifiedAt = date('lma', 3);
  soundFileId = int64('sf', 4);
  name = text('na', 5);
  mimeDocuments = list(TimedSoundFileMimeDoc, 'mds', 6);
  mimeDocumentId = int64('md', 7);
  startDate = date('sd', 8);
  endDate = date('ed', 9);
  startTime = date('stt', 10);
  endTime = date('et', 11);
  dayTypeMo = bool('mo', 12);
  dayTypeTu = bool('tu', 13);
  dayTypeWe = bool('we', 14);
  dayTypeTh = bool('th', 15);
  dayTypeFr = bool('fr', 16);
  dayTypeSa = bool('sa', 17);
  dayTypeSu = bool('su', 18, true);
  dayTypeHoliday = bool('hy', 19, true);
  fromFilter = text('ff', 20);
  insertSilence = int32('is', 21, 2);
  highpassFrequency = int32('hf', 22, 100);
  lowpassFrequency = int32('lf', 23);
  dbfs = optionalDouble('df', 24);
}

export class TimedSoundFileMimeDoc extends Message {
  static override className = 'TimedSoundFileMimeDoc';
  static override wireOrder = [6, 5, 3, 4, 2];

  id = int64('id', 2);
  active = bool('active', 3, true);
  index = optionalInt32('index', 4);
  mimeDocumentId = int64('mimeDocumentId', 5);
  timedSoundFileId = int64('timedSoundFileId', 6);
}

family(Route, { 2: PersonRoute, 3: GroupRoute, 4: OutgoingRoute });

entities({ 245: VoipRouteRing, 246: SoundFile, 247: TimedSoundFile });
