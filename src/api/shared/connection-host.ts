import { Observable } from 'rxjs';
import { DataEventDispatcher, EventDispatcher, type IEvent } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { WindowId } from '#foundation/contract/windows';
import { decode, encode } from '../client/wire-codec';
import type {
  ApiConnection,
  ApiConnectionFactory,
  ConnectionCallbacks,
  ConnectionSettings,
  ConnectionStatusReport,
  Credentials,
  LoginResult,
  ReceivedMessage,
  SendResult,
  WireMessage,
} from '../contract/connection';
import { Cancel, Response } from '../contract/envelope';
import type { EntityId } from '../contract/messages';
import { type ConnectionNews, SharedConnection, type SharedConnectionState, tell } from './shared-connection';
import { newQueryIdPrefix } from './shared-connection-factory';

const log = getLogger('ApiConnectionHostService');
const cancelTimeout = 30_000;

/** A window that uses the connection. */
interface Member {
  readonly hear: (news: ConnectionNews) => void;
  /** What the server goes on telling it. */
  readonly subscriptions: Set<EntityId>;
}

/**
 * Holds the connection in the Api window, whose own client opens it. Make it known to the others with
 * `createIpcServer` and `sharedConnectionDescription`.
 */
export class ApiConnectionHostService extends SharedConnection implements ApiConnectionFactory {
  readonly queryIdPrefix: string;
  readonly state = new DataEventDispatcher<SharedConnectionState>();
  private readonly connectWanted = new EventDispatcher<string>();
  /** Another window needs a connection that nobody has opened yet. */
  readonly onConnectWithBaseUrl: IEvent<string> = this.connectWanted.expose();

  private readonly members = new Map<string, Member>();
  private connection: ApiConnection | undefined;
  private connectionCount = 0;
  /** The address by which the connection was asked for. */
  private askedUrl: string | undefined;
  private status: ConnectionStatusReport | undefined;
  private openLoginRequest: ConnectionNews | undefined;

  constructor(
    myWindowId: WindowId,
    private readonly factory: ApiConnectionFactory,
  ) {
    super();
    this.queryIdPrefix = newQueryIdPrefix(myWindowId);
  }

  connect(settings: ConnectionSettings, callbacks: ConnectionCallbacks): ApiConnection {
    // What the old one says at its end is no answer to whoever has asked for this one.
    const count = ++this.connectionCount;
    this.connection?.close().catch((error) => log.reason('Closing the old connection', error)());
    this.members.set(this.queryIdPrefix, { hear: (news) => tell(callbacks, news), subscriptions: new Set() });
    this.askedUrl = settings.baseUrl;
    this.status = undefined;
    this.openLoginRequest = undefined;

    const whileCurrent = (news: ConnectionNews) => {
      if (count === this.connectionCount) this.publish(news);
    };
    const connection = this.factory.connect(settings, {
      onmessage: (message) => {
        if (count === this.connectionCount) this.forward(message);
      },
      onstatus: ({ errorObject, ...status }) =>
        // Whatever went wrong, its text can be copied to the other windows.
        whileCurrent({
          kind: 'status',
          status: errorObject ? { ...status, errorObject: `${errorObject}` } : status,
        }),
      onloginrequired: (userName) => whileCurrent({ kind: 'loginRequired', userName }),
      onlogoutdone: () => whileCurrent({ kind: 'logoutDone' }),
    });
    this.connection = connection;
    this.publish(serverNews(connection));
    return connection;
  }

  join(queryIdPrefix: string, baseUrl: string | undefined): Observable<ConnectionNews> {
    return new Observable((subscriber) => {
      const member: Member = { hear: (news) => subscriber.next(news), subscriptions: new Set() };
      const usable = this.askedUrl === baseUrl && this.connection?.isClosed() === false;
      if (!usable && baseUrl) this.connectWanted.trigger(baseUrl);
      this.members.set(queryIdPrefix, member);

      if (this.connection) member.hear(serverNews(this.connection));
      if (this.status) member.hear({ kind: 'status', status: this.status });
      if (this.openLoginRequest) member.hear(this.openLoginRequest);
      return () => {
        if (this.members.get(queryIdPrefix) === member) this.members.delete(queryIdPrefix);
        for (const queryId of member.subscriptions) this.cancel(queryId);
      };
    });
  }

  async send(session: string | undefined, message: WireMessage, timeoutMsecs: number): Promise<SendResult> {
    if (!this.connection || session !== this.status?.uuid) return 'ConnectionError';
    return this.connection.send(message, timeoutMsecs);
  }

  async login(credentials: Credentials): Promise<LoginResult> {
    return this.connection?.login(credentials) ?? { success: false, error: 'SERVER_ERROR' };
  }

  /** When a login is lost, all windows hear it at once, and only this one tells the server. */
  logout(removeDevice: boolean): void {
    if (!this.openLoginRequest) this.connection?.logout(removeDevice);
  }

  suspend(reason: string): void {
    this.connection?.suspend(reason);
  }

  resume(): void {
    this.connection?.resume();
  }

  async forceRecheck(): Promise<boolean> {
    return this.connection?.forceRecheck() ?? false;
  }

  untilGone(): Promise<never> {
    return new Promise(() => {});
  }

  private publish(news: ConnectionNews): void {
    if (news.kind === 'loginRequired') this.openLoginRequest = news;
    if (news.kind === 'status') this.statusChanged(news.status);
    for (const member of this.members.values()) member.hear(news);
    this.updateState();
  }

  private statusChanged(status: ConnectionStatusReport): void {
    if (status.uuid !== this.status?.uuid) {
      for (const { subscriptions } of this.members.values()) subscriptions.clear();
    }
    this.status = status;
    if (status.userName) this.openLoginRequest = undefined;

    // A connection that is closed says first that it is offline.
    const { connection } = this;
    queueMicrotask(() => {
      if (connection?.isClosed() && connection === this.connection) this.publish(serverNews(connection));
    });
  }

  private updateState(): void {
    const { status = { online: false, suspended: false, mfaRequired: false }, connection } = this;
    const { baseUrl, dataUrl } = connection ?? {};
    this.state.triggerIfChanged({ ...status, baseUrl, dataUrl, loginRequired: !!this.openLoginRequest });
  }

  private forward(message: ReceivedMessage): void {
    const { queryId, subscribed } = addressOf(message);
    if (queryId === undefined) {
      log.e('Received a message without the id of a query')();
      return;
    }
    const member = this.members.get(prefixOf(queryId));
    if (member) {
      if (subscribed) member.subscriptions.add(queryId);
      else if (subscribed === false) member.subscriptions.delete(queryId);
      member.hear({ kind: 'message', message });
    } else {
      log.d(`No window waits for ${queryId}`)();
      // Its window closed before the server had accepted the subscription.
      if (subscribed) this.cancel(queryId);
    }
  }

  private cancel(queryId: EntityId): void {
    const message = encode(Cancel.of({ queryId }), this.status?.serializationScheme);
    this.connection?.send(message, cancelTimeout).catch((error) => log.reason('Cancelling', error)());
  }
}

const serverNews = (connection: ApiConnection): ConnectionNews => ({
  kind: 'server',
  baseUrl: connection.baseUrl,
  dataUrl: connection.dataUrl,
  closed: connection.isClosed(),
});

const prefixOf = (queryId: EntityId) => String(queryId).replace(/[^_]*$/, '');

/** Whom a message is for, and whether more will follow; only an answer says so. */
function addressOf(message: ReceivedMessage): { queryId?: EntityId; subscribed?: boolean } {
  if ('json' in message) {
    const { id, queryId, st, sub } = message.json as Record<'id' | 'queryId' | 'st' | 'sub', unknown>;
    return { queryId: (id ?? queryId) as EntityId, subscribed: st === undefined ? undefined : !!sub };
  }
  const decoded = decode(message);
  return decoded instanceof Response ? decoded : (decoded as { queryId?: EntityId });
}
