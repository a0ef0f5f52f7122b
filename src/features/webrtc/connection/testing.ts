import { parseMlines } from './sdp';

const wants = (direction: string | undefined, way: 'send' | 'recv') =>
  direction === 'sendrecv' || direction === `${way}only`;

class FakeTransceiver {
  mid: string | null = null;
  direction = 'recvonly';
  currentDirection: string | null = null;
  readonly sender = {
    track: null as MediaStreamTrack | null,
    dtmf: null,
    replaceTrack: async (track: MediaStreamTrack | null) => {
      this.sender.track = track;
    },
    getStats: async () => new Map(),
  };
  readonly receiver;

  constructor(kind: string) {
    this.receiver = {
      track: { kind, id: `${kind} from afar`, enabled: true, readyState: 'live' },
      getStats: async () => new Map(),
    };
  }

  agree(far: string | undefined): void {
    const sends = wants(this.direction, 'send') && wants(far, 'recv');
    const receives = wants(this.direction, 'recv') && wants(far, 'send');
    this.currentDirection = sends ? (receives ? 'sendrecv' : 'sendonly') : receives ? 'recvonly' : 'inactive';
  }
}

/** Agrees with the far end as a browser does, but carries nothing. Its descriptions hold what we read in them. */
export class FakeConnection {
  static readonly all: FakeConnection[] = [];
  signalingState = 'stable';
  connectionState = 'new';
  iceConnectionState = 'new';
  localDescription?: { readonly sdp: string };
  currentRemoteDescription: object | null = null;
  onconnectionstatechange?: () => void;
  private readonly transceivers: FakeTransceiver[] = [];
  private far: readonly (string | undefined)[] = [];

  constructor() {
    FakeConnection.all.push(this);
  }

  get closed(): boolean {
    return this.signalingState === 'closed';
  }
  /** What the far end would hear and see. */
  get sent(): MediaStreamTrack[] {
    return this.transceivers.flatMap(({ sender }) => sender.track ?? []);
  }

  connect(state = 'connected'): void {
    this.connectionState = state;
    this.onconnectionstatechange?.();
  }

  readonly channel: { readonly readyState: string; onmessage?: (event: { readonly data: unknown }) => void } =
    {
      readyState: 'connecting',
    };
  createDataChannel = () => this.channel;
  getTransceivers = () => this.transceivers;
  getSenders = () => this.transceivers.map(({ sender }) => sender);

  addTransceiver(kind: string): FakeTransceiver {
    const transceiver = new FakeTransceiver(kind);
    this.transceivers.push(transceiver);
    return transceiver;
  }

  addTrack(track: MediaStreamTrack) {
    const free = this.transceivers.find(
      ({ receiver, sender }) => receiver.track.kind === track.kind && !sender.track,
    );
    const transceiver = free ?? this.addTransceiver(track.kind);
    transceiver.direction = 'sendrecv';
    transceiver.sender.track = track;
    return transceiver.sender;
  }

  createOffer = async () => ({ type: 'offer', sdp: this.describe() });
  createAnswer = async () => ({ type: 'answer', sdp: this.describe() });

  async setLocalDescription(description: { readonly type: string; readonly sdp: string }): Promise<void> {
    this.expectOpen();
    this.localDescription = description;
    this.settle(description.type);
  }

  async setRemoteDescription({ type, sdp }: { readonly type: string; readonly sdp: string }): Promise<void> {
    this.expectOpen();
    const sections = parseMlines(sdp);
    if (!sections.length) throw new Error('This describes nothing');
    this.far = sections.map(({ direction }) => direction);
    for (const { kind } of sections.slice(this.transceivers.length)) this.addTransceiver(kind);
    this.settle(type);
  }

  close(): void {
    this.signalingState = this.connectionState = 'closed';
  }

  private describe(): string {
    const own = FakeConnection.all.indexOf(this);
    for (const [index, transceiver] of this.transceivers.entries()) transceiver.mid = `${index}`;
    return describeCall(
      `own ${own}`,
      ...this.transceivers.map(({ receiver, direction }) => `${receiver.track.kind} ${direction}`),
    );
  }

  private settle(type: string): void {
    if (type !== 'answer') return;
    this.currentRemoteDescription = {};
    for (const [index, one] of this.transceivers.entries()) one.agree(this.far[index]);
  }

  private expectOpen(): void {
    if (this.closed) throw new Error('This connection is closed');
  }
}

/** A description by a transport, with sections such as "audio sendrecv". */
export function describeCall(transport: string, ...sections: string[]): string {
  const lines = sections.flatMap((section, mid) => {
    const [kind, direction] = section.split(' ');
    return [`m=${kind} 9 RTP 0`, `a=mid:${mid}`, `a=${direction}`];
  });
  return ['v=0', `a=fingerprint:${transport}`, ...lines, ''].join('\r\n');
}
