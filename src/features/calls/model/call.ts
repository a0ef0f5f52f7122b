import type { ActiveCall, CallStatus, Data } from '#api/contract/messages';
import type { CallCloseReason } from '#features/webrtc/contract/webrtc';
import { EqualityHelper } from '#foundation/contract/equality';
import type { IDataEvent } from '#foundation/contract/events';
import type { Call, CallList, CallState, ParticipantDisplay } from '../contract/call-model';
import { CLOSED_EDITALLOWED, CLOSED_NOEDITALLOWED } from './action-info';
import { type Comparison, compareFields, compareLists, ignored, loose, within } from './comparison';
import { partyComparison } from './party';

/** What follows from the rest. */
type Derived =
  | 'conferenceId'
  | 'endClientTime'
  | 'state'
  | 'isWebRtcCall'
  | 'isActiveWebRtcCall'
  | 'localHold'
  | 'sendingVideo'
  | 'receivingVideo'
  | 'sharingScreen'
  | 'receivingScreen';

export function createCall(fields: Omit<Call, Derived>): Call {
  const { status, caller, callee, callActionInfo: info, closeTime, webrtcCallId } = fields;
  const heldElsewhere = !fields.onThisDevice && fields.calls.some(({ onHold }) => onHold);
  const serverTimeDelta = Number.isFinite(fields.serverTimeDelta) ? fields.serverTimeDelta : 0;
  const [callerThere, calleeThere] = [caller?.pvxParticipant, callee?.pvxParticipant];
  return {
    ...fields,
    state: callState(status, info.localHold || heldElsewhere),
    serverTimeDelta,
    endClientTime: closeTime && closeTime + serverTimeDelta,
    conferenceId:
      calleeThere?.conferenceId ||
      calleeThere?.bridgeConferenceId ||
      callerThere?.conferenceId ||
      callerThere?.bridgeConferenceId,
    isWebRtcCall: webrtcCallId !== undefined && status !== 'Closed',
    isActiveWebRtcCall: info.currentWebRtcCall,
    localHold: info.localHold,
    sendingVideo: info.sendingVideo,
    receivingVideo: info.receivingVideo,
    sharingScreen: info.sharingScreen,
    receivingScreen: info.receivingScreen,
  };
}

function callState(status: CallStatus, held: boolean): CallState {
  if (status === 'Closed') return 'Ended';
  if (status === 'Connecting') return 'Ringing';
  return held ? 'Hold' : 'Open';
}

/** Half a second more or less is not seen. */
export const aboutSameTime = within(500);

export const callComparison: Comparison<Call> = compareFields<Call>({
  caller: partyComparison,
  callee: partyComparison,
  forwarder: partyComparison,
  otherInitial: { equals: partyComparison.equals, similar: loose.similar },
  localHold: loose,
  closeReason: loose,
  isWebRtcCall: loose,
  isActiveWebRtcCall: ignored,
  callScreenCallId: loose,
  serverTimeDelta: aboutSameTime,
  startClientTime: aboutSameTime,
  openClientTime: aboutSameTime,
  endClientTime: aboutSameTime,
});

/** When a list was made says nothing about its calls. */
export const callListComparison = compareFields<CallList>({
  serverTime: loose,
  localTime: loose,
  calls: compareLists(callComparison),
});

/** Stays as it was when it had ended for the same reason before. */
export function markClosed(call: Call, closeReason: CallCloseReason | undefined, now: number): Call {
  if (call.closeTime > 0 && call.closeReason === closeReason) return call;
  return createCall({
    ...call,
    status: 'Closed',
    callActionInfo: call.callActionInfo.canEditCallJournal ? CLOSED_EDITALLOWED : CLOSED_NOEDITALLOWED,
    closeTime: call.closeTime || now - call.serverTimeDelta,
    closeReason,
  });
}

/** All names that the server has for the call. */
const serverIds = (calls: readonly Data<ActiveCall>[]) =>
  calls.flatMap(({ callId, otherCallids = [] }) => [callId, ...otherCallids]).filter(EqualityHelper.hasText);

export const callHasCallId = (call: Call, id: string) =>
  call.callId === id || serverIds(call.calls).includes(id);

export const findCall = (lists: readonly IDataEvent<CallList>[], id: string): Call | undefined =>
  lists.flatMap(({ value }) => value?.calls ?? []).find((call) => callHasCallId(call, id));

export const ownParty = ({ caller, callee }: Call): ParticipantDisplay | undefined =>
  [caller, callee].find((party) => party?.me);

export const otherParty = (call: Call): ParticipantDisplay | undefined =>
  call.caller && ownParty(call) === call.caller ? call.callee : call.caller;

export const callType = ({ personalCallDirection }: Call) =>
  personalCallDirection === 'Source' ? 'Outgoing' : 'Incoming';

/** Somebody talks or is about to, also while it still rings at the other side. */
export const isTalking = ({ state, personalCallDirection }: Call) =>
  state === 'Open' || (state === 'Ringing' && personalCallDirection === 'Source');

export const isFax = ({ calls }: Call) => calls.some(({ fax }) => fax);

export const canSilenceRingingCall = ({ status, silenced, personalCallDirection }: Call) =>
  status === 'Connecting' && personalCallDirection === 'Target' && !silenced;

/** Others talk on, or the user does on another device, whatever the line says; a server may just not list it any more. */
export function wentOn({ calls, closeReason, state }: Call): boolean {
  const reason = calls[0]?.callClosedReason;
  const goesOn = reason
    ? reason === 'Referred' || reason === 'AnsweredElsewhere'
    : !closeReason || closeReason === 'OtherHangup';
  return state === 'Ended' && goesOn;
}
