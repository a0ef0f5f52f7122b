/**
 * The calls that the server switches at the moment, as they appear to the logged-in user: who takes part, and what the
 * user may do. The parties of past calls are described in the same way.
 */
import {
  bool,
  contents,
  date,
  entities,
  enumeration,
  Id,
  Int64,
  id,
  int32,
  int64,
  list,
  type MemberOf,
  Message,
  OptionalInt64,
  one,
  optionalInt64,
  Text,
  text,
  unordered,
} from '../codec/fields';
import { EntityDisplay } from './data-access';

export type CallTargetDeviceParticipationStatus = MemberOf<typeof CallTargetDeviceParticipationStatus>;
export const CallTargetDeviceParticipationStatus = enumeration('CallTargetDeviceParticipationStatus', [
  'NoRing',
  'Rang',
  'Active',
]);

export type ConferenceRole = MemberOf<typeof ConferenceRole>;
export const ConferenceRole = enumeration('ConferenceRole', ['Participant', 'Moderator', 'Administrator']);

export type NumberType = MemberOf<typeof NumberType>;
export const NumberType = enumeration('NumberType', [
  'Internal',
  'External',
  'Special',
  'Invalid',
  'Emergency',
]);

/** Why a call went on to a further route. */
export type RedirectReasonType = MemberOf<typeof RedirectReasonType>;
export const RedirectReasonType = enumeration('RedirectReasonType', [
  'None',
  'Redirect',
  'Unavailable',
  'Timeout',
  'Busy',
  'Pickup',
  'Dnd',
]);

export type CallStatus = MemberOf<typeof CallStatus>;
export const CallStatus = enumeration('CallStatus', ['Open', 'Connecting', 'Closed']);

export type ParticipantStatus = MemberOf<typeof ParticipantStatus>;
export const ParticipantStatus = enumeration('ParticipantStatus', [
  'Open',
  'Connecting',
  'Closed',
  'Referring',
  'FakeDialoutSource',
]);

/** Whether the user placed the call or received it. */
export type PersonalCallDirection = MemberOf<typeof PersonalCallDirection>;
export const PersonalCallDirection = enumeration('PersonalCallDirection', ['Source', 'Target']);

export type CallClosedReason = MemberOf<typeof CallClosedReason>;
export const CallClosedReason = enumeration('CallClosedReason', [
  'Busy',
  'Declined',
  'Ended',
  'Canceled',
  'Referred',
  'Failed',
  'NotFound',
  'DND',
  'AnsweredElsewhere',
]);

/** The user's notes on a call. */
export class CallJournal extends Message {
  static override className = 'CallJournal';
  static override wireOrder = [3, 5, 4, 2];

  id = int64('id', 2);
  voipCallId = int64('voipCallId', 3);
  details = text('details', 4);
  projectCode = text('projectCode', 5);
}

export class ActiveCallsListRequest extends Message {
  static override className = 'ActiveCallsListRequest';

  onlyActivePersons = bool('onlyActivePersons', 2);
  showRingingDelay = bool('showRingingDelay', 3);
  showRecentlyClosed = bool('src', 4);
  showWaiting = bool('showWaiting', 5);
  showHiddenRoutes = bool('showHiddenRoutes', 6);
  mine = bool('mine', 7);
  personIds = list(Int64, 'personIds', 8);
  groupIds = list(Int64, 'groupIds', 9);
  companyIds = list(Int64, 'companyIds', 10);
  routeIds = list(Int64, 'routeIds', 11);
}

/** The full list comes first, then what changed. */
export class ActiveCallsListResponse extends Message {
  static override className = 'ActiveCallsListResponse';
  static override wireOrder = [6, 5, 2, 4, 3];

  serverTime = int64('sr', 2);
  full = list(ActiveCall, 'full', 3);
  updated = list(ActiveCall, 'updated', 4);
  removedCallIds = unordered(Text, 'removedCallIds', 5);
  referenced = list(EntityDisplay, 'referenced', 6);
}

export class ActiveCall extends Message {
  static override className = 'ActiveCall';

  participants = list(CallParticipant, 'ps', 2);
  waiting = bool('wa', 3);
  ringDelay = bool('rd', 4);
  priority = int64('pr', 5);
  /** Five pairs: how long so far, and since when it goes on. */
  internalRingDurationMsec = int64('irdm', 6);
  internalRingDurationSince = int64('irds', 7);
  internalTalkingDurationMsec = int64('itdm', 8);
  internalTalkingDurationSince = int64('itds', 9);
  waitDurationMsec = int64('wdm', 10);
  waitDurationSince = int64('wds', 11);
  ringDelayDurationMsec = int64('rddm', 12);
  ringDelayDurationSince = int64('rdds', 13);
  scriptDurationMsec = int64('sdm', 14);
  scriptDurationSince = int64('sds', 15);
  callId = text('cid', 16);
  otherCallids = list(Text, 'ocids', 17);
  dialout = bool('do', 18);
  parallelCall = bool('pc', 19);
  dialoutPersonId = int64('dp', 20);
  dialoutRouteId = int64('dr', 21);
  endTime = int64('et', 22);
  openTime = int64('ot', 23);
  startTime = int64('sti', 24);
  status = one(CallStatus, 'tt', 25);
  callerOpen = bool('co', 26);
  personalCallDirection = one(PersonalCallDirection, 'pd', 27);
  canSendAudio = bool('sa', 28);
  allowDisableSendAudio = bool('dsa', 29);
  canReceiveAudio = bool('ra', 30);
  allowDisableReceiveAudio = bool('dra', 31);
  onHold = bool('ho', 32);
  allowHold = bool('aho', 33);
  allowHangup = bool('ahu', 34);
  callRecording = bool('cr', 35);
  pcapRecording = bool('cpr', 36);
  callLiveTranscribing = bool('clt', 37);
  callLiveTranscribingAllowed = bool('clta', 38);
  callRecordingAllowed = bool('cra', 39);
  answeringMachine = bool('am', 40);
  redirectToAnsweringMachineAllowed = bool('ram', 41);
  redirectAllowed = bool('fa', 42);
  domain = text('dom', 43);
  otherEndpointId = text('oep', 44);
  myEndpointId = text('mep', 45);
  myEndpointDeviceId = id('mepd', 46);
  myEndpointOpen = bool('mepo', 47);
  mine = bool('m', 48);
  mineActiveDevice = bool('ma', 49);
  referAwayCall = bool('rac', 50);
  callPriority = int32('cp', 51);
  faxReportString = text('frs', 52);
  fax = bool('f', 53);
  callJournalEditAllowed = bool('cea', 54);
  callJournal = one(CallJournal, 'j', 55);
  callClosedReason = one(CallClosedReason, 'ccr', 56);
}

/** One party of a call, with all persons and devices that it stands for. */
export class CallParticipant extends Message {
  static override className = 'CallParticipant';
  /** By number: `liveTranscribing` comes last. */
  static override wireOrder = Array.from({ length: 33 }, (_, i) => i + 2);

  callId = text('cid', 2);
  openEndPointIds = list(Text, 'oeids', 3);
  internalNumber = text('iNum', 4);
  externalNumber = text('eNum', 5);
  displayName = text('dN', 6);
  displayInfo = text('dI', 7);
  anonymous = bool('a', 8);
  dialedNumber = text('dnum', 9);
  routeId = id('r', 10);
  caller = bool('cr', 11);
  external = bool('e', 12);
  answeringMachineDevice = bool('am', 13);
  scriptDevice = bool('sc', 14);
  faxDevice = bool('fa', 15);
  conferenceDevice = bool('cf', 16);
  companyIds = list(OptionalInt64, 'ci', 17);
  personIds = list(OptionalInt64, 'pi', 18);
  activePersonIds = list(OptionalInt64, 'api', 19);
  deviceIds = list(Id, 'di', 20);
  activeDeviceIds = list(Id, 'adi', 21);
  deviceGroupIds = list(OptionalInt64, 'dgi', 22);
  activeDeviceGroupIds = list(OptionalInt64, 'adgi', 23);
  status = one(ParticipantStatus, 's', 24);
  liveTranscribing = bool('ltrs', 35);
  recording = bool('rec', 25);
  routeVisible = bool('rv', 26);
  showDevice = bool('sd', 27);
  showPerson = bool('sp', 28);
  displayCompanyId = int64('dci', 29);
  displayPersonId = int64('dpi', 30);
  /** Who was called before the call was redirected. */
  initialCallee = one(CallParticipant, 'ini', 31);
  bridgeConferenceId = text('cn', 32);
  conferenceId = text('cc', 33);
  conferenceEndPoint = one(ConferenceEndPoint, 'cro', 34);
}

/** Asks whose number this is. */
export class NumberActionResolve extends Message {
  static override className = 'NumberActionResolve';

  number = text('number', 2);
}

export class ResolvedPhoneNumber extends Message {
  static override className = 'ResolvedPhoneNumber';

  numberType = one(NumberType, 'nt', 2);
  resolvedNumber = text('r', 3);
  normalizedNumber = text('nn', 4);
  displayNumber = text('dn', 5);
  displayName = text('na', 6);
  routeId = int64('rid', 7);
  companyId = int64('cid', 8);
  personId = int64('pid', 9);
  referenced = list(EntityDisplay, 're', 10);
}

/** Where a past call came from. */
export class CallSource extends Message {
  static override className = 'CallSource';

  id = int64('id', 2);
  dialout = bool('do', 3);
  fax = bool('fa', 4);
  anonymous = bool('an', 5);
  dialoutNumber = text('don', 6);
  remotePartyDisplay = text('rpd', 7);
  remotePartyUri = text('rpu', 8);
  preferredDisplay = text('pd', 9);
  preferredUri = text('pu', 10);
  terminator = bool('te', 11);
  endPointId = text('eid', 12);
  contact = text('con', 13);
  peerHostPort = text('php', 14);
  userAgent = text('ua', 15);
  starttime = date('sti', 16);
  endtime = date('et', 17);
  acktime = date('at', 18);
  mergedToEndPointId = text('mteid', 19);
  mergedToCallId = text('mtcid', 20);
  deviceId = int64('dev', 21);
  deviceUuid = text('devu', 22);
  routeId = int64('r', 23);
  personId = int64('per', 24);
  companyId = int64('co', 25);
}

/** A route that a past call reached, and the devices that rang there. */
export class CallTargetRoute extends Message {
  static override className = 'CallTargetRoute';

  id = int64('id', 2);
  /** The place among the targets of the call. */
  index = int32('in', 3);
  redirectReason = one(RedirectReasonType, 'rr', 4, 'None');
  info = text('inf', 5);
  starttime = date('sti', 6);
  acktime = date('at', 7);
  endtime = date('et', 8);
  internalRingDuration = int64('ir', 9);
  dialedNumber = text('dn', 10);
  routeId = int64('r', 11);
  personId = int64('pe', 12);
  companyId = int64('co', 13);
  targetDevices = unordered(CallTargetDevice, 'td', 14);
  resolvedName = text('rn', 15);
}

export class CallTargetDevice extends Message {
  static override className = 'CallTargetDevice';

  id = int64('id', 2);
  displayName = text('dn', 3);
  requestUri = text('ru', 4);
  peerHostPort = text('php', 5);
  userAgent = text('ua', 6);
  toUri = text('tu', 7);
  toDisplayName = text('tdn', 8);
  status = one(CallTargetDeviceParticipationStatus, 'ps', 9, 'NoRing');
  starttime = date('sti', 10);
  endtime = date('et', 11);
  acktime = date('at', 12);
  terminator = bool('te', 13);
  mergedToEndPointId = text('mteid', 14);
  mergedToCallId = text('mtcid', 15);
  endPointId = text('eid', 16);
  closeReason = text('cr', 17);
  closeReasonInfo = text('cri', 18);
  deviceId = int64('dev', 19);
}

/** A seat in a conference; only here the ids are numbers. */
export class ConferenceEndPoint extends Message {
  static override className = 'ConferenceEndPoint';

  callId = optionalInt64('callId', 2);
  endPointId = optionalInt64('endPointId', 3);
  conferenceId = text('conferenceId', 4);
  role = one(ConferenceRole, 'role', 5);
}

contents({
  500: ActiveCallsListRequest,
  501: ActiveCallsListResponse,
  502: NumberActionResolve,
  503: ResolvedPhoneNumber,
});

entities({ 525: CallSource, 526: CallTargetRoute, 527: CallTargetDevice });
