import { systemClock } from '#foundation/clock';
import {
  DataEventDispatcher,
  EventDispatcher,
  type IDataEvent,
  type IEvent,
} from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type {
  ApiConnectionStatus,
  CallFile,
  LoginStatus,
  QueryCallback,
  QueryControl,
} from '../contract/api-client';
import type {
  ApiConnection,
  ApiConnectionFactory,
  ConnectionSettings,
  ConnectionStatusReport,
  Credentials,
  LoginResult,
} from '../contract/connection';
import type { Query, QueryContent } from '../contract/envelope';
import type { EntityId } from '../contract/messages';
import { ApiClient, requestInfo } from './api-client';
import { ApiStreamConnection } from './api-stream-connection';
import { sessionBegan } from './ask-again';
import { ApiMetrics } from './metrics';
import { publish } from './publish';
import { ApiRequestTracer } from './request-tracer';
import { Session, type SessionOwner } from './session';
import { TestData } from './test-data';
import { isUrgent, urgentTimeout } from './urgent';

const log = getLogger('ApiClientService');

const offline: ApiConnectionStatus = { online: false, suspended: false, mfaRequired: false, loggedIn: false };

/** Only these may run before the second factor is given. */
const isMfaQuery = ({ path }: Query): boolean => !!path?.startsWith('/mfa/');

/** Whoever was invited has no account to follow; an action is refused by the server, which says why. */
const isOfAccount = ({ path = '', subscribe }: Query): boolean =>
  !!subscribe && !/^\/(chat\/)?guest\//.test(path);

/** One window's way to the server. The factory decides whether the connection is its own or a shared one. */
export class ApiClientServiceImpl extends ApiClient implements SessionOwner {
  private readonly status = new DataEventDispatcher<ApiConnectionStatus>();
  private readonly loginStatus = new DataEventDispatcher<LoginStatus>('Unknown');
  private readonly ready = new DataEventDispatcher(false);
  private readonly readyOrMfaRequired = new DataEventDispatcher(false);
  private readonly readySince = new DataEventDispatcher(0);
  private readonly newConnectionReady = new EventDispatcher<string>();
  private readonly connectionReset = new EventDispatcher<string | undefined>();
  private readonly loginRequired = new EventDispatcher<string | undefined>();
  private readonly mfaRequired = new EventDispatcher();
  private readonly logoutDone = new EventDispatcher();
  private readonly queryContent = new EventDispatcher<QueryContent>();

  readonly onConnectionStatus: IDataEvent<ApiConnectionStatus> = this.status.expose();
  readonly onLoginChanged: IDataEvent<LoginStatus> = this.loginStatus.expose();
  readonly onConnectionReady: IDataEvent<boolean> = this.ready.expose();
  readonly onConnectionReadyOrMfaRequired: IDataEvent<boolean> = this.readyOrMfaRequired.expose();
  readonly onConnectionReadySince: IDataEvent<number> = this.readySince.expose();
  readonly onNewConnectionReady: IEvent<string> = this.newConnectionReady.expose();
  readonly onConnectionReset: IEvent<string | undefined> = this.connectionReset.expose();
  readonly onLoginRequired: IEvent<string | undefined> = this.loginRequired.expose();
  readonly onMfaRequired: IEvent = this.mfaRequired.expose();
  readonly onLogoutDone: IEvent = this.logoutDone.expose();
  readonly onQueryContentFromServer: IEvent<QueryContent> = this.queryContent.expose();

  readonly metrics = new ApiMetrics();
  readonly testData = new TestData();

  private connection: ApiConnection | undefined;
  private connectionCount = 0;
  private session: Session | undefined;
  private sessionId: string | undefined;
  /** The session of the last time the connection was ready. */
  private readySessionId: string | undefined;

  private waiting: ApiStreamConnection[] = [];
  private queryCount = 0;

  constructor(
    private readonly factory: ApiConnectionFactory,
    public settings: ConnectionSettings,
  ) {
    super();
    ApiRequestTracer.logRequestStackTraces = settings.dev;
  }

  get baseUrl(): string | undefined {
    return this.connection?.isClosed() === false ? this.connection.baseUrl : undefined;
  }

  get serializationScheme(): ConnectionStatusReport['serializationScheme'] {
    return this.status.value?.serializationScheme;
  }

  connect(settings: ConnectionSettings = this.settings): void {
    this.leave(offline)
      ?.close()
      .catch((error) => log.reason('Disconnecting', error)());
    this.settings = settings;
    const count = this.connectionCount;
    /** What a connection reports after it was left is worth nothing any more. */
    const whileCurrent =
      <A extends unknown[]>(handle: (...args: A) => void) =>
      (...args: A) => {
        if (count === this.connectionCount) handle(...args);
      };
    this.connection = this.factory.connect(settings, {
      onmessage: whileCurrent((message) => this.session?.receive(message)),
      onloginrequired: whileCurrent((userName) => {
        this.changeLoginStatus('NotLoggedIn');
        publish(log, this.loginRequired, userName);
      }),
      onstatus: whileCurrent((report) => this.statusChanged(report)),
      onlogoutdone: whileCurrent(() => publish(log, this.logoutDone, undefined)),
    });
  }

  async disconnect(): Promise<void> {
    await this.leave({ ...offline, errorMessage: 'Disconnect' })?.close();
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

  async login(credentials: Credentials): Promise<LoginResult> {
    const { username, originalUsername, passwordResetId, password } = credentials;
    const needed = [password, passwordResetId ?? username, originalUsername ?? username ?? passwordResetId];
    if (!needed.every((text) => text?.trim())) return { success: false, error: 'MISSING_OPTIONS' };
    if (!this.connection || this.connection.isClosed()) return { success: false, error: 'SERVER_ERROR' };
    return this.connection.login(credentials);
  }

  logout(removeDevice: boolean): void {
    this.connection?.logout(removeDevice);
  }

  executeQuery(callback: QueryCallback, query: Query, ...more: QueryContent[]): QueryControl {
    const stream = new ApiStreamConnection(query, more, requestInfo(query), callback);
    this.waiting.push(stream);
    // Not at once, so that callers hold the control before their first callback.
    queueMicrotask(() => this.startWaiting());
    if (isUrgent(query)) {
      systemClock.after(urgentTimeout, () => this.waiting.includes(stream) && stream.fail('ConnectionError'));
    }
    return stream;
  }

  contentReceived(message: QueryContent): void {
    publish(log, this.queryContent, message);
  }

  getDocumentImageUrl(documentId: number, mimeType?: string): string {
    return this.dataUrl('documentImage.dat', { documentId, mimeType });
  }

  getDocumentDownloadUrl(documentId: number, mimeType?: string): string {
    return this.dataUrl('documentImage.dat', { documentId, mimeType, download: true });
  }

  getAttachmentDownloadUrl(attachmentId: EntityId, mimeType?: string, download?: boolean): string {
    return this.dataUrl('attachment.dat', { attachmentId, mimeType, download });
  }

  getCallFileUrl(kind: CallFile, id: number, download?: boolean): string {
    return this.dataUrl(`${kind}.dat`, { [`${kind}Id`]: id, download });
  }

  private dataUrl(file: string, parameters: Record<string, EntityId | boolean | undefined>): string {
    const given = Object.entries(parameters).filter(([, value]) => value !== undefined);
    const query = new URLSearchParams(given.map(([name, value]) => [name, String(value)]));
    return `${this.connection?.dataUrl ?? ''}${file}?${query}`;
  }

  /** Ends everything that belongs to the present connection, which the caller has to close. */
  private leave(status: ApiConnectionStatus): ApiConnection | undefined {
    const { connection } = this;
    this.connectionCount++;
    this.connection = undefined;
    if (!connection) return undefined;
    this.changeSession(undefined);
    publish(log, this.status, status);
    return connection;
  }

  private changeSession(id: string | undefined): void {
    const former = this.session;
    this.sessionId = id;
    this.session = this.connection && id !== undefined ? new Session(this.connection, this) : undefined;
    former?.end('Disconnect');
    this.changeLoginStatus('NotLoggedIn');
    publish(log, this.connectionReset, id);
  }

  private statusChanged(report: ConnectionStatusReport): void {
    const { uuid, online, mfaRequired, userName } = report;
    if (uuid !== this.sessionId) this.changeSession(uuid);
    // The server also names the user whose login it asks for, who has no session.
    publish(log, this.status, { ...report, loggedIn: !!uuid && !!userName && !mfaRequired });
    if (!online || uuid !== this.sessionId) return;
    if (mfaRequired) this.changeLoginStatus('MfaRequired');
    else if (userName) this.changeLoginStatus('Authenticated');
    else if (this.settings.allowAnonymous) this.changeLoginStatus('Anonymous');
  }

  private changeLoginStatus(status: LoginStatus): void {
    if (status === this.loginStatus.value) return;
    log.i(`Login status: ${status}`)();
    publish(log, this.loginStatus, status);
    if (status === 'MfaRequired') publish(log, this.mfaRequired, undefined);
    this.updateReadiness();
  }

  /** Looks at the present status, as a listener may have changed it meanwhile. */
  private updateReadiness(): void {
    const ready = this.isReady;
    publish(log, this.readyOrMfaRequired, ready || this.loginStatus.value === 'MfaRequired');
    if (ready !== this.ready.value) {
      publish(log, this.ready, ready);
      publish(log, this.readySince, ready ? Date.now() : 0);
    }
    if (ready && this.sessionId && this.sessionId !== this.readySessionId) {
      this.readySessionId = this.sessionId;
      publish(log, this.newConnectionReady, this.sessionId);
      sessionBegan();
    }
    this.startWaiting();
  }

  private get isReady(): boolean {
    return this.loginStatus.value === 'Authenticated' || this.loginStatus.value === 'Anonymous';
  }

  private startWaiting(): void {
    const { session, waiting } = this;
    const prefix = this.factory.queryIdPrefix;
    if (!session || prefix === undefined) return;
    const mayRun = (query: Query) =>
      this.isReady
        ? !(this.loginStatus.value === 'Anonymous' && this.settings.guestData && isOfAccount(query))
        : this.loginStatus.value === 'MfaRequired' && isMfaQuery(query);
    this.waiting = waiting.filter((stream) => !stream.ended && !mayRun(stream.query));
    for (const stream of waiting) {
      if (!stream.ended && mayRun(stream.query)) session.open(stream, `${prefix}${this.queryCount++}`);
    }
  }
}
