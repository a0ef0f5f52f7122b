import type { Clock } from '#foundation/clock';
import { readBinaryFrame, readControlFrame, readTextFrame, type ServerFrame, writeFrame } from './frames';
import type { Frame, Socket, TransportPlatform } from './platform';
import type { ReceiveQueue } from './receive-queue';
import type { SendQueue } from './send-queue';
import type { SleepWatch } from './sleep-watch';

const ackDelay = 50;
const silenceBeforePing = 2500;
const silenceLimit = 20_000;
const openingLimit = 30_000;
const checkInterval = 500;

/** The server closes so when a message was too large for it. */
const closedForSize = 1009;
/** The server closes so when it ends a session. */
const closedInOrder = 1000;

/** How far a socket came: an unknown session is refused before it opens. */
export type SocketProgress = 'nothing' | 'opened' | 'answered';

export interface TransportEnd {
  /** Absent when the server ended the session in an orderly way. */
  readonly errorMessage?: string;
  readonly error?: unknown;
  /** Another socket would not help: a new session is needed. */
  readonly sessionOver: boolean;
}

export interface TransportOptions {
  readonly url: string;
  readonly binary: boolean;
  readonly session: string;
  readonly fetchSessionId?: () => Promise<string>;

  readonly platform: Pick<TransportPlatform, 'clock' | 'openSocket'>;
  readonly sendQueue: SendQueue;
  readonly receiveQueue: ReceiveQueue;
  readonly sleepWatch: SleepWatch;
  readonly log?: (text: string) => void;

  /** The server has answered. */
  onOnline(): void;
  /** Not after `close`. */
  onEnd(end: TransportEnd): void;
}

/** One socket of a session: writes what the send queue releases, reads, acknowledges, and notices silence. */
export class WebSocketTransport {
  reached: SocketProgress = 'nothing';

  private readonly clock: Clock;
  private socket?: Socket;
  private closed = false;

  private lastData: number;
  private lastPing = 0;
  private lastAck = -1;
  private cancelAck?: () => void;
  private cancelCheck?: () => void;
  private rechecks: ((alive: boolean) => void)[] = [];

  constructor(private readonly options: TransportOptions) {
    this.clock = options.platform.clock;
    this.lastData = this.clock.now();
  }

  async start(): Promise<void> {
    const { fetchSessionId, platform, url, sleepWatch } = this.options;
    sleepWatch.begin(this.clock.now());
    this.checkLiveness();
    try {
      const protocol = fetchSessionId && (await fetchSessionId());
      if (this.closed) return;
      this.socket = platform.openSocket(url, protocol, {
        opened: () => this.opened(),
        received: (frame) => this.received(frame),
        closed: (code, reason) => this.socketClosed(code, reason),
      });
    } catch (error) {
      this.end({ errorMessage: `Websocket could not be opened: ${error}`, error, sessionOver: false });
    }
  }

  triggerSend(): void {
    const { sendQueue, sleepWatch, log } = this.options;
    while (this.ready) {
      const entry = sendQueue.getOneToSend(this.clock.now(), sleepWatch.lastWake);
      if (!entry) return;
      log?.(`> send sequence ${entry.sequence} ${entry.message.debug ?? ''}`);
      this.write(writeFrame(entry.sequence, entry.message));
    }
  }

  /** Asks the server for a sign of life and tells whether one came. */
  recheck(): Promise<boolean> {
    if (!this.ready) return Promise.resolve(false);
    return new Promise((resolve) => {
      this.rechecks.push(resolve);
      this.checkLiveness(true);
    });
  }

  close(): void {
    if (this.closed) return;
    this.closed = true;
    this.cancelAck?.();
    this.cancelCheck?.();
    this.socket?.close();
    this.options.sendQueue.unack();
    this.answerRechecks(false);
  }

  /** Gives up as if the socket had failed. */
  end(end: TransportEnd): void {
    if (this.closed) return;
    this.options.log?.(`Websocket close ${end.errorMessage ?? 'in order'}`);
    this.close();
    this.options.onEnd(end);
  }

  private get ready(): boolean {
    return this.reached !== 'nothing' && !this.closed;
  }

  private opened(): void {
    if (this.closed) return;
    this.reached = 'opened';
    this.lastData = this.clock.now();
    this.triggerSend();
  }

  private socketClosed(code: number, reason: string): void {
    if (this.closed) return;
    const inOrder = code === closedInOrder;
    if (code === closedForSize) this.options.sendQueue.failLargest();
    this.end({
      errorMessage: inOrder ? undefined : `Websocket error code ${code}${reason && ` ${reason}`}`,
      sessionOver: inOrder || code === closedForSize,
    });
  }

  private received(data: Frame): void {
    if (this.closed) return;
    const frame = this.read(data);
    if (frame.kind === 'error') {
      this.end({ errorMessage: `Websocket error code 500 ${frame.reason}`, sessionOver: true });
      return;
    }
    this.lastData = this.clock.now();
    if (frame.kind === 'unknown') {
      this.options.log?.(`< Websocket receive unknown message of ${frame.text.length} characters`);
      return;
    }
    if (this.reached !== 'answered') {
      this.reached = 'answered';
      this.options.onOnline();
    }
    this.answerRechecks(true);
    this.handle(frame);
  }

  private read(data: Frame): ServerFrame {
    if (!this.options.binary) {
      return typeof data === 'string' ? readTextFrame(data) : { kind: 'unknown', text: 'bytes' };
    }
    return typeof data === 'string' ? readControlFrame(data) : readBinaryFrame(data);
  }

  private handle(frame: ServerFrame): void {
    const { sendQueue, receiveQueue, session, log } = this.options;
    if (frame.kind === 'ack') {
      log?.(`< Websocket receive ack ${frame.sequence}`);
      sendQueue.serverAcked(frame.sequence);
      this.triggerSend();
    } else if (frame.kind === 'messages') {
      log?.(`< receive sequence ${frame.sequence}`);
      receiveQueue.messageReceived(session, frame.sequence, frame.messages, this.clock.now());
      this.scheduleAck();
    }
  }

  private scheduleAck(): void {
    if (this.closed) return;
    if (this.options.receiveQueue.shouldAckImmediately(this.lastAck)) this.sendAck();
    else this.cancelAck ??= this.clock.after(ackDelay, () => this.sendAck());
  }

  private sendAck(): void {
    this.cancelAck?.();
    this.cancelAck = undefined;
    const sequence = this.options.receiveQueue.getLastReceivedSequence();
    if (sequence < 0 || sequence === this.lastAck) return;
    this.lastAck = sequence;
    this.write(`ack:${sequence}`);
  }

  private checkLiveness(pingNow = false): void {
    const { receiveQueue, sleepWatch } = this.options;
    const now = this.clock.now();
    this.cancelCheck?.();
    sleepWatch.check(now);
    if (receiveQueue.checkTimeouts(now, sleepWatch.lastWake)) {
      this.end({ errorMessage: 'a message from the server is missing', sessionOver: true });
      return;
    }
    const limit = this.ready ? silenceLimit : openingLimit;
    if (Math.max(this.lastData, sleepWatch.lastWake) + limit < now) {
      this.end({ errorMessage: 'expired', sessionOver: false });
      return;
    }
    if (this.ready && (pingNow || now > this.nextPing())) {
      this.lastPing = now;
      this.write('ping');
    }
    const wait = this.ready ? Math.min(checkInterval, this.nextPing() + 100 - now) : checkInterval;
    if (!this.closed) this.cancelCheck = this.clock.after(wait, () => this.checkLiveness());
  }

  private nextPing(): number {
    return Math.max(this.lastPing, this.lastData) + silenceBeforePing;
  }

  private write(frame: Frame): void {
    try {
      this.socket?.send(frame);
    } catch (error) {
      this.end({ errorMessage: `send error ${error}`, error, sessionOver: false });
    }
  }

  private answerRechecks(alive: boolean): void {
    for (const answer of this.rechecks.splice(0)) answer(alive);
  }
}
