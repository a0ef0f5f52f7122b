import { describe, expect, it } from 'vitest';
import { jsonStringify, rtpConnectionQuality, streamSample, worstQuality } from './stats';

describe('the quality of a stream', () => {
  it.each([
    [1000, 10, 'Excellent'],
    [1000, 11, 'Good'],
    [1000, 40, 'Good'],
    [1000, 41, 'Poor'],
    [1000, 200, 'Poor'],
    [1000, 201, 'NoAudio'],
    [1000, -3, 'Excellent'],
    [1000, undefined, 'Excellent'],
    [0, 5, 'Unknown'],
    [undefined, undefined, 'Unknown'],
  ])('%s packets received and %s lost: %s', (packetsReceived, packetsLost, quality) => {
    expect(rtpConnectionQuality({ packetsReceived, packetsLost })).toBe(quality);
  });

  it('is that of the worst one, as far as it is known', () => {
    const stream = (packetsReceived: number, packetsLost: number) =>
      streamSample(
        { mid: '0', streamType: 'audio' },
        [{ type: 'inbound-rtp', id: 'a', timestamp: 1, packetsReceived, packetsLost } as RTCStats],
        { now: 1 },
      );
    expect(worstQuality([stream(0, 0), stream(100, 3), stream(100, 0)])).toBe('Good');
    expect(worstQuality([])).toBe('Unknown');
  });
});

describe('a sample', () => {
  const report = (type: string, fields: object) => ({ type, id: type, timestamp: 7, ...fields }) as RTCStats;

  it('of what is sent tells how it arrived', () => {
    const stats = [
      report('outbound-rtp', { ssrc: 5, packetsSent: 200 }),
      report('remote-inbound-rtp', { packetsLost: 4, jitter: 0.002 }),
    ];
    expect(streamSample({ mid: '0', streamType: 'audio' }, stats, { now: 9 })).toMatchObject({
      ssrc: 5,
      packetsReceived: 200,
      packetsLost: 4,
      jitterSecAvg: 0.002,
    });
  });

  it('keeps the jitter of the last ten seconds', () => {
    let previous: ReturnType<typeof streamSample> | undefined;
    for (let i = 1; i <= 25; i++) {
      const stats = [report('inbound-rtp', { jitter: i < 24 ? 0.001 : 0.011 })];
      previous = streamSample({ mid: '0', streamType: 'audio' }, stats, { now: i, previous });
    }
    expect(previous?.jitterSecValues).toHaveLength(20);
    expect(previous).toMatchObject({ jitterSecMin: 0.001, jitterSecMax: 0.011 });
    expect(previous?.jitterSecAvg).toBeCloseTo(0.002);
    expect(previous?.jitterSecDev).toBeCloseTo(0.003);
  });
});

it('the log gets what the platform has reported about each stream, without certificates', () => {
  const rawStats = ['inbound-rtp', 'certificate'].map(
    (type) => ({ type, id: type, timestamp: 1 }) as RTCStats,
  );
  const stream = streamSample({ mid: '0', streamType: 'audio' }, rawStats, { now: 1 });
  const text = jsonStringify({
    timestampInFractionalMsecSinceEpoch: 1,
    webrtcCallId: 2,
    callId: '17_0',
    endPointId: 'e',
    inboundStats: new Map([['0', stream]]),
    outboundStats: new Map(),
  });
  expect(JSON.parse(text)).toEqual({
    timestampInFractionalMsecSinceEpoch: 1,
    webrtcCallId: 2,
    callId: '17_0',
    endPointId: 'e',
    inboundStats: { 0: { rawStats: [rawStats[0]] } },
    outboundStats: {},
  });
});
