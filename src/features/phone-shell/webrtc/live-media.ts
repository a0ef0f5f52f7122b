/*
 * Converts the media state that the shell sends into the shape that the call features of the page
 * use. The conversion runs from all calls down to the single track, where descriptions are
 * exchanged for the page's own stream, track and transceiver objects. Other fields are copied as
 * they are, and plain objects become Maps where the page looks things up by key.
 */
import type {
  AllCallMedia,
  CallMedia,
  MediaTrackInfo,
  ParticipantStreams,
  UserMediaStreams,
  WebRtcMediaState,
} from '#features/webrtc/contract/media';
import type {
  IpcAllCallMedia,
  IpcCallMedia,
  IpcParticipantStreams,
  IpcWebRtcMediaState,
} from '../services/call-media-service-bridge';
import type { IpcMediaTrackInfo, IpcUserMediaStreams } from '../services/user-media-service-bridge';
import { NativeMediaStream } from './media-stream';
import { NativeMediaStreamTrack } from './media-stream-track';
import { NativePeerConnection } from './peer-connection';

// The shell describes its live objects; here they become those that the page can handle.

const toTrackInfo = ({ track, stream, transceiver, ...info }: IpcMediaTrackInfo): MediaTrackInfo => ({
  ...info,
  track: track && NativeMediaStreamTrack.findOrCreate(track),
  stream: stream && (NativeMediaStream.findOrCreate(stream) as never),
  transceiver: transceiver && (NativePeerConnection.findTransceiver(transceiver) as never),
});

/**
 * Audio is converted without a test, so it has to be there; video and screen may be missing.
 */
export const toUserMediaStreams = ({
  audio,
  video,
  screen,
  ...rest
}: IpcUserMediaStreams): UserMediaStreams => ({
  ...rest,
  audio: toTrackInfo(audio),
  video: video && toTrackInfo(video),
  screen: screen && toTrackInfo(screen),
});

/**
 * Here audio may be missing too, and an absent part keeps its empty value.
 */
const toParticipantStreams = ({
  audio,
  video,
  screen,
  ...rest
}: IpcParticipantStreams): ParticipantStreams => ({
  ...rest,
  audio: audio && toTrackInfo(audio),
  video: video && toTrackInfo(video),
  screen: screen && toTrackInfo(screen),
});

/**
 * The fields of the spread come first, so the converted ones below replace them. Keys of both Maps
 * remain texts.
 */
const toRemoteMedia = (media: IpcWebRtcMediaState): WebRtcMediaState => ({
  ...media,
  audioTrack: media.audioTrack && toTrackInfo(media.audioTrack),
  streams: media.streams.map(toParticipantStreams),
  streamDescriptorPerMid: new Map(Object.entries(media.streamDescriptorPerMid)),
  remoteParticipants: new Map(Object.entries(media.remoteParticipants)),
});

/**
 * Either side, and the stream or media within it, may be absent at any moment of a call and is
 * then passed on unconverted.
 */
const toCallMedia = ({ local, remote }: IpcCallMedia): CallMedia => ({
  local: local && { ...local, stream: local.stream && toUserMediaStreams(local.stream) },
  remote: remote && { ...remote, media: remote.media && toRemoteMedia(remote.media) },
});

/**
 * Object keys are texts, but the page looks calls up by number: "12" has to become 12, or a lookup
 * in the Map would find nothing.
 */
export const toAllCallMedia = ({ currentUserMediaConsumerId, callMedia }: IpcAllCallMedia): AllCallMedia => ({
  currentUserMediaConsumerId,
  callMedia: new Map(Object.entries(callMedia).map(([id, media]) => [Number(id), toCallMedia(media)])),
});
