import { getLogger } from '#foundation/contract/logging';
import type {
  ApiConnection,
  ConnectionSettings,
  ConnectionStatusReport,
  ReceivedMessage,
  SendResult,
  WireMessage,
} from '../contract/connection';
import { Cancel, ErrorMessage, Query, QueryContent, type QueryMessage } from '../contract/envelope';
import type { EntityId } from '../contract/messages';
import type { Answer } from './api-client-error';
import type { ApiStreamConnection, Outlet } from './api-stream-connection';
import { ApiLogHelper, describeApiMessage } from './describe-message';
import type { ApiMetrics, RequestWatch } from './metrics';
import type { TestData } from './test-data';
import { isUrgent, urgentTimeout } from './urgent';
import { decode, encode } from './wire-codec';

/** What a session needs of the service that holds it. */
export interface SessionOwner {
  readonly settings: ConnectionSettings;
  readonly serializationScheme: ConnectionStatusReport['serializationScheme'];
  readonly metrics: ApiMetrics;
  readonly testData: TestData;
  /** Sees every content before the request it belongs to. */
  contentReceived(message: QueryContent): void;
}

const log = getLogger('Session');

interface OpenStream {
  readonly stream: ApiStreamConnection;
  readonly watch: RequestWatch;
}

/** The requests under way in one session of the server. Once ended it neither sends nor delivers anything. */
export class Session implements Outlet {
  private readonly streams = new Map<EntityId, OpenStream>();
  private unanswered = 0;
  private full = false;
  private ended = false;

  constructor(
    private readonly connection: ApiConnection,
    private readonly owner: SessionOwner,
  ) {}

  get sendQueueFull(): boolean {
    return this.full;
  }

  open(stream: ApiStreamConnection, queryId: EntityId): void {
    this.streams.set(queryId, { stream, watch: this.owner.metrics.watch(stream.query) });
    this.guard(stream, () => stream.start(queryId, this));
  }

  remove(stream: ApiStreamConnection): void {
    const { queryId } = stream;
    if (queryId === undefined) return;
    this.streams.get(queryId)?.watch.ended();
    this.streams.delete(queryId);
  }

  receive(received: ReceivedMessage): void {
    if (log.debugEnabled && 'json' in received) {
      ApiLogHelper.logConfidential(log, 'onMessage ', received.json);
    }
    try {
      const message = decode(received);
      if (isAnswer(message)) this.answer(message);
      else log.w('Received unexpected data', describeApiMessage(message ?? {}))();
    } catch (error) {
      log.reason('Decoding a message', error)();
    }
  }

  send(message: QueryMessage): void {
    if (this.ended) return;
    this.unanswered++;
    if (this.unanswered >= this.owner.settings.maxQueueSize) this.full = true;
    void this.deliver(message).then((result) => this.delivered(message, result));
  }

  end(reason: string): void {
    this.ended = true;
    this.owner.testData.reset();
    for (const { stream } of [...this.streams.values()]) this.guard(stream, () => stream.fail(reason));
  }

  private answer(message: Answer): void {
    const open = this.streams.get(message.queryId ?? '');
    open?.watch.received(message);
    if (message instanceof QueryContent) this.owner.contentReceived(message);
    if (!open) return;
    const { stream } = open;
    if (!(message instanceof QueryContent)) log.w(`${stream.query.path} failed`, message)();
    this.guard(stream, () => stream.receive(message));
  }

  private async deliver(message: QueryMessage): Promise<SendResult> {
    if (this.owner.testData.take(message, (answer) => this.answer(answer))) return 'Acknowledged';
    const { debug, sendTimeoutMsecs } = this.owner.settings;
    const urgent = message instanceof Query && isUrgent(message);
    let wire: WireMessage;
    try {
      const scheme = this.owner.serializationScheme;
      wire = encode(message, scheme);
      if (urgent) wire = { ...wire, otherwise: encode(Cancel.of({ queryId: message.queryId }), scheme) };
      if (debug) wire = { ...wire, debug: JSON.stringify(describeApiMessage(message)) };
    } catch (error) {
      log.reason('Encoding a message', error)();
      return 'EncodingFailed';
    }
    const timeout = urgent ? urgentTimeout : sendTimeoutMsecs;
    return this.connection.send(wire, timeout).catch((): SendResult => 'ConnectionError');
  }

  private delivered(message: QueryMessage, result: SendResult): void {
    if (this.ended) return;
    this.unanswered--;
    if (this.full && this.unanswered < this.owner.settings.queueLowWaterMark) {
      this.full = false;
      for (const { stream } of [...this.streams.values()]) this.guard(stream, () => stream.sendFollowUps());
    }
    if (result === 'Acknowledged') return;
    log.w(`Message not delivered: ${result}`, describeApiMessage(message))();
    const stream = this.streams.get(message.queryId ?? '')?.stream;
    if (stream) this.guard(stream, () => stream.fail(result));
  }

  /** A caller that fails loses its own request only. */
  private guard(stream: ApiStreamConnection, action: () => void): void {
    try {
      action();
    } catch (error) {
      log.reason(`The caller of ${stream.query.path}`, error)();
      this.remove(stream);
    }
  }
}

const isAnswer = (message: unknown): message is Answer =>
  (message instanceof QueryContent && !(message instanceof Query)) ||
  message instanceof Cancel ||
  message instanceof ErrorMessage;
