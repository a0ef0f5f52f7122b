import {
  type CallSignal,
  StreamDescriptor,
  type StreamType,
  type TrickleEvent,
} from '#api/messages/call-signals';
import type { Clock } from '#foundation/clock';
import { getLogger } from '#foundation/contract/logging';
import { MobileNativeHelper } from '#foundation/platform/shell';
import type { WebRtcMediaState } from '../contract/media';
import type { CallStatsSample, RtpConnectionStatus, StreamStatsSample } from '../contract/webrtc';
import { DtmfQueue } from './dtmf';
import { type RemoteDescription, remoteMedia } from './remote-media';
import { fingerprintOf, withActiveSetup, withCandidatesEndLast } from './sdp';
import { SentTracks, type TrackKind } from './sent-tracks';
import { streamSample } from './stats';
import { Trickle } from './trickle';

/** What one side proposes or accepts. */
export type Description = Required<Pick<CallSignal, 'sdp' | 'streamDescriptorPerMid'>>;

export interface ConnectionConfiguration extends RTCConfiguration {
  /** Asks the networks on the way to let the packets of calls go first. */
  readonly urgent?: boolean;
}

export interface ConnectionEvents {
  onConnectionTrickleEvent(event: TrickleEvent): void;
  onNegotiationNeeded(): void;
  onConnected(): void;
  /** There is no way to the far end, or no longer: the user may be in another network. */
  onLost(): void;
  onConnectionDataChannelOpen(): void;
  onConnectionDataChannelMessage(bytes: Uint8Array): void;
}

const log = getLogger('WebRtcConnection');

const streamTypes: Readonly<Record<TrackKind, StreamType>> = {
  audio: 'Audio',
  video: 'Video',
  screen: 'Screen',
};

const byNumber = new Intl.Collator('en', { numeric: true });

/** One connection to the far end of a call. It knows nothing of the server. */
export class WebRtcConnection {
  readonly sent: SentTracks;
  held = false;
  /** What has been agreed on no longer fits. */
  negotiationNeeded = false;
  private readonly platform: RTCPeerConnection;
  private readonly trickle: Trickle;
  private readonly dtmf: DtmfQueue;
  private dataChannel?: RTCDataChannel;
  private remote: RemoteDescription = {
    conference: false,
    streamDescriptorPerMid: new Map(),
    remoteParticipants: new Map(),
  };

  constructor(
    private readonly configuration: ConnectionConfiguration,
    clock: Clock,
    private readonly events: ConnectionEvents,
  ) {
    const platform = new RTCPeerConnection(configuration);
    this.platform = platform;
    this.sent = new SentTracks(platform);
    this.trickle = new Trickle(clock, (event) => events.onConnectionTrickleEvent(event));
    this.dtmf = new DtmfQueue(clock, () => this.dtmfSender());
    platform.onicecandidate = ({ candidate }) => this.trickle.add(candidate);
    platform.onnegotiationneeded = () => {
      this.negotiationNeeded = true;
      events.onNegotiationNeeded();
    };
    platform.ondatachannel = ({ channel }) => this.useChannel(channel);
    platform.onconnectionstatechange = () => {
      if (this.connected) events.onConnected();
      // Browsers hope for ten more seconds before they call it failed.
      if (['disconnected', 'failed'].includes(platform.connectionState)) events.onLost();
    };
  }

  get connected(): boolean {
    return this.platform.connectionState === 'connected';
  }

  get agreed(): boolean {
    return !!this.platform.currentRemoteDescription;
  }

  get closed(): boolean {
    return this.platform.signalingState === 'closed';
  }

  get dataChannelOpen(): boolean {
    return this.dataChannel?.readyState === 'open';
  }

  get remoteFingerprint(): string | undefined {
    return fingerprintOf(this.remote.sdp);
  }

  get rtpConnectionStatus(): RtpConnectionStatus {
    return this.closed ? 'Ended' : statusOf[this.platform.iceConnectionState];
  }

  /** The server knows the call, and can take candidates. */
  startTrickle(): void {
    this.trickle.start();
  }

  /** Whoever offers a fresh connection brings the channel along. */
  openChannel(): void {
    this.useChannel(this.platform.createDataChannel('call'));
  }

  async createOffer(): Promise<Description> {
    const { sdp = '' } = await this.platform.createOffer();
    const offer = { type: 'offer', sdp: withActiveSetup(sdp) } as const;
    await this.apply(offer);
    return this.describe(offer);
  }

  /**
   * Reaches for the far end only when `agree` has come to an end: where several devices answer one offer, the losers
   * would disturb the winner.
   */
  async answer(agree: (answer: Description) => Promise<unknown>): Promise<void> {
    const answer = await this.platform.createAnswer();
    await agree(this.describe(answer));
    await this.apply(answer);
  }

  async setRemoteDescription(type: 'offer' | 'answer', signal: CallSignal): Promise<void> {
    const { sdp = '', conference } = signal;
    this.remote = { ...this.remote, sdp, conference };
    this.setRemoteStreamDescriptors(signal);
    const adapted = MobileNativeHelper.mobileNative ? withCandidatesEndLast(sdp) : sdp;
    await this.platform.setRemoteDescription({ type, sdp: adapted });
  }

  setRemoteStreamDescriptors({ streamDescriptorPerMid = new Map(), remoteParticipants }: CallSignal): void {
    this.remote = {
      ...this.remote,
      streamDescriptorPerMid,
      remoteParticipants: remoteParticipants ?? this.remote.remoteParticipants,
    };
  }

  remoteMedia(): WebRtcMediaState {
    return remoteMedia(this.getTransceivers(), this.remote);
  }

  /** Nothing is sent or heard any more; the connection itself stays, and with it the channel. */
  hold(): void {
    this.held = true;
    this.sent.stop();
    if (!this.getTransceivers().length) this.platform.addTransceiver('audio');
    for (const transceiver of this.getTransceivers()) {
      transceiver.receiver.track.enabled = false;
      transceiver.direction = 'inactive';
    }
  }

  closePeerConnection(): void {
    this.trickle.stop();
    this.sent.stop();
    if (this.dataChannel)
      this.dataChannel.onopen = this.dataChannel.onclose = this.dataChannel.onmessage = null;
    this.platform.onnegotiationneeded = this.platform.onconnectionstatechange = null;
    this.platform.close();
  }

  sendMessage(message: Uint8Array<ArrayBuffer>): boolean {
    if (!this.dataChannelOpen) return false;
    this.dataChannel?.send(message);
    return true;
  }

  get canSendDtmf(): boolean {
    return this.dtmfSender()?.canInsertDTMF ?? false;
  }

  sendDtmf(digits: string): void {
    this.dtmf.send(digits);
  }

  getLocalStreamDescriptorPerMid(): Map<string, StreamDescriptor> {
    const described = this.getTransceivers().filter(({ mid }) => mid);
    return new Map(
      described.map(({ mid, sender }) => {
        const kind = this.sent.kindOf(sender);
        return [mid!, StreamDescriptor.of({ streamType: kind && streamTypes[kind] })];
      }),
    );
  }

  /** Readings of what comes in and what goes out; the jitter goes on from the former ones. */
  async getStatsPerMid(now: number, former?: Pick<CallStatsSample, 'inboundStats' | 'outboundStats'>) {
    const readings = await Promise.all(
      this.getTransceivers()
        .filter(({ mid }) => mid)
        .map(async ({ mid, receiver, sender }) => {
          const [received, sent] = await Promise.all([receiver.getStats(), sender.getStats()]);
          return { stream: { mid: mid!, streamType: receiver.track.kind }, received, sent };
        }),
    );
    const inboundStats = new Map<string, StreamStatsSample>();
    const outboundStats = new Map<string, StreamStatsSample>();
    for (const { stream, received, sent } of readings) {
      const { mid } = stream;
      const sample = (reports: RTCStatsReport, previous?: StreamStatsSample) =>
        streamSample(stream, [...reports.values()], { now, previous });
      inboundStats.set(mid, sample(received, former?.inboundStats.get(mid)));
      outboundStats.set(mid, sample(sent, former?.outboundStats.get(mid)));
    }
    return { inboundStats, outboundStats };
  }

  private async apply(description: RTCLocalSessionDescriptionInit): Promise<void> {
    await this.platform.setLocalDescription(description);
    // Reports from before are settled by this description; what it leaves open is reported next.
    this.negotiationNeeded = false;
    if (this.configuration.urgent) this.sent.makeUrgent();
  }

  private describe({ sdp = '' }: RTCSessionDescriptionInit): Description {
    log.t(sdp)();
    return { sdp, streamDescriptorPerMid: this.getLocalStreamDescriptorPerMid() };
  }

  /** In a conference by number, so that participants keep their places. */
  private getTransceivers(): RTCRtpTransceiver[] {
    const live = this.platform.getTransceivers().filter(({ direction }) => direction !== 'stopped');
    if (!this.remote.conference) return live;
    return live.sort((a, b) => Number(!a.mid) - Number(!b.mid) || byNumber.compare(a.mid ?? '', b.mid ?? ''));
  }

  private dtmfSender(): RTCDTMFSender | null | undefined {
    if (this.held || this.closed) return undefined;
    return this.platform.getSenders().find(({ dtmf }) => dtmf)?.dtmf;
  }

  private useChannel(channel: RTCDataChannel): void {
    this.dataChannel = channel;
    channel.binaryType = 'arraybuffer';
    channel.onopen = channel.onclose = () => this.events.onConnectionDataChannelOpen();
    channel.onmessage = ({ data }) => this.events.onConnectionDataChannelMessage(new Uint8Array(data));
    if (this.dataChannelOpen) this.events.onConnectionDataChannelOpen();
  }
}

const statusOf: Readonly<Record<RTCIceConnectionState, RtpConnectionStatus>> = {
  new: 'Connecting',
  checking: 'Connecting',
  connected: 'Connected',
  completed: 'Connected',
  disconnected: 'Ended',
  closed: 'Ended',
  failed: 'Failed',
};
