/** Lines: what a number rings, in which order, and where calls go when nobody answers. */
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
  OptionalInt64,
  one,
  optionalBool,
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

/** What all lines have in common. A redirection goes to a number, or else to voice mail. */
export class Route extends Message {
  static override className = 'Route';
  static override wireOrder = [51, 53, 50, 58, 52, 55, 56, 57, 54];

  id = int64('id', 5);
  name = text('name', 6);
  sortName = text('sortName', 7);
  sortName2 = text('sortName2', 8);
  comment = text('comment', 9);
  internalNumber = text('internalNumber', 10);
  preferredIdentity = text('preferredIdentity', 11);
  vipPreferredIdentity = text('vipPreferredIdentity', 12);
  fromIdentity = text('fromIdentity', 13);
  /** Stands in place of the number, which those who are called don't get to see then. */
  privateIdentity = text('privateIdentity', 14);
  /** The numbers of the line as they were typed, several in one text. */
  plaintextDestinations = text('plaintextDestinations', 15);
  companyId = int64('companyId', 16);
  groupId = int64('groupId', 17);
  locationId = int64('locationId', 18);
  voipDomainId = int64('voipDomainId', 19);
  callPositionGroupId = int64('callPositionGroupId', 20);
  /** People find the line when they search. */
  displayInFrontend = bool('displayInFrontend', 21, true);
  displayInPresenceView = bool('displayInPresenceView', 22);
  includeInGroupCall = bool('includeInGroupCall', 23, true);
  sequentialMsecs = int64('sequentialMsecs', 24);
  ignoreRingingDelayInternal = bool('ignoreRingingDelayInternal', 25);
  ignoreSoundFilesInternal = bool('ignoreSoundFilesInternal', 26);
  test = bool('test', 27);
  /** Voice mail of the line; without it, redirections to voice mail do nothing. */
  answeringMachineId = int64('answeringMachineId', 28);
  /** Redirects calls after this time: at once with 0, never with -1. */
  nextRouteMsecs = int64('nextRouteMsecs', 29, -1);
  nextDestination = text('nextDestination', 30);
  nextAnsweringMachine = bool('nextAnsweringMachine', 31);
  /** What the redirection goes back to when it is switched on again, at once or after a time. */
  immediateDestination = text('immediateDestination', 32);
  immediateAnsweringMachine = bool('immediateAnsweringMachine', 33);
  afterTimeMs = int64('afterTimeMs', 34);
  afterTimeDestination = text('afterTimeDestination', 35);
  afterTimeAnsweringMachine = bool('afterTimeAnsweringMachine', 36);
  /**
   * Where calls go that find the line busy, not to be disturbed or out of reach, unless all are redirected at
   * once.
   */
  busyDestination = text('busyDestination', 37);
  busyAnsweringMachine = bool('busyAnsweringMachine', 38);
  dndDestination = text('dndDestination', 39);
  dndAnsweringMachine = bool('dndAnsweringMachine', 40);
  unavailableDestination = text('unavailableDestination', 41);
  unavailableAnsweringMachine = bool('unavailableAnsweringMachine', 42);
  redirectInternalCalls = bool('redirectInternalCalls', 43, true);
  redirectExternalCalls = bool('redirectExternalCalls', 44, true);
  redirectToSource = bool('redirectToSource', 45, true);
  ignoreInternalDnd = bool('ignoreInternalDnd', 46);
  ignoreExternalDnd = bool('ignoreExternalDnd', 47);
  ignoreVipDnd = bool('ignoreVipDnd', 48);
  /** The redirections belong to the line, not to the profile of its user. */
  dontChangeWithProfile = bool('dontChangeWithProfile', 49);
  destinations = list(Text, 'destinations', 50);
  devicesIds = list(Int64, 'devicesIds', 51);
  teamsIds = list(Int64, 'teamsIds', 52);
  blockListIds = list(Int64, 'blockListIds', 53);
  vipListIds = list(Int64, 'vipListIds', 54);
  timedDialplans = list(TimedDialplan, 'timedDialplans', 55);
  timedRedirects = list(TimedRedirect, 'timedRedirects', 56);
  voipRouteRings = list(VoipRouteRing, 'voipRouteRings', 57);
  waitIvrTargets = list(WaitIvrRedirect, 'waitIvrTargets', 58);
}

export class PersonRoute extends Route {
  static override className = 'PersonRoute';

  personId = int64('personId', 2);
}

/** Shares out calls among the people of a group. */
export class GroupRoute extends Route {
  static override className = 'GroupRoute';
  static override wireOrder = [3, 4, 5, 2];

  routeType = one(GroupRouteType, 'routeType', 2);
  callbackDetectionSeconds = int32('callbackDetectionSeconds', 3);
  originalAgentRingSeconds = int32('originalAgentRingSeconds', 4);
  vip = bool('vip', 5);
}

/** Carries calls to the outside. */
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

/** A redirection for certain days and hours. */
export class TimedRedirect extends Message {
  static override className = 'TimedRedirect';

  /** What people call it. */
  denotation = text('co', 2);
  endDate = date('ed', 3);
  endTime = date('et', 4);
  /** Only for callers with such a number. */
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

/** Where a waiting caller gets by pressing keys. */
export class WaitIvrRedirect extends Message {
  static override className = 'WaitIvrRedirect';

  digits = text('digits', 2);
  target = text('target', 3);
}

/** One step of ringing; the next follows after `nextRingMsecs`. */
export class VoipRouteRing extends Message {
  static override className = 'VoipRouteRing';

  id = int64('id', 2);
  name = text('name', 3);
  devicesIds = unordered(OptionalInt64, 'devicesIds', 4);
  teamsIds = unordered(OptionalInt64, 'teamsIds', 5);
  sequentialMsecs = int64('sequentialMsecs', 6);
  busyWait = bool('busyWait', 7, true);
  dndWait = bool('dndWait', 8);
  unavailableWait = bool('unavailableWait', 9);
  nextRingMsecs = int64('nextRingMsecs', 10, 30000);
  soundFileId = int64('soundFileId', 11);
  ringingSoundFileId = int64('ringingSoundFileId', 12);
  waitSoundFileId = int64('waitSoundFileId', 13);
}

/** Rewrites dialled numbers. */
export class OutgoingTransformation extends Message {
  static override className = 'OutgoingTransformation';

  regex = text('regex', 2);
  target = text('target', 3);
}

/** Completes numbers that were dialled as people write them down. */
export class RouteNumberContext extends Message {
  static override className = 'RouteNumberContext';

  countryCode = text('countryCode', 2);
  cityCode = text('cityCode', 3);
  /** Dialled to get an outside line. */
  prefix = text('prefix', 4);
}

/** What its user may see and change of a line. */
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

/** The part of a line that a saved status holds. */
export class StatusRouteSettings extends Message {
  static override className = 'StatusRouteSettings';

  busyDestination = text('busyDestination', 2);
  dndDestination = text('dndDestination', 3);
  ignoreExternalDnd = optionalBool('ignoreExternalDnd', 4);
  message = text('message', 5);
  nextDestination = text('nextDestination', 6);
  nextRouteMsecs = int64('nextRouteMsecs', 7);
  nextRouteSafeMsecs = int64('nextRouteSafeMsecs', 8);
  redirectExternalCalls = optionalBool('redirectExternalCalls', 9);
  redirectToSource = optionalBool('redirectToSource', 10);
  routeId = int64('routeId', 11);
  unavailableDestination = text('unavailableDestination', 12);
  busyAnsweringMachine = bool('busyAnsweringMachine', 13);
  busyWait = bool('busyWait', 14);
  busyWhileTalking = bool('busyWhileTalking', 15);
  dnd = bool('dnd', 16);
  dndAnsweringMachine = bool('dndAnsweringMachine', 17);
  dndWait = bool('dndWait', 18);
  ignoreInternalDnd = bool('ignoreInternalDnd', 19);
  ignoreVipDnd = bool('ignoreVipDnd', 20);
  neverIgnoreBusyWhileTalking = bool('neverIgnoreBusyWhileTalking', 21);
  nextAnsweringMachine = bool('nextAnsweringMachine', 22);
  redirectInternalCalls = bool('redirectInternalCalls', 23);
  unavailableAnsweringMachine = bool('unavailableAnsweringMachine', 24);
}

/** A status that a person has saved, to switch to it with everything that belongs to it. */
export class AccessStatus extends Message {
  static override className = 'AccessStatus';
  static override wireOrder = [8, 4, 3, 2, 6, 5, 7];

  id = int64('id', 2);
  personId = int64('personId', 3);
  name = text('name', 4);
  message = text('message', 5);
  dnd = bool('dnd', 6);
  busyWhileTalking = bool('busyWhileTalking', 7);
  statusRouteSettings = list(StatusRouteSettings, 'statusRouteSettings', 8);
}

family(Route, { 2: PersonRoute, 3: GroupRoute, 4: OutgoingRoute });

entities({ 245: Route, 246: VoipRouteRing, 247: AccessStatus });
