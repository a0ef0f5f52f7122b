import type { Observable } from 'rxjs';
import type { CallParty, Data, SipPhone } from '#api/contract/messages';
import type { IDataEvent, IEvent } from '#foundation/contract/events';
import type { MediaStreamType, ScreenOptions, UserMediaDevices } from './media';

export type CallRejectReason = 'UserDecline' | 'DoNotDisturb' | 'NativeCallScreenRejected' | 'BlockList';

/** Ends with a busy tone. */
export type CallFailure =
  'Busy' | 'DND' | 'Declined' | 'NotFound' | 'Failed' | 'MakeCallFailed' | 'RenegotiateFailed';

/** Ends with the hang-up sound. */
export type CallHangup = 'RemoteHangup' | 'LocalHangup' | 'OtherHangup';

/** Ends silently, as the call goes on or only its media change. */
export type CallContinuation = 'Hold' | 'Renegotiate' | 'DestroyUserMedia' | 'Reconnect';

export type CallCloseReason = CallFailure | CallHangup | CallContinuation;

/** One leg of a call for which this client is the phone; it is open once both sides have opened it. */
export interface WebRtcCallInfo {
  readonly webrtcCallId: number;
  readonly dialogId: string;
  readonly callId: string;
  readonly callScreenCallId?: string;
  readonly debugInfo: string;

  readonly local?: Data<CallParty>;
  readonly remote?: Data<CallParty>;
  readonly outbound: boolean;
  readonly immediateAutoAnswer: boolean;
  readonly currentWebRtcCall: boolean;

  readonly startTime: number;
  readonly localOpenTime?: number;
  readonly remoteOpenTime?: number;
  readonly terminatedTime?: number;
  readonly terminated: boolean;
  readonly terminatedReason?: CallCloseReason;
  readonly sendingHangup: boolean;

  readonly hasConnection: boolean;
  readonly dataChannelOpen: boolean;
  readonly localMediaType?: MediaStreamType;
  readonly remoteMediaType?: MediaStreamType;
  readonly remoteVideoOffer: boolean;

  readonly localHold: boolean;
  readonly remoteHold: boolean;
  readonly canHold: boolean;

  readonly localMute: boolean;
  readonly canMuteLocal: boolean;
  readonly canUnmuteLocal: boolean;
  /** The server lets nobody hear the user. */
  readonly silenced: boolean;
  readonly remoteMute: boolean;
  readonly canMuteRemote: boolean;
  readonly canUnmuteRemote: boolean;

  /** What guests learn here, to whom the server sends no list of calls. */
  readonly shownKeeping: readonly Keeping[];

  readonly canSendDtmf: boolean;
  readonly canSendRtt: boolean;
  readonly canSendVolumeOverride: boolean;
  readonly canRequestAttention: boolean;
  readonly requestingAttention: boolean;
  /** The far end shows a screen whose pointer can be lent. */
  readonly canRequestRemoteControl: boolean;
}

export interface WebRtcSettingsInfo {
  /** Absent until the server has answered. */
  readonly serverSupport?: boolean;
  /** Empty when this client cannot be a phone. */
  readonly availableMediaStreamTypes: readonly MediaStreamType[];
  readonly userMediaDevices?: UserMediaDevices;

  readonly sipPhonesAvailable?: boolean;
  readonly availableDevices: readonly Data<SipPhone>[];
  readonly registeredDeviceIds: readonly number[];
}

/** What the server does with a talk for its members. */
export type Keeping = 'recording' | 'transcribing';

/** How a guest is called who has given no name. */
export const unnamedGuest = 'Guest';

export interface OutgoingCall {
  readonly routeId: number;
  readonly targetNumber: string;
  readonly type: MediaStreamType;

  readonly dialledNumber?: string;
  readonly displayName?: string;
  readonly callScreenCallId?: string;
  readonly callJustification?: string;
  /** Whoever was silent on another device stays so. */
  readonly muted?: boolean;
}

export interface CallRegistration {
  readonly deviceIds: readonly number[];
  readonly autoAnswerAllowed?: boolean;
  readonly video?: boolean;
  readonly data?: boolean;
}

export type WebRtcServerStatus = 'Unknown' | 'Ready' | 'NotSupported' | 'NoSipPhones' | 'Error';

export type MuteWarning = 'None' | 'NoAudio' | 'SpeakingWhileMute';
export type RtpConnectionStatus = 'Unknown' | 'Connecting' | 'Connected' | 'Ended' | 'Failed';
export type RtpConnectionQuality = 'Unknown' | 'Excellent' | 'Good' | 'Poor' | 'NoAudio';

/** How one participant of a call is doing now. */
export interface ActiveCallParticipantStatus {
  /** From 0 to 1, measured here. */
  readonly localAudioLevel?: number;
  readonly localMute: boolean;
  readonly sendingLocalAudio: boolean;
  /** As the far end tells it: from 0, the loudest, to 127. */
  readonly volume?: number;
  readonly volumeOverwrite: number;

  readonly attention: boolean;
  readonly mute: boolean;
  /** The server lets nobody hear the participant. */
  readonly silenced?: boolean;
  readonly requestingRemoteControl: boolean;
  readonly emotion?: { readonly emotion: number; readonly time: number };

  readonly lastMuteChange?: number;
  readonly audioOpenSince?: number;
  /** Since the audio was opened. */
  readonly volumeDetected?: boolean;
  readonly speakingDetected?: boolean;
  readonly muteWarning: MuteWarning;
  readonly muteWarningSince?: number;

  readonly rtpConnectionStatus?: RtpConnectionStatus;
  readonly rtpUplinkQuality?: RtpConnectionQuality;
  readonly rtpDownlinkQuality?: RtpConnectionQuality;
}

export interface ParticipantStatusUpdate {
  /** 0 is the user. */
  readonly dcId: number;
  /** What changed; everything for a participant who is new. */
  readonly update: Partial<ActiveCallParticipantStatus>;
}

/** A text that the others read while it is being written. */
export interface RttMessageEntry {
  readonly localTimestamp: number;
  /** 0 is the user. */
  readonly sender: number;
  readonly messageId: number;
  readonly timestamp: number;
  readonly finished: boolean;
  readonly text: string;
  readonly uniqueId: string;
}

/** How one stream of sound or pictures was doing at one moment. */
export interface StreamStatsSample {
  readonly streamType: string;
  readonly mid: string;
  readonly ssrc?: number;
  readonly timestampInFractionalMsecSinceEpoch: number;
  readonly statsTimestamp?: number;
  readonly audioLevel?: number;
  readonly totalAudioEnergy?: number;
  readonly codec?: { readonly mimeType?: string; readonly clockRate?: number };

  // For what is sent, these tell how it arrived at the far end.
  readonly packetsReceived?: number;
  readonly packetsDuplicated?: number;
  readonly packetsLost?: number;
  readonly packetsDiscarded?: number;
  /** The latest readings. */
  readonly jitterSecValues: readonly number[];
  readonly jitterSecMin?: number;
  readonly jitterSecMax?: number;
  readonly jitterSecAvg?: number;
  readonly jitterSecDev?: number;

  readonly rawStats: readonly RTCStats[];
}

export type StatsPerMid = ReadonlyMap<string, StreamStatsSample>;

export interface CallStatsSample {
  readonly timestampInFractionalMsecSinceEpoch: number;
  readonly webrtcCallId: number;
  readonly callId: string;
  readonly endPointId: string;
  readonly inboundStats: StatsPerMid;
  readonly outboundStats: StatsPerMid;
}

/** Who may handle the user's pointer. */
export interface RemoteControlGrant {
  readonly webrtcCallId: number;
  readonly participant: number;
}

/** Positions are fractions of the shared screen. */
export type PointerAction = { readonly x: number; readonly y: number } | 'down' | 'up';

/** Makes this client a phone. False means: refused, nothing was sent. */
export abstract class WebRtcCallControllerService {
  abstract readonly calls: IDataEvent<readonly WebRtcCallInfo[]>;
  abstract readonly loginId: IDataEvent<string>;
  abstract readonly registeredDeviceIds: IDataEvent<readonly number[]>;
  abstract readonly webRtcSettings: IDataEvent<WebRtcSettingsInfo>;
  abstract readonly serverStatus: IDataEvent<WebRtcServerStatus>;
  /** Twice a second for each call. */
  abstract readonly onCallStats: IEvent<CallStatsSample>;
  abstract checkServerSettings(): void;

  /** Lets the given phones ring here; false when they do already. */
  abstract registerIncomingCalls(registration: CallRegistration): Promise<boolean>;
  abstract unregisterIncomingCalls(): Promise<void>;
  abstract registerGuestDevice(displayName?: string): void;

  abstract makeCall(from: Data<SipPhone>, call: OutgoingCall): Promise<void>;
  abstract canAnswer(webrtcCallId: number, type: MediaStreamType): boolean;
  abstract answerCall(webrtcCallId: number, type: MediaStreamType, screenAudio?: boolean): Promise<boolean>;
  abstract reject(webrtcCallId: number, why: CallRejectReason | undefined, reason: string): Promise<boolean>;
  abstract hangup(webrtcCallId: number, reason: string): Promise<boolean>;

  abstract hold(webrtcCallId: number): Promise<boolean>;
  abstract canResume(webrtcCallId: number, type: MediaStreamType, forceScreenReselection?: boolean): boolean;
  /** Ends a hold, or changes the own media; a muted user stays muted. */
  abstract resume(webrtcCallId: number, type: MediaStreamType, options?: ScreenOptions): Promise<boolean>;
  abstract sendDtmf(webrtcCallId: number, digits: string): void;

  abstract registerAutoAnswerCallId(callId: string, type: MediaStreamType): Promise<void>;
  abstract registerAutoRejectCallId(callId: string, why: CallRejectReason, reason: string): Promise<void>;
  /** Otherwise they are forgotten after half a minute. */
  abstract forgetAutoCallId(callId: string): void;

  /** For a far end that doesn't learn it from the server. */
  abstract showKeeping(webrtcCallId: number, keeping: readonly Keeping[]): void;

  /** Silences the far end for the user alone. */
  abstract setRemoteMute(webrtcCallId: number, mute: boolean): boolean;

  // What the participants tell each other beside the sound; false when they can't be told.
  abstract observeParticipantStatus(webrtcCallId: number): Observable<ParticipantStatusUpdate>;
  abstract requestAttention(webrtcCallId: number, raised: boolean): boolean;
  abstract sendEmotion(webrtcCallId: number, emotion: number): boolean;
  abstract sendVolumeOverride(webrtcCallId: number, participant: number, volume: number): boolean;
  /** Every text of the call, again with each change. */
  abstract observeRttMessages(webrtcCallId: number): Observable<RttMessageEntry>;
  abstract sendRttMessage(webrtcCallId: number, openedAt: number, finished: boolean, text: string): boolean;

  abstract readonly remoteControlGrant: IDataEvent<RemoteControlGrant | undefined>;
  /** Only while the user shows the screen, and only on desktops that can do it. */
  abstract grantRemoteControl(grant: RemoteControlGrant): Promise<boolean>;
  /** The user is 0: either takes the own pointer back, or lets go of somebody else's. */
  abstract revokeRemoteControl(webrtcCallId: number, controller: number, controllee: number): boolean;

  /** Whose pointer the user handles. */
  abstract readonly borrowedPointer: IDataEvent<RemoteControlGrant | undefined>;
  abstract requestRemoteControl(webrtcCallId: number, participant: number): boolean;
  abstract sendPointer(action: PointerAction): boolean;

  abstract getLocalAudioConstraints(webrtcCallId: number): Promise<MediaTrackConstraints | undefined>;
  abstract applyLocalAudioConstraints(webrtcCallId: number, wanted: MediaTrackConstraints): Promise<void>;

  abstract destroy(): void;
}

export { updateMessageList } from '../records/rtt-messages';
