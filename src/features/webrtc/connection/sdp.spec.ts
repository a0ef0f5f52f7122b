import { describe, expect, it } from 'vitest';
import { canCarryVideo, fingerprintOf, offersVideo, parseMlines, withActiveSetup } from './sdp';

const describeCall = (...sections: string[]) =>
  ['v=0', 'o=- 1 2 IN IP4 127.0.0.1', 'a=fingerprint:sha-256 AA:BB', ...sections, ''].join('\r\n');
const audio = 'm=audio 9 UDP/TLS/RTP/SAVPF 111 63\r\na=sendrecv\r\na=mid:0\r\na=rtpmap:111 opus/48000/2';
const video = (port: number, direction: string) =>
  `m=video ${port} UDP/TLS/RTP/SAVPF 96\r\na=mid:1\r\na=${direction}`;
const data = 'm=application 9 UDP/DTLS/SCTP webrtc-datachannel\r\na=mid:2';

it('finds the sections of sound and picture', () => {
  expect(parseMlines(describeCall(audio, video(5004, 'recvonly'), data))).toEqual([
    { mid: '0', kind: 'audio', port: 9, direction: 'sendrecv' },
    { mid: '1', kind: 'video', port: 5004, direction: 'recvonly' },
  ]);
  expect(parseMlines('')).toEqual([]);
});

describe('a description', () => {
  it.each([
    ['of sound alone', [audio, data], false, false],
    ['with a picture', [audio, video(9, 'sendrecv')], true, true],
    ['that would take a picture', [audio, video(9, 'recvonly')], true, false],
    ['with a picture that was refused', [audio, video(0, 'sendrecv')], false, false],
  ])('%s', (_, sections, carries, offers) => {
    const sdp = describeCall(...sections);
    expect([canCarryVideo(sdp), offersVideo(sdp)]).toEqual([carries, offers]);
  });

  it('names its transport', () => {
    expect(fingerprintOf(describeCall(audio))).toBe('sha-256 AA:BB');
    expect(fingerprintOf(undefined)).toBeUndefined();
  });
});

it('an offer is active where it was passive first', () => {
  expect(withActiveSetup('a=setup:passive\r\na=setup:passive')).toBe('a=setup:active\r\na=setup:passive');
});
