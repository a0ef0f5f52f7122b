import { EventDispatcher } from '#foundation/contract/events';
import type {
  CandidateErrorEvent,
  CandidateEvent,
  ChannelCreatedEvent,
  ChannelEvent,
  ChannelInit,
  ConnectionStateEvent,
  ConnectionTrackEvent,
  DescriptionRecord,
  MediaRequest,
  NegotiationAnswer,
  NewTransceiver,
  RtcCapabilities,
  StreamEvent,
  TrackEvent,
  TransceiverRecord,
  WebRTCBridge,
} from '../bridge/web-rtc-bridge';
import type { NativeConstraint } from '../webrtc/constraints';
import { FakeChannels } from './fake-channels';
import { FakePictures } from './fake-pictures';
import { FakeTracks } from './fake-tracks';

// The page replaces these by its proxies later on.
const { RTCPeerConnection, RTCRtpReceiver, RTCRtpSender, MediaStream } = globalThis;
const devices = navigator.mediaDevices;
const [getUserMedia, getDisplayMedia] = [
  devices.getUserMedia.bind(devices),
  devices.getDisplayMedia?.bind(devices),
];
const enumerateDevices = devices.enumerateDevices.bind(devices);

interface Connection {
  readonly platform: RTCPeerConnection;
  readonly transceiverIds: Map<RTCRtpTransceiver, string>;
}

const signalingStates: Readonly<Record<RTCSignalingState, string>> = {
  stable: 'stable',
  'have-local-offer': 'haveLocalOffer',
  'have-local-pranswer': 'haveLocalPrAnswer',
  'have-remote-offer': 'haveRemoteOffer',
  'have-remote-pranswer': 'haveRemotePrAnswer',
  closed: 'closed',
};

/** Does with the browser's telephony what a phone's shell does with its own. */
export class FakeWebRtc implements WebRTCBridge {
  readonly onDeviceChange = new EventDispatcher();
  readonly mediaStreamOnAddRemoveTrack = new EventDispatcher<StreamEvent>();
  readonly mediaStreamOnDestroyed = new EventDispatcher<{ readonly streamId: string }>();
  readonly mediaTrackOnStateChange = new EventDispatcher<TrackEvent>();
  readonly mediaTrackOnDestroyed = new EventDispatcher<{ readonly trackId: string }>();
  readonly peerConnectionOnState = new EventDispatcher<ConnectionStateEvent>();
  readonly peerConnectionOnIceCandidate = new EventDispatcher<CandidateEvent>();
  readonly peerConnectionOnIceCandidateError = new EventDispatcher<CandidateErrorEvent>();
  readonly peerConnectionOnTrack = new EventDispatcher<ConnectionTrackEvent>();
  readonly dataChannelOnEvent = new EventDispatcher<ChannelEvent>();
  readonly dataChannelOnCreated = new EventDispatcher<ChannelCreatedEvent>();

  private readonly tracks = new FakeTracks((event) => this.mediaTrackOnStateChange.trigger(event));
  private readonly channels = new FakeChannels(this.dataChannelOnEvent);
  private readonly pictures = new FakePictures(this.tracks);
  readonly videoTrackRendererOnEvent = this.pictures.onEvent;
  private readonly connections = new Map<string, Connection>();

  async reinitialize(): Promise<RtcCapabilities> {
    const codecsOf = (side: typeof RTCRtpSender | typeof RTCRtpReceiver, kind: string) => ({
      codecs: side.getCapabilities(kind)?.codecs ?? [],
    });
    const picture = { width: 'integer', height: 'integer', frameRate: 'double' } as const;
    const sound = {
      echoCancellation: 'boolean',
      autoGainControl: 'boolean',
      noiseSuppression: 'boolean',
    } as const;
    return {
      audioReceiverCapabilities: codecsOf(RTCRtpReceiver, 'audio'),
      audioSenderCapabilities: codecsOf(RTCRtpSender, 'audio'),
      videoReceiverCapabilities: codecsOf(RTCRtpReceiver, 'video'),
      videoSenderCapabilities: codecsOf(RTCRtpSender, 'video'),
      supportedAudioConstraints: { deviceId: 'string', ...sound },
      supportedVideoConstraints: { deviceId: 'string', facingMode: 'string', ...picture },
      supportedScreenConstraints: picture,
      supportedCreateOfferConstraints: { iceRestart: 'boolean' },
      supportedCreateAnswerConstraints: {},
    };
  }

  async triggerOnInitialized(): Promise<void> {}

  async enumerateDevices() {
    return (await enumerateDevices()).map((device) => device.toJSON());
  }

  async getUserMedia({ audio, video, screen }: MediaRequest) {
    const stream = screen
      ? await getDisplayMedia({ video: toConstraints(screen), audio: false })
      : await getUserMedia({ audio: toConstraints(audio), video: toConstraints(video) });
    const recordsOf = (tracks: readonly MediaStreamTrack[]) =>
      Object.fromEntries(tracks.map((track) => [track.id, this.tracks.enter(track)]));
    return {
      id: stream.id,
      audioTracks: recordsOf(stream.getAudioTracks()),
      videoTracks: recordsOf(stream.getVideoTracks()),
    };
  }

  // The page keeps its streams by itself, and only their tracks are sent.
  async mediaStreamCreate(): Promise<void> {}
  async mediaStreamAddTrack(): Promise<void> {}
  async mediaStreamRemoveTrack(): Promise<void> {}
  async mediaStreamRelease(): Promise<void> {}

  mediaTrackSetEnabled = (id: string, enabled: boolean) => this.tracks.setEnabled(id, enabled);
  mediaTrackStop = (id: string) => this.tracks.stop(id);
  mediaTrackClone = (id: string, cloneId: string) => this.tracks.clone(id, cloneId);

  async peerConnectionCreate(id: string): Promise<void> {
    const platform = new RTCPeerConnection();
    this.connections.set(id, { platform, transceiverIds: new Map() });
    const ofConnection = { peerConnectionId: id };
    const tell = (type: string) =>
      this.peerConnectionOnState.trigger({
        ...ofConnection,
        type,
        signalingState: signalingStates[platform.signalingState],
        iceConnectionState: platform.iceConnectionState,
        iceGatheringState: platform.iceGatheringState,
        peerConnectionState: platform.connectionState,
      });
    platform.onsignalingstatechange = () => tell('signalingstatechange');
    platform.onnegotiationneeded = () => tell('negotiationneeded');
    platform.oniceconnectionstatechange = () => tell('iceconnectionstatechange');
    platform.onconnectionstatechange = () => tell('peerconnectionstatechange');
    platform.onicegatheringstatechange = () => tell('icegatheringstatechange');
    platform.onicecandidate = ({ candidate }) =>
      this.peerConnectionOnIceCandidate.trigger({ ...ofConnection, candidate: candidate?.toJSON() });
    platform.ondatachannel = ({ channel }) => {
      const dataChannelId = crypto.randomUUID();
      this.dataChannelOnCreated.trigger({ ...ofConnection, dataChannelId, label: channel.label });
      this.channels.enter(id, dataChannelId, channel);
    };
    platform.ontrack = ({ track }) => {
      if (track.kind === 'audio') this.play(track);
      const transceivers = this.transceiversOf(id);
      this.peerConnectionOnTrack.trigger({
        ...ofConnection,
        type: 'addtrack',
        track: this.tracks.enter(track),
        transceivers,
      });
    };
  }

  async peerConnectionClose(id: string): Promise<void> {
    this.platform(id).close();
    this.peerConnectionOnState.trigger({
      peerConnectionId: id,
      type: 'signalingstatechange',
      signalingState: 'closed',
    });
  }

  async peerConnectionCreateOffer(id: string): Promise<NegotiationAnswer> {
    return this.answer(id, await this.platform(id).createOffer());
  }

  async peerConnectionCreateAnswer(id: string): Promise<NegotiationAnswer> {
    return this.answer(id, await this.platform(id).createAnswer());
  }

  async peerConnectionSetLocalDescription(id: string, description: DescriptionRecord) {
    await this.platform(id).setLocalDescription(description);
    return this.answer(id, this.platform(id).localDescription);
  }

  async peerConnectionSetRemoteDescription(id: string, description: DescriptionRecord) {
    await this.platform(id).setRemoteDescription(description);
    return this.answer(id, this.platform(id).remoteDescription);
  }

  async peerConnectionAddIceCandidate(
    id: string,
    candidate: string | undefined,
    sdpMLineIndex: number | null | undefined,
    sdpMid: string | null | undefined,
  ): Promise<DescriptionRecord> {
    await this.platform(id).addIceCandidate({ candidate, sdpMLineIndex, sdpMid });
    const { type, sdp } = this.platform(id).remoteDescription!;
    return { type, sdp };
  }

  async peerConnectionAddTrack(id: string, trackId: string, transceiverId: string): Promise<void> {
    const sender = this.platform(id).addTrack(this.tracks.get(trackId)!, new MediaStream());
    const transceiver = this.platform(id)
      .getTransceivers()
      .find((other) => other.sender === sender);
    this.connections.get(id)!.transceiverIds.set(transceiver!, transceiverId);
  }

  async peerConnectionRemoveSenderTrack(id: string, senderId: string): Promise<void> {
    this.platform(id).removeTrack(this.transceiver(id, senderId).sender);
  }

  async peerConnectionAddTransceiver(id: string, { transceiverId, options, trackIdOrKind }: NewTransceiver) {
    const { direction, sendEncodings } = options;
    const init = { direction, ...(sendEncodings && { sendEncodings: [...sendEncodings] }) };
    const added = this.platform(id).addTransceiver(this.tracks.get(trackIdOrKind) ?? trackIdOrKind, init);
    this.connections.get(id)!.transceiverIds.set(added, transceiverId);
    return { transceivers: this.transceiversOf(id) };
  }

  async peerConnectionGetStatsForReceiver(id: string, receiverId: string) {
    return reportsOf(await this.transceiver(id, receiverId).receiver.getStats());
  }

  async peerConnectionGetStatsForSender(id: string, senderId: string) {
    return reportsOf(await this.transceiver(id, senderId).sender.getStats());
  }

  async rtpTransceiverSetDirection(id: string, transceiverId: string, direction: RTCRtpTransceiverDirection) {
    this.transceiver(id, transceiverId).direction = direction;
    return { transceivers: this.transceiversOf(id) };
  }

  async rtpTransceiverStop(id: string, transceiverId: string) {
    this.transceiver(id, transceiverId).stop();
    return { transceivers: this.transceiversOf(id) };
  }

  async rtpSenderReplaceTrack(id: string, senderId: string, trackId: string | undefined): Promise<void> {
    await this.transceiver(id, senderId).sender.replaceTrack(this.tracks.get(trackId) ?? null);
  }

  async rtpSenderSetParameters(): Promise<void> {}

  async dtmfSenderSend(...[id, senderId, keys]: Parameters<WebRTCBridge['dtmfSenderSend']>): Promise<void> {
    const { dtmf } = this.transceiver(id, senderId).sender;
    dtmf?.insertDTMF(keys.tones, keys.durationMsecs, keys.interToneGapMsecs);
  }

  async dataChannelCreate(
    id: string,
    dataChannelId: string,
    label: string,
    init: ChannelInit,
  ): Promise<void> {
    const { dcProtocol, ...options } = init;
    const given = Object.entries({ ...options, protocol: dcProtocol }).filter(([, value]) => value != null);
    this.channels.enter(
      id,
      dataChannelId,
      this.platform(id).createDataChannel(label, Object.fromEntries(given)),
    );
  }

  dataChannelSend = this.channels.send;
  dataChannelClose = this.channels.close;

  videoTrackRendererCreate = this.pictures.create;
  videoTrackRendererSetTrack = this.pictures.setTrack;
  videoTrackRendererPosition = this.pictures.place;
  videoTrackRendererDestroy = this.pictures.destroy;

  private platform(id: string): RTCPeerConnection {
    return this.connections.get(id)!.platform;
  }

  private transceiver(id: string, transceiverId: string): RTCRtpTransceiver {
    const { transceiverIds } = this.connections.get(id)!;
    const [found] = [...transceiverIds].find(([, known]) => known === transceiverId) ?? [];
    if (!found) throw new Error(`There is no transceiver ${transceiverId}`);
    return found;
  }

  private transceiversOf(id: string): readonly TransceiverRecord[] {
    const { platform, transceiverIds } = this.connections.get(id)!;
    return platform.getTransceivers().map((transceiver): TransceiverRecord => {
      const { mid, direction, currentDirection, receiver, sender } = transceiver;
      const known = transceiverIds.get(transceiver) ?? crypto.randomUUID();
      transceiverIds.set(transceiver, known);
      return {
        id: known,
        mid,
        direction,
        currentDirection,
        stopped: direction === 'stopped',
        receiver: { track: this.tracks.enter(receiver.track) },
        sender: {
          track: sender.track ? this.tracks.enter(sender.track) : undefined,
          params: JSON.parse(JSON.stringify(sender.getParameters())),
        },
      };
    });
  }

  private answer(id: string, description: RTCSessionDescriptionInit | null): NegotiationAnswer {
    const { type, sdp = '' } = description!;
    return { sdp: { type, sdp }, transceivers: this.transceiversOf(id) };
  }

  private play(track: MediaStreamTrack): void {
    const speaker = new Audio();
    speaker.srcObject = new MediaStream([track]);
    void speaker.play().catch(() => {});
  }
}

const reportsOf = (stats: RTCStatsReport) =>
  [...stats.values()].map((report) => ({ ...report, reportId: report.id }));

function toConstraints(
  list: readonly NativeConstraint[] | null | undefined,
): MediaTrackConstraints | boolean {
  if (!list) return false;
  const pairs = list.map(({ name, ...value }) => {
    const [range = {}] = Object.values(value);
    return [name, Object.fromEntries(Object.entries(range).filter(([, part]) => part != null))];
  });
  return list.length ? Object.fromEntries(pairs) : true;
}
