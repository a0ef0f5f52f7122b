import type { CallStatus } from '#api/contract/messages';
import {
  type Call,
  type CallActionInfo,
  otherParty,
  ownParty,
  type ParticipantDisplay,
} from '#features/calls/contract/call-model';
import type { CallCloseReason } from '#features/webrtc/contract/webrtc';

/** One side of a call, as the phone's call screen names it. */
export interface PartySnapshot {
  readonly displayName?: string;
  readonly number?: string;
  readonly imageUrl?: string;
  readonly anonymous: boolean;
}

/** One of the user's calls, as the phone's own call screen gets it. */
export interface CallSnapshot {
  readonly callId: string;
  readonly outgoing: boolean;
  readonly status: CallStatus;
  readonly other: PartySnapshot;
  readonly me: PartySnapshot;
  /** Who was called first. */
  readonly initialOther?: PartySnapshot;
  readonly webrtcCall: boolean;
  readonly callClosedReason?: CallCloseReason;
  readonly silenced: boolean;
  readonly localHold: boolean;
  readonly sendingVideo: boolean;
  readonly sharingScreen: boolean;
  readonly receivingVideo: boolean;
  readonly receivingScreen: boolean;
  // On the local clock, and 0 until it happens.
  readonly startTimestamp: number;
  readonly openTimestamp: number;
  readonly endTimestamp: number;
  readonly callActionInfo: CallActionInfo;
}

const partyOf = (party: ParticipantDisplay): PartySnapshot => ({
  displayName: party.displayName,
  number: party.externalNumber || party.internalNumber,
  imageUrl: party.imageUrl,
  anonymous: party.anonymous,
});

/** The call screen names a call as the phone does, if the phone has begun it. */
export const shellCallId = ({ callScreenCallId, callId }: Call) => callScreenCallId || callId;

/** Nothing while one of the two sides is unknown. */
export function snapshotOf(call: Call): CallSnapshot | undefined {
  const [me, other] = [ownParty(call), otherParty(call)];
  if (!me || !other) return undefined;
  return {
    callId: shellCallId(call),
    outgoing: me.caller,
    status: call.status,
    other: partyOf(other),
    me: partyOf(me),
    initialOther: call.otherInitial && partyOf(call.otherInitial),
    webrtcCall: call.isWebRtcCall,
    callClosedReason: call.closeReason,
    silenced: call.silenced,
    localHold: call.localHold,
    sendingVideo: call.sendingVideo,
    sharingScreen: call.sharingScreen,
    receivingVideo: call.receivingVideo,
    receivingScreen: call.receivingScreen,
    startTimestamp: call.startClientTime,
    openTimestamp: call.openClientTime,
    endTimestamp: call.endClientTime,
    callActionInfo: call.callActionInfo,
  };
}
