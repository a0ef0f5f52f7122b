import type { MediaStreamTrack, RTCDataChannel, RTCPeerConnection, RTCRtpTransceiver } from 'werift';
import { type CallSignal, StreamDescriptor, type StreamType } from '#api/messages/call-signals';
import type { Clock } from '#foundation/clock';
import { PromiseHelper } from '#foundation/contract/promises';
import type { Description, Streams } from '../calls/call';
import { announcesCandidates, hasCandidates, transportOf } from '../calls/sdp';
import { packetLength } from './sound';

/** A camera or a screen that somebody shows. */
export interface Picture {
  readonly streamType: StreamType;
  readonly participantId: string;
  readonly track: MediaStreamTrack;
  /** Whoever begins to look needs a whole picture first. */
  renew(): void;
}

interface SeatOptions {
  readonly clock: Clock;
  readonly participantId: string;
  signal(type: CallSignal['signalType'], description: Partial<CallSignal>): void;
  onMessage(bytes: Uint8Array): void;
  onPictures(): void;
}

interface Line {
  readonly transceiver: RTCRtpTransceiver;
  picture?: Picture;
}

/** So long the phone may still use what has been replaced. */
const afterglow = 5000;
/** The number of the codec in each packet. */
const soundType = 0;
/** In packets. What comes in faster than it is heard is dropped. */
const longestDelay = 5;

/** The server's end of the connection to one phone in a conference. */
export class Seat {
  pictures: readonly Picture[] = [];
  private wanted: readonly Picture[] = [];
  /** Loaded with the first conference. */
  private webRtc?: typeof import('werift');
  private peer?: RTCPeerConnection;
  private transport?: string;
  private channel?: RTCDataChannel;
  /** What the phone hears, whichever connection is through. */
  private speaker?: MediaStreamTrack;
  private packets = 0;
  private readonly heard: Uint8Array[] = [];
  /** Over which the phone sees the others. */
  private lines: Line[] = [];
  /** The phone has to answer before anything else changes. */
  private proposing = false;
  private left = false;
  private readonly queue = PromiseHelper.serialize();

  constructor(private readonly options: SeatOptions) {}

  /** Answers what the phone proposes; when both do so at once, the later proposal is void. */
  answer({ sdp, streams }: Description): void {
    // Phones without sound tell no way to them.
    if (!hasCandidates(sdp) && !announcesCandidates(sdp)) return;
    this.enqueue(async () => {
      this.webRtc ??= await import('werift');
      if (this.proposing || this.left) return;
      const peer = transportOf(sdp) === this.transport ? this.peer! : this.connect(sdp);
      await peer.setRemoteDescription({ type: 'offer', sdp });
      for (const transceiver of peer.getTransceivers()) {
        if (transceiver.kind !== 'audio') continue;
        transceiver.setDirection('sendrecv');
        await transceiver.sender.replaceTrack(this.speaker!);
      }
      await peer.setLocalDescription(await peer.createAnswer());
      this.signal('Ok');
      this.pictures = peer.getTransceivers().flatMap((transceiver) => this.pictureOf(transceiver, streams));
      this.options.onPictures();
      await this.adjust();
    });
  }

  /** The phone agrees to what was proposed here. */
  agree({ sdp }: Description): void {
    this.enqueue(async () => {
      if (!this.proposing) return;
      this.proposing = false;
      await this.peer?.setRemoteDescription({ type: 'answer', sdp });
      for (const { picture } of this.lines) picture?.renew();
      await this.adjust();
    });
  }

  show(pictures: readonly Picture[]): void {
    this.wanted = pictures;
    this.enqueue(() => this.adjust());
  }

  /** Who takes part, or whose pictures they are, has changed. */
  tell(): void {
    const { streamDescriptorPerMid } = this.describe();
    if (this.peer) this.options.signal('UpdateStreamDescriptors', { streamDescriptorPerMid });
  }

  send(message: Uint8Array): void {
    if (this.channel?.readyState === 'open') this.channel.send(Buffer.from(message));
  }

  /** The next packet of what the phone says. */
  listen(): Uint8Array | undefined {
    return this.heard.shift();
  }

  play(sound: Uint8Array): void {
    if (!this.speaker || !this.webRtc) return;
    const { RtpHeader, RtpPacket } = this.webRtc;
    const sequenceNumber = this.packets++;
    const header = new RtpHeader({
      payloadType: soundType,
      sequenceNumber: sequenceNumber % 2 ** 16,
      timestamp: (sequenceNumber * packetLength) % 2 ** 32,
    });
    this.speaker.writeRtp(new RtpPacket(header, Buffer.from(sound)));
  }

  leave(): void {
    this.left = true;
    this.dismiss();
  }

  private connect(sdp: string): RTCPeerConnection {
    const { MediaStreamTrack, RTCPeerConnection, RTCRtpCodecParameters, usePCMU, useVP8 } = this.webRtc!;
    this.dismiss();
    // Without them, the phone has no keypad.
    const keys = new RTCRtpCodecParameters({ mimeType: 'audio/telephone-event', clockRate: 8000 });
    const peer = new RTCPeerConnection({
      codecs: { audio: [usePCMU(), keys], video: [useVP8()] },
      // The phone finds the way here: on some systems not to this address, and without a network to no other.
      iceLite: true,
      iceAdditionalHostAddresses: ['127.0.0.1'],
      iceUseIpv6: false,
      iceUseTcp: false,
      iceUseDefaultStunServer: false,
    });
    peer.onDataChannel.subscribe((channel) => {
      this.channel = channel;
      channel.onMessage.subscribe((data) => {
        if (typeof data !== 'string') this.options.onMessage(data);
      });
    });
    peer.onTrack.subscribe((track) => {
      if (track.kind !== 'audio') return;
      track.onReceiveRtp.subscribe(({ header, payload }) => {
        // For a moment, the phone speaks over both.
        const isFormer = peer !== this.peer && this.peer?.connectionState === 'connected';
        if (isFormer || header.payloadType !== soundType) return;
        this.heard.push(payload);
        if (this.heard.length > longestDelay) this.heard.shift();
      });
    });
    this.peer = peer;
    this.transport = transportOf(sdp);
    this.speaker ??= new MediaStreamTrack({ kind: 'audio' });
    this.lines = [];
    return peer;
  }

  private dismiss(): void {
    const { peer } = this;
    if (peer) this.options.clock.after(afterglow, () => void peer.close());
    this.peer = undefined;
  }

  /** Each picture keeps its line; one that is free shows the next. */
  private async adjust(): Promise<void> {
    const { peer, lines, wanted } = this;
    if (!peer || this.proposing) return;
    const isWanted = (line: Line) => wanted.some(({ track }) => track === line.picture?.track);
    const free = lines.filter((line) => !isWanted(line));
    const added = wanted.filter(({ track }) => !lines.some(({ picture }) => picture?.track === track));
    const changed = added.length || free.some(({ picture }) => picture);
    for (const line of free) {
      line.picture = added.shift();
      await line.transceiver.sender.replaceTrack(line.picture?.track ?? null);
      line.picture?.renew();
    }
    for (const picture of added) {
      const transceiver = peer.addTransceiver(picture.track, { direction: 'sendonly' });
      const line: Line = { transceiver, picture };
      transceiver.sender.onPictureLossIndication.subscribe(() => line.picture?.renew());
      lines.push(line);
    }
    if (added.length) {
      this.proposing = true;
      await peer.setLocalDescription(await peer.createOffer());
      this.signal('Invite');
    } else if (changed) this.tell();
  }

  /** By now the phone may be talking to somebody else. */
  private signal(type: 'Invite' | 'Ok'): void {
    if (!this.left) this.options.signal(type, this.describe());
  }

  private describe(): Pick<CallSignal, 'sdp' | 'streamDescriptorPerMid'> {
    const streamDescriptorPerMid: Streams = new Map(
      this.lines.map(({ transceiver: { mid }, picture }) => [
        mid ?? '',
        StreamDescriptor.of({
          streamType: picture?.streamType ?? 'Video',
          participantId: picture?.participantId,
          direction: 'SendOnly',
          stopped: !picture,
        }),
      ]),
    );
    return { sdp: this.peer?.localDescription?.sdp, streamDescriptorPerMid };
  }

  private pictureOf(
    { mid, kind, currentDirection, receiver }: RTCRtpTransceiver,
    streams?: Streams,
  ): Picture[] {
    const streamType = streams?.get(mid ?? '')?.streamType;
    if (kind !== 'video' || !streamType || currentDirection !== 'recvonly') return [];
    const { track } = receiver;
    const renew = () => track.ssrc && void receiver.sendRtcpPLI(track.ssrc);
    return [{ streamType, participantId: this.options.participantId, track, renew }];
  }

  /** One change after the other. A connection that was closed meanwhile refuses them. */
  private enqueue(change: () => Promise<void>): void {
    this.queue.invoke(change).catch((error) => {
      if (this.peer) console.error('A phone cannot take part in its conference.', error);
    });
  }
}
