import type { CallSendResponse, CallSignal, SignalType, TrickleEvent } from '#api/messages/call-signals';
import type { Clock } from '#foundation/clock';
import { EqualityHelper } from '#foundation/contract/equality';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import type { MediaStreamType, UserMediaStreams } from '../contract/media';
import type { RtpConnectionStatus } from '../contract/webrtc';
import { heldBy } from './remote-media';
import { fingerprintOf } from './sdp';
import { kindsOf, kindsOfType } from './sent-tracks';
import { type ConnectionConfiguration, type Description, WebRtcConnection } from './web-rtc-connection';

export interface NegotiationOptions {
  readonly clock: Clock;
  readonly configuration: ConnectionConfiguration;
  /** What the user sends in this call; nothing while it is on hold, or without a microphone. */
  ownMedia(): UserMediaStreams | undefined;
  /** Fails when the server refuses, or when the line was lost and nobody wants to say it again. */
  signal(type: SignalType, description: Description, isWanted?: () => boolean): Promise<CallSendResponse>;
  trickle(event: TrickleEvent): void;
  onMessage(bytes: Uint8Array): void;
  onChannelOpen(connection: WebRtcConnection): void;
  /** Anything about the media of either side. */
  onChange(): void;
}

/** An old connection goes on for so long when its successor does not get through. */
const patience = 5000;
/** The far end may still listen to it, and its last picture stays until the new one moves. */
const afterglow = 1000;
const longestAnswer = 30_000;
const mostFailures = 4;

/** Often the far end has hung up, and the server is about to say so. */
const mayHaveEnded = { logErrorAsWarn: true };
const log = getLogger('Negotiation');

/**
 * Brings both sides of a call to the same media, again and again. Each change of the own media begins a new connection,
 * and the old one is heard until the new one is through. One proposal is open at a time; when both sides make theirs at
 * the same moment, the server passes on only the first, and the other side answers that and then tries again.
 */
export class Negotiation {
  /** The one on which both sides have agreed last. */
  private current?: WebRtcConnection;
  private former?: WebRtcConnection;
  /** Its offer waits for an answer. */
  private proposal?: WebRtcConnection;
  private stopWaiting?: () => void;
  private readonly connections = new Set<WebRtcConnection>();
  /** Other media have to be proposed. */
  private outdated = false;
  private holding = false;
  /** The far end was there, and another way to it is being sought. */
  private lost = false;
  private failures = 0;
  private hasDialog = false;
  private closed = false;
  private readonly queue = PromiseHelper.serialize();

  constructor(private readonly options: NegotiationOptions) {}

  /** What is heard at the moment. */
  get connection(): WebRtcConnection | undefined {
    return this.former ?? this.current;
  }

  get rtpConnectionStatus(): RtpConnectionStatus {
    const { connection } = this;
    if (this.lost && !connection?.connected) return 'Failed';
    return connection?.rtpConnectionStatus ?? 'Unknown';
  }

  /** By the user, or by the server for the user; ends as soon as the user wants to go on. */
  get held(): boolean {
    const latest = this.proposal ?? this.current;
    if (this.holding || !latest) return this.holding;
    return !this.outdated && !latest.held && heldBy(latest.remoteMedia().audioTrack?.direction).local;
  }

  /** The first offer of a call that begins here; what it promises may still be being opened. */
  async offer(type: MediaStreamType): Promise<Description> {
    const connection = this.createConnection();
    this.current = this.proposal = connection;
    connection.openChannel();
    connection.sent.reserve(...kindsOfType(type));
    return connection.createOffer();
  }

  /** The server knows the call and takes candidates. */
  begin(): void {
    this.hasDialog = true;
    for (const connection of this.connections) connection.startTrickle();
  }

  /** Takes what the far end proposes, in a new call or in one that runs. Gives why no answer came about, if so. */
  takeOffer(offer: CallSignal): Promise<unknown> {
    return this.queue.invoke(async () => {
      // The far end was first, so an offer of our own is void by now.
      const { current } = this;
      const proposal = this.settle();
      if (proposal && proposal !== current) {
        this.closeConnection(proposal);
        this.outdated = true;
      }
      const same = current && fingerprintOf(offer.sdp) === current.remoteFingerprint;
      const connection = same ? current : this.createConnection();
      try {
        await this.answer(connection, offer);
      } catch (error) {
        if (!same) this.closeConnection(connection);
        if (!this.closed) log.reason('The far end got no answer', error, mayHaveEnded)();
        return error;
      }
      if (same) this.options.onChange();
      else this.adopt(connection);
      this.continue();
      return undefined;
    });
  }

  /** False when the two sides have never agreed on anything, and now can't. */
  takeAnswer(answer: CallSignal): Promise<boolean> {
    return this.queue.invoke(async () => {
      const proposal = this.settle();
      if (!proposal) return true;
      try {
        await proposal.setRemoteDescription('answer', answer);
      } catch (error) {
        this.giveUp(proposal, error);
        return !!this.current?.agreed;
      }
      if (proposal !== this.current) this.adopt(proposal);
      else this.options.onChange();
      this.continue();
      return true;
    });
  }

  /** The far end sends something else over the same lines. */
  takeStreams(signal: CallSignal): Promise<void> {
    return this.queue.invoke(async () => {
      this.current?.setRemoteStreamDescriptors(signal);
      this.options.onChange();
    });
  }

  /** The far end wants no change; the next one may be welcome. */
  takeRefusal(): Promise<void> {
    return this.queue.invoke(async () => {
      const proposal = this.settle();
      if (proposal) this.giveUp(proposal, 'The far end refused');
    });
  }

  /** Another party takes the far end's place, and knows neither the connection nor what was proposed. */
  takeNewFarEnd(): Promise<void> {
    return this.queue.invoke(async () => {
      const proposal = this.settle();
      if (proposal && proposal !== this.current) this.closeConnection(proposal);
      this.renew();
    });
  }

  /** Begins a new connection with what the user sends now. */
  renew(): void {
    this.outdated = true;
    this.continue();
  }

  /** Devices are exchanged at once; more or less than before needs a new connection. */
  updateOwnMedia(streams: UserMediaStreams): void {
    this.holding = false;
    for (const { sent } of this.connections) sent.update(streams);
    this.continue();
    this.options.onChange();
  }

  hold(): void {
    this.holding = true;
    this.outdated = false;
    this.dropFormer();
    for (const connection of this.connections) connection.hold();
    this.options.onChange();
  }

  sendMessage(message: Uint8Array<ArrayBuffer>): boolean {
    return [this.current, this.former].some((connection) => connection?.sendMessage(message));
  }

  close(): void {
    this.closed = true;
    this.settle();
    for (const connection of this.connections) this.closeConnection(connection);
  }

  private continue(): void {
    const latest = this.proposal ?? this.current;
    const streams = this.options.ownMedia();
    // Also what has changed while both sides were coming to an agreement.
    if (latest && streams && !EqualityHelper.equals(latest.sent.kinds, kindsOf(streams)))
      this.outdated = true;
    if (this.outdated || this.current?.negotiationNeeded) void this.queue.invoke(() => this.propose());
  }

  private async propose(): Promise<void> {
    const { current, outdated } = this;
    if (!current || this.proposal || this.closed || !(outdated || current.negotiationNeeded)) return;
    this.outdated = false;
    const connection = outdated ? this.createConnection() : current;
    this.proposal = connection;
    if (outdated) {
      connection.openChannel();
      this.sendOwnMedia(connection);
    }
    try {
      const offer = await connection.createOffer();
      if (!this.closed) await this.options.signal('Invite', offer, () => !this.outdated);
      this.stopWaiting = this.options.clock.after(longestAnswer, () =>
        this.giveUp(connection, 'The far end did not answer'),
      );
    } catch (error) {
      this.giveUp(connection, error);
    }
  }

  /** Nothing is waited for any more. */
  private settle(): WebRtcConnection | undefined {
    const { proposal } = this;
    this.proposal = undefined;
    this.stopWaiting?.();
    return proposal;
  }

  /** The call goes on as it was, and the change is tried again later. */
  private giveUp(connection: WebRtcConnection, error: unknown): void {
    if (this.closed) return;
    log.reason('No new agreement with the far end', error, mayHaveEnded)();
    this.settle();
    if (connection !== this.current) this.closeConnection(connection);
    this.options.onChange();
    this.retry(() => {
      if (connection === this.current) connection.negotiationNeeded = true;
      else this.outdated = true;
      this.continue();
    });
  }

  /** Ever later, and not for ever. */
  private retry(again: () => void): void {
    if (this.failures === mostFailures) return;
    this.options.clock.after(500 * 2 ** this.failures, again);
    this.failures++;
  }

  private async answer(connection: WebRtcConnection, offer: CallSignal): Promise<void> {
    const isNew = connection !== this.current;
    await connection.setRemoteDescription('offer', offer);
    // Whoever is held may have added a line.
    if (isNew || this.holding) this.sendOwnMedia(connection);
    if (isNew) this.outdated = false;
    await connection.answer((answer) => {
      if (this.closed) throw new Error('The call is over');
      return this.options.signal('Ok', answer);
    });
  }

  private createConnection(): WebRtcConnection {
    const { options } = this;
    const connection = new WebRtcConnection(options.configuration, options.clock, {
      onConnectionTrickleEvent: options.trickle,
      onNegotiationNeeded: () => {
        if (connection === this.current) this.continue();
      },
      onConnected: () => {
        if (connection === this.current) {
          this.dropFormer();
          this.lost = false;
          this.failures = 0;
        }
        options.onChange();
      },
      onLost: () => {
        if (connection !== this.current || this.held) return;
        this.lost = true;
        // Another one may be on its way.
        if (this.proposal && this.proposal !== connection) return;
        this.retry(() => {
          if (connection === this.current && !connection.connected) this.renew();
        });
      },
      onConnectionDataChannelOpen: () => {
        if (connection.dataChannelOpen) options.onChannelOpen(connection);
        options.onChange();
      },
      onConnectionDataChannelMessage: options.onMessage,
    });
    this.connections.add(connection);
    if (this.hasDialog) connection.startTrickle();
    return connection;
  }

  private sendOwnMedia(connection: WebRtcConnection): void {
    const streams = this.options.ownMedia();
    if (this.holding) connection.hold();
    else if (streams) connection.sent.add(streams);
    else connection.sent.reserve('audio');
  }

  private adopt(connection: WebRtcConnection): void {
    this.dropFormer();
    // One that never got through has nothing to be heard.
    if (this.current?.connected && !connection.connected) this.former = this.current;
    else if (this.current) this.closeConnection(this.current);
    this.current = connection;
    this.options.clock.after(patience, () => {
      if (this.current !== connection || !this.former) return;
      this.dropFormer();
      this.options.onChange();
    });
    this.options.onChange();
  }

  private dropFormer(): void {
    const { former } = this;
    this.former = undefined;
    if (former) this.options.clock.after(afterglow, () => this.closeConnection(former));
  }

  private closeConnection(connection: WebRtcConnection): void {
    this.connections.delete(connection);
    connection.closePeerConnection();
  }
}
