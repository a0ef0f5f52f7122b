import type { Observable } from 'rxjs';
import type { IDataEvent } from '#foundation/contract/events';
import { call, dataEvent, describeService, observable, oneWay } from '#foundation/contract/messaging';
import type {
  ConnectionCallbacks,
  ConnectionStatusReport,
  Credentials,
  LoginResult,
  ReceivedMessage,
  SendResult,
  WireMessage,
} from '../contract/connection';

/** What the connection tells a window, in the order in which it happened. */
export type ConnectionNews =
  | { readonly kind: 'message'; readonly message: ReceivedMessage }
  | { readonly kind: 'status'; readonly status: ConnectionStatusReport }
  | { readonly kind: 'loginRequired'; readonly userName?: string }
  | { readonly kind: 'logoutDone' }
  | { readonly kind: 'server'; readonly baseUrl: string; readonly dataUrl: string; readonly closed: boolean };

/** For those who only look on, such as the host. */
export interface SharedConnectionState extends ConnectionStatusReport {
  readonly loginRequired: boolean;
  readonly baseUrl?: string;
  readonly dataUrl?: string;
}

/** The one connection to the server, which the Api window holds for all windows. */
export abstract class SharedConnection {
  abstract readonly state: IDataEvent<SharedConnectionState>;

  /** Answers to queries whose ids begin with the prefix come to whoever joined with it. */
  abstract join(queryIdPrefix: string, baseUrl: string | undefined): Observable<ConnectionNews>;
  /** `session` is the one that the window knows: what it wrote for that one must not reach the next. */
  abstract send(session: string | undefined, message: WireMessage, timeoutMsecs: number): Promise<SendResult>;

  abstract login(credentials: Credentials): Promise<LoginResult>;
  abstract logout(removeDevice: boolean): void;
  abstract suspend(reason: string): void;
  abstract resume(): void;
  abstract forceRecheck(): Promise<boolean>;

  /** Is never answered, and so fails just when the Api window has gone. */
  abstract untilGone(): Promise<never>;
}

export const sharedConnectionDescription = describeService(SharedConnection, 'connection', {
  state: dataEvent(),
  join: observable(),
  send: call(),
  login: call(),
  logout: oneWay(),
  suspend: oneWay(),
  resume: oneWay(),
  forceRecheck: call(),
  untilGone: call(),
});

export function tell(callbacks: ConnectionCallbacks, news: ConnectionNews): void {
  if (news.kind === 'message') callbacks.onmessage(news.message);
  else if (news.kind === 'status') callbacks.onstatus(news.status);
  else if (news.kind === 'loginRequired') callbacks.onloginrequired(news.userName);
  else if (news.kind === 'logoutDone') callbacks.onlogoutdone();
}
