import {
  bool,
  contents,
  enumeration,
  Int64,
  int32,
  int64,
  list,
  type MemberOf,
  Message,
  mapByNumber,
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

export class CustomCallCount extends Message {
  static override className = 'CustomCallCount';
  static override wireOrder = [4, 5, 2, 3, 6];

  missed = bool('missed', 2);
  accepted = bool('accepted', 3);
  incoming = optionalBool('incoming', 4);
  outgoing = optionalBool('outgoing', 5);
  constraints = unordered(CustomCallCountConstraint, 'constraints', 6);
}

export class CustomCallCountResult extends Message {
  static override className = 'CustomCallCountResult';
  static override wireOrder = [3, 2];

  customCallCount = one(CustomCallCount, 'customCallCount', 2);
  result = int64('result', 3);
}

export class VoipCallRecentStatsRequest extends Message {
  static override className = 'VoipCallRecentStatsRequest';

  subscribedVersions = mapByNumber(Int64, 'v', 2);
  subscribeToInitialTargetRoute = list(Int64, 'sir', 3);
  subscribeToLastTargetRoute = list(Int64, 'slr', 4);
  subscribeToLastInternalTalkingPerson = list(Int64, 'slp', 5);
  unsubscribeFromInitialTargetRoute = list(Int64, 'uir', 6);
  unsubscribeFromLastTargetRoute = list(Int64, 'ulr', 7);
  unsubscribeFromLastInternalTalkingPerson = list(Int64, 'ulp', 8);
  fromStartDateTime = int64('fsdt', 9);
  toStartDateTime = int64('tsdt', 10);
  clientTimezone = text('jtz', 11);
  lastTargetRouteId = optionalInt64('lri', 12);
  initialTargetRouteId = optionalInt64('iri', 13);
  customCallCounts = list(CustomCallCount, 'ccc', 14);
}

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
  avgRingDurationMsForType = int64('ardt', 11);
  maxRingDurationMsForType = int64('mrdt', 12);
  avgVoiceDurationMs = int64('avd', 13);
  maxVoiceDurationMs = int64('mvd', 14);
  sliceMs = int64('sms', 15);
  fromStartDateTime = int64('fsdt', 16);
  toStartDateTime = int64('tsdt', 17);
  fromStartDateTimeConsidered = int64('fsdtc', 18);
  toStartDateTimeConsidered = int64('tsdtc', 19);
  toExternal = int64('te', 20);
  toExternalSlices = list(Int64, 'tes', 21);
  customCallCountResults = list(CustomCallCountResult, 'ccc', 22);
  repeatedCallers = int32('rc', 23);
}

export class VoipCallRecentStatsResponse extends Message {
  static override className = 'VoipCallRecentStatsResponse';
  static override wireOrder = [3, 2];

  statsById = mapByNumber(VoipCallRecentStats, 'statsById', 2);
  now = int64('now', 3);
}

contents({ 660: VoipCallRecentStatsRequest, 661: VoipCallRecentStats, 662: VoipCallRecentStatsResponse });
