import type {
  CallStatsSample,
  RtpConnectionQuality,
  StatsPerMid,
  StreamStatsSample,
} from '../contract/webrtc';

/** Ten seconds at two readings per second: as long as a report to the server covers. */
const keptReadings = 20;

/** What the platform reports about one stream, under the names that it uses itself. */
type Reports = Readonly<Record<string, Readonly<Record<string, unknown>> | undefined>>;

export function streamSample(
  { mid, streamType }: Pick<StreamStatsSample, 'mid' | 'streamType'>,
  rawStats: readonly RTCStats[],
  { now, previous }: { readonly now: number; readonly previous?: StreamStatsSample },
): StreamStatsSample {
  const reports = Object.fromEntries(rawStats.map((report) => [report.type, report])) as unknown as Reports;
  const { 'inbound-rtp': received, 'outbound-rtp': sent, 'remote-inbound-rtp': arrived, codec } = reports;
  const stream = received ?? { ...sent, packetsReceived: sent?.packetsSent, ...arrived, ssrc: sent?.ssrc };
  const number = (name: string) => stream[name] as number | undefined;

  const jitter = number('jitter');
  const jitterSecValues = [...(previous?.jitterSecValues ?? []), ...(jitter === undefined ? [] : [jitter])];
  jitterSecValues.splice(0, jitterSecValues.length - keptReadings);
  return {
    mid,
    streamType,
    ssrc: number('ssrc'),
    timestampInFractionalMsecSinceEpoch: now,
    statsTimestamp: number('timestamp'),
    audioLevel: number('audioLevel'),
    totalAudioEnergy: number('totalAudioEnergy'),
    codec,
    packetsReceived: number('packetsReceived'),
    packetsDuplicated: number('packetsDuplicated'),
    packetsLost: number('packetsLost'),
    packetsDiscarded: number('packetsDiscarded'),
    jitterSecValues,
    ...spread(jitterSecValues),
    rawStats,
  };
}

function spread(values: readonly number[]) {
  if (!values.length) return {};
  const average = (numbers: readonly number[]) =>
    numbers.reduce((sum, value) => sum + value, 0) / numbers.length;
  const jitterSecAvg = average(values);
  return {
    jitterSecMin: Math.min(...values),
    jitterSecMax: Math.max(...values),
    jitterSecAvg,
    jitterSecDev: Math.sqrt(average(values.map((value) => (value - jitterSecAvg) ** 2))),
  };
}

/** By how many packets were lost for each one received. */
export function rtpConnectionQuality({
  packetsReceived = 0,
  packetsLost = 0,
}: Pick<StreamStatsSample, 'packetsReceived' | 'packetsLost'>): RtpConnectionQuality {
  if (packetsReceived <= 0) return 'Unknown';
  const percent = (packetsLost * 100) / packetsReceived;
  if (percent <= 1) return 'Excellent';
  if (percent <= 4) return 'Good';
  return percent <= 20 ? 'Poor' : 'NoAudio';
}

const ranks: readonly RtpConnectionQuality[] = ['NoAudio', 'Poor', 'Good', 'Excellent', 'Unknown'];

/** As participants tell it to each other. */
export const qualityOfNumber = (number: number): RtpConnectionQuality | undefined => ranks.at(-1 - number);

export function worstQuality(streams: Iterable<StreamStatsSample>): RtpConnectionQuality {
  const qualities = Array.from(streams, rtpConnectionQuality);
  return ranks.find((quality) => qualities.includes(quality)) ?? 'Unknown';
}

/** What the platform has reported, without the certificates, which never change and are long. */
export function jsonStringify({ inboundStats, outboundStats, ...sample }: CallStatsSample): string {
  const reports = (streams: StatsPerMid) =>
    Object.fromEntries(
      Array.from(streams, ([mid, { rawStats }]) => [
        mid,
        { rawStats: rawStats.filter(({ type }) => type !== 'certificate') },
      ]),
    );
  return JSON.stringify({
    ...sample,
    inboundStats: reports(inboundStats),
    outboundStats: reports(outboundStats),
  });
}
