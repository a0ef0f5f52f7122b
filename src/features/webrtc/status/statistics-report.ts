import { WebRtcCallStatistics, WebRtcStreamStatistics } from '#api/messages/call-signals';
import type { CallStatsSample, StatsPerMid, StreamStatsSample } from '../contract/webrtc';

/** What the server keeps of a call: how each stream did since the last report. */
export function statisticsReport(sample: CallStatsSample, last?: CallStatsSample): WebRtcCallStatistics {
  return WebRtcCallStatistics.of({
    callStreamStatistics: reportStreams(sample.inboundStats, last?.inboundStats),
    outboundStreamStatistics: reportStreams(sample.outboundStats, last?.outboundStats),
  });
}

/** By their place in the call, as conferences name them by more than a number. */
const reportStreams = (streams: StatsPerMid, last?: StatsPerMid) =>
  new Map(Array.from(streams, ([mid, stream], place) => [place, reportStream(stream, last?.get(mid))]));

function reportStream(stream: StreamStatsSample, last?: StreamStatsSample): WebRtcStreamStatistics {
  // Another connection under the same call counts from 0 again.
  const former = last?.ssrc === stream.ssrc ? last : undefined;
  const since = (name: 'packetsReceived' | 'packetsLost' | 'packetsDuplicated') =>
    stream[name] === undefined ? undefined : stream[name] - (former?.[name] ?? 0);
  const usecs = (seconds: number | undefined) =>
    seconds === undefined ? undefined : Math.round(seconds * 1e6);
  return WebRtcStreamStatistics.of({
    timestampInFractionalMsecsSinceEpoch: stream.timestampInFractionalMsecSinceEpoch,
    goodPackets: since('packetsReceived'),
    lostPackets: since('packetsLost'),
    duplicatePackets: since('packetsDuplicated'),
    minJitterUsecs: usecs(stream.jitterSecMin),
    maxJitterUsecs: usecs(stream.jitterSecMax),
    meanJitterUsecs: usecs(stream.jitterSecAvg),
    devJitterUsecs: usecs(stream.jitterSecDev),
  });
}
