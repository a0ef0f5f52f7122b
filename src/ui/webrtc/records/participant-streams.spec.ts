import { describe, expect, it } from 'vitest';
import type { MediaTrackInfo } from '../contract/media';
import { isVideoTrackVisible, participantStreams } from './participant-streams';

type Case = [string, Partial<MediaTrackInfo>, RTCRtpTransceiverDirection | undefined, boolean];

const track = (fields: Partial<MediaTrackInfo>, wanted?: RTCRtpTransceiverDirection): MediaTrackInfo => ({
  local: false,
  kind: 'Video',
  trackId: 't',
  trackKind: 'video',
  direction: 'SendRecv',
  track: { kind: 'video', readyState: 'live' } as MediaStreamTrack,
  transceiver: wanted && ({ direction: wanted } as RTCRtpTransceiver),
  ...fields,
});

describe('a picture', () => {
  it.each<Case>([
    ['that comes in', { direction: 'RecvOnly' }, 'recvonly', true],
    ['that would only go out', { direction: 'SendOnly' }, undefined, false],
    ['that is being stopped', {}, 'inactive', false],
    ['without its track', { track: undefined }, undefined, false],
    ['of the own camera', { local: true, direction: 'SendOnly' }, 'sendrecv', true],
    ['that the own side no longer sends', { local: true, direction: 'SendRecv' }, 'recvonly', false],
  ])('%s', (_, fields, wanted, visible) => {
    expect(isVideoTrackVisible(track(fields, wanted))).toBe(visible);
  });
});

it.each([
  [{}, undefined],
  [{ audio: track({}) }, 'Audio'],
  [{ audio: track({}), screen: track({}) }, 'Screen'],
  [{ video: track({}) }, 'Video'],
  [{ video: track({}), screen: track({}) }, 'ScreenVideo'],
])('a participant sends what the tracks say (%#)', (tracks, kind) => {
  expect(participantStreams({ local: false, participantId: '1', me: false, ...tracks }).kind).toBe(kind);
});
