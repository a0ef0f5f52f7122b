import type { Unsubscribable } from 'rxjs';
import type { IpcWrapper } from '#foundation/contract/ipc';
import { createIpcClient } from '#foundation/contract/messaging';
import type {
  ApiConnection,
  ApiConnectionFactory,
  ConnectionCallbacks,
  ConnectionSettings,
  Credentials,
  LoginResult,
  SendResult,
  WireMessage,
} from '../contract/connection';
import {
  type ConnectionNews,
  SharedConnection,
  sharedConnectionDescription,
  tell,
} from './shared-connection';

/** Answers find their window by the first part; the second one tells a page from those before it. */
export const newQueryIdPrefix = (windowId: number) => `${windowId}_${crypto.randomUUID().slice(0, 8)}_`;

/** For every window of the desktop application but the Api window, whose connection it joins. */
export class SharedConnectionFactory implements ApiConnectionFactory {
  readonly queryIdPrefix: string;
  private readonly shared: SharedConnection;

  constructor(ipc: IpcWrapper) {
    this.queryIdPrefix = newQueryIdPrefix(ipc.myWindowId);
    this.shared = createIpcClient('Api', ipc, sharedConnectionDescription);
  }

  connect(settings: ConnectionSettings, callbacks: ConnectionCallbacks): ApiConnection {
    return new JoinedConnection(this.shared, this.queryIdPrefix, settings.baseUrl, callbacks);
  }
}

class JoinedConnection implements ApiConnection {
  baseUrl: string;
  dataUrl = '';
  private closed = false;
  private left = false;
  private session: string | undefined;
  private readonly joined: Unsubscribable;

  constructor(
    private readonly shared: SharedConnection,
    queryIdPrefix: string,
    baseUrl: string | undefined,
    private readonly callbacks: ConnectionCallbacks,
  ) {
    this.baseUrl = baseUrl ?? '';
    this.joined = shared.join(queryIdPrefix, baseUrl).subscribe((news) => this.hear(news));
    void this.watch();
  }

  isClosed(): boolean {
    return this.left || this.closed;
  }

  async send(message: WireMessage, timeoutMsecs: number): Promise<SendResult> {
    return this.isClosed() ? 'ConnectionError' : this.shared.send(this.session, message, timeoutMsecs);
  }

  login(credentials: Credentials): Promise<LoginResult> {
    return this.shared.login(credentials).catch(() => ({ success: false, error: 'SERVER_ERROR' }));
  }

  logout(removeDevice: boolean): void {
    this.shared.logout(removeDevice);
  }

  suspend(reason: string): void {
    this.shared.suspend(reason);
  }

  resume(): void {
    this.shared.resume();
  }

  forceRecheck(): Promise<boolean> {
    return this.shared.forceRecheck().catch(() => false);
  }

  /** Only leaves the connection, which goes on for the others. */
  async close(): Promise<boolean> {
    this.left = true;
    this.joined.unsubscribe();
    return true;
  }

  private hear(news: ConnectionNews): void {
    if (news.kind === 'status') this.session = news.status.uuid;
    if (news.kind === 'server') {
      this.baseUrl = news.baseUrl;
      this.dataUrl = news.dataUrl;
      this.closed = news.closed;
    }
    tell(this.callbacks, news);
  }

  /** Nobody else could say that the Api window has gone. */
  private async watch(): Promise<void> {
    while (!this.left) {
      await this.shared.untilGone().catch(() => {});
      if (this.left) return;
      this.closed = true;
      const offline = { online: false, suspended: false, mfaRequired: false };
      this.callbacks.onstatus({ ...offline, errorMessage: 'The Api window has gone' });
    }
  }
}
