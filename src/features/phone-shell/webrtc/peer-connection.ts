import { IdGenerator } from '#foundation/contract/formats';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import type {
  ChannelCreatedEvent,
  ChannelEvent,
  NegotiationAnswer,
  RtcCapabilities,
  StatsRecord,
  TrackRecord,
  TransceiverRecord,
  Transceivers,
} from '../bridge/web-rtc-bridge';
import { toNativeConstraints } from './constraints';
import { NativeDataChannel } from './data-channel';
import { NativeMediaStreamTrack } from './media-stream-track';
import { toNativeConfiguration } from './native-configuration';
import { addHandlerMembers, eventWith, webRtcBridge } from './native-object';
import { NativeRtpReceiver, NativeRtpSender, NativeRtpTransceiver, type TransceiverInit } from './rtp';
import {
  type NativeSessionDescription,
  toSessionDescription,
  withoutMixedExtensions,
} from './session-description';

const log = getLogger('NativeWebRtc');
const registry = new Map<string, NativePeerConnection>();
const closedError = () => new Error('peerconnection is closed');

type Description = Partial<RTCSessionDescriptionInit>;

/** One connection of the phone's telephony. All calls to it leave in the order in which they were made. */
export class NativePeerConnection extends EventTarget {
  static capabilities?: RtcCapabilities;

  declare onsignalingstatechange: RTCPeerConnection['onsignalingstatechange'];
  declare onnegotiationneeded: RTCPeerConnection['onnegotiationneeded'];
  declare oniceconnectionstatechange: RTCPeerConnection['oniceconnectionstatechange'];
  declare onconnectionstatechange: RTCPeerConnection['onconnectionstatechange'];
  declare onicegatheringstatechange: RTCPeerConnection['onicegatheringstatechange'];
  declare onicecandidate: RTCPeerConnection['onicecandidate'];
  declare onicecandidateerror: RTCPeerConnection['onicecandidateerror'];
  declare ontrack: RTCPeerConnection['ontrack'];
  declare ondatachannel: RTCPeerConnection['ondatachannel'];

  readonly id = IdGenerator.createUuid();
  iceGatheringState: RTCIceGatheringState = 'new';
  iceConnectionState: RTCIceConnectionState = 'new';
  connectionState: RTCPeerConnectionState = 'new';
  localDescription: NativeSessionDescription | null = null;
  remoteDescription: NativeSessionDescription | null = null;

  private state: RTCSignalingState = 'stable';
  private closing = false;
  private readonly tracks = new Map<string, NativeMediaStreamTrack>();
  private readonly channels = new Map<string, NativeDataChannel>();
  private transceivers: readonly NativeRtpTransceiver[] = [];
  private readonly created = PromiseHelper.afterFirstPromise();
  private readonly queue = PromiseHelper.serialize(this.created);

  constructor(private readonly configuration: RTCConfiguration = {}) {
    super();
    registry.set(this.id, this);
    const wanted = toNativeConfiguration(configuration);
    PromiseHelper.fireAndForget(
      this.created.invokeFirst(() => webRtcBridge().peerConnectionCreate(this.id, wanted)),
    );
  }

  static find(id: string): NativePeerConnection | undefined {
    return registry.get(id);
  }

  static findTransceiver(record: Pick<TransceiverRecord, 'id'>): NativeRtpTransceiver | undefined {
    const all = [...registry.values()].flatMap((connection) => connection.getTransceivers());
    return all.find(({ id }) => id === record.id);
  }

  static processDataChannelEvent(event: ChannelEvent): void {
    const connection = registry.get(event.peerConnectionId);
    const channel = connection?.channels.get(event.dataChannelId);
    const missing = connection
      ? `datachannel with id ${event.dataChannelId}`
      : `peerconnection with id ${event.peerConnectionId}`;
    if (channel) channel.processEvent(event);
    else log.w(`${missing} not found for ${JSON.stringify(event)}`)();
  }

  /** The far end has opened one. */
  static processDataChannelCreated({ peerConnectionId, dataChannelId, label }: ChannelCreatedEvent): void {
    const connection = registry.get(peerConnectionId);
    if (!connection) return;
    const channel = new NativeDataChannel(connection, label, {}, dataChannelId);
    connection.channels.set(dataChannelId, channel);
    connection.dispatchEvent(eventWith('datachannel', { channel }));
  }

  get closed(): boolean {
    return this.closing || this.state === 'closed';
  }

  get signalingState(): RTCSignalingState {
    return this.closed ? 'closed' : this.state;
  }

  get currentLocalDescription() {
    return this.state === 'stable' ? this.localDescription : null;
  }
  get pendingLocalDescription() {
    return this.state === 'have-local-offer' ? this.localDescription : null;
  }
  get currentRemoteDescription() {
    return this.state === 'stable' ? this.remoteDescription : null;
  }
  get pendingRemoteDescription() {
    return this.state === 'have-remote-offer' ? this.remoteDescription : null;
  }

  getConfiguration = () => this.configuration;
  getTransceivers = () => [...this.transceivers];
  getSenders = () => this.transceivers.map(({ sender }) => sender);
  getReceivers = () => this.transceivers.map(({ receiver }) => receiver);

  // The standard's operations

  async createOffer(options?: RTCOfferOptions) {
    return opened(await this._createOffer(options));
  }

  async createAnswer(options?: RTCAnswerOptions) {
    return opened(await this._createAnswer(options));
  }

  setLocalDescription = (description: Description = {}) => this._setLocalDescription(description);
  setRemoteDescription = (description: Description) => this._setRemoteDescription(description);
  addIceCandidate = (candidate?: RTCIceCandidateInit) => this._addIceCandidate(candidate);

  close(): void {
    if (this.closed) return;
    const close = this.call((id) => webRtcBridge().peerConnectionClose(id));
    this.closing = true;
    PromiseHelper.fireAndForget(close);
  }

  // What they are made of

  /** Nothing on a connection that is closed. */
  async _createOffer(options?: unknown): Promise<RTCSessionDescriptionInit | undefined> {
    if (this.closed) {
      log.i('peerConnection.createOffer closed connection')();
      return undefined;
    }
    const wanted = typeof options === 'object' ? options : undefined;
    return this.negotiate('peerConnection.createOffer', (id) => {
      const known = NativePeerConnection.capabilities?.supportedCreateOfferConstraints ?? {};
      const constraints = toNativeConstraints(wanted, 'createOffer', known);
      return webRtcBridge().peerConnectionCreateOffer(id, { constraints });
    });
  }

  async _createAnswer(options?: unknown): Promise<RTCSessionDescriptionInit | undefined> {
    if (this.closed) return undefined;
    return this.negotiate('peerConnection.createAnswer', (id) => {
      const known = NativePeerConnection.capabilities?.supportedCreateAnswerConstraints ?? {};
      const constraints = toNativeConstraints(options, 'createAnswer', known);
      return webRtcBridge().peerConnectionCreateAnswer(id, { constraints });
    });
  }

  async _setLocalDescription({ type, sdp }: Description): Promise<void> {
    if (this.closed) return;
    const set = await this.negotiate('peerConnection._setLocalDescription', (id) =>
      webRtcBridge().peerConnectionSetLocalDescription(id, { type, sdp }),
    );
    if (!this.closed) this.localDescription = toSessionDescription(set);
  }

  async _setRemoteDescription({ type, sdp = '' }: Description): Promise<void> {
    if (this.closed) throw closedError();
    const description = { type, sdp: withoutMixedExtensions(sdp) };
    const set = await this.negotiate('peerConnection._setRemoteDescription', (id) =>
      webRtcBridge().peerConnectionSetRemoteDescription(id, description),
    );
    if (!this.closed) this.remoteDescription = toSessionDescription(set);
  }

  async _addIceCandidate(added: unknown): Promise<void> {
    if (this.closed) throw closedError();
    if (typeof added !== 'object' || added === null) {
      throw new TypeError(
        'addIceCandidate() must be called with a RTCIceCandidate instance or RTCIceCandidateInit object as argument',
      );
    }
    const { candidate, sdpMLineIndex, sdpMid } = added as RTCIceCandidateInit;
    const remote = await this.call((id) =>
      webRtcBridge().peerConnectionAddIceCandidate(id, candidate, sdpMLineIndex, sdpMid),
    ).catch((error) => {
      throw new DOMException('addIceCandidate() failed', String(error));
    });
    if (!this.closed) this.remoteDescription = toSessionDescription(remote);
  }

  addTrack(track: NativeMediaStreamTrack): NativeRtpSender {
    NativeMediaStreamTrack.check(track, 'peerConnection.addTrack');
    if (this.closed) throw closedError();
    const transceiver = new NativeRtpTransceiver(this, { sender: { track } });
    PromiseHelper.fireAndForget(
      this.call((id) => webRtcBridge().peerConnectionAddTrack(id, track.id, transceiver.id)),
    );
    this.tracks.set(track.id, track);
    this.transceivers = [...this.transceivers, transceiver];
    return transceiver.sender;
  }

  removeTrack(sender: NativeRtpSender): void {
    if (!(sender instanceof NativeRtpSender)) {
      throw new TypeError('removeTrack() must be called with a RTCRtpSender instance as argument');
    }
    if (!sender.track || !this.tracks.delete(sender.track.id)) return;
    PromiseHelper.fireAndForget(
      this.call((id) => webRtcBridge().peerConnectionRemoveSenderTrack(id, sender.id)),
    );
  }

  addTransceiver(
    trackOrKind: NativeMediaStreamTrack | string,
    init: RTCRtpTransceiverInit & Pick<TransceiverInit, 'id' | 'mid'> = {},
  ): NativeRtpTransceiver {
    if (this.closed) throw closedError();
    const track = trackOrKind instanceof NativeMediaStreamTrack ? trackOrKind : null;
    if (!track && trackOrKind !== 'audio' && trackOrKind !== 'video') {
      throw new TypeError(
        'An invalid string was specified as trackOrKind. Use audio, video or a NativeMediaStreamTrack',
      );
    }
    const { id, mid, direction = 'sendrecv', sendEncodings, streams = [] } = init;
    const transceiver = new NativeRtpTransceiver(this, { id, mid, direction, sender: { track } });
    this.transceivers = [...this.transceivers, transceiver];
    if (track) this.tracks.set(track.id, track);
    const added = {
      transceiverId: transceiver.id,
      options: {
        direction,
        ...(sendEncodings && { sendEncodings }),
        streams: streams.map((stream) => stream.id),
      },
      trackIdOrKind: track?.id ?? (trackOrKind as string),
    };
    this.call((connectionId) => webRtcBridge().peerConnectionAddTransceiver(connectionId, added)).then(
      (answer) => {
        if (answer) this.updateTransceiversState(answer.transceivers);
        else log.e('addTransceiver() did not add a tranceiver')();
      },
      (error) => log.e('addTransceiver() | failure: ', error)(),
    );
    return transceiver;
  }

  createDataChannel(label: string, init: RTCDataChannelInit = {}): NativeDataChannel {
    if (this.closed) throw closedError();
    const channel = new NativeDataChannel(this, label, init);
    this.channels.set(channel.dataChannelId, channel);
    const { id, maxPacketLifeTime, maxRetransmits, negotiated, ordered, protocol: dcProtocol } = init;
    const wanted = { id, maxPacketLifeTime, maxRetransmits, negotiated, ordered, dcProtocol };
    this.call((connection) =>
      webRtcBridge().dataChannelCreate(connection, channel.dataChannelId, label, wanted),
    ).then(
      () => channel.afterCreated(),
      (error) => log.reason('A data channel', error)(),
    );
    return channel;
  }

  getStatsForReceiver = ({ id }: NativeRtpReceiver) =>
    this.stats((connection) => webRtcBridge().peerConnectionGetStatsForReceiver(connection, id));
  getStatsForSender = ({ id }: NativeRtpSender) =>
    this.stats((connection) => webRtcBridge().peerConnectionGetStatsForSender(connection, id));

  /** The shell's list is the truth; objects that people hold stay the same. */
  updateTransceiversState(records: readonly TransceiverRecord[] | undefined): void {
    if (!records) return;
    const known = new Map(this.transceivers.map((transceiver) => [transceiver.id, transceiver]));
    this.transceivers = records.map((record) => {
      const found = known.get(record.id);
      if (found) found.update(record);
      return found ?? this.createTransceiver(record);
    });
  }

  private createTransceiver(record: TransceiverRecord): NativeRtpTransceiver {
    for (const side of ['receiver', 'sender'] as const) {
      const track = record[side]?.track;
      if (track && !track.id) throw new Error(`Transceiver JSON missing ${side} track id`);
    }
    const transceiver = new NativeRtpTransceiver(this, record);
    transceiver.currentDirection = record.currentDirection ?? null;
    return transceiver;
  }

  // For the parts of the connection

  /** Behind everything that was asked for before. */
  call<T>(action: (connectionId: string) => Promise<T>): Promise<T> {
    return this.queue.invoke(() => action(this.id));
  }

  /** For changes that nobody waits for. */
  change(action: (connectionId: string) => Promise<Transceivers | undefined>): void {
    PromiseHelper.fireAndForget(
      this.call(action).then((answer) => {
        if (!this.closed) this.updateTransceiversState(answer?.transceivers);
      }),
    );
  }

  findOrCreateTrack(record: TrackRecord): NativeMediaStreamTrack {
    const track = NativeMediaStreamTrack.findOrCreate(record);
    this.tracks.set(track.id, track);
    return track;
  }

  /** Answers whether it is news. */
  changeSignalingState(state: RTCSignalingState): boolean {
    if (state === this.state) return false;
    this.state = state;
    return true;
  }

  forget(): void {
    registry.delete(this.id);
  }

  /** Nothing, when the connection was closed meanwhile. */
  private async negotiate(
    name: string,
    action: (id: string) => Promise<NegotiationAnswer>,
  ): Promise<RTCSessionDescriptionInit | undefined> {
    let answer: NegotiationAnswer;
    try {
      answer = await this.call(async (id) => action(id));
    } catch (error) {
      if (this.closed) return undefined;
      throw error || new Error(`${name} threw`);
    }
    if (this.closed) return undefined;
    this.updateTransceiversState(answer.transceivers);
    return answer.sdp;
  }

  /** Asked for all the time, so they never wait for a negotiation. */
  private async stats(ask: (id: string) => Promise<readonly StatsRecord[]>): Promise<RTCStatsReport> {
    if (this.closed) throw closedError();
    const reports = await this.created.invoke(() => ask(this.id));
    return new Map((reports ?? []).map((report) => [report.reportId, { ...report, id: report.reportId }]));
  }
}

function opened(description: RTCSessionDescriptionInit | undefined): RTCSessionDescriptionInit {
  if (!description) throw new DOMException('The connection is closed', 'InvalidStateError');
  return description;
}

addHandlerMembers(
  NativePeerConnection,
  'signalingstatechange',
  'negotiationneeded',
  'iceconnectionstatechange',
  'connectionstatechange',
  'icegatheringstatechange',
  'icecandidate',
  'icecandidateerror',
  'track',
  'datachannel',
);
