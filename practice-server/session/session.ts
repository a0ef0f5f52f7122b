import type { Clock } from '#foundation/clock';
import { type Body, readFrame, writeFrame } from './frames';
import { judgeNumber, numberAfter, numberWindow } from './numbering';

/** What a session needs of a socket; a WebSocket, or a test's own. */
export interface Socket {
  send(frame: Body): void;
  /** Without a code the line is simply cut. */
  close(code?: number, reason?: string): void;
}

/** How messages look on one socket. `read` may throw at whatever is not a message. */
export interface Format<M> {
  read(body: Body): M;
  write(message: M): Body;
}

/** The socket's owner passes on what it hears. */
export interface Link {
  receive(frame: Body): void;
  closed(): void;
}

export interface SessionOptions<M> {
  readonly clock: Clock;
  /** After this number the server's own begin again at 1. */
  readonly maximum?: number;
  onMessage(message: M): void;
  /** The message is dropped; whoever waits for it should hear why. */
  onEnd?(): void;
}

interface Sent<M> {
  readonly number: number;
  readonly message: M;
}

const ackDelay = 50;
const ackAtOnce = 10;
const lifeWithoutSocket = 60_000;

/** One client's stream of messages, each way complete and in order, whatever happens to its sockets. */
export class Session<M> {
  ended = false;
  /** For tests: the client hears nothing of what arrived. */
  withholdAcks = false;

  private readonly clock: Clock;
  private readonly maximum: number;
  private ending = false;
  private socket?: Socket;
  private format?: Format<M>;

  private waiting: M[] = [];
  private onTheWay: Sent<M>[] = [];
  private lastSent = 0;

  private lastTaken = 0;
  private unacknowledged = 0;
  private cancelAck?: () => void;
  private cancelExpiry?: () => void;

  constructor(private readonly options: SessionOptions<M>) {
    this.clock = options.clock;
    this.maximum = options.maximum ?? 10_000;
    this.expireLater();
  }

  get connected(): boolean {
    return this.socket !== undefined;
  }

  /** A newer socket replaces the older one. `received` is the last number that the client knows, if it told. */
  attach(socket: Socket, format: Format<M>, received?: number): Link {
    const former = this.socket;
    this.socket = socket;
    this.format = format;
    former?.close(1000, 'replaced');
    this.cancelExpiry?.();

    // The client counts as online from the first frame on, so it gets one at once.
    socket.send('pong');
    if (received !== undefined) this.confirm(received);
    for (const sent of this.onTheWay) this.write(sent);
    this.flush();
    return {
      receive: (frame) => this.socket === socket && this.receive(frame),
      closed: () => this.socket === socket && this.detach(),
    };
  }

  send(message: M): void {
    if (this.ended) return;
    this.waiting.push(message);
    this.flush();
  }

  /** Ends everything; the client has to begin a new session. */
  end(code = 1000, reason = 'session ended'): void {
    if (this.ended) return;
    this.ended = true;
    const socket = this.socket;
    this.detach();
    this.cancelExpiry?.();
    this.waiting = [];
    this.onTheWay = [];
    socket?.close(code, reason);
    this.options.onEnd?.();
  }

  /** The last words still arrive. */
  endWhenDelivered(): void {
    this.ending = true;
    if (this.waiting.length + this.onTheWay.length === 0) this.end();
  }

  /** Closes the socket only; without a code the line is cut. */
  cut(code?: number, reason?: string): void {
    const socket = this.socket;
    this.detach();
    socket?.close(code, reason);
  }

  /** For tests: a frame as it stands, outside the numbering. */
  sendRaw(frame: Body): void {
    this.socket?.send(frame);
  }

  /** For tests: a number that no message ever carries. */
  skipNumber(): void {
    this.lastSent = numberAfter(this.lastSent, this.maximum);
  }

  /** For tests: everything on the way, once more. */
  repeat(): void {
    for (const sent of this.onTheWay) this.write(sent);
  }

  private flush(): void {
    while (this.socket && this.waiting.length > 0 && this.onTheWay.length < numberWindow) {
      const sent = { number: numberAfter(this.lastSent, this.maximum), message: this.waiting.shift()! };
      if (!this.write(sent)) continue;
      this.lastSent = sent.number;
      this.onTheWay.push(sent);
    }
  }

  /** What can't be written is missing for this client alone. */
  private write({ number, message }: Sent<M>): boolean {
    try {
      this.socket?.send(writeFrame(number, this.format!.write(message)));
      return true;
    } catch (error) {
      console.error('A message cannot be written.', error);
      return false;
    }
  }

  private receive(data: Body): void {
    const frame = readFrame(data);
    if (frame.kind === 'ping') this.socket?.send('pong');
    else if (frame.kind === 'ack') this.confirm(frame.number);
    else if (frame.kind === 'message') this.take(frame.number, frame.body);
    else this.end(1008, 'malformed frame');
  }

  private confirm(number: number): void {
    const index = this.onTheWay.findIndex((sent) => sent.number === number);
    this.onTheWay.splice(0, index + 1);
    this.flush();
    if (this.ending) this.endWhenDelivered();
  }

  private take(number: number, body: Body): void {
    const verdict = judgeNumber(this.lastTaken, number);
    if (verdict === 'gap') {
      // Sockets keep their order, so what is missing will never come.
      this.end(1008, `expected ${this.lastTaken + 1}, got ${number}`);
      return;
    }
    this.unacknowledged++;
    if (verdict === 'repeated') {
      this.acknowledgeSoon();
      return;
    }
    let message: M;
    try {
      message = this.format!.read(body);
    } catch {
      this.end(1008, 'malformed message');
      return;
    }
    this.lastTaken = number;
    this.acknowledgeSoon();
    this.options.onMessage(message);
  }

  private acknowledgeSoon(): void {
    if (this.unacknowledged > ackAtOnce) this.acknowledge();
    else this.cancelAck ??= this.clock.after(ackDelay, () => this.acknowledge());
  }

  private acknowledge(): void {
    this.cancelAck?.();
    this.cancelAck = undefined;
    this.unacknowledged = 0;
    if (!this.withholdAcks) this.socket?.send(`ack:${this.lastTaken}`);
  }

  private detach(): void {
    this.socket = undefined;
    this.cancelAck?.();
    this.cancelAck = undefined;
    if (!this.ended) this.expireLater();
  }

  private expireLater(): void {
    this.cancelExpiry?.();
    this.cancelExpiry = this.clock.after(lifeWithoutSocket, () => this.end());
  }
}
