import type { Observable } from 'rxjs';
import type {
  CallParty,
  Data,
  ParticipantInfo,
  StreamDescriptor,
  StreamDirection,
} from '#api/contract/messages';
import type { IDataEvent } from '#foundation/contract/events';
import type { CallCloseReason } from './webrtc';

/** What one side sends; each of them comes with its sound. */
export type MediaStreamType = 'Audio' | 'Video' | 'Screen' | 'ScreenVideo';

export const hasCamera = (type: MediaStreamType | undefined) => type === 'Video' || type === 'ScreenVideo';
export const hasScreen = (type: MediaStreamType | undefined) => type === 'Screen' || type === 'ScreenVideo';

export function mediaStreamType(camera: boolean, screen: boolean): MediaStreamType {
  if (screen) return camera ? 'ScreenVideo' : 'Screen';
  return camera ? 'Video' : 'Audio';
}

export interface MediaDevice {
  readonly deviceId: string;
  readonly groupId: string;
  readonly label: string;
  readonly kind: MediaDeviceKind;
  readonly defaultDevice: boolean;
}

/** What selects the device; empty for the system's default one. */
export function getSinkId(device: MediaDevice | undefined): string {
  const id = device?.deviceId?.trim() ?? '';
  return id === 'default' ? '' : id;
}

/** What this machine offers. */
export interface UserMediaDevices {
  readonly enumerated: boolean;
  readonly audioInputs: readonly MediaDevice[];
  readonly audioOutputs: readonly MediaDevice[];
  readonly videoInputs: readonly MediaDevice[];

  readonly audioSupport: boolean;
  readonly videoSupport: boolean;
  readonly videoStartCallSupport: boolean;
  readonly screenSupport: boolean;

  readonly audioInputAutoGainControl: boolean;
  readonly audioInputEchoCancellation: boolean;
  readonly audioInputNoiseSuppression: boolean;
}

/** The microphones, speakers and cameras of this machine, as they come and go. */
export abstract class MediaDeviceService {
  abstract readonly devices: IDataEvent<UserMediaDevices>;
  /** The names of devices appear only once the user has let the page use one. */
  abstract reenumerateAfterOpen(): Promise<void>;
  /** Has the browser ask at a quiet moment, not in the middle of the first call; fails when the user refuses. */
  abstract checkAndAskBrowserMicPermission(): Promise<void>;
}

/** One track of a call. */
export interface MediaTrackInfo {
  readonly local: boolean;
  readonly kind: 'Audio' | 'Video' | 'Screen';
  readonly trackId: string;
  readonly trackKind: 'audio' | 'video';
  readonly direction: StreamDirection;
  readonly mid?: string;

  // Live objects exist in one window only and are left out of what crosses a port.
  readonly track?: MediaStreamTrack;
  readonly stream?: MediaStream;
  readonly transceiver?: RTCRtpTransceiver;
}

export interface ParticipantStreams {
  /** "0" is the user, everywhere. */
  readonly participantId: string;
  readonly participant?: Data<CallParty>;
  readonly me: boolean;
  readonly local: boolean;

  readonly kind?: MediaStreamType;
  readonly audio?: MediaTrackInfo;
  readonly video?: MediaTrackInfo;
  readonly screen?: MediaTrackInfo;
  readonly videoVisible: boolean;
  readonly screenVisible: boolean;
}

/** What the far end of a call sends; the audio of all its participants is one track. */
export interface WebRtcMediaState {
  readonly conference: boolean;
  readonly audioTrack?: MediaTrackInfo;
  readonly streams: readonly ParticipantStreams[];
  readonly streamDescriptorPerMid: ReadonlyMap<string, Data<StreamDescriptor>>;
  readonly remoteParticipants: ReadonlyMap<string, Data<ParticipantInfo>>;
  readonly sdp?: string;
}

/** One side of a call, as its connection sees it. */
export interface ConnectionMediaState {
  /** Absent while nothing flows. */
  readonly type?: MediaStreamType;
  readonly hold: boolean;
  /** For the far end: the user wants to hear nothing of it. */
  readonly mute: boolean;
  readonly ringing: boolean;
  readonly closeReason?: CallCloseReason;
}

/** The own media of one call. The tracks are those of the devices: whoever sends them sends clones. */
export interface UserMediaStreams {
  readonly type: MediaStreamType;
  readonly mute: boolean;
  readonly screenShareAudio: boolean;
  /** Without a track when there is no microphone. */
  readonly audio: MediaTrackInfo;
  readonly video?: MediaTrackInfo;
  readonly screen?: MediaTrackInfo;
}

export interface ScreenOptions {
  readonly forceScreenReselection?: boolean;
  readonly shareScreenAudio?: boolean;
}

export interface OpenOptions extends ScreenOptions {
  /** The user only listens until a microphone works; the call has the media all the same. */
  readonly withoutMicrophone?: boolean;
}

export interface AudioProcessing {
  readonly autoGainControl: boolean;
  readonly echoCancellation: boolean;
  readonly noiseSuppression: boolean;
}

/** What suits everybody who has not chosen otherwise. */
export const fullProcessing: AudioProcessing = {
  autoGainControl: true,
  echoCancellation: true,
  noiseSuppression: true,
};

/** What becomes of the background of the own picture. */
export interface VideoFilter {
  readonly type: 'blur' | 'virtualBG';
  /** How strong the blur is, from 1, or which of the backgrounds, from 0. */
  readonly value: number;
}

/** Owns microphone, camera and shared screen. One call has them at a time. */
export abstract class UserMediaService {
  /** A call takes its number here once: its media are opened, muted and played under it. */
  abstract newUserMediaConsumerId(): number;

  /**
   * The first value comes when everything is open, another one after each change. Completes when another call takes the
   * media; who unsubscribes gives them back, also while the user is still being asked for permission.
   */
  abstract openUserMedia(
    debugInfo: string,
    webrtcCallId: number,
    type: MediaStreamType,
    options?: OpenOptions,
  ): Observable<UserMediaStreams>;
  /** For the call that has the media: its observable gets the change first. False when it hasn't got them. */
  abstract changeUserMedia(
    debugInfo: string,
    webrtcCallId: number,
    type: MediaStreamType,
    options?: OpenOptions,
  ): Promise<boolean>;

  /**
   * Asks the system for permission early, so that no call has to wait for it. Never fails, and gives what is wrong with
   * the microphone.
   */
  abstract ensureMediaAccess(): Promise<unknown>;

  abstract setAudioInput(device: MediaDevice | undefined, processing: AudioProcessing): Promise<void>;
  abstract readonly lastAudioInputChange: IDataEvent<number>;
  abstract setVideoInput(device: MediaDevice | undefined): Promise<void>;
  abstract setVideoInputFilter(filter: VideoFilter | undefined): Promise<void>;

  /**
   * Silences what is sent, before this returns; the capture goes on, to notice somebody who speaks while muted. The call
   * stays muted whatever is opened for it afterwards.
   */
  abstract setLocalMute(webrtcCallId: number, mute: boolean): void;
  /** How loud the microphone is, from 0 to 1, muted or not; nothing for a call without media. */
  abstract getAudioLevel(webrtcCallId: number): number | undefined;
}

export interface LocalCallMedia {
  readonly state: {
    readonly type?: MediaStreamType;
    readonly mute: boolean;
    /** A tone is heard instead of the far end. */
    readonly playingAnnouncement: boolean;
  };
  readonly stream?: UserMediaStreams;
}

export interface RemoteCallMedia {
  readonly state: ConnectionMediaState;
  readonly media?: WebRtcMediaState;
}

export interface CallMedia {
  readonly local?: LocalCallMedia;
  readonly remote?: RemoteCallMedia;
}

export interface AllCallMedia {
  /** The call that has the own media, and is heard. */
  readonly currentUserMediaConsumerId?: number;
  readonly callMedia: ReadonlyMap<number, CallMedia>;
}

/** Plays the calls: the far end, and the tones of a call that rings or ends. */
export abstract class CallMediaService {
  abstract readonly allCallMedia: IDataEvent<AllCallMedia>;
  abstract remoteMediaChanged(
    webrtcCallId: number,
    debugInfo: string,
    state: ConnectionMediaState,
    media?: WebRtcMediaState,
  ): Promise<void>;
  abstract remoteMediaStopped(
    webrtcCallId: number,
    debugInfo: string,
    closeReason?: CallCloseReason,
  ): Promise<void>;
  abstract removeCalls(...webrtcCallIds: number[]): Promise<void>;
}
