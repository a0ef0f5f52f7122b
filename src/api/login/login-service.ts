import { defaultIfEmpty, from, type ObservableInput, takeUntil } from 'rxjs';
import { firstValueFrom } from '#foundation/async/first-value';
import type { IDataEvent, IEvent, Remover } from '#foundation/contract/events';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { StorageProperty, StorageService } from '#foundation/contract/storage';
import { publish } from '../client/publish';
import type { ApiClientService, ApiConnectionStatus, LoginStatus } from '../contract/api-client';
import type {
  ApiConnectionFactory,
  ConnectionSettings,
  Credentials,
  LoggedInUser,
} from '../contract/connection';
import {
  type ClearLocalStorageMode,
  type LoginOutcome,
  LoginService,
  type LogoutRecord,
  type PasswordResetOptions,
  type ThirdPartyLoginResult,
  type ThirdPartyLoginService,
  type ThirdPartyProvider,
} from '../contract/login';
import { userOf } from './logged-in-user';
import { askOtherDevice } from './other-device';
import { getValidUrl, type NativeInfo } from './server-address';

export interface LoginServiceOptions {
  /** What every connection of this window starts from. */
  readonly settings: ConnectionSettings;
  readonly native?: NativeInfo;

  readonly storage: StorageService;
  /** Where the server's address is kept. One that stands in the page's own address is only read. */
  readonly baseUrlProperty: StorageProperty;
  readonly defaultBaseUrl?: string;
  /** Those that the user has agreed to; absent where people choose the server themselves. */
  readonly knownServers?: KnownServers;

  readonly thirdParty?: ThirdPartyLoginService;
  /** Makes connections that no other window shares. */
  readonly ownConnection: ApiConnectionFactory;
  /** The scheme of links that open the application on another device. */
  readonly appUrlScheme?: string;
}

export interface KnownServers {
  has(url: string): boolean;
  add(url: string): void;
}

/** An attempt that waits for the server: goes on without an outcome, ends with one. */
type PendingLogin = (outcome?: LoginOutcome) => void;

type LogoutManner = Pick<LogoutRecord, 'removeDevice' | 'clearLocalStorage' | 'lost'>;

/** For a logout that happened elsewhere. */
const leftAlone: LogoutManner = { removeDevice: false, clearLocalStorage: 'UnencryptedCache' };

const log = getLogger('LoginService');

const refused = (error: string): LoginOutcome => ({ success: false, error });

export class LoginServiceImpl extends LoginService {
  private readonly loginStatus = new DataEventDispatcher<LoginStatus>();
  private readonly userChanged = new DataEventDispatcher<LoggedInUser | undefined>();
  private readonly connectionFailed = new EventDispatcher();
  private readonly connectionReEstablished = new EventDispatcher();
  private readonly beforeLogout = new EventDispatcher<LogoutRecord>();
  private readonly loggedOut = new EventDispatcher<LogoutRecord>();

  readonly unknownServer = new DataEventDispatcher<string | undefined>();
  readonly onLoggedInChanged: IDataEvent<LoginStatus> = this.loginStatus.expose();
  readonly user: IDataEvent<LoggedInUser | undefined> = this.userChanged.expose();
  readonly onConnectionFailed: IEvent = this.connectionFailed.expose();
  readonly onConnectionReEstablished: IEvent = this.connectionReEstablished.expose();
  readonly onBeforeLogout: IEvent<LogoutRecord> = this.beforeLogout.expose();
  readonly onLogout: IEvent<LogoutRecord> = this.loggedOut.expose();

  private address: string | undefined;
  private waitingForAddress = false;
  private openedUrl: string | undefined;
  private expectedUserName: string | undefined;

  private loginRequired = false;
  private wasAuthenticated = false;
  private failed = false;
  /** The session that was logged out; it may still report its user for a moment. */
  private leftSession: string | undefined;

  private pending: PendingLogin | undefined;
  private readonly aborted = new EventDispatcher();
  /** User and server of the last login. */
  private lastAttempt = '';
  private failedLogins = 0;

  private readonly removers: readonly Remover[];

  constructor(
    private readonly api: ApiClientService,
    private readonly options: LoginServiceOptions,
  ) {
    super();
    const { storage, baseUrlProperty } = options;
    this.address = options.defaultBaseUrl;
    storage.addStorageProperty(baseUrlProperty);
    this.removers = [
      storage.registerUpdate(baseUrlProperty.name, (_, address) => this.addressLoaded(address)),
      api.onLoginRequired.on((userName) => this.serverAsksForLogin(userName)),
      api.onLoginChanged.on((status) => this.changeStatus(status)),
      api.onConnectionStatus.on((status) => this.connectionChanged(status)),
      api.onLogoutDone.on(() => this.wasAuthenticated && this.leave(leftAlone)),
    ];
  }

  get loggedIn(): boolean {
    return this.loginStatus.value === 'Authenticated';
  }

  get baseUrl(): string | undefined {
    const url = this.givenUrl;
    return url && this.isKnown(url) ? url : undefined;
  }

  acceptServer(): void {
    const url = this.givenUrl;
    if (url) this.options.knownServers?.add(url);
    this.connect();
  }

  getValidUrl(text: string): string | undefined {
    return getValidUrl(text, this.options.native);
  }

  connect(): void {
    if (this.online) return;
    this.waitingForAddress = !this.address;
    const url = this.baseUrl;
    this.unknownServer.triggerIfChanged(url ? undefined : this.givenUrl);
    if (url) {
      this.open(url);
    } else {
      log.i(`Not connecting, because the address is ${this.address ? 'not accepted' : 'unknown'}`)();
      this.changeStatus('NotLoggedIn');
    }
  }

  connectWithBaseUrl(baseUrl: string): void {
    const url = this.getValidUrl(baseUrl);
    // Without a login, a session at another server is worth nothing.
    const settled = this.loggedIn || (this.online && !!url && this.isConnectedTo(url));
    if (url && !settled) this.open(url);
  }

  login(userName: string, password: string, rememberMe: boolean, baseUrl?: string): Promise<LoginOutcome> {
    return this.performLogin({ username: userName, password, rememberMe }, baseUrl);
  }

  loginDelegated(userName: string, password: string, actAs: string, baseUrl?: string): Promise<LoginOutcome> {
    const credentials = { username: actAs, originalUsername: userName, password, rememberMe: false };
    return this.performLogin(credentials, baseUrl);
  }

  passwordReset(
    resetId: string,
    newPassword: string,
    { rememberMe, resetOtherDevices, baseUrl }: PasswordResetOptions,
  ): Promise<LoginOutcome> {
    const credentials = { passwordResetId: resetId, password: newPassword, rememberMe, resetOtherDevices };
    return this.performLogin(credentials, baseUrl);
  }

  async loginWithThirdParty(
    domain: string,
    provider: ThirdPartyProvider,
    rememberMe: boolean,
  ): Promise<LoginOutcome> {
    if (this.loggedIn) return refused('ALREADY_LOGGED_IN');
    const { thirdParty } = this.options;
    const url = this.getValidUrl(domain);
    if (!thirdParty || !url) return refused(url ? 'MISSING_OPTIONS' : 'INVALID_BASE_URL');

    this.abortLogin();
    const result = await this.untilAborted(
      thirdParty.login(url, this.settingsFor(url), provider, rememberMe),
    );
    if (result.credentials) return this.performLogin({ rememberMe, ...result.credentials }, url);
    // Without an error the user just closed the provider's page.
    if (!result.success) return result.error ? this.countFailure(result) : refused('ABORTED');
    this.storeAddress(url);
    this.connectWithBaseUrl(url);
    // In the desktop application the connection is open already, and hasn't heard of this login.
    void this.api.forceRecheck();
    return result;
  }

  async loginWithOtherDevice(
    baseUrl: string,
    rememberMe: boolean,
    showCode: (text: string) => void,
  ): Promise<LoginOutcome> {
    if (this.loggedIn) return refused('ALREADY_LOGGED_IN');
    const url = this.getValidUrl(baseUrl);
    if (!url) return refused('INVALID_BASE_URL');

    this.abortLogin();
    const showLogin = (loginUuid: string) => showCode(this.linkFor(url, loginUuid));
    const { ownConnection } = this.options;
    const result = await this.untilAborted(
      askOtherDevice(ownConnection, this.settingsFor(url), rememberMe, showLogin),
    );
    return result.credentials ? this.performLogin({ ...result.credentials, rememberMe }, url) : result;
  }

  abortLogin(): void {
    this.continuePending(refused('ABORTED'));
    this.aborted.trigger();
  }

  loginGuest(baseUrl: string, guestData: string, guestDataSig: string): void {
    if (this.loggedIn) return;
    this.open(baseUrl, { allowAnonymous: true, guestData, guestDataSig });
  }

  logout(removeDevice: boolean, clearLocalStorage: ClearLocalStorageMode): void {
    this.leave({ removeDevice, clearLocalStorage }, () => this.api.logout(removeDevice));
  }

  destroy(): void {
    for (const remove of this.removers) remove();
    this.abortLogin();
    if (this.online) void this.api.disconnect();
  }

  /** Forgets the user; `tellServer` is left out when another window has done that. */
  private leave(how: LogoutManner, tellServer = () => {}): void {
    const { userName, originalUserName } = this.user.value ?? {};
    const record: LogoutRecord = { baseUrl: this.baseUrl, userName, originalUserName, ...how };
    this.wasAuthenticated = false;
    this.expectedUserName = undefined;
    this.leftSession = this.api.onConnectionStatus.value?.uuid;

    publish(log, this.beforeLogout, record);
    tellServer();
    this.userChanged.triggerIfChanged(undefined);
    publish(log, this.loggedOut, record);
  }

  private get online(): boolean {
    return !!this.api.onConnectionStatus.value?.online;
  }

  /** Asks the connection itself, which another window may have led elsewhere. */
  private isConnectedTo(url: string): boolean {
    return !!this.api.baseUrl?.startsWith(url);
  }

  private addressLoaded(address: string): void {
    if (!address || this.online) return;
    this.address = address;
    if (this.waitingForAddress) this.connect();
  }

  private get givenUrl(): string | undefined {
    return this.address && this.getValidUrl(this.address);
  }

  private isKnown(url: string): boolean {
    const { knownServers, defaultBaseUrl = '' } = this.options;
    if (!knownServers || url === this.openedUrl || url === this.getValidUrl(defaultBaseUrl)) return true;
    return knownServers.has(url);
  }

  private linkFor(url: string, loginUuid: string): string {
    const { appUrlScheme } = this.options;
    const link = appUrlScheme ? url.replace(/^[^:]+/, appUrlScheme) : url;
    return `${link}?loginUuid=${encodeURIComponent(loginUuid)}`;
  }

  private storeAddress(url: string): void {
    const { storage, baseUrlProperty } = this.options;
    if (baseUrlProperty.storageType === 'Local') storage.setProperty(baseUrlProperty.name, url);
  }

  private open(url: string, guest?: Partial<ConnectionSettings>): void {
    this.waitingForAddress = false;
    if (url !== this.address) this.expectedUserName = undefined;
    this.address = url;
    this.openedUrl = url;
    log.i(`Connecting to ${url}`)();
    this.api.connect({ ...this.settingsFor(url), ...guest });
  }

  private settingsFor(url: string): ConnectionSettings {
    return {
      ...this.options.settings,
      baseUrl: url,
      enforceUserName: this.expectedUserName,
      allowAnonymous: false,
    };
  }

  /** Sends the credentials once the server at the wanted address asks for them, never to another one. */
  private async performLogin(credentials: Credentials, baseUrl?: string): Promise<LoginOutcome> {
    if (this.loggedIn) return refused('ALREADY_LOGGED_IN');
    const url = baseUrl?.trim() ? this.getValidUrl(baseUrl) : this.baseUrl;
    if (!url) return refused('INVALID_BASE_URL');

    this.abortLogin();
    const attempt = `${credentials.username} ${url}`;
    if (attempt !== this.lastAttempt) this.failedLogins = 0;
    this.lastAttempt = attempt;

    // Who still owes a second factor may also log in as somebody else.
    const asked = this.loginRequired || this.loginStatus.value === 'MfaRequired';
    if (!asked || !this.isConnectedTo(url)) {
      const unasked = await this.untilAsked(() => this.open(url));
      if (unasked) return unasked;
    }
    if (!this.isConnectedTo(url)) return refused('SERVER_ERROR');
    const result = await this.api.login(credentials);
    if (!result.success) return this.countFailure(result);
    this.storeAddress(url);
    return result;
  }

  /** Waits for the server's request for a login; gives an answer when it doesn't come to that. */
  private untilAsked(connect: () => void): Promise<LoginOutcome | undefined> {
    return new Promise((resolve) => {
      this.pending = resolve;
      connect();
    });
  }

  /** For what others do; ends early when the user gives up or tries something else. */
  private untilAborted(result: ObservableInput<ThirdPartyLoginResult>): Promise<ThirdPartyLoginResult> {
    const aborted = this.aborted.observe();
    return firstValueFrom(from(result).pipe(takeUntil(aborted), defaultIfEmpty(refused('ABORTED'))));
  }

  private continuePending(outcome?: LoginOutcome): boolean {
    const { pending } = this;
    this.pending = undefined;
    pending?.(outcome);
    return !!pending;
  }

  private countFailure(result: LoginOutcome): LoginOutcome {
    this.failedLogins++;
    return { ...result, failedLogins: this.failedLogins };
  }

  private serverAsksForLogin(userName: string | undefined): void {
    if (userName) this.expectedUserName = userName;
    this.loginRequired = true;
    this.connectionWorks();
    if (this.continuePending()) return;
    if (this.wasAuthenticated) {
      log.w('The login was lost')();
      this.leave({ ...leftAlone, lost: true }, () => this.api.logout(false));
    } else {
      this.changeStatus('NotLoggedIn');
    }
  }

  private changeStatus(status: LoginStatus): void {
    if (status === this.loginStatus.value) return;
    this.loginRequired = status === 'NotLoggedIn';
    this.failedLogins = 0;
    if (status === 'Authenticated') this.wasAuthenticated = true;
    // The new server already knows the user, so nothing is left to send.
    if (status === 'Authenticated' || status === 'MfaRequired') {
      this.continuePending({ success: true, mfaRequired: status === 'MfaRequired' });
    }
    publish(log, this.loginStatus, status);
  }

  private connectionChanged(status: ApiConnectionStatus): void {
    // In another window, or another page of this browser; one that slept meanwhile only meets the next user.
    const isSomebodyElse = status.loggedIn && this.isSomebodyElse(status);
    if (this.wasAuthenticated && (status.logoutPending || isSomebodyElse)) this.leave(leftAlone);
    if (isSomebodyElse) this.leftSession = undefined;
    if (status.loggedIn && status.uuid !== this.leftSession) {
      this.userChanged.triggerIfChanged(userOf(status));
    }
    if (status.online) {
      this.connectionWorks();
    } else if (status.errorMessage && !status.suspended) {
      this.continuePending(refused('SERVER_ERROR'));
      if (this.failed) return;
      this.failed = true;
      publish(log, this.connectionFailed, undefined);
    }
  }

  private isSomebodyElse({ userId, originalUserName }: LoggedInUser): boolean {
    const user = this.user.value;
    return !!user && (user.userId !== userId || user.originalUserName !== originalUserName);
  }

  private connectionWorks(): void {
    if (!this.failed) return;
    this.failed = false;
    publish(log, this.connectionReEstablished, undefined);
  }
}
