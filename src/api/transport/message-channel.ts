import type {
  ConnectionSettings,
  ReceivedMessage,
  SendResult,
  TransportMethod,
  WireMessage,
} from '../contract/connection';
import { webSocketUrl } from './base-url';
import type { TransportPlatform } from './platform';
import { ReceiveQueue } from './receive-queue';
import { SendQueue } from './send-queue';
import { SleepWatch } from './sleep-watch';
import { type SocketProgress, type TransportEnd, WebSocketTransport } from './web-socket-transport';

/** In development the numbers begin again early, so that nobody forgets that they do. */
const devMaxSequence = 150;
const watchInterval = 1000;

export interface ChannelOptions {
  readonly baseUrl: string;
  readonly settings: ConnectionSettings;
  readonly platform: TransportPlatform;
  readonly log?: (text: string) => void;

  onMessage(message: ReceivedMessage): void;
  onOnline(): void;
  onEnd(end: TransportEnd, reached: SocketProgress): void;
}

/** The messages of a connection, both ways, and the socket that carries them at the moment. */
export class MessageChannel {
  readonly sleepWatch: SleepWatch;
  readonly sendQueue: SendQueue;
  readonly receiveQueue: ReceiveQueue;

  private session?: string;
  private transport?: WebSocketTransport;
  private url = '';
  private cancelWatch?: () => void;

  constructor(private readonly options: ChannelOptions) {
    const { settings, platform, log, onMessage } = options;
    this.sleepWatch = new SleepWatch(platform.clock.now());
    this.sendQueue = new SendQueue(settings.dev ? devMaxSequence : undefined);
    this.receiveQueue = new ReceiveQueue(onMessage, log);
  }

  send(message: WireMessage, timeoutMsecs: number): Promise<SendResult> {
    return new Promise((resolve) => {
      this.sendQueue.scheduleSend(message, timeoutMsecs, this.options.platform.clock.now(), resolve);
      this.transport?.triggerSend();
      this.watchWaiting();
    });
  }

  /** What belonged to the former session is answered now and never sent in the new one. */
  changeSession(session: string | undefined): void {
    if (session === this.session) return;
    if (this.session) this.sendQueue.reset();
    this.receiveQueue.reset(session);
    this.session = session;
  }

  open(method: TransportMethod): void {
    const { baseUrl, settings, platform, log } = this.options;
    const session = this.session ?? '';
    this.close();
    this.url = `${webSocketUrl(baseUrl)}${method}/${encodeURIComponent(session)}`;
    const transport = new WebSocketTransport({
      url: this.url,
      binary: method.endsWith('protobuf'),
      session,
      fetchSessionId: settings.fetchSessionId && (() => settings.fetchSessionId!(baseUrl)),
      platform,
      sendQueue: this.sendQueue,
      receiveQueue: this.receiveQueue,
      sleepWatch: this.sleepWatch,
      log,
      onOnline: () => this.options.onOnline(),
      onEnd: (end) => {
        this.transport = undefined;
        this.options.onEnd(end, transport.reached);
      },
    });
    this.transport = transport;
    void transport.start();
  }

  /** The session stays; another socket can take over. */
  close(): void {
    this.transport?.close();
    this.transport = undefined;
  }

  recheck(): Promise<boolean> {
    return this.transport?.recheck() ?? Promise.resolve(false);
  }

  /** Ends the current socket as if it had failed. */
  fail(end: TransportEnd): void {
    this.transport?.end(end);
  }

  /** For tests: one that nobody reads, as after a connection that only the server still believes in. */
  openDeafSocket(): void {
    const address = `${this.url}/?seq=${this.receiveQueue.getLastReceivedSequence()}`;
    this.options.platform.openSocket(address, undefined, { opened() {}, received() {}, closed() {} });
  }

  /** For good: nobody waits for an answer any more. */
  dispose(): void {
    this.close();
    this.cancelWatch?.();
    this.receiveQueue.reset();
    this.sendQueue.reset();
  }

  /** While no socket takes the next message, nobody else would notice that it expired. */
  private watchWaiting(): void {
    if (this.cancelWatch || !this.sendQueue.hasWaiting) return;
    const { clock } = this.options.platform;
    if (!this.transport) this.sleepWatch.begin(clock.now());
    this.cancelWatch = clock.after(watchInterval, () => {
      this.cancelWatch = undefined;
      const now = clock.now();
      this.sleepWatch.check(now);
      const expired = this.sendQueue.dropExpired(now, this.sleepWatch.lastWake);
      if (expired && this.transport?.reached === 'answered') {
        this.fail({ errorMessage: 'the server acknowledges nothing', sessionOver: true });
      }
      this.watchWaiting();
    });
  }
}
