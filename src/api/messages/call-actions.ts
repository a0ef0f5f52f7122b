/**
 * What the client asks the server to do with a call, with the settings that go along. The answers stand in
 * call-action-responses.ts. Calls and their end points are named by the server's texts; without `performForUserId`
 * the user acts for himself.
 */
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
  one,
  optionalInt64,
  Text,
  text,
  unordered,
} from '../codec/fields';

export type ConferenceAction = MemberOf<typeof ConferenceAction>;
export const ConferenceAction = enumeration('ConferenceAction', ['Join', 'Leave', 'TerminateConference']);

export type DndUpdateType = MemberOf<typeof DndUpdateType>;
export const DndUpdateType = enumeration('DndUpdateType', ['None', 'DndOnly', 'DndBusyWhileTalking']);

export type ForwardAction = MemberOf<typeof ForwardAction>;
export const ForwardAction = enumeration('ForwardAction', [
  'Continue',
  'ForwardBack',
  'ForceCallWaiting',
  'WaitSilently',
  'ForwardBackOnBusy',
]);

/** Why the server could not set up a call. */
export type InitiateCallFailureReason = MemberOf<typeof InitiateCallFailureReason>;
export const InitiateCallFailureReason = enumeration('InitiateCallFailureReason', [
  'Error',
  'InvalidRequest',
  'NoCall',
  'NoSourcePerson',
  'NoSourcePersonRight',
  'NoSourcePersonUser',
  'NoSourceRoute',
  'NoSourceRouteRight',
  'Undefined',
]);

export type MuteAction = MemberOf<typeof MuteAction>;
export const MuteAction = enumeration('MuteAction', [
  'DisableReceiveAudio',
  'EnableSendAudio',
  'DisableSendAudio',
  'EnableReceiveAudio',
]);

/** The server spells these so. */
export type RenegotiateAction = MemberOf<typeof RenegotiateAction>;
export const RenegotiateAction = enumeration('RenegotiateAction', [
  'RenegiotiateCodecsResetDirection',
  'RenegiotiateCodecsIgnoreExisting',
  'RenegiotiateCodecsNewMediaSession',
  'RenegiotiateCodecs',
  'KillMediaSession',
]);

/** One party of one call. An end point id after "!" stands for the party opposite that end point. */
export class EndPointId extends Message {
  static override className = 'EndPointId';

  callId = text('callId', 2);
  endPointId = text('endPointId', 3);
}

/** The device or number on which the user's own side of a call is set up. */
export class DialoutSettings extends Message {
  static override className = 'DialoutSettings';

  activeRouteId = int64('activeRouteId', 2);
  /** Calls `dialoutNumber` first, in place of a device. */
  dialoutNumberActive = bool('dialoutNumberActive', 3);
  dialoutNumber = text('dialoutNumber', 4);
  dialoutDeviceId = int64('dialoutDeviceId', 5);
  dialoutWithDialplan = bool('dialoutWithDialplan', 6);
  askForDialout = bool('askForDialout', 7);
  autoAnswerDialout = bool('autoAnswerDialout', 8);
  autoAnswerCatch = bool('autoAnswerCatch', 9);
}

/** How a call behaves at the place to which it is forwarded. */
export class CallForwardSettings extends Message {
  static override className = 'CallForwardSettings';

  /** Brings the call back when nobody answers for so long; 0 leaves it there. */
  forwardBackOnIdleMsec = int64('forwardBackOnIdleMsec', 2);
  forwardBackOnUnreachable = bool('forwardBackOnUnreachable', 3);
  actionOnBusy = one(ForwardAction, 'actionOnBusy', 4);
  answerAfterSec = int32('answerAfterSec', 5);
  ignoreDnd = bool('ignoreDnd', 6);
  ignoreRedirects = bool('ignoreRedirects', 7);
  ignoreRingingDelay = bool('ignoreRingingDelay', 8);
  answeredElsewhere = bool('answeredElsewhere', 9);
}

export class CallActionInitiateCallRequest extends Message {
  static override className = 'CallActionInitiateCallRequest';

  performForUserId = int64('performForUserId', 2);
  targetRouteId = int64('targetRouteId', 3);
  targetPersonId = int64('targetPersonId', 4);
  /** Also "MediaFile" and the id of a sound file, which the call then plays. */
  targetNumber = text('targetNumber', 5);
  dialoutSettings = one(DialoutSettings, 'dialoutSettings', 6);
  callForwardSettings = one(CallForwardSettings, 'callForwardSettings', 7);
  callJustification = text('cj', 8);
}

export class CallActionHangupRequest extends Message {
  static override className = 'CallActionHangupRequest';
  static override wireOrder = [3, 5, 2, 6, 4];

  performForUserId = int64('performForUserId', 2);
  callId = text('callId', 3);
  terminateAllRelatedCalls = bool('terminateAllRelatedCalls', 4);
  reason = text('reason', 5);
  /** Declines a ringing call. */
  onlyReject = bool('onlyReject', 6);
}

export class CallActionPickupCallRequest extends Message {
  static override className = 'CallActionPickupCallRequest';
  static override wireOrder = [3, 2, 4, 6, 5, 7];

  performForUserId = int64('performForUserId', 2);
  callId = text('callId', 3);
  routeId = int64('routeId', 4);
  personId = int64('personId', 5);
  /** Names this client's registration when it takes the call itself. */
  pickupLoginId = text('pickupLoginId', 6);
  dialoutSettings = one(DialoutSettings, 'dialoutSettings', 7);
}

export class CallActionForwardCallRequest extends Message {
  static override className = 'CallActionForwardCallRequest';

  performForUserId = int64('performForUserId', 2);
  callId = text('callId', 3);
  endPointIds = unordered(Text, 'endPointIds', 4);
  targetRouteId = int64('targetRouteId', 5);
  targetPersonId = int64('targetPersonId', 6);
  targetNumber = text('targetNumber', 7);
  targetAnsweringMachine = bool('targetAnsweringMachine', 8);
  dialoutSettings = one(DialoutSettings, 'dialoutSettings', 9);
  callForwardSettings = one(CallForwardSettings, 'callForwardSettings', 10);
  forwardWithDialplan = bool('forwardWithDialplan', 11);
}

export class CallActionConnectCallsRequest extends Message {
  static override className = 'CallActionConnectCallsRequest';
  static override wireOrder = [2, 6, 4, 5, 3];

  performForUserId = int64('performForUserId', 2);
  callId1 = text('callId1', 3);
  endPointId1 = text('endPointId1', 4);
  callId2 = text('callId2', 5);
  endPointId2 = text('endPointId2', 6);
}

/** Joins parties into a conference, removes one, or ends it. */
export class CallActionConferenceCallRequest extends Message {
  static override className = 'CallActionConferenceCallRequest';

  /** Always stated here, also by the user himself. */
  performForUserId = int64('u', 2);
  action = one(ConferenceAction, 'a', 3);
  /** "adhoc" opens a new conference. */
  personalConferenceId = text('pi', 4);
  existingConferenceId = text('ei', 5);
  endPoints = list(EndPointId, 'e', 6);
  /** The user's other end points, which are no longer needed. */
  terminateEndPoints = list(EndPointId, 'te', 7);
}

/** Switches the sound between the user's end points and those of the other party. */
export class CallActionMuteRequest extends Message {
  static override className = 'CallActionMuteRequest';
  static override wireOrder = [3, 7, 5, 6, 2, 4];

  performForUserId = int64('performForUserId', 2);
  callId = text('callId', 3);
  endPointIds = unordered(Text, 'endPointIds', 4);
  otherCallId = text('otherCallId', 7);
  otherEndPointIds = unordered(Text, 'otherEndPointIds', 5);
  muteAction = one(MuteAction, 'muteAction', 6);
}

export class CallActionRecordRequest extends Message {
  static override className = 'CallActionRecordRequest';
  static override wireOrder = [3, 2, 5, 4];

  performForUserId = int64('performForUserId', 2);
  callId = text('callId', 3);
  endPointId = text('endPointId', 4);
  enable = bool('enable', 5);
}

export class CallActionLiveTranscribeRequest extends Message {
  static override className = 'CallActionLiveTranscribeRequest';
  static override wireOrder = [3, 2, 5, 4];

  performForUserId = int64('performForUserId', 2);
  callId = text('callId', 3);
  endPointId = text('endPointId', 4);
  enable = bool('enable', 5);
}

export class CallActionOpenCallerRequest extends Message {
  static override className = 'CallActionOpenCallerRequest';
  static override wireOrder = [3, 2];

  performForUserId = int64('performForUserId', 2);
  callId = text('callId', 3);
}

export class CallActionRenegotiateRequest extends Message {
  static override className = 'CallActionRenegotiateRequest';
  static override wireOrder = [3, 2, 4];

  performForUserId = int64('performForUserId', 2);
  callId = text('callId', 3);
  renegotiateAction = one(RenegotiateAction, 'renegotiateAction', 4);
}

/** The user's stored settings, pushed with the telephony settings. */
export class CallSettingsResponse extends Message {
  static override className = 'CallSettingsResponse';

  userId = int64('userId', 2);
  callForwardSettings = one(CallForwardSettings, 'callForwardSettings', 3);
  dialoutSettings = one(DialoutSettings, 'dialoutSettings', 4);
}

/** Do not disturb, as it stands for one device of a route. */
export class DeviceSettings extends Message {
  static override className = 'DeviceSettings';
  static override wireOrder = [2, 4, 6, 3, 5];

  routeId = int64('routeId', 2);
  deviceId = int64('deviceId', 3);
  dnd = bool('dnd', 4);
  busyWhileTalking = bool('busyWhileTalking', 5);
  message = text('message', 6);
}

/** A change of do not disturb: the type tells which of the new values count. */
export class DndUpdate extends Message {
  static override className = 'DndUpdate';

  updateType = one(DndUpdateType, 'updateType', 2, 'None');
  newDnd = bool('newDnd', 3);
  newMessage = text('newMessage', 4);
  newBusyWhileTalking = bool('newBusyWhileTalking', 5);
}

/** Saves the notes on a call: one of the history by `voipCallId`, a live one by `opvxCallId` and its end point. */
export class CallJournalSaveRequest extends Message {
  static override className = 'CallJournalSaveRequest';

  projectCode = text('projectCode', 2);
  details = text('details', 3);
  voipCallId = optionalInt64('voipCallId', 4);
  opvxCallId = text('opvxCallId', 5);
  endPointId = text('endPointId', 6);
  domain = text('domain', 7);
}

/** The user's report of a call that went wrong. */
export class ErrorReport extends Message {
  static override className = 'ErrorReport';

  description = text('description', 2);
  /** The uploaded log, or 0. */
  logDocumentId = int64('logDocumentId', 3);
  voipCallId = int64('voipCallId', 4);
}

/** Sets up a call from any source; the user's own calls go by `CallActionInitiateCallRequest`. */
export class InitiateCallRequest extends Message {
  static override className = 'InitiateCallRequest';

  targetNumber = text('targetNumber', 2);
  mine = bool('mine', 3);
  sourceNumber = text('sourceNumber', 4);
  sourcePersonId = int64('sourcePersonId', 5);
  sourceRouteId = int64('sourceRouteId', 6);
  sourceDeviceIds = list(Int64, 'sourceDeviceIds', 7);
  ignoreSettings = bool('ignoreSettings', 8);
  forceAutoAnswer = bool('forceAutoAnswer', 9);
}

export class InitiateCallResponse extends Message {
  static override className = 'InitiateCallResponse';

  callId = text('callId', 2);
  callerDisplay = text('callerDisplay', 3);
  callerNumber = text('callerNumber', 4);
  callerRouteId = int64('callerRouteId', 5);
  calleeNumber = text('calleeNumber', 6);
  calleeDisplay = text('calleeDisplay', 7);
}

contents({
  100: CallActionInitiateCallRequest,
  101: CallActionHangupRequest,
  102: CallActionPickupCallRequest,
  103: CallActionForwardCallRequest,
  104: CallActionConnectCallsRequest,
  105: CallActionConferenceCallRequest,
  106: CallActionMuteRequest,
  107: CallActionRecordRequest,
  108: CallActionLiveTranscribeRequest,
  109: CallActionOpenCallerRequest,
  110: CallActionRenegotiateRequest,
  111: CallSettingsResponse,
  112: CallJournalSaveRequest,
  113: ErrorReport,
  114: InitiateCallRequest,
  115: InitiateCallResponse,
});
