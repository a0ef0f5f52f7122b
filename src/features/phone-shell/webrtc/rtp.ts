import { IdGenerator } from '#foundation/contract/formats';
import { getLogger } from '#foundation/contract/logging';
import type { PartRecord, TransceiverRecord } from '../bridge/web-rtc-bridge';
import { capabilitiesOf, type KindCapabilities } from './codecs';
import { NativeDtmfSender } from './dtmf-sender';
import { NativeMediaStreamTrack } from './media-stream-track';
import { webRtcBridge } from './native-object';
import type { NativePeerConnection } from './peer-connection';

const log = getLogger('NativeWebRtc');

const noParameters = { codecs: [], headerExtensions: [], rtcp: {}, encodings: [], transactionId: '' };

/** What comes in on one line of a connection. */
export class NativeRtpReceiver {
  private static capabilities?: KindCapabilities;
  track: NativeMediaStreamTrack | null = null;
  readonly transport = null;
  readonly transform = null;
  private params?: RTCRtpParameters;

  constructor(
    private readonly connection: NativePeerConnection,
    readonly id: string,
    record?: PartRecord,
  ) {
    if (!connection) throw new Error('A receiver was constructed without a peer connection');
    if (!id) throw new Error('A receiver was constructed without an id');
    if (record) this.update(record);
  }

  static getCapabilities(kind: string): RTCRtpCapabilities | null {
    return capabilitiesOf(NativeRtpReceiver.capabilities, kind);
  }

  static setCapabilities(audio: RTCRtpCapabilities, video: RTCRtpCapabilities): void {
    NativeRtpReceiver.capabilities = { audio, video };
  }

  getParameters = (): RTCRtpReceiveParameters => this.params ?? noParameters;
  getContributingSources = () => [];
  getSynchronizationSources = () => [];

  async getStats(): Promise<RTCStatsReport> {
    return this.track ? this.connection.getStatsForReceiver(this) : new Map();
  }

  update(record: PartRecord | undefined): void {
    if (!record) {
      log.i(`peerConnection ${this.connection.id} receiver ${this.id} update called without options`)();
      return;
    }
    const { track, params } = record;
    if (track && !track.id) throw new Error(`track.id is missing in the options ${JSON.stringify(record)}`);
    this.track = track ? this.connection.findOrCreateTrack(track) : null;
    this.params = params;
  }
}

/** What goes out on one line of a connection. */
export class NativeRtpSender {
  private static capabilities?: KindCapabilities;
  track: NativeMediaStreamTrack | null = null;
  readonly transport = null;
  readonly transform = null;
  private params?: RTCRtpParameters;
  private readonly tones: NativeDtmfSender;
  /** Changes of the track that the shell has not heard of yet. */
  private replacing = 0;

  constructor(
    private readonly connection: NativePeerConnection,
    readonly id: string,
    record?: PartRecord | { readonly track: NativeMediaStreamTrack | null },
  ) {
    this.tones = new NativeDtmfSender(connection, this);
    if (record?.track instanceof NativeMediaStreamTrack) this.track = record.track;
    else if (record) this.update(record as PartRecord);
  }

  static getCapabilities(kind: string): RTCRtpCapabilities | null {
    return capabilitiesOf(NativeRtpSender.capabilities, kind);
  }

  static setCapabilities(audio: RTCRtpCapabilities, video: RTCRtpCapabilities): void {
    NativeRtpSender.capabilities = { audio, video };
  }

  get dtmf(): NativeDtmfSender | null {
    return this.track?.kind === 'audio' ? this.tones : null;
  }

  getStats = (): Promise<RTCStatsReport> => this.connection.getStatsForSender(this);
  /** A copy, as whoever asks for it changes it and hands it back. */
  getParameters = (): RTCRtpSendParameters => structuredClone({ ...noParameters, ...this.params });

  async setParameters(params: RTCRtpSendParameters): Promise<void> {
    this.params = params;
    await this.connection.call((id) => webRtcBridge().rtpSenderSetParameters(id, this.id, params));
  }

  async replaceTrack(track: NativeMediaStreamTrack | null): Promise<void> {
    if (track) NativeMediaStreamTrack.check(track, 'replaceTrack');
    this.track = track;
    this.replacing++;
    try {
      await this.connection.call((id) => webRtcBridge().rtpSenderReplaceTrack(id, this.id, track?.id));
    } finally {
      this.replacing--;
    }
  }

  update(record: PartRecord | undefined): void {
    if (!record) return;
    if (!this.replacing) {
      this.track = record.track ? this.connection.findOrCreateTrack(record.track) : null;
    }
    if (record.params) this.params = record.params;
  }
}

export interface TransceiverInit extends Omit<TransceiverRecord, 'id' | 'sender' | 'receiver'> {
  readonly id?: string;
  readonly receiver?: NativeRtpReceiver | PartRecord;
  readonly sender?: NativeRtpSender | PartRecord | { readonly track: NativeMediaStreamTrack | null };
}

/** A sender and a receiver on the same line. */
export class NativeRtpTransceiver {
  readonly id: string;
  mid: string | null;
  currentDirection: RTCRtpTransceiverDirection | null;
  stopped = false;
  readonly receiver: NativeRtpReceiver;
  readonly sender: NativeRtpSender;
  private wanted: RTCRtpTransceiverDirection;

  constructor(
    private readonly connection: NativePeerConnection,
    init: TransceiverInit = {},
  ) {
    if (!connection) throw new Error('A transceiver was constructed without a peer connection');
    const { id, mid, direction = 'sendrecv', receiver, sender } = init;
    this.id = id ?? IdGenerator.createUuid();
    this.mid = mid ?? null;
    this.wanted = this.currentDirection = direction;
    this.receiver =
      receiver instanceof NativeRtpReceiver ? receiver : new NativeRtpReceiver(connection, this.id, receiver);
    this.sender =
      sender instanceof NativeRtpSender ? sender : new NativeRtpSender(connection, this.id, sender);
  }

  /** For whoever compares records with transceivers in them. */
  equals(other: unknown): boolean {
    return this === other;
  }

  get direction(): RTCRtpTransceiverDirection {
    return this.wanted;
  }

  set direction(direction: RTCRtpTransceiverDirection) {
    if (direction === this.wanted) return;
    this.wanted = direction;
    this.connection.change((id) => webRtcBridge().rtpTransceiverSetDirection(id, this.id, direction));
  }

  stop(): void {
    if (!this.stopped) this.connection.change((id) => webRtcBridge().rtpTransceiverStop(id, this.id));
  }

  setCodecPreferences(): void {}

  update(record: TransceiverRecord): void {
    const { direction, currentDirection, mid, stopped = false } = record;
    if (direction) this.wanted = direction;
    if (currentDirection !== undefined) this.currentDirection = currentDirection;
    if (mid !== undefined) this.mid = mid;
    this.stopped = stopped;
    this.receiver.update(record.receiver);
    this.sender.update(record.sender);
  }
}
