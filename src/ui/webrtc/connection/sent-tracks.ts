import { getLogger } from '../../../foundation/contract/logging';
import type { UserMediaStreams } from '../contract/media';

export type TrackKind = 'audio' | 'video' | 'screen';
const kinds: readonly TrackKind[] = ['audio', 'video', 'screen'];

interface Sent {
  readonly sender: RTCRtpSender;
  readonly source?: MediaStreamTrack;
  readonly clone?: MediaStreamTrack;
}

const log = getLogger('SentTracks');

export const kindsOf = (streams: UserMediaStreams | undefined): readonly TrackKind[] =>
  kinds.filter((kind) => streams && (kind === 'audio' || streams[kind]));

/**
 * The own media on one connection, as clones: a muted clone is silent while the microphone goes on listening, and an old
 * connection can go on sending until its successor is ready.
 */
export class SentTracks {
  private readonly sent = new Map<TrackKind, Sent>();
  /** The far end keeps sound and picture of one stream in step. */
  private readonly stream = new MediaStream();

  constructor(private readonly connection: RTCPeerConnection) {}

  get kinds(): readonly TrackKind[] {
    return [...this.sent.keys()];
  }

  kindOf(sender: RTCRtpSender): TrackKind | undefined {
    return this.kinds.find((kind) => this.sent.get(kind)?.sender === sender);
  }

  /** Begins to send; what has been offered by the far end is used first. */
  add(streams: UserMediaStreams): void {
    for (const kind of kindsOf(streams)) {
      const source = streams[kind]?.track;
      const clone = cloneOf(source, streams);
      const sender = clone ? this.connection.addTrack(clone, this.stream) : this.keepFree();
      this.sent.set(kind, { sender, source, clone });
    }
  }

  /** Another device, or another wish to be heard; what isn't sent yet stays unsent. */
  update(streams: UserMediaStreams): void {
    for (const [kind, { sender, source, clone }] of this.sent) {
      const wanted = streams[kind]?.track;
      if (clone) clone.enabled = isHeard(clone, streams);
      if (wanted === source) continue;
      const next = cloneOf(wanted, streams);
      this.sent.set(kind, { sender, source: wanted, clone: next });
      replace(sender, next ?? null);
      clone?.stop();
    }
  }

  makeUrgent(): void {
    for (const { sender } of this.sent.values()) {
      const parameters = sender.getParameters();
      for (const encoding of parameters.encodings) encoding.networkPriority = 'high';
      sender.setParameters(parameters).catch((error) => log.i('set parameters failed', error)());
    }
  }

  stop(): void {
    for (const { sender, clone } of this.sent.values()) {
      replace(sender, null);
      clone?.stop();
    }
    this.sent.clear();
  }

  /** Without a microphone there is a place for one all the same, or the far end would seem to be on hold. */
  private keepFree(): RTCRtpSender {
    const offered = this.connection
      .getTransceivers()
      .find(({ receiver, direction }) => receiver.track.kind === 'audio' && direction !== 'stopped');
    const transceiver = offered ?? this.connection.addTransceiver('audio', { streams: [this.stream] });
    transceiver.direction = 'sendrecv';
    return transceiver.sender;
  }
}

const isHeard = ({ kind }: MediaStreamTrack, { mute }: UserMediaStreams) => kind !== 'audio' || !mute;

function cloneOf(track: MediaStreamTrack | undefined, streams: UserMediaStreams) {
  const clone = track?.clone();
  if (clone) clone.enabled = isHeard(clone, streams);
  return clone;
}

function replace(sender: RTCRtpSender, track: MediaStreamTrack | null): void {
  sender.replaceTrack(track).catch((error) => log.reason('A track could not be replaced', error)());
}
