import type { CallParty, Data } from '#api/contract/messages';
import {
  hasCamera,
  hasScreen,
  type MediaStreamType,
  type MediaTrackInfo,
  mediaStreamType,
  type ParticipantStreams,
  type UserMediaStreams,
  type WebRtcMediaState,
} from '../contract/media';

/** Whether there is a picture to show: a live track that the connection really carries. */
export function isVideoTrackVisible(info: MediaTrackInfo | undefined): boolean {
  if (info?.track?.kind !== 'video' || info.track.readyState !== 'live') return false;
  const [wanted, transceiver] = info.local
    ? (['SendOnly', 'sendonly'] as const)
    : (['RecvOnly', 'recvonly'] as const);
  const carried = info.transceiver?.direction;
  if (carried && carried !== 'sendrecv' && carried !== transceiver) return false;
  return info.direction === 'SendRecv' || info.direction === wanted;
}

interface Tracks {
  readonly audio?: MediaTrackInfo;
  readonly video?: MediaTrackInfo;
  readonly screen?: MediaTrackInfo;
}

interface Participant {
  readonly participantId: string;
  readonly participant?: Data<CallParty>;
  readonly me: boolean;
  readonly local: boolean;
}

export function participantStreams(who: Participant, tracks: Tracks): ParticipantStreams {
  const { audio, video, screen } = tracks;
  return {
    ...who,
    ...tracks,
    kind: audio || video || screen ? mediaStreamType(!!video, !!screen) : undefined,
    videoVisible: isVideoTrackVisible(video),
    screenVisible: isVideoTrackVisible(screen),
  };
}

/** What the far end says; all its participants are mixed into one track. */
export function getAudioTrack(media: WebRtcMediaState | undefined): MediaTrackInfo | undefined {
  return media?.audioTrack ?? media?.streams.find(({ audio }) => audio)?.audio;
}

// Live objects stay in the window where the call runs; the rest tells other windows who sends what.

function trackWithoutMedia(info: MediaTrackInfo | undefined): MediaTrackInfo | undefined {
  if (!info) return undefined;
  const { track: _track, stream: _stream, transceiver: _transceiver, ...rest } = info;
  return rest;
}

export function participantWithoutMedia(from: ParticipantStreams): ParticipantStreams {
  return {
    ...from,
    audio: trackWithoutMedia(from.audio),
    video: trackWithoutMedia(from.video),
    screen: trackWithoutMedia(from.screen),
  };
}

export function remoteWithoutMedia(media: WebRtcMediaState): WebRtcMediaState {
  return {
    ...media,
    audioTrack: trackWithoutMedia(media.audioTrack),
    streams: media.streams.map(participantWithoutMedia),
  };
}

interface OwnMedia {
  readonly type: MediaStreamType;
  readonly mute: boolean;
  readonly screenShareAudio: boolean;
}

interface OwnStreams {
  readonly audio?: MediaStream;
  readonly video?: MediaStream;
  readonly screen?: MediaStream;
}

export function fromLocalStreams(media: OwnMedia, streams: OwnStreams): UserMediaStreams {
  const video = streams.video?.getVideoTracks()[0];
  const screen = streams.screen?.getVideoTracks()[0];
  return {
    ...media,
    audio: ownTrack('Audio', streams.audio?.getAudioTracks()[0], streams.audio),
    video: hasCamera(media.type) && video ? ownTrack('Video', video, streams.video) : undefined,
    screen: hasScreen(media.type) && screen ? ownTrack('Screen', screen, streams.screen) : undefined,
  };
}

function ownTrack(
  kind: MediaTrackInfo['kind'],
  track: MediaStreamTrack | undefined,
  stream: MediaStream | undefined,
): MediaTrackInfo {
  return {
    local: true,
    kind,
    trackId: track?.id ?? '',
    trackKind: kind === 'Audio' ? 'audio' : 'video',
    direction: 'SendOnly',
    track,
    stream,
  };
}
