import type { Observable } from 'rxjs';
import type { CallForwardSettings, Data, ForwardAction } from '#api/contract/messages';
import type { RenegotiateAction } from '#api/messages/call-actions';
import type { MediaStreamType } from '#features/webrtc/contract/media';
import type { CallRejectReason, CallStatsSample } from '#features/webrtc/contract/webrtc';
import type { IDataEvent, IEvent } from '#foundation/contract/events';
import { call, dataEvent, describeService, event, local, observable } from '#foundation/contract/messaging';
import { findCall } from '../model/call';
import { canConnect } from '../rules/connect';
import type { CallDeviceType } from './call-control-settings';
import type { Call, CallList } from './call-model';

export type HangupMode = 'LocalDeviceOrCall' | 'LocalDeviceOnly' | 'AllRelatedCalls';

/** Any one of them is enough. */
export interface CallTarget {
  readonly number?: string;
  readonly routeId?: number;
  readonly personId?: number;
}

export interface CallOptions {
  readonly type?: MediaStreamType;
  readonly device?: CallDeviceType;
  readonly onBusy?: ForwardAction;
  readonly justification?: string;
  readonly callScreenCallId?: string;
}

/** After so long without an answer a forwarded call comes back, unless the user's settings say otherwise. */
export const backAfterMsecs = 20_000;

export interface ForwardOptions {
  readonly onBusy?: ForwardAction;
  /** Comes back to the user when nobody answers. */
  readonly back?: boolean;
  /** Whose number it is. */
  readonly name?: string;
}

/** A call that the user has passed on. */
export interface Forward {
  readonly callId: string;
  readonly to: string;
  /** By the server's clock. */
  readonly since: number;
  /** Nobody has taken it there, and it waits for the user. */
  readonly back?: boolean;
}

/** What a party says, or what it hears. */
export type SoundWay = 'Send' | 'Receive';

/** All calls of the user and everything that can be done with them. False means: refused, nothing changed. */
export abstract class CallControlService {
  abstract readonly ownActiveCalls: IDataEvent<CallList>;
  abstract readonly ownGroupCalls: IDataEvent<CallList>;
  abstract readonly allCalls: IDataEvent<CallList>;
  /** The three lists together, each call once. */
  abstract readonly anyCalls: IDataEvent<CallList>;
  abstract activeCallById(callId: string): Call | undefined;
  abstract observeOwnGroupCallById(callId: string): Observable<Call | undefined>;
  /** How sound and pictures of a call of this client are doing; ends when nothing has come for so long at first. */
  abstract observeCallStatistics(callId: string, timeoutMsecs?: number): Observable<CallStatsSample>;
  abstract monitorCalls(routeIds: readonly number[], includeInitialCallee: boolean): Observable<CallList>;

  abstract readonly currentWebRtcCall: IDataEvent<Call | undefined>;
  abstract readonly heldWebRtcCall: IDataEvent<Call | undefined>;
  abstract readonly ringingWebRtc: IDataEvent<boolean>;
  abstract readonly ringingNonWebRtc: IDataEvent<boolean>;
  abstract readonly silencedWebRtc: IDataEvent<boolean>;
  abstract awaitWebrtcAvailable(): Promise<boolean>;

  abstract initiateCall(target: CallTarget, options?: CallOptions): Promise<void>;
  abstract silentEmergencyCall(soundFileId: number, number: string, activeRouteId: number): Promise<void>;
  abstract readonly onRemoteCallInitiated: IEvent;

  abstract accept(call: Call, reason: string, type?: MediaStreamType): Promise<void>;
  abstract acceptRinging(reason: string): Promise<boolean>;
  abstract autoAcceptCallWithWebRtc(
    callId: string,
    type: MediaStreamType,
    timeoutMsecs: number,
  ): Promise<boolean>;
  /** Answers here what rings at somebody else's. */
  abstract pickup(callId: string, from: CallTarget, type?: MediaStreamType): Promise<boolean>;

  /** It goes on ringing, unheard. */
  abstract silence(call: Call): Promise<void>;
  abstract reject(call: Call, why: CallRejectReason, reason: string, mode?: HangupMode): Promise<boolean>;
  abstract rejectRinging(why: CallRejectReason, reason: string): Promise<boolean>;
  abstract autoRejectCallWithWebRtc(
    callId: string,
    why: CallRejectReason,
    timeoutMsecs: number,
  ): Promise<boolean>;
  abstract hangup(call: Call, reason: string, mode?: HangupMode): Promise<boolean>;
  abstract hangupCurrentCall(reason: string): Promise<boolean>;
  /** Whatever this client speaks in or has begun; what rings may ring elsewhere. */
  abstract hangupAll(reason: string): Promise<void>;

  abstract hold(call: Call): Promise<boolean>;
  abstract unhold(call: Call, type?: MediaStreamType): Promise<boolean>;
  abstract moveToDevice(call: Call, type?: MediaStreamType): Promise<boolean>;

  abstract forwardCall(call: Call, to: CallTarget, options?: ForwardOptions): Promise<boolean>;
  abstract forwardToAnsweringMachine(call: Call): Promise<boolean>;
  abstract readonly forwards: IDataEvent<readonly Forward[]>;
  abstract canConnect(call: Call, others: readonly Call[]): boolean;
  abstract connectCalls(a: Call, b: Call): Promise<boolean>;

  /** Has the server agree anew on the call's sound. */
  abstract renegotiateActionForCall(callId: string, action: RenegotiateAction): Promise<boolean>;

  abstract muteLocal(call: Call, reason: string): Promise<boolean>;
  abstract unmuteLocal(call: Call, reason: string): Promise<boolean>;
  abstract muteRemote(call: Call): Promise<boolean>;
  abstract unmuteRemote(call: Call): Promise<boolean>;

  /** Of a conference: nobody hears the party on this side any more, or it hears nobody. */
  abstract muteMember(call: Call, callerSide: boolean, sound: SoundWay, on: boolean): Promise<boolean>;
  abstract enableCamera(call: Call): Promise<boolean>;
  abstract enableScreenSharing(call: Call, forceScreenReselection?: boolean): Promise<boolean>;
  abstract switchScreenSharing(call: Call): Promise<boolean>;

  abstract recordStart(call: Call): Promise<boolean>;
  abstract recordStop(call: Call): Promise<boolean>;
  abstract transcribeStart(call: Call): Promise<boolean>;
  abstract transcribeStop(call: Call): Promise<boolean>;

  abstract joinAdhocConference(calls: readonly Call[]): Promise<boolean>;
  abstract addToConference(calls: readonly Call[]): Promise<boolean>;
  /** Also one in which the user takes no part. */
  abstract terminateConference(conferenceId: string): Promise<boolean>;
  /** The calls that the user has merged into it go on one by one, on hold. */
  abstract dissolveConference(conferenceId: string): Promise<boolean>;
  abstract removeFromConference(call: Call, callerSide: boolean): Promise<boolean>;
  abstract removeParticipantFromConference(conferenceId: string, personId: number): Promise<boolean>;

  abstract sendDtmf(call: Call, digits: string, silent?: boolean): Promise<void>;
  abstract requestAttention(call: Call, raised: boolean): Promise<boolean>;
  abstract sendEmotion(call: Call, emotion: number): Promise<boolean>;
  abstract sendRttMessage(
    callId: string,
    openedAt: number,
    finished: boolean,
    text: string,
  ): Promise<boolean>;
  abstract sendOverwriteParticipantLocalVolume(
    callId: string,
    participant: number,
    volume: number,
  ): Promise<boolean>;

  abstract readonly callForwardSettings: IDataEvent<Data<CallForwardSettings>>;
  /** For all lines; others read the message. */
  abstract setDnd(on: boolean, message?: string): Promise<void>;
}

const onDemand = { ipc: { subscribeOnDemand: true } };

export const callControlDescription = describeService(CallControlService, 'callControl', {
  ownActiveCalls: dataEvent(),
  ownGroupCalls: dataEvent(),
  allCalls: dataEvent(onDemand),
  anyCalls: dataEvent(onDemand),
  activeCallById: local(
    (client) => (id) => findCall([client.ownActiveCalls, client.ownGroupCalls, client.allCalls], id),
  ),
  observeOwnGroupCallById: observable(),
  observeCallStatistics: observable(),
  monitorCalls: observable(),

  currentWebRtcCall: dataEvent(),
  heldWebRtcCall: dataEvent(),
  ringingWebRtc: dataEvent(),
  ringingNonWebRtc: dataEvent(),
  silencedWebRtc: dataEvent(),
  awaitWebrtcAvailable: call(),

  initiateCall: call(),
  silentEmergencyCall: call(),
  onRemoteCallInitiated: event(),

  accept: call(),
  acceptRinging: call(),
  autoAcceptCallWithWebRtc: call(),
  pickup: call(),

  silence: call(),
  reject: call(),
  rejectRinging: call(),
  autoRejectCallWithWebRtc: call(),
  hangup: call(),
  hangupCurrentCall: call(),
  hangupAll: call(),

  hold: call(),
  unhold: call(),
  moveToDevice: call(),

  forwardCall: call(),
  forwardToAnsweringMachine: call(),
  forwards: dataEvent(),
  canConnect: local(() => canConnect),
  connectCalls: call(),
  renegotiateActionForCall: call(),

  muteLocal: call(),
  unmuteLocal: call(),
  muteRemote: call(),
  unmuteRemote: call(),
  muteMember: call(),

  enableCamera: call(),
  enableScreenSharing: call(),
  switchScreenSharing: call(),

  recordStart: call(),
  recordStop: call(),
  transcribeStart: call(),
  transcribeStop: call(),

  joinAdhocConference: call(),
  addToConference: call(),
  terminateConference: call(),
  dissolveConference: call(),
  removeFromConference: call(),
  removeParticipantFromConference: call(),

  sendDtmf: call(),
  requestAttention: call(),
  sendEmotion: call(),
  sendRttMessage: call(),
  sendOverwriteParticipantLocalVolume: call(),

  callForwardSettings: dataEvent(),
  setDnd: call(),
});
