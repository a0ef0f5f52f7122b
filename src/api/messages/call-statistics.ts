/** The figures of a call center: of this moment, and of recent calls, as a whole and by slices of time. */
import {
  bool,
  contents,
  date,
  entities,
  enumeration,
  Int64,
  int32,
  int64,
  list,
  type MemberOf,
  Message,
  mapByNumber,
  OptionalInt64,
  one,
  optionalBool,
  optionalInt64,
  text,
  unordered,
} from '../codec/fields';

export type CustomCallCountOperator = MemberOf<typeof CustomCallCountOperator>;
export const CustomCallCountOperator = enumeration('CustomCallCountOperator', [
  'LessThan',
  'LessThanOrEqual',
  'Equal',
  'GreaterThan',
  'GreaterThanOrEqual',
]);

export type CustomCallCountProperty = MemberOf<typeof CustomCallCountProperty>;
export const CustomCallCountProperty = enumeration('CustomCallCountProperty', [
  'RingDuration',
  'VoiceDuration',
]);

/** Where the duration of a call is measured. */
export type CustomCallCountTarget = MemberOf<typeof CustomCallCountTarget>;
export const CustomCallCountTarget = enumeration('CustomCallCountTarget', [
  'Route',
  'Agent',
  'LastTarget',
  'Overall',
]);

export class CustomCallCountConstraint extends Message {
  static override className = 'CustomCallCountConstraint';
  static override wireOrder = [2, 5, 3, 4];

  property = one(CustomCallCountProperty, 'property', 2);
  operator = one(CustomCallCountOperator, 'operator', 3);
  target = one(CustomCallCountTarget, 'target', 4);
  value = int64('value', 5);
}

/** Asks for the number of calls that meet all constraints, such as those accepted within 20 seconds. */
export class CustomCallCount extends Message {
  static override className = 'CustomCallCount';
  static override wireOrder = [4, 5, 2, 3, 6];

  missed = bool('missed', 2);
  accepted = bool('accepted', 3);
  incoming = optionalBool('incoming', 4);
  outgoing = optionalBool('outgoing', 5);
  constraints = unordered(CustomCallCountConstraint, 'constraints', 6);
}

/** Repeats what was asked for, because nothing else tells the results apart. */
export class CustomCallCountResult extends Message {
  static override className = 'CustomCallCountResult';
  static override wireOrder = [3, 2];

  customCallCount = one(CustomCallCount, 'customCallCount', 2);
  result = int64('result', 3);
}

/** Adds to a subscription, by routes that were called first or last, or by persons who talked last, and takes from it. */
export class VoipCallRecentStatsRequest extends Message {
  static override className = 'VoipCallRecentStatsRequest';

  /** What is already at hand, by id of the statistics. */
  subscribedVersions = mapByNumber(OptionalInt64, 'v', 2);
  subscribeToInitialTargetRoute = list(OptionalInt64, 'sir', 3);
  subscribeToLastTargetRoute = list(OptionalInt64, 'slr', 4);
  subscribeToLastInternalTalkingPerson = list(OptionalInt64, 'slp', 5);
  unsubscribeFromInitialTargetRoute = list(OptionalInt64, 'uir', 6);
  unsubscribeFromLastTargetRoute = list(OptionalInt64, 'ulr', 7);
  unsubscribeFromLastInternalTalkingPerson = list(OptionalInt64, 'ulp', 8);
  fromStartDateTime = int64('fsdt', 9);
  toStartDateTime = int64('tsdt', 10);
  clientTimezone = text('jtz', 11);
  lastTargetRouteId = optionalInt64('lri', 12);
  initialTargetRouteId = optionalInt64('iri', 13);
  customCallCounts = list(CustomCallCount, 'ccc', 14);
}

/** The calls of one route or person. */
export class VoipCallRecentStats extends Message {
  static override className = 'VoipCallRecentStats';

  id = int64('i', 2);
  version = int64('v', 3);
  count = int64('ct', 4);
  cancelledCalls = int64('cc', 5);
  rejectedCalls = int64('ec', 6);
  answeringMachineCalls = int64('ac', 7);
  otherMissedCalls = int64('mc', 8);
  avgRingDurationMs = int64('ard', 9);
  maxRingDurationMs = int64('mrd', 10);
  /** Only the time for which the route or person itself was ringing. */
  avgRingDurationMsForType = int64('ardt', 11);
  maxRingDurationMsForType = int64('mrdt', 12);
  avgVoiceDurationMs = int64('avd', 13);
  maxVoiceDurationMs = int64('mvd', 14);
  /** From here on, one value for each slice of time, the oldest first. */
  countSlices = list(Int64, 'cts', 15);
  cancelledCallsSlices = list(Int64, 'ccs', 16);
  rejectedCallsSlices = list(Int64, 'ecs', 17);
  answeringMachineCallsSlices = list(Int64, 'acs', 18);
  otherMissedCallsSlices = list(Int64, 'mcs', 19);
  avgRingDurationMsSlices = list(Int64, 'ards', 20);
  maxRingDurationMsSlices = list(Int64, 'mrds', 21);
  avgRingDurationForTypeMsSlices = list(Int64, 'ardts', 22);
  maxRingDurationForTypeMsSlices = list(Int64, 'mrdts', 23);
  avgVoiceDurationMsSlices = list(Int64, 'avds', 24);
  maxVoiceDurationMsSlices = list(Int64, 'mvds', 25);
  /** The length of a slice. */
  sliceMs = int64('sms', 26);
  fromStartDateTime = int64('fsdt', 27);
  toStartDateTime = int64('tsdt', 28);
  /** The first slice may begin earlier than what it covers. */
  fromStartDateTimeConsidered = int64('fsdtc', 29);
  toStartDateTimeConsidered = int64('tsdtc', 30);
  toExternal = int64('te', 31);
  toExternalSlices = list(Int64, 'tes', 32);
  customCallCountResults = list(CustomCallCountResult, 'ccc', 33);
  repeatedCallers = int32('rc', 34);
}

export class VoipCallRecentStatsResponse extends Message {
  static override className = 'VoipCallRecentStatsResponse';
  static override wireOrder = [3, 2];

  statsById = mapByNumber(VoipCallRecentStats, 'statsById', 2);
  now = int64('now', 3);
}

/** Calls by how they went, and by the quality of their sound. */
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

export class LiveCallStatsRequest extends Message {
  static override className = 'LiveCallStatsRequest';
}

/** A dashboard that somebody has put together. */
export class CallCenterConfig extends Message {
  static override className = 'CallCenterConfig';

  id = int64('id', 2);
  name = text('name', 3);
  global = bool('global', 4);
  superiorId = int64('superiorId', 5);
  groupsIds = unordered(Int64, 'groupsIds', 6);
  /** All that it shows, in a form of the client's own. */
  json = text('json', 7);
  ownerId = int64('ownerId', 8);
  exportMail = text('exportMail', 9);
}

export class CallCenterConfigRequest extends Message {
  static override className = 'CallCenterConfigRequest';
}

contents({
  660: VoipCallRecentStatsRequest,
  661: VoipCallRecentStats,
  662: VoipCallRecentStatsResponse,
  663: LiveCallStatsRequest,
  664: CallCenterConfigRequest,
});

entities({ 685: LiveCallStats, 686: CallCenterConfig });
