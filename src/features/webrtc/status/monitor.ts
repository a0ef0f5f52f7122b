import type { Clock } from '#foundation/clock';
import { getLogger } from '#foundation/contract/logging';
import { jsonStringify, worstQuality } from '../connection/stats';
import type { UserMediaService } from '../contract/media';
import type { CallStatsSample } from '../contract/webrtc';
import { isAudioAwake } from '../media/audio-context';
import type { Calls } from '../signalling/calls';
import type { ServerLine } from '../signalling/server-line';
import type { WebRtcCallRecord } from '../signalling/web-rtc-call-record';
import { ownStatus } from './own-status';
import { statisticsReport } from './statistics-report';

interface MonitorOptions {
  readonly clock: Clock;
  readonly calls: Calls;
  readonly line: ServerLine;
  readonly userMedia: UserMediaService;
  onSample(sample: CallStatsSample): void;
}

/** Words are short, and each reading of the microphone covers but a moment. */
const listeningPeriod = 100;
const readingsPerSample = 5;
const reportPeriod = 10_000;

const log = getLogger('CallMonitor');

/** Watches how the calls are doing, for the user and for the server. */
export class CallMonitor {
  private readonly samples = new WeakMap<WebRtcCallRecord, CallStatsSample>();
  private readonly reported = new WeakMap<WebRtcCallRecord, CallStatsSample>();
  /** Since the last sample. */
  private readonly loudest = new WeakMap<WebRtcCallRecord, number>();
  private readings = 0;
  private stopNext?: () => void;

  constructor(private readonly options: MonitorOptions) {}

  /** Goes on for as long as there are calls. */
  start(): void {
    this.stopNext ??= this.options.clock.after(listeningPeriod, () => this.listen());
  }

  destroy(): void {
    this.stopNext?.();
  }

  private listen(): void {
    this.stopNext = undefined;
    const live = this.options.calls.all().filter(({ terminated }) => !terminated);
    if (live.length) this.start();
    for (const call of live) {
      const level = this.options.userMedia.getAudioLevel(call.webrtcCallId);
      if (level !== undefined) this.loudest.set(call, Math.max(level, this.loudest.get(call) ?? 0));
    }
    if (++this.readings % readingsPerSample === 0) this.collectCallStatistics(live);
  }

  private collectCallStatistics(calls: readonly WebRtcCallRecord[]): void {
    for (const call of calls) {
      if (!call.negotiation.connection) continue;
      this.collectCallStatisticsForCall(call).catch((error) => log.reason('Error collecting stats', error)());
    }
  }

  private async collectCallStatisticsForCall(call: WebRtcCallRecord): Promise<void> {
    const { clock, userMedia, calls } = this.options;
    const now = clock.now();
    const level = this.loudest.get(call);
    this.loudest.delete(call);
    const sample = await this.getWebRtcCallStatistics(call, level, now);
    const { connection, held } = call.negotiation;
    if (call.terminated || !connection) return;

    const own = {
      level,
      mute: call.localMute,
      lastMuteChange: call.media.lastMuteChange,
      audioSince: call.heardSince,
      lastInputChange: userMedia.lastAudioInputChange.value,
      sending: call.open && !held && !call.remoteState().hold,
      connection: call.negotiation.rtpConnectionStatus,
      downlink: worstQuality(sample.inboundStats.values()),
      uplink: worstQuality(sample.outboundStats.values()),
      unmeasured: !!call.media.currentStreams?.audio.track && !isAudioAwake(),
    };
    call.status.updateParticipantStatus(0, ownStatus(call.status.own, own, now));
    if (call.open) this.report(call, sample);
    this.options.onSample(sample);
    log.t(() => `WebRTC Call stats ${call.callId} : ${jsonStringify(sample)}`)();
    // What the platform changes by itself, such as whether digits can be sent.
    calls.publish();
  }

  private async getWebRtcCallStatistics(
    call: WebRtcCallRecord,
    level: number | undefined,
    now: number,
  ): Promise<CallStatsSample> {
    const { webrtcCallId, callId, endPointId, negotiation } = call;
    const stats = await negotiation.connection!.getStatsPerMid(now, this.samples.get(call));
    const outboundStats = new Map(
      Array.from(stats.outboundStats, ([mid, stream]) => [
        mid,
        stream.streamType === 'audio' ? { ...stream, audioLevel: level } : stream,
      ]),
    );
    const sample = {
      timestampInFractionalMsecSinceEpoch: now,
      webrtcCallId,
      callId,
      endPointId,
      inboundStats: stats.inboundStats,
      outboundStats,
    };
    this.samples.set(call, sample);
    return sample;
  }

  private report(call: WebRtcCallRecord, sample: CallStatsSample): void {
    const last = this.reported.get(call);
    const sinceLast =
      sample.timestampInFractionalMsecSinceEpoch - (last?.timestampInFractionalMsecSinceEpoch ?? 0);
    if (last && sinceLast <= reportPeriod) return;
    this.reported.set(call, sample);
    const callStatistics = statisticsReport(sample, last);
    this.options.line
      .send(call, { callStatistics })
      .then(({ success, errorMessage }) => {
        if (!success) log.w(`Statistics were not taken: ${errorMessage}`)();
      })
      .catch((error) => log.d('Statistics were not sent', error)());
  }
}
