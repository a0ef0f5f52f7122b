import { describe, expect, it } from 'vitest';
import type { MediaTrackInfo } from '../contract/media';
import { isVideoTrackVisible, participantStreams, remoteWithoutMedia } from './track-records';

type Case = [string, Partial<MediaTrackInfo>, RTCRtpTransceiverDirection | undefined, boolean];

const picture = { kind: 'video', readyState: 'live' } as MediaStreamTrack;
const trackOf = (fields: Partial<MediaTrackInfo>, direction?: RTCRtpTransceiverDirection) => ({
  local: false,
  kind: 'Video' as const,
  trackId: 't',
  trackKind: 'video' as const,
  direction: 'SendRecv' as const,
  track: picture,
  transceiver: direction && ({ direction } as RTCRtpTransceiver),
  ...fields,
});

describe('a picture is there to be seen', () => {
  it.each<Case>([
    ['when it comes in', { direction: 'RecvOnly' }, 'recvonly', true],
    ['not when it would only go out', { direction: 'SendOnly' }, undefined, false],
    ['not when the line is closed', {}, 'inactive', false],
    ['not when its track has ended', { track: { ...picture, readyState: 'ended' } }, undefined, false],
    ['not in a window without the track', { track: undefined }, undefined, false],
    ['when it is the own one', { local: true, direction: 'SendOnly' }, 'sendrecv', true],
    ['not when the own one is no longer sent', { local: true }, 'recvonly', false],
  ])('%s', (_, fields, direction, visible) => {
    expect(isVideoTrackVisible(trackOf(fields, direction))).toBe(visible);
  });
});

it('tells other windows who sends what, without what lives only here', () => {
  const who = { participantId: '1', me: false, local: false };
  const media = {
    conference: false,
    streams: [participantStreams(who, { screen: trackOf({ kind: 'Screen' }, 'sendrecv') })],
    streamDescriptorPerMid: new Map([['0', { streamType: 'Screen' as const }]]),
    remoteParticipants: new Map(),
    sdp: 'v=0',
  };
  const { track, transceiver, ...rest } = trackOf({ kind: 'Screen' });
  expect(remoteWithoutMedia(media as never)).toEqual({
    ...media,
    streams: [{ ...who, kind: 'Screen', screen: rest, screenVisible: true, videoVisible: false }],
  });
});
