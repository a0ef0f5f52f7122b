import type { MediaStreamType, MediaTrackInfo, ParticipantStreams } from '../contract/media';

type Given = Pick<
  ParticipantStreams,
  'local' | 'participantId' | 'me' | 'participant' | 'audio' | 'video' | 'screen'
>;

/** What one participant sends, and how much of it can be seen. */
export function participantStreams(given: Given): ParticipantStreams {
  const { audio, video, screen } = given;
  return {
    ...given,
    kind: mediaTypeOf({ audio: !!audio, video: !!video, screen: !!screen }),
    videoVisible: isVideoTrackVisible(video),
    screenVisible: isVideoTrackVisible(screen),
  };
}

export function mediaTypeOf(
  parts: Readonly<Record<'audio' | 'video' | 'screen', boolean>>,
): MediaStreamType | undefined {
  if (parts.video) return parts.screen ? 'ScreenVideo' : 'Video';
  if (parts.screen) return 'Screen';
  return parts.audio ? 'Audio' : undefined;
}

export function isVideoTrackVisible(info: MediaTrackInfo | undefined): boolean {
  if (info?.track?.kind !== 'video' || info.track.readyState !== 'live') return false;
  // What has been agreed on may end before the far end knows it.
  const wanted = info.transceiver?.direction;
  const away = info.local ? 'recvonly' : 'sendonly';
  if (wanted === 'inactive' || wanted === 'stopped' || wanted === away) return false;
  return info.direction === 'SendRecv' || info.direction === (info.local ? 'SendOnly' : 'RecvOnly');
}
