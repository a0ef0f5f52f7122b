import type { MediaTrackInfo, UserMediaStreams } from '../../webrtc/contract/media';
import type { MediaRecord, MediaTrackRecord } from '../services/native-user-media';
import { NativeMediaStream } from './media-stream';
import { NativeMediaStreamTrack } from './media-stream-track';
import { NativePeerConnection } from './peer-connection';

/** The shell describes its live objects; here they become those that the page can handle. */
function toTrackInfo({ track, stream, transceiver, ...info }: MediaTrackRecord): MediaTrackInfo {
  return {
    ...info,
    track: track && NativeMediaStreamTrack.findOrCreate(track),
    stream: stream && (NativeMediaStream.findOrCreate(stream) as never),
    transceiver: transceiver && (NativePeerConnection.findTransceiver(transceiver) as never),
  };
}

export const toUserMediaStreams = ({ audio, video, screen, ...rest }: MediaRecord): UserMediaStreams => ({
  ...rest,
  audio: toTrackInfo(audio),
  video: video && toTrackInfo(video),
  screen: screen && toTrackInfo(screen),
});
