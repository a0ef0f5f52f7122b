import { getLogger } from '#foundation/contract/logging';
import type {
  ApiConnection,
  ConnectionCallbacks,
  ConnectionSettings,
  Credentials,
  LoginResult,
  ReceivedMessage,
  SendResult,
  TransportMethod,
  WireMessage,
} from '../contract/connection';
import { ApiBaseUrlNormalizer } from './base-url';
import { CancellableTimer } from './cancellable-timer';
import { createDebugActions } from './debug-actions';
import { guarded } from './guarded-callbacks';
import type { HttpAnswer } from './http';
import { isLoggedOut, postLogin, postLogout } from './login';
import { MessageChannel } from './message-channel';
import { type MfaCallbacks, MfaQueries, type MfaRequest } from './mfa-queries';
import { systemPlatform, type TransportPlatform } from './platform';
import { printableStatus } from './printable';
import { retryDelay } from './retry-delay';
import {
  type Account,
  type ClientIdentity,
  destroySession,
  isServerTooOld,
  readSessionOffer,
  requestSession,
} from './session';
import { type OwnStatus, StatusReporter } from './status-reporter';
import type { SocketProgress, TransportEnd } from './web-socket-transport';

/** A connection that held for so long does not count among a row of failures. */
const steadyAfter = 5000;
/** Where the server answers but lines break, as on a train, waiting for longer would help nobody. */
const mostFailuresOnline = 2;
const shortestRecheckInterval = 1000;
/** An attempt that has not come to an end by then may hang on a network that is gone. */
const stuckAfter = 5000;
/** The server keeps a session for so long without a socket. */
const sessionLife = 60_000;
const mfaTimeout = 10_000;
/** How often to look whether a server that is too old has been updated. */
const updateCheckInterval = 60_000;

const logger = getLogger('ServerConnection');

/** Opens sessions at one server, keeps each across sockets, and reports what it knows about them. */
export class ServerConnection implements ApiConnection {
  readonly baseUrl: string;
  readonly dataUrl: string;

  private readonly callbacks: ConnectionCallbacks;
  private closed = false;
  private readonly status: StatusReporter;
  private readonly log?: (text: string) => void;
  private readonly channel: MessageChannel;
  private readonly mfaQueries = new MfaQueries((json) => this.send({ json }, mfaTimeout));

  /** The other ways into a session that has not been online yet. */
  private untried: TransportMethod[] = [];
  /** The session has been online, and nothing says that it ended: another socket can go on with it. */
  private established = false;

  private readonly retry: CancellableTimer<void>;
  /** What was asked for too soon is done later, unless a new attempt comes first. */
  private cancelRecheck = () => {};
  private failures = 0;
  private lastAttempt = 0;
  /** Until the server has answered, or cannot be reached; whoever has to log in comes later. */
  private underWay = false;
  /** Since the line was lost. Now and then, an attempt may take longer, as the network may just be slow. */
  private brokenOff = 0;
  private onlineSince = 0;
  /** Tells the current initialisation from older ones, whose answers come too late. */
  private attempt = 0;
  /** Breaks off a logout that is under way. */
  private loginChanges: AbortController | undefined;
  private lastInit: 'none' | 'failed' | 'succeeded' = 'none';
  private readonly stopListening: readonly (() => void)[];
  private readonly debugActions: Readonly<Record<string, () => void>>;

  constructor(
    private readonly settings: ConnectionSettings,
    callbacks: ConnectionCallbacks,
    private readonly client: ClientIdentity = {},
    private readonly platform: TransportPlatform = systemPlatform,
  ) {
    const { clock, page, random } = platform;
    this.callbacks = guarded(callbacks);
    this.status = new StatusReporter(
      () => clock.now(),
      (status) => {
        this.log?.(`Status ${JSON.stringify(printableStatus(status))}`);
        this.callbacks.onstatus(status);
      },
    );
    this.baseUrl = ApiBaseUrlNormalizer(settings.baseUrl, page);
    this.dataUrl = `${this.baseUrl}data/`;
    if (settings.debug) this.log = (text) => logger.d(text)();
    this.channel = new MessageChannel({
      baseUrl: this.baseUrl,
      settings,
      platform,
      log: settings.verboseDebug ? this.log : undefined,
      onMessage: (message) => this.deliver(message),
      onOnline: () => this.wentOnline(),
      onEnd: (end, reached) => this.socketEnded(end, reached),
    });
    this.retry = new CancellableTimer(
      () => this.connectAgain(),
      {
        preCheck: () => !this.closed && !this.status.own.suspended,
        timeoutMsecs: () =>
          isServerTooOld(this.status.account, settings)
            ? updateCheckInterval
            : retryDelay(this.failures++, random),
        onNewSchedule: (delay) => this.log?.(`Next attempt in ${Math.round(delay)} ms`),
      },
      clock,
    );
    this.debugActions = createDebugActions({
      clock,
      channel: this.channel,
      restart: () => this.startAnew(this.status.account),
      recheck: () => void this.forceRecheck(),
    });
    this.stopListening = [
      platform.onNetworkBack(() => {
        if (!this.status.own.suspended) void this.forceRecheck();
      }),
      // Another page of this browser logs out, or has told the server.
      platform.logouts.watch(this.baseUrl, () => {
        if (this.status.own.logoutPending || platform.logouts.get(this.baseUrl)) this.startAnew({}, true);
      }),
    ];
    this.status.own = { ...this.status.own, logoutPending: !!platform.logouts.get(this.baseUrl) };
    void this.initialise();
  }

  isClosed(): boolean {
    return this.closed;
  }

  send(message: WireMessage, timeoutMsecs: number): Promise<SendResult> {
    if (this.closed) return Promise.resolve('ConnectionError');
    const result = this.channel.send(message, timeoutMsecs);
    // Somebody waits for it now.
    if (message.otherwise && !this.status.own.online) void this.forceRecheck();
    return result;
  }

  async login(credentials: Credentials): Promise<LoginResult> {
    if (this.closed) return { success: false, error: 'SERVER_ERROR' };
    const { platform, baseUrl, settings } = this;
    const { result, mfaTrustDevice, answered } = await postLogin(platform, baseUrl, settings, credentials);
    if (this.closed || !answered) return result;
    if (result.success) {
      platform.logouts.remove(baseUrl);
      this.startAnew({ mfaRequired: result.mfaRequired, mfaTrustDevice, rememberMe: result.rememberMe });
    } else {
      this.status.account = { ...this.status.account, mfaRequired: result.mfaRequired, mfaTrustDevice };
      // Whoever logs in hears the result first.
      platform.clock.after(0, () => this.closed || this.callbacks.onloginrequired());
    }
    return result;
  }

  /** For a second factor while nobody is logged in; only on JSON sockets. */
  authenticateMfa(mfaRequest: MfaRequest, callbacks: MfaCallbacks): { cancel(): void } {
    return this.mfaQueries.authenticate(mfaRequest, callbacks);
  }

  /** Keeps trying while the server is out of reach: the cookie would log the user in again. */
  logout(removeDevice: boolean): void {
    if (this.closed) return;
    this.platform.logouts.add(this.baseUrl, { removeDevice });
    this.startAnew({}, true);
  }

  suspend(reason: string): void {
    if (this.closed || this.status.own.suspended) return;
    this.log?.(`Suspended: ${reason}`);
    this.leaveSocket(reason);
    this.report({ suspended: true, online: false });
  }

  resume(): void {
    if (this.closed || !this.status.own.suspended) return;
    this.report({ suspended: false });
    this.connectAgain();
  }

  async forceRecheck(): Promise<boolean> {
    if (this.closed) return false;
    if (this.status.own.suspended) {
      this.log?.('Transport resumed because forceRecheck for suspended connection');
      this.resume();
      return false;
    }
    const now = this.platform.clock.now();
    this.channel.sleepWatch.lastWake = now;
    if (this.status.own.online) return this.channel.recheck();
    // A burst of wake-up calls must not become a burst of attempts, nor break off the one that is under way.
    const patience = this.underWay ? stuckAfter * Math.max(1, this.brokenOff % 4) : shortestRecheckInterval;
    const wait = this.lastAttempt + patience - now;
    if (wait > 0) {
      this.recheckLater(wait);
      return false;
    }
    if (this.underWay) this.brokenOff++;
    const outcome = this.status.untilReport();
    this.connectAgain();
    return outcome;
  }

  private recheckLater(msecs: number): void {
    this.cancelRecheck();
    // The attempt under way may end before its time.
    this.cancelRecheck = this.platform.clock.after(Math.min(msecs, shortestRecheckInterval), () => {
      if (!this.status.own.online) void this.forceRecheck();
    });
  }

  /** Disturbs the connection on purpose; see `debug-actions.ts` for the names. */
  debugAction(name: string): void {
    this.log?.(`Debug action ${name}`);
    if (!this.closed) this.debugActions[name]?.();
  }

  async close(): Promise<boolean> {
    if (this.closed) return true;
    this.log?.('Close connection');
    this.debugAction('stopRepeatedRecheck');
    this.leaveSocket('closed');
    for (const stop of this.stopListening) stop();
    this.report({ online: false });
    this.closed = true;
    this.channel.dispose();
    this.mfaQueries.reset();
    const { uuid } = this.status.account;
    return uuid ? destroySession(this.platform, this.baseUrl, uuid) : true;
  }

  /** Gives up the session for one with another login. */
  private startAnew(account: Account, logoutPending = false): void {
    // What was meant for the last login must not end the next one.
    this.loginChanges?.abort();
    this.failures = 0;
    this.leaveSocket('new login');
    this.changeAccount(account);
    this.report({ online: false, suspended: false, logoutPending });
    void this.initialise();
  }

  private leaveSocket(reason: string): void {
    this.attempt++;
    this.underWay = false;
    this.retry.reset(reason);
    this.cancelRecheck();
    this.channel.close();
    this.untried = [];
  }

  private changeAccount(account: Account): void {
    if (account.uuid !== this.status.account.uuid) {
      this.established = false;
      this.mfaQueries.reset();
    }
    this.status.account = account;
    this.channel.changeSession(account.uuid);
  }

  private connectAgain(): void {
    const method = this.status.own.currentTransportName;
    if (method && this.established && this.recentlyOnline()) {
      this.leaveSocket('reconnect');
      this.open(method);
    } else {
      void this.initialise();
    }
  }

  private recentlyOnline(): boolean {
    return this.platform.clock.now() - (this.status.own.lastOfflineDateTime ?? 0) < sessionLife;
  }

  private async initialise(): Promise<void> {
    this.leaveSocket('initialisation');
    this.lastAttempt = this.platform.clock.now();
    this.underWay = true;
    const { attempt } = this;
    if (this.status.own.logoutPending) {
      const answer = await this.endLogin();
      if (attempt !== this.attempt) return;
      if (answer && !isLoggedOut(answer)) return this.fail('The server has yet to log out', answer.error);
      this.status.own = { ...this.status.own, logoutPending: false };
      this.callbacks.onlogoutdone();
      if (attempt !== this.attempt) return;
    }

    const { platform, baseUrl, settings, client } = this;
    const answer = await requestSession(platform, baseUrl, settings, client, this.initTimeout());
    if (attempt !== this.attempt) return;
    this.lastInit = answer.success ? 'succeeded' : 'failed';
    // Only when the server was out of reach, the session may have survived; a refused one is never tried again.
    if (answer.status) this.established = false;
    const offer = readSessionOffer(answer, this.settings);
    if (offer.kind === 'failed') return this.fail(offer.message, offer.error);
    if (offer.kind === 'serverTooOld') {
      this.changeAccount(offer.account);
      return this.fail(offer.message);
    }

    if (offer.kind === 'loginRequired') {
      this.underWay = false;
      this.changeAccount({ ...offer.account, uuid: undefined });
      this.report({ online: false, errorMessage: undefined, errorObject: undefined });
      this.callbacks.onloginrequired(offer.userName);
      return;
    }
    const { mfaTrustDevice, rememberMe } = this.status.account;
    this.changeAccount({ mfaTrustDevice, rememberMe, ...offer.account });
    // What belongs to the former session ends now, and what is new waits, however long the socket takes.
    this.report({});
    if (attempt !== this.attempt) return;
    this.untried = [...offer.transports];
    this.open(this.untried.shift()!);
  }

  /** Gives nothing when another page has told the server meanwhile. */
  private endLogin(): Promise<HttpAnswer | undefined> {
    const { platform, baseUrl } = this;
    const { logouts } = platform;
    const obsolete = new AbortController();
    this.loginChanges = obsolete;
    return logouts.inTurn(baseUrl, async () => {
      const logout = logouts.get(baseUrl);
      if (!logout || obsolete.signal.aborted) return undefined;
      const answer = await postLogout(platform, baseUrl, logout, obsolete.signal);
      if (isLoggedOut(answer)) logouts.remove(baseUrl);
      return answer;
    });
  }

  private initTimeout(): number {
    const { startupInitTimeoutMsecs, initTimeoutMsecs, initAfterSuccessTimeoutMsecs } = this.settings;
    if (this.lastInit === 'none') return startupInitTimeoutMsecs;
    return this.lastInit === 'succeeded' ? initAfterSuccessTimeoutMsecs : initTimeoutMsecs;
  }

  private open(method: TransportMethod): void {
    this.lastAttempt = this.platform.clock.now();
    this.underWay = true;
    this.status.own = {
      ...this.status.own,
      currentTransportName: method,
      serializationScheme: method.endsWith('protobuf') ? 'protobuf' : 'json',
    };
    this.channel.open(method);
  }

  private wentOnline(): void {
    this.onlineSince = this.platform.clock.now();
    this.untried = [];
    this.underWay = false;
    this.brokenOff = 0;
    this.established = true;
    logger.i(`Online by ${this.status.own.currentTransportName}`)();
    this.report({ online: true, errorMessage: undefined, errorObject: undefined });
  }

  private socketEnded({ errorMessage, error, sessionOver }: TransportEnd, reached: SocketProgress): void {
    this.log?.(`transport ended ${this.status.own.currentTransportName} ${errorMessage ?? ''}`);
    if (sessionOver) this.established = false;
    const answered = reached === 'answered';
    if (answered) {
      const steady = this.platform.clock.now() - this.onlineSince > steadyAfter;
      this.failures = steady ? 0 : Math.min(this.failures, mostFailuresOnline);
    }

    const next = answered ? undefined : this.untried.shift();
    if (next) this.open(next);
    else if (this.established && reached === 'nothing') void this.initialise();
    else this.fail(errorMessage, error);
  }

  /** Says so and tries again later. */
  private fail(errorMessage: string | undefined, errorObject?: unknown): void {
    const { own } = this.status;
    if (this.underWay) this.channel.sendQueue.dropUrgent();
    this.underWay = false;
    // Once for each reason: a server may be out of reach all night.
    if (own.online || errorMessage !== own.errorMessage) {
      logger.w(`Offline: ${errorMessage ?? 'the server has ended the session'}`)();
    }
    this.report({ online: false, errorMessage, errorObject });
    void this.retry.trigger();
  }

  private report(changes: Partial<OwnStatus>): void {
    this.status.report({ ...changes, lastSleepWakeDateTime: this.channel.sleepWatch.lastWake });
  }

  private deliver(message: ReceivedMessage): void {
    if (!this.mfaQueries.take(message)) this.callbacks.onmessage(message);
  }
}
