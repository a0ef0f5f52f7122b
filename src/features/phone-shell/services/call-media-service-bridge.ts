import {
  type AllCallMedia,
  CallMediaService,
  type ConnectionMediaState,
  type LocalCallMedia,
  type ParticipantStreams,
  type WebRtcMediaState,
} from '#features/webrtc/contract/media';
import type { CallCloseReason } from '#features/webrtc/contract/webrtc';
import { DataEventDispatcher, type IDataEvent } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { dataEvent, describeService, oneWay } from '#foundation/contract/messaging';
import type { IpcMediaTrackInfo, IpcUserMediaStreams } from './user-media-service-bridge';

const log = getLogger('CallMediaServiceBridge');

type ValueOf<M> = M extends ReadonlyMap<string, infer V> ? V : never;

export interface IpcParticipantStreams extends Omit<ParticipantStreams, 'audio' | 'video' | 'screen'> {
  readonly audio?: IpcMediaTrackInfo;
  readonly video?: IpcMediaTrackInfo;
  readonly screen?: IpcMediaTrackInfo;
}

/** JSON has no maps. */
export interface IpcWebRtcMediaState extends Pick<WebRtcMediaState, 'conference' | 'sdp'> {
  readonly audioTrack?: IpcMediaTrackInfo;
  readonly streams: readonly IpcParticipantStreams[];
  readonly streamDescriptorPerMid: Readonly<
    Record<string, ValueOf<WebRtcMediaState['streamDescriptorPerMid']>>
  >;
  readonly remoteParticipants: Readonly<Record<string, ValueOf<WebRtcMediaState['remoteParticipants']>>>;
}

export interface IpcCallMedia {
  readonly local?: Pick<LocalCallMedia, 'state'> & { readonly stream?: IpcUserMediaStreams };
  readonly remote?: { readonly state: ConnectionMediaState; readonly media?: IpcWebRtcMediaState };
}

export interface IpcAllCallMedia {
  readonly currentUserMediaConsumerId?: number;
  /** By the number of the call. */
  readonly callMedia: Readonly<Record<string, IpcCallMedia>>;
}

/** What the phone plays, where it carries the calls by itself. */
export abstract class CallMediaBridge {
  abstract readonly allCallMediaIpc: IDataEvent<IpcAllCallMedia>;
  abstract removeCallsIpc(webrtcCallIds: readonly number[]): void;
  abstract remoteMediaChangedIpc(
    webrtcCallId: number,
    debugInfo: string,
    state: ConnectionMediaState,
    media?: IpcWebRtcMediaState,
  ): void;
  abstract remoteMediaStoppedIpc(
    webrtcCallId: number,
    debugInfo: string,
    closeReason?: CallCloseReason,
  ): void;
}

export const callMediaBridgeDescription = describeService(CallMediaBridge, 'callMediaBridge', {
  allCallMediaIpc: dataEvent(),
  removeCallsIpc: oneWay(),
  remoteMediaChangedIpc: oneWay(),
  remoteMediaStoppedIpc: oneWay(),
});

/** Shows the page the pictures of calls that the phone itself carries and plays. */
export class CallMediaServiceBridge extends CallMediaService {
  readonly allCallMedia = new DataEventDispatcher<AllCallMedia>({ callMedia: new Map() });

  constructor(private readonly bridge: CallMediaBridge) {
    super();
    log.i('import CallMediaServiceBridge')();
    bridge.allCallMediaIpc.on((media) => {
      this.take(media).catch((error) => log.reason('Media of the phone', error)());
    });
  }

  async removeCalls(...webrtcCallIds: number[]): Promise<void> {
    if (webrtcCallIds.length) this.bridge.removeCallsIpc(webrtcCallIds);
  }

  async remoteMediaChanged(
    webrtcCallId: number,
    debugInfo: string,
    state: ConnectionMediaState,
    media?: WebRtcMediaState,
  ): Promise<void> {
    this.bridge.remoteMediaChangedIpc(webrtcCallId, debugInfo, state, media && toRecord(media));
  }

  async remoteMediaStopped(id: number, debugInfo: string, closeReason?: CallCloseReason): Promise<void> {
    this.bridge.remoteMediaStoppedIpc(id, debugInfo, closeReason);
  }

  private async take(media: IpcAllCallMedia): Promise<void> {
    // Only phones need it, and they have loaded it before.
    const { toAllCallMedia } = await import('../webrtc/live-media');
    this.allCallMedia.triggerIfChanged(toAllCallMedia(media));
  }
}

/** The shell has the live objects already. */
function toRecord(media: WebRtcMediaState): IpcWebRtcMediaState {
  const { conference, audioTrack, streams, streamDescriptorPerMid, remoteParticipants } = media;
  const plain = (track: WebRtcMediaState['audioTrack']): IpcMediaTrackInfo | undefined =>
    track && { ...track, track: undefined, stream: undefined, transceiver: undefined };
  return {
    conference,
    audioTrack: plain(audioTrack),
    streams: streams.map(({ audio, video, screen, ...participant }) => ({
      ...participant,
      audio: plain(audio),
      video: plain(video),
      screen: plain(screen),
    })),
    streamDescriptorPerMid: Object.fromEntries(streamDescriptorPerMid),
    remoteParticipants: Object.fromEntries(remoteParticipants),
  };
}
