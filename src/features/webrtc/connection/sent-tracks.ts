import { getLogger } from '#foundation/contract/logging';
import { hasCamera, hasScreen, type MediaStreamType, type UserMediaStreams } from '../contract/media';

export type TrackKind = 'audio' | 'video' | 'screen';
const kinds: readonly TrackKind[] = ['audio', 'video', 'screen'];

interface Sent {
  readonly sender: RTCRtpSender;
  readonly source?: MediaStreamTrack;
  readonly clone?: MediaStreamTrack;
}

const log = getLogger('SentTracks');

export const kindsOf = (streams: UserMediaStreams): readonly TrackKind[] =>
  kinds.filter((kind) => kind === 'audio' || streams[kind]);

export const kindsOfType = (type: MediaStreamType): readonly TrackKind[] =>
  kinds.filter((kind) => kind === 'audio' || (kind === 'video' ? hasCamera(type) : hasScreen(type)));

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
      if (clone) this.sent.set(kind, { sender: this.connection.addTrack(clone, this.stream), source, clone });
      else this.reserve(kind);
    }
  }

  /** For what is still being opened; and without a microphone the far end would otherwise seem to be on hold. */
  reserve(...wanted: readonly TrackKind[]): void {
    for (const kind of wanted) {
      const media = kind === 'audio' ? 'audio' : 'video';
      const offered = this.connection
        .getTransceivers()
        .find(({ receiver, sender }) => receiver.track?.kind === media && !this.kindOf(sender));
      const transceiver = offered ?? this.connection.addTransceiver(media, { streams: [this.stream] });
      transceiver.direction = 'sendrecv';
      this.sent.set(kind, { sender: transceiver.sender });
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
