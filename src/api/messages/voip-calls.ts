/**
 * The server's own records of calls, for the administration; call-history.ts holds a user's view of the same calls.
 */
import {
  bool,
  contents,
  date,
  entities,
  id,
  int64,
  list,
  Message,
  OptionalInt64,
  one,
  optionalBool,
  optionalInt64,
  text,
} from '../codec/fields';
import { CallParticipant, CallSource, CallTargetRoute } from './active-calls';
import { VoipCallPersonalDirectionType } from './call-history';

export class VoipCall extends Message {
  static override className = 'VoipCall';

  id = int64('id', 2);
  /** Under this id the call ran. */
  opvxCallId = text('cid', 3);
  domain = text('do', 4);
  /** The call that was passed on and became this one. */
  referringOpvxCallId = text('rcid', 5);
  dialedUri = text('du', 6);
  dialedNumber = text('dn', 7);
  dialedNumberBeautified = text('dnb', 8, '');
  remoteNumberBeautified = text('rnb', 9, '');
  remoteNumberCountry = text('rnc', 10, '');
  remoteNumberRegion = text('rnr', 11, '');
  starttime = date('sti', 12);
  /** When it was answered. */
  ack = date('at', 13);
  endtime = date('et', 14);
  duration = int64('dur', 15);
  missed = bool('m', 16);
  incoming = bool('in', 17);
  outgoing = bool('og', 18);
  /** The name of a `CallClosedReason`. */
  callClosedReason = text('ccr', 19);
  answeringMachine = bool('am', 20);
  fax = bool('f', 21);
  ringDelayDuration = int64('rdd', 22);
  internalRingDuration = int64('ird', 23);
  internalTalkingDuration = int64('itd', 24);
  waitDuration = int64('wd', 25);
  scriptDuration = int64('sd', 26);
  callSource = one(CallSource, 'cs', 27);
  /** The lines that the call was offered to, one after the other. */
  targets = list(CallTargetRoute, 'ts', 28);
}

export class VoipCallRequest extends Message {
  static override className = 'VoipCallRequest';
  static override tag = { dr: 'VoipCallRequest' };

  directionType = one(VoipCallPersonalDirectionType, 'directionType', 2);
  directionCompanyId = int64('directionCompanyId', 3);
  directionPersonId = int64('directionPersonId', 4);
  directionGroupIds = list(OptionalInt64, 'directionGroupIds', 5);
  personIds = list(OptionalInt64, 'personIds', 6);
  endTimeStart = date('endTimeStart', 7);
  endTimeEnd = date('endTimeEnd', 8);
}

/** A call with the people behind its numbers. */
export class VoipCallRow extends Message {
  static override className = 'VoipCallRow';

  voipCall = one(VoipCall, 'vo', 2);
  sourceParticipant = one(CallParticipant, 'sp', 3);
  referSourceParticipant = one(CallParticipant, 'rsp', 4);
  initialTargetParticipant = one(CallParticipant, 'itp', 5);
  targetParticipants = list(CallParticipant, 'tps', 6);
  referTargetParticipant = one(CallParticipant, 'rtp', 7);
  serializedId = id('serializedId', 8);

  get id() {
    return this.serializedId;
  }
}

export class VoipCallRowRequest extends Message {
  static override className = 'VoipCallRowRequest';
  /** The request for the calls themselves has the same name under another key. */
  static override tag = { t: 'VoipCallRequest' };

  personalDirectionType = one(VoipCallPersonalDirectionType, 'pdt', 2);
  startDate = date('sd', 3);
  endDate = date('ed', 4);
  companyId = optionalInt64('co', 5);
  personId = optionalInt64('pe', 6);
  groupIds = list(OptionalInt64, 'gr', 7);
  /** This and the other directions name a `VoipCallFilterDirectionType`. */
  groupDirection = text('grd', 8);
  agentId = optionalInt64('ag', 9);
  deviceId = optionalInt64('de', 10);
  deviceDirection = text('ded', 11);
  routeId = optionalInt64('ro', 12);
  routeDirection = text('rod', 13);
  locationId = optionalInt64('lo', 14);
  projectCode = text('pjc', 15);
  noProjectCode = optionalBool('npj', 16);
}

contents({ 626: VoipCallRequest, 627: VoipCallRow, 628: VoipCallRowRequest });

entities({ 646: VoipCall });
