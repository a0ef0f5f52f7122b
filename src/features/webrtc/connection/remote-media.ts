import type { Data, ParticipantInfo, StreamDescriptor, StreamDirection } from '#api/contract/messages';
import {
  type MediaStreamType,
  type MediaTrackInfo,
  mediaStreamType,
  type ParticipantStreams,
  type WebRtcMediaState,
} from '../contract/media';
import { participantStreams } from '../media/track-records';

/** What the far end said about itself. */
export interface RemoteDescription {
  readonly sdp?: string;
  readonly conference: boolean;
  readonly streamDescriptorPerMid: ReadonlyMap<string, Data<StreamDescriptor>>;
  readonly remoteParticipants: ReadonlyMap<string, Data<ParticipantInfo>>;
}

/** Who alone is at the other end; "0" is always the user. */
export const otherParticipant = '1';

const directions: Readonly<Record<RTCRtpTransceiverDirection, StreamDirection>> = {
  sendrecv: 'SendRecv',
  sendonly: 'SendOnly',
  recvonly: 'RecvOnly',
  inactive: 'Inactive',
  stopped: 'Inactive',
};

const receives = (direction: StreamDirection) => direction === 'RecvOnly' || direction === 'SendRecv';

const outputs = new WeakMap<MediaStreamTrack, MediaStream>();

/** Elements play streams, and keep playing when they get the same one again. */
function outputOf(track: MediaStreamTrack): MediaStream {
  const stream = outputs.get(track) ?? new MediaStream([track]);
  outputs.set(track, stream);
  return stream;
}

/** Tracks and participants as they stand now. */
export function remoteMedia(
  transceivers: readonly RTCRtpTransceiver[],
  description: RemoteDescription,
): WebRtcMediaState {
  const { streamDescriptorPerMid, remoteParticipants } = description;
  let audioTrack: MediaTrackInfo | undefined;
  const pictures = new Map<string, { video?: MediaTrackInfo; screen?: MediaTrackInfo }>();

  for (const transceiver of transceivers) {
    const { mid, currentDirection } = transceiver;
    const { track } = transceiver.receiver;
    const descriptor = mid ? streamDescriptorPerMid.get(mid) : undefined;
    if (!mid || !currentDirection || currentDirection === 'stopped' || descriptor?.stopped) continue;
    const kind = track.kind === 'audio' ? 'Audio' : descriptor?.streamType === 'Screen' ? 'Screen' : 'Video';
    const info: MediaTrackInfo = {
      local: false,
      kind,
      trackId: track.id,
      trackKind: track.kind as MediaTrackInfo['trackKind'],
      direction: directions[currentDirection],
      mid,
      track,
      stream: outputOf(track),
      transceiver,
    };
    if (kind === 'Audio') {
      audioTrack = info;
      continue;
    }
    // A line over which the user alone shows something would take the place of the far end's picture.
    if (!receives(info.direction)) continue;
    const { participantId } = descriptor ?? {};
    const sender = !participantId || participantId === '0' ? otherParticipant : participantId;
    // Announcements of a conference are nobody's picture.
    if (sender.startsWith('Conference_Player')) continue;
    pictures.set(sender, { ...pictures.get(sender), [kind === 'Screen' ? 'screen' : 'video']: info });
  }

  const streams = Array.from(pictures, ([participantId, tracks]): ParticipantStreams => {
    const { me = false, party } = remoteParticipants.get(participantId) ?? {};
    return participantStreams({ local: false, participantId, me, participant: party }, tracks);
  });
  return { ...description, audioTrack, streams };
}

/** What arrives; nothing before both sides have agreed. */
export function receivedType({ audioTrack, streams }: WebRtcMediaState): MediaStreamType | undefined {
  const video = streams.some((stream) => stream.video);
  const screen = streams.some((stream) => stream.screen);
  return audioTrack || video || screen ? mediaStreamType(video, screen) : undefined;
}

/**
 * The direction in which sound has been agreed on tells who holds the call. The side that is held still receives, so
 * when nothing flows at all the hold is the own one.
 */
export const heldBy = (audio: StreamDirection | undefined) => ({
  local: audio === 'SendOnly' || audio === 'Inactive',
  remote: audio === 'RecvOnly',
});
