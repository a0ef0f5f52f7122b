import { ApiConverterService } from '../codec/api-converter-service';
import '../messages/all';
import type {
  ApiConnection,
  ApiConnectionFactory,
  ConnectionCallbacks,
  ConnectionSettings,
  ConnectionStatusReport,
  SendResult,
  WireMessage,
} from '../contract/connection';
import type { EntityId } from '../contract/messages';

const codec = new ApiConverterService();

type Json = Record<string, unknown>;

const online: ConnectionStatusReport = { online: true, suspended: false, mfaRequired: false };

/** For tests: plays the connection and the server behind it, one step at a time. */
export class FakeServer implements ApiConnectionFactory {
  queryIdPrefix: string | undefined = '';
  readonly connections: FakeConnection[] = [];

  connect(settings: ConnectionSettings, callbacks: ConnectionCallbacks): ApiConnection {
    const connection = new FakeConnection(settings, callbacks);
    this.connections.push(connection);
    return connection;
  }

  get current(): FakeConnection {
    return this.connections.at(-1)!;
  }
}

class FakeConnection implements ApiConnection {
  readonly baseUrl: string;
  readonly dataUrl: string;
  /** What reached the server, as JSON. */
  readonly sent: Json[] = [];
  /** Results of later messages; each waits for ever while there is none. */
  acknowledge: ((message: Json) => Promise<SendResult>) | undefined = () => Promise.resolve('Acknowledged');
  closed = false;

  constructor(
    readonly settings: ConnectionSettings,
    private readonly callbacks: ConnectionCallbacks,
  ) {
    this.baseUrl = settings.baseUrl ?? 'http://localhost:8190/';
    this.dataUrl = `${this.baseUrl}v2/api/data/`;
  }

  isClosed(): boolean {
    return this.closed;
  }

  send({ json }: WireMessage): Promise<SendResult> {
    const message = JSON.parse(json!) as Json;
    this.sent.push(message);
    return this.acknowledge?.(message) ?? new Promise(() => {});
  }

  login = () => Promise.resolve({ success: true });
  logout(): void {}
  suspend(): void {}
  resume(): void {}
  forceRecheck = () => Promise.resolve(true);
  close(): Promise<boolean> {
    this.closed = true;
    return Promise.resolve(true);
  }

  report(status: Partial<ConnectionStatusReport>): void {
    this.callbacks.onstatus({ ...online, ...status });
  }

  logIn(uuid = 'session-1'): void {
    this.report({ uuid, userName: 'anna' });
  }

  askForLogin(userName?: string): void {
    this.callbacks.onloginrequired(userName);
  }

  push(json: Json): void {
    this.callbacks.onmessage({ json });
  }

  /** The id under which the latest request on a path arrived. */
  idOf(path: string): EntityId {
    return this.sent.findLast(({ p }) => p === path)?.id as EntityId;
  }

  answer(path: string, content: unknown, more: Json = {}): void {
    this.push({ id: this.idOf(path), st: 'S', sub: false, l: true, c: codec.toJson(content), ...more });
  }
}
