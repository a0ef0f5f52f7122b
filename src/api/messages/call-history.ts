/**
 * The calls of the past as a timeline shows them, with the faxes, voice messages, recordings and callback
 * requests that they left.
 */
import {
  bool,
  contents,
  date,
  enumeration,
  family,
  int32,
  int64,
  list,
  type MemberOf,
  Message,
  OptionalInt64,
  one,
  optionalBool,
  optionalInt64,
  Text,
  text,
  unordered,
} from '../codec/fields';
import { CallClosedReason, CallJournal, CallParticipant } from './active-calls';
import { EntityDisplay } from './data-access';

export type CallbackRequestAction = MemberOf<typeof CallbackRequestAction>;
export const CallbackRequestAction = enumeration('CallbackRequestAction', ['Close', 'Delete', 'Assign']);

export type CallHistoryActionErrorType = MemberOf<typeof CallHistoryActionErrorType>;
export const CallHistoryActionErrorType = enumeration('CallHistoryActionErrorType', [
  'Unknown',
  'NotFound',
  'AccessRights',
  'InvalidAction',
]);

export type FaxMessageAction = MemberOf<typeof FaxMessageAction>;
export const FaxMessageAction = enumeration('FaxMessageAction', ['MarkRead', 'Delete']);

export type VoiceBoxMessageAction = MemberOf<typeof VoiceBoxMessageAction>;
export const VoiceBoxMessageAction = enumeration('VoiceBoxMessageAction', ['MarkRead', 'Delete']);

/** Whose calls a list holds, seen from the user. */
export type VoipCallPersonalDirectionType = MemberOf<typeof VoipCallPersonalDirectionType>;
export const VoipCallPersonalDirectionType = enumeration('VoipCallPersonalDirectionType', [
  'All',
  'ToMeActive',
  'Company',
  'ToMe',
  'Groups',
  'Mine',
  'MineActive',
  'FromMe',
]);

export type RecordedCallAction = MemberOf<typeof RecordedCallAction>;
export const RecordedCallAction = enumeration('RecordedCallAction', ['Delete']);

export type VoipCallAction = MemberOf<typeof VoipCallAction>;
export const VoipCallAction = enumeration('VoipCallAction', ['Delete']);

/** `With` and `None` ask whether a call has a request at all. */
export type CallbackRequestStatus = MemberOf<typeof CallbackRequestStatus>;
export const CallbackRequestStatus = enumeration('CallbackRequestStatus', [
  'With',
  'Open',
  'Mine',
  'Done',
  'None',
]);

export type VoipCallDirectionType = MemberOf<typeof VoipCallDirectionType>;
export const VoipCallDirectionType = enumeration('VoipCallDirectionType', [
  'All',
  'Incoming',
  'Outgoing',
  'Internal',
]);

/** On which side of a call somebody took part. */
export type VoipCallFilterDirectionType = MemberOf<typeof VoipCallFilterDirectionType>;
export const VoipCallFilterDirectionType = enumeration('VoipCallFilterDirectionType', [
  'All',
  'InitialTarget',
  'Target',
  'LastTarget',
  'Source',
]);

export type VoipCallStatusType = MemberOf<typeof VoipCallStatusType>;
export const VoipCallStatusType = enumeration('VoipCallStatusType', [
  'All',
  'Answered',
  'Missed',
  'VoiceBox',
]);

export class HistoryCall extends Message {
  static override className = 'HistoryCall';

  id = int64('id', 2);
  sourceParticipant = one(CallParticipant, 'sp', 3);
  referSourceParticipant = one(CallParticipant, 'rsp', 4);
  targetParticipants = list(CallParticipant, 'tps', 5);
  referTargetParticipant = one(CallParticipant, 'rtp', 6);
  callId = text('cid', 7);
  /** Further ids of this call; two entries that share any id are the same call. */
  otherCallids = list(Text, 'ocids', 8);
  dialout = bool('do', 9);
  endTime = int64('et', 10);
  /** When the call was answered; 0 if it never was. */
  openTime = int64('ot', 11);
  startTime = int64('sti', 12);
  dialedUri = text('du', 13);
  dialedNumber = text('dn', 14);
  dialedNumberBeautified = text('dnb', 15);
  missed = bool('m', 16);
  incoming = bool('ic', 17);
  outgoing = bool('og', 18);
  answeringMachine = bool('am', 19);
  fax = bool('fax', 20);
  ringDelayDurationMsec = int64('rdd', 21);
  internalRingDurationMsec = int64('ird', 22);
  internalTalkingDurationMsec = int64('itk', 23);
  waitDurationMsec = int64('wd', 24);
  scriptDurationMsec = int64('sd', 25);
  faxMessage = one(FaxMessage, 'fm', 26);
  voiceBoxMessage = one(VoiceBoxMessage, 'vm', 27);
  callJournal = one(CallJournal, 'cj', 28);
  callRecording = list(CallRecording, 'cr', 29);
  callbackRequest = one(CallbackRequest, 'cb', 30);
  callbackRequestCloseAllowed = optionalBool('cbc', 31);
  callbackRequestChangeAssignedToAllowed = optionalBool('cba', 32);
  callJournalReadAllowed = bool('cjr', 33);
  callJournalEditAllowed = bool('cje', 34);
  voiceboxDeleteAllowed = bool('vbd', 35);
  voiceboxMarkReadAllowed = bool('vbr', 36);
  faxMessageDeleteAllowed = bool('fmd', 37);
  faxMessageMarkReadAllowed = bool('fmr', 38);
  callRecordingDeleteAllowed = bool('cda', 39);
  callDeleteAllowed = bool('da', 40);
  callClosedReason = one(CallClosedReason, 'ccr', 41);
}

/** The first page is a subscription; a filter that is missing lets everything through. */
export class CallHistoryListRequest extends Message {
  static override className = 'CallHistoryListRequest';

  directionType = one(VoipCallPersonalDirectionType, 'directionType', 2);
  /** People of whom any one, or all, took part. */
  oneOfPersonIds = list(OptionalInt64, 'oneOfPersonIds', 3);
  allOfPersonIds = list(OptionalInt64, 'allOfPersonIds', 4);
  resolvedContactIds = list(OptionalInt64, 'rci', 5);
  callsWithPersonId = list(OptionalInt64, 'cpi', 6);
  endTimeStart = date('endTimeStart', 7);
  endTimeEnd = date('endTimeEnd', 8);
  searchQuery = text('sq', 9);
  maxResults = int32('mr', 10);
  firstResult = int32('fr', 11);
  countFullList = bool('cfr', 12);
  allUpdates = bool('au', 13);
  /** Only these; false is never sent. */
  filterVoiceBoxes = optionalBool('fvb', 14);
  filterFaxes = optionalBool('ffx', 15);
  filterVoiceBoxesWithMsg = optionalBool('fvbm', 16);
  voipCallDirectionType = one(VoipCallDirectionType, 'vcdt', 17);
  voipCallStatusType = one(VoipCallStatusType, 'vcst', 18);
  startTimeStart = date('sts', 19);
  startTimeEnd = date('ste', 20);
  /** True finds only those with a recording, false only those without. */
  withCallRecording = optionalBool('wcr', 21);
  callbackRequestStatus = one(CallbackRequestStatus, 'cbs', 22);
  callbackRequestAssignedTo = optionalInt64('crat', 23);
  orderField = text('of', 24);
  orderDesc = bool('od', 25);
  companyId = int64('cId', 26);
  personId = int64('pId', 27);
  agentId = int64('aId', 28);
  groupIds = list(OptionalInt64, 'gIds', 29);
  /** On which side the groups stood. */
  groupsIn = one(VoipCallFilterDirectionType, 'gIn', 30);
  deviceId = int64('dId', 31);
  deviceIn = one(VoipCallFilterDirectionType, 'dIn', 32);
  routeIds = list(OptionalInt64, 'rIds', 33);
  routesLocationId = int64('rlId', 34);
  routesIn = one(VoipCallFilterDirectionType, 'rIn', 35);
  personRoutesOnly = bool('pro', 36);
  /** Lines that passed the call on. */
  redirectedByRouteIds = list(OptionalInt64, 'rbr', 37);
  callJournalWith = optionalBool('cjw', 38);
  callJournalReferenceCategory = text('cjrc', 39);
  callJournalReference = text('cjr', 40);
  callJournalWithoutReference = optionalBool('crwr', 41);
}

/** A page in `full`, or what changed since. */
export class CallHistoryListResponse extends Message {
  static override className = 'CallHistoryListResponse';

  firstResult = int32('fr', 2);
  maxResults = int32('mr', 3);
  haveMore = optionalBool('hm', 4);
  full = list(HistoryCall, 'full', 5);
  fullCount = int64('fullCount', 6);
  updated = list(HistoryCall, 'updated', 7);
  removedCallIds = unordered(OptionalInt64, 'removedCallIds', 8);
  directionType = one(VoipCallPersonalDirectionType, 'directionType', 9);
  referenced = list(EntityDisplay, 'referenced', 10);
}

export class FaxMessage extends Message {
  static override className = 'FaxMessage';

  id = int64('id', 2);
  voipCallId = int64('voipCallId', 3);
  mimeType = text('mimeType', 4);
  /** Those that got through, of `totalPages`. */
  numPages = int32('numPages', 5);
  totalPages = int32('totalPages', 6);
  readflag = bool('readflag', 7);
  sendDate = date('sendDate', 8);
  /** The fax device. */
  faxId = int64('faxId', 9);
  outgoing = bool('outgoing', 10);
  outgoingFaxMessageId = int64('outgoingFaxMessageId', 11);
  success = bool('success', 12);
  errorKey = text('errorKey', 13);
  errorMessage = text('errorMessage', 14);
}

export class VoiceBoxMessage extends Message {
  static override className = 'VoiceBoxMessage';
  static override wireOrder = [3, 6, 5, 7, 2, 4];

  id = int64('id', 2);
  voipCallId = int64('voipCallId', 3);
  mimeType = text('mimeType', 4);
  durationMsec = int64('durationMsec', 5);
  readFlag = bool('readFlag', 6);
  answeringMachineId = int64('answeringMachineId', 7);
}

export class CallRecording extends Message {
  static override className = 'CallRecording';
  static override wireOrder = [3, 8, 5, 7, 2, 4, 6];

  id = int64('id', 2);
  voipCallId = int64('voipCallId', 3);
  mimeType = text('mimeType', 4);
  durationMsec = int64('durationMsec', 5);
  deviceId = int64('deviceId', 6);
  personId = int64('personId', 7);
  companyId = int64('companyId', 8);
}

export class CallbackRequest extends Message {
  static override className = 'CallbackRequest';

  id = int64('id', 2);
  voipCallId = int64('voipCallId', 3);
  personId = int64('personId', 4);
  groupId = int64('groupId', 5);
  date = date('date', 6);
  /** How often the caller has tried. */
  callCount = int32('callCount', 7);
  done = bool('done', 8);
  doneAt = date('doneAt', 9);
  doneByPersonId = int64('doneByPersonId', 10);
  assignedToPersonId = int64('assignedToPersonId', 11);
}

export class CallHistoryActionRequest extends Message {
  static override className = 'CallHistoryActionRequest';
}

export class CallHistoryActionCallbackRequest extends CallHistoryActionRequest {
  static override className = 'CallHistoryActionCallbackRequest';

  callbackRequestId = int64('callbackRequestId', 2);
  action = one(CallbackRequestAction, 'action', 3);
  /** Only for `Assign`. */
  assignToPersonId = optionalInt64('assignToPersonId', 4);
}

export class CallHistoryActionFax extends CallHistoryActionRequest {
  static override className = 'CallHistoryActionFax';
  /** The server still names it by what it could do first. */
  static override tag = { t: 'CallHistoryActionDeleteFax' };

  faxMessageId = int64('faxMessageId', 2);
  action = one(FaxMessageAction, 'action', 3);
}

export class CallHistoryActionRecordedCall extends CallHistoryActionRequest {
  static override className = 'CallHistoryActionRecordedCall';

  recordedCallId = int64('recordedCallId', 2);
  action = one(RecordedCallAction, 'action', 3);
}

export class CallHistoryActionVoiceBox extends CallHistoryActionRequest {
  static override className = 'CallHistoryActionVoiceBox';

  voiceBoxMessageId = int64('voiceBoxMessageId', 2);
  action = one(VoiceBoxMessageAction, 'action', 3);
}

export class CallHistoryActionVoipCall extends CallHistoryActionRequest {
  static override className = 'CallHistoryActionVoipCall';

  voipCallId = int64('voipCallId', 2);
  action = one(VoipCallAction, 'action', 3);
}

export class CallHistoryActionResponse extends Message {
  static override className = 'CallHistoryActionResponse';

  success = bool('success', 2);
  errorType = one(CallHistoryActionErrorType, 'errorType', 3);
  errorMessage = text('errorMessage', 4);
}

family(
  CallHistoryActionRequest,
  {
    2: CallHistoryActionCallbackRequest,
    3: CallHistoryActionFax,
    4: CallHistoryActionRecordedCall,
    5: CallHistoryActionVoiceBox,
    6: CallHistoryActionVoipCall,
  },
  { standsAlone: false },
);

contents({
  620: CallHistoryListRequest,
  621: CallHistoryListResponse,
  622: CallHistoryActionRequest,
  623: CallHistoryActionResponse,
});
