import type { IEvent } from '#foundation/contract/events';
import { call, describeService, event, oneWay } from '#foundation/contract/messaging';
import type { ConstraintType, NativeConstraint } from '../webrtc/constraints';

// What the shell's own telephony tells about its objects; each of them is named by its id.

export type TrackKind = 'audio' | 'video';

export interface TrackRecord {
  readonly id: string;
  readonly kind: TrackKind;
  readonly label?: string;
  readonly enabled?: boolean;
  readonly muted?: boolean;
  readonly readyState?: MediaStreamTrackState;
  readonly settings?: MediaTrackSettings;
  readonly capabilities?: MediaTrackCapabilities;
}

type Tracks = Readonly<Record<string, TrackRecord>>;

export interface StreamRecord {
  readonly id: string;
  readonly audioTracks?: Tracks;
  readonly videoTracks?: Tracks;
}

/** A sender and a receiver go by the id of their transceiver. */
export interface TransceiverRecord {
  readonly id: string;
  readonly mid?: string | null;
  readonly direction?: RTCRtpTransceiverDirection;
  readonly currentDirection?: RTCRtpTransceiverDirection | null;
  readonly stopped?: boolean;
  readonly receiver?: PartRecord;
  readonly sender?: PartRecord;
}

/** One half of a transceiver. */
export interface PartRecord {
  readonly track?: TrackRecord;
  readonly params?: RTCRtpParameters;
}

export interface DescriptionRecord {
  readonly type: RTCSdpType;
  readonly sdp: string;
}

export interface Transceivers {
  readonly transceivers?: readonly TransceiverRecord[];
}

export interface NegotiationAnswer extends Transceivers {
  readonly sdp?: DescriptionRecord;
}

export type ConstraintTable = Readonly<Record<string, ConstraintType>>;

export interface CodecRecord {
  readonly mimeType: string;
  readonly clockRate: number;
  readonly channels?: number;
  readonly payloadType?: number;
  readonly sdpFmtpLine?: string;
}

interface CodecList {
  readonly codecs: readonly CodecRecord[];
}

/** What the phone can do; each table names the constraints that it knows, with the type of their values. */
export interface RtcCapabilities {
  readonly audioReceiverCapabilities: CodecList;
  readonly audioSenderCapabilities: CodecList;
  readonly videoReceiverCapabilities: CodecList;
  readonly videoSenderCapabilities: CodecList;
  readonly supportedAudioConstraints: ConstraintTable;
  readonly supportedVideoConstraints: ConstraintTable;
  readonly supportedScreenConstraints: ConstraintTable;
  readonly supportedCreateOfferConstraints: ConstraintTable;
  readonly supportedCreateAnswerConstraints: ConstraintTable;
}

export interface MediaRequest {
  readonly audio?: readonly NativeConstraint[];
  readonly video?: readonly NativeConstraint[];
  readonly screen?: readonly NativeConstraint[];
}

/** Absent members stay as the platform has them. */
export interface NativeConfiguration {
  readonly enableDscp?: boolean;
  readonly enableTcp?: boolean;
  readonly audioJitterBufferMaxPackets?: number;
  readonly audioJitterBufferFastAccelerate?: boolean;
  readonly disableIPv6OnWifi?: boolean;
  readonly maxIPv6Networks?: number;
}

export interface ChannelInit {
  readonly id?: number;
  readonly maxPacketLifeTime?: number;
  readonly maxRetransmits?: number;
  readonly negotiated?: boolean;
  readonly ordered?: boolean;
  readonly dcProtocol?: string;
}

/** Bytes travel as Base64, as the line to the shell takes only text. */
export type ChannelData = { readonly text: string } | { readonly base64: string };

export interface NewTransceiver {
  readonly transceiverId: string;
  readonly options: {
    readonly direction: RTCRtpTransceiverDirection;
    readonly sendEncodings?: readonly RTCRtpEncodingParameters[];
    readonly streams: readonly string[];
  };
  /** The id of a track, or the kind of one to come. */
  readonly trackIdOrKind: string;
}

export type StatsRecord = RTCStats & { readonly reportId: string };

/** Where a picture lies over the page, in the page's pixels, and how it looks. */
export interface PicturePosition {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
  readonly visible: boolean;
  readonly mirror: boolean;
  readonly zIndex: number;
  readonly objectFit: string;
  readonly opacity: number;
  readonly backgroundColor?: string;
  readonly borderColor?: string;
  readonly borderWidth: number;
  readonly paddingBox?: Rect;
  readonly dragLimits?: Rect;
}

export interface Rect {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

// Events, each with the id of the object that it is about.

export type StreamEvent = { readonly streamId: string } & {
  readonly type: 'addtrack' | 'removetrack';
  readonly track: TrackRecord;
};
export type TrackEvent = { readonly trackId: string; readonly track: Partial<TrackRecord> };
type OfConnection<T> = T & { readonly peerConnectionId: string };
export type ConnectionStateEvent = OfConnection<{
  readonly type: string;
  readonly signalingState?: string;
  readonly iceConnectionState?: RTCIceConnectionState;
  readonly iceGatheringState?: RTCIceGatheringState;
  readonly peerConnectionState?: RTCPeerConnectionState;
}>;
export type CandidateEvent = OfConnection<{
  readonly candidate?: {
    readonly candidate?: string;
    readonly sdpMid?: string | null;
    readonly sdpMLineIndex?: number | null;
  } | null;
  readonly localDescription?: DescriptionRecord;
}>;
export type CandidateErrorEvent = OfConnection<{
  readonly error?: {
    readonly address?: string;
    readonly port?: number;
    readonly errorCode?: number;
    readonly errorText?: string;
  };
}>;
export type ConnectionTrackEvent = OfConnection<
  Transceivers & { readonly type: string; readonly track: TrackRecord }
>;
export type ChannelEvent = OfConnection<{
  readonly dataChannelId: string;
  readonly type: 'open' | 'closing' | 'close' | 'message' | 'error' | 'bufferedamountlow';
  readonly data?: ChannelData;
}>;
export type ChannelCreatedEvent = OfConnection<{ readonly dataChannelId: string; readonly label: string }>;
export type RendererEvent = { readonly rendererId: string } & (
  | { readonly type: 'videoStop' }
  | { readonly type: 'videoResize'; readonly videoSize: { readonly width: number; readonly height: number } }
  | {
      readonly type: 'drag';
      readonly dragType: string;
      readonly dragPosition: { readonly x: number; readonly y: number };
    }
);

/** The telephony of a phone: its shell makes and plays all sound and pictures, and our page tells it what to do. */
export abstract class WebRTCBridge {
  abstract reinitialize(logLevel: string): Promise<RtcCapabilities>;
  abstract triggerOnInitialized(): Promise<void>;

  abstract enumerateDevices(): Promise<readonly MediaDeviceInfo[]>;
  abstract readonly onDeviceChange: IEvent;
  abstract getUserMedia(request: MediaRequest): Promise<StreamRecord>;

  abstract mediaStreamCreate(streamId: string, trackIds: readonly string[]): Promise<void>;
  abstract mediaStreamAddTrack(streamId: string, trackId: string): Promise<void>;
  abstract mediaStreamRemoveTrack(streamId: string, trackId: string): Promise<void>;
  abstract mediaStreamRelease(streamId: string): Promise<void>;
  abstract readonly mediaStreamOnAddRemoveTrack: IEvent<StreamEvent>;
  abstract readonly mediaStreamOnDestroyed: IEvent<{ readonly streamId: string }>;

  abstract mediaTrackSetEnabled(trackId: string, enabled: boolean): void;
  abstract mediaTrackStop(trackId: string): void;
  /** The page chooses the id, so that it can use the clone at once. */
  abstract mediaTrackClone(trackId: string, cloneId: string): void;
  abstract readonly mediaTrackOnStateChange: IEvent<TrackEvent>;
  abstract readonly mediaTrackOnDestroyed: IEvent<{ readonly trackId: string }>;

  abstract peerConnectionCreate(id: string, configuration: NativeConfiguration): Promise<void>;
  abstract peerConnectionClose(id: string): Promise<void>;
  abstract peerConnectionCreateOffer(id: string, options: Constraints): Promise<NegotiationAnswer>;
  abstract peerConnectionCreateAnswer(id: string, options: Constraints): Promise<NegotiationAnswer>;
  abstract peerConnectionSetLocalDescription(
    id: string,
    description: Partial<DescriptionRecord>,
  ): Promise<NegotiationAnswer>;
  abstract peerConnectionSetRemoteDescription(
    id: string,
    description: Partial<DescriptionRecord>,
  ): Promise<NegotiationAnswer>;
  /** Answers the remote description with the candidate in it. */
  abstract peerConnectionAddIceCandidate(
    id: string,
    candidate: string | undefined,
    sdpMLineIndex: number | null | undefined,
    sdpMid: string | null | undefined,
  ): Promise<DescriptionRecord>;
  abstract peerConnectionAddTrack(id: string, trackId: string, transceiverId: string): Promise<void>;
  abstract peerConnectionRemoveSenderTrack(id: string, senderId: string): Promise<void>;
  abstract peerConnectionAddTransceiver(id: string, added: NewTransceiver): Promise<Transceivers | undefined>;
  abstract peerConnectionGetStatsForReceiver(id: string, receiver: string): Promise<readonly StatsRecord[]>;
  abstract peerConnectionGetStatsForSender(id: string, sender: string): Promise<readonly StatsRecord[]>;
  abstract readonly peerConnectionOnState: IEvent<ConnectionStateEvent>;
  abstract readonly peerConnectionOnIceCandidate: IEvent<CandidateEvent>;
  abstract readonly peerConnectionOnIceCandidateError: IEvent<CandidateErrorEvent>;
  abstract readonly peerConnectionOnTrack: IEvent<ConnectionTrackEvent>;

  abstract rtpTransceiverSetDirection(
    id: string,
    transceiverId: string,
    direction: RTCRtpTransceiverDirection,
  ): Promise<Transceivers>;
  abstract rtpTransceiverStop(id: string, transceiverId: string): Promise<Transceivers>;
  abstract rtpSenderReplaceTrack(id: string, senderId: string, trackId: string | undefined): Promise<void>;
  abstract rtpSenderSetParameters(id: string, senderId: string, params: RTCRtpParameters): Promise<void>;
  abstract dtmfSenderSend(
    id: string,
    senderId: string,
    keys: { readonly tones: string; readonly durationMsecs: number; readonly interToneGapMsecs: number },
  ): Promise<void>;

  abstract dataChannelCreate(
    id: string,
    dataChannelId: string,
    label: string,
    init: ChannelInit,
  ): Promise<void>;
  abstract dataChannelSend(id: string, dataChannelId: string, data: ChannelData): Promise<void>;
  abstract dataChannelClose(id: string, dataChannelId: string): Promise<void>;
  abstract readonly dataChannelOnEvent: IEvent<ChannelEvent>;
  abstract readonly dataChannelOnCreated: IEvent<ChannelCreatedEvent>;

  abstract videoTrackRendererCreate(rendererId: string, debugName: string, trackId: string): Promise<void>;
  abstract videoTrackRendererSetTrack(rendererId: string, trackId: string | undefined): Promise<void>;
  abstract videoTrackRendererPosition(rendererId: string, position: PicturePosition): Promise<void>;
  abstract videoTrackRendererDestroy(rendererId: string): Promise<void>;
  abstract readonly videoTrackRendererOnEvent: IEvent<RendererEvent>;
}

export interface Constraints {
  readonly constraints?: readonly NativeConstraint[];
}

const always = { ipc: { subscribeOnDemand: false } };

export const webRtcBridgeDescription = describeService(WebRTCBridge, 'webRtcBridge', {
  reinitialize: call(),
  triggerOnInitialized: call(),
  enumerateDevices: call({ result: (devices) => devices }),
  onDeviceChange: event(always),
  getUserMedia: call(),

  mediaStreamCreate: call(),
  mediaStreamAddTrack: call(),
  mediaStreamRemoveTrack: call(),
  mediaStreamRelease: call(),
  mediaStreamOnAddRemoveTrack: event(always),
  mediaStreamOnDestroyed: event(always),

  mediaTrackSetEnabled: oneWay(),
  mediaTrackStop: oneWay(),
  mediaTrackClone: oneWay(),
  mediaTrackOnStateChange: event(always),
  mediaTrackOnDestroyed: event(always),

  peerConnectionCreate: call(),
  peerConnectionClose: call(),
  peerConnectionCreateOffer: call(),
  peerConnectionCreateAnswer: call(),
  peerConnectionSetLocalDescription: call(),
  peerConnectionSetRemoteDescription: call(),
  peerConnectionAddIceCandidate: call(),
  peerConnectionAddTrack: call(),
  peerConnectionRemoveSenderTrack: call(),
  peerConnectionAddTransceiver: call(),
  peerConnectionGetStatsForReceiver: call(),
  peerConnectionGetStatsForSender: call(),
  peerConnectionOnState: event(always),
  peerConnectionOnIceCandidate: event(always),
  peerConnectionOnIceCandidateError: event(always),
  peerConnectionOnTrack: event(always),

  rtpTransceiverSetDirection: call(),
  rtpTransceiverStop: call(),
  rtpSenderReplaceTrack: call(),
  rtpSenderSetParameters: call(),
  dtmfSenderSend: call(),

  dataChannelCreate: call(),
  dataChannelSend: call(),
  dataChannelClose: call(),
  dataChannelOnEvent: event(always),
  dataChannelOnCreated: event(always),

  videoTrackRendererCreate: call(),
  videoTrackRendererSetTrack: call(),
  videoTrackRendererPosition: call(),
  videoTrackRendererDestroy: call(),
  videoTrackRendererOnEvent: event(always),
});
