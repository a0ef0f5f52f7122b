import { computed, DestroyRef, Injectable, inject, signal } from '@angular/core';
import { ApiClientService, type LoginStatus } from '#api/contract/api-client';
import {
  type LoginOutcome,
  LoginService,
  ThirdPartyLoginService,
  type ThirdPartyProvider,
} from '#api/contract/login';
import { isServerTooOld } from '#api/transport/session';
import { environment } from '#foundation/contract/client';
import { getLogger } from '#foundation/contract/logging';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { requestInitialPassword } from './initial-password';
import { determineLocalizedErrorMessages } from './login-errors';
import { emptyForm, type MfaMethodEntry } from './login-model';
import { LoginPage } from './login-page';
import { SecondFactor } from './mfa/second-factor';
import { forgetLoginLink, loginSurroundings } from './surroundings';
import { ProviderLookup } from './third-party/provider-lookup';

const progressAfterMsecs = 500;
const backToLoginAfterMsecs = 30_000;
/** So long the server may take to log in after the right code; then the page becomes usable again. */
const afterMfaMsecs = 15_000;

const log = getLogger('LoginStore');

/** The real login. Every attempt ends with a new login status or with a failure that the page shows. */
@Injectable()
export class LoginStore extends LoginPage {
  private readonly loginService = inject(LoginService);
  private readonly api = inject(ApiClientService);
  private readonly surroundings = inject(loginSurroundings);
  private readonly connectionStatus = dataEventToSignal(this.api.onConnectionStatus);
  private readonly secondFactor = inject(SecondFactor);
  private readonly lookup = new ProviderLookup(inject(ThirdPartyLoginService, { optional: true }));

  /** Also where a damaged link left the page without a server. */
  readonly baseUrlRequired = this.surroundings.installed || !this.loginService.baseUrl;
  readonly havePasswordResetId = !!this.surroundings.resetId;
  readonly guestLoginEnabled = !!this.surroundings.guest;
  readonly loginAsSupported = this.surroundings.loginAs;

  readonly connectionFailed = computed(() => {
    const status = this.connectionStatus();
    return !!status?.errorMessage && !status.online && !status.suspended;
  });
  readonly mfaRequired = computed(() => !!this.connectionStatus()?.mfaRequired);
  readonly alwaysTrusted = computed(() => !!this.connectionStatus()?.rememberMe);
  readonly mfaMethods = this.secondFactor.methods;

  readonly resolvingThirdParty = this.lookup.resolvingThirdParty;
  readonly thirdPartyLoginProviders = computed(() => this.lookup.found()?.providers ?? []);
  readonly loginWithSmartphoneSupported = computed(() => !!this.lookup.found()?.supportsSmartphoneLogin);

  private readonly baseUrlInvalid = signal(false);
  private readonly passwordNotSame = signal(false);
  private readonly invalidCode = signal(false);
  private readonly loginsFailed = signal<LoginOutcome | undefined>(undefined);

  readonly errors = computed(() =>
    determineLocalizedErrorMessages({
      connectionFailed: this.connectionFailed(),
      baseUrlInvalid: this.baseUrlInvalid(),
      loginsFailed: this.loginsFailed(),
      clientVersionInsufficient: this.connectionStatus()?.clientDeprecated,
      serverVersionInsufficient: isServerTooOld(this.connectionStatus() ?? {}, environment),
      passwordNotSameError: this.passwordNotSame(),
      invalidCode: this.invalidCode(),
    }),
  );

  /** Late answers belong to an older attempt. */
  private attempt = 0;
  /** The code was right: only `Authenticated` counts now, nothing may bring the form back for a moment. */
  private mfaCompleted = false;
  private progressTimer?: ReturnType<typeof setTimeout>;
  private backTimer?: ReturnType<typeof setTimeout>;
  private afterMfaTimer?: ReturnType<typeof setTimeout>;

  constructor() {
    super();
    this.login.set({ ...emptyForm, rememberMe: this.surroundings.installed });
    if (this.havePasswordResetId) this.selectedTab.set('PasswordReset');
    else if (this.guestLoginEnabled) this.selectedTab.set('Guest');

    const removers = [
      this.loginService.onLoggedInChanged.on((status) => this.onLoggedInChanged(status)),
      this.loginService.onConnectionFailed.on(() => this.giveUpAfterMfa()),
      this.api.onConnectionStatus.on(() => this.leaveSecondFactor()),
    ];
    inject(DestroyRef).onDestroy(() => {
      for (const remove of removers) remove();
      for (const timer of [this.progressTimer, this.backTimer, this.afterMfaTimer]) clearTimeout(timer);
      this.attempt++;
      this.lookup.stop();
    });
  }

  onBaseURLChange(address: string, skipCache = false, force = false): void {
    this.baseUrl.set(address);
    this.baseUrlInvalid.set(false);
    this.lookup.start(this.loginService.getValidUrl(address), skipCache, force);
  }

  acceptBaseUrl(): void {
    const url = this.loginService.getValidUrl(this.baseUrl());
    this.validBaseUrl.set(!!url);
    this.baseUrlInvalid.set(!url);
    // The answer tells whether the server is there, before anybody types a password.
    if (url) this.loginService.connectWithBaseUrl(url);
  }

  async onExecuteLogin(): Promise<void> {
    if (!this.baseUrl().trim()) {
      log.e('No base url given')();
      return;
    }
    const { userName, password, passwordAgain, loginAsUserName, rememberMe, resetOtherDevices } =
      this.login();
    const { resetId } = this.surroundings;
    const baseUrl = this.baseUrlRequired ? this.baseUrl().trim().toLowerCase() : undefined;

    if (this.selectedTab() === 'Mfa') return this.submitCode();
    if (this.selectedTab() === 'PasswordReset' && resetId) {
      this.passwordNotSame.set(password !== passwordAgain);
      if (this.passwordNotSame()) return;
      const options = { rememberMe, resetOtherDevices, baseUrl };
      return this.try(() => this.loginService.passwordReset(resetId, password, options));
    }
    if (!userName || !password) return;
    const actAs = this.loginAsSupported && loginAsUserName;
    if (actAs && actAs.toLowerCase() !== userName.toLowerCase()) {
      return this.try(() => this.loginService.loginDelegated(userName, password, actAs, baseUrl));
    }
    return this.try(() => this.loginService.login(userName, password, rememberMe, baseUrl));
  }

  async onExecuteInitPassword(): Promise<void> {
    const { userNameOrEmail } = this.initPsw();
    const baseUrl = this.loginService.getValidUrl(this.baseUrl());
    this.baseUrlInvalid.set(!baseUrl);
    if (!baseUrl) return;
    this.startProcessing();
    const initExecuted = await requestInitialPassword(baseUrl, userNameOrEmail);
    this.initPsw.set({ userNameOrEmail, initExecuted, initPasswordFailed: !initExecuted });
    this.endProcessing();
    clearTimeout(this.backTimer);
    if (initExecuted) this.backTimer = setTimeout(() => this.leaveInitPassword(), backToLoginAfterMsecs);
  }

  /** Whoever has gone on by then may be typing a code, or another address. */
  private leaveInitPassword(): void {
    const isAnswered = this.selectedTab() === 'InitPassword' && this.initPsw().initExecuted;
    if (isAnswered) this.selectedTab.set('Login');
  }

  async loginWithThirdParty(chosen: ThirdPartyProvider): Promise<void> {
    const domain = this.lookup.found()?.domain ?? this.baseUrl();
    const { installed, inTeams } = this.surroundings;
    const provider = inTeams ? { ...chosen, openInNativeBrowser: true } : chosen;
    const elsewhere = provider.openInNativeBrowser && (installed || inTeams);
    if (elsewhere) this.selectedTab.set('WaitForExternalLogin');
    await this.try(() => this.loginService.loginWithThirdParty(domain, provider, this.login().rememberMe));
  }

  async loginWithExternalDevice(): Promise<void> {
    const showCode = (text: string) => {
      this.externalLoginQrCodeData.set(text);
      this.selectedTab.set('ShowLoginQR');
    };
    await this.try(() =>
      this.loginService.loginWithOtherDevice(this.baseUrl(), this.login().rememberMe, showCode),
    );
    this.externalLoginQrCodeData.set(undefined);
  }

  loginGuest(): void {
    const { guest } = this.surroundings;
    if (!guest) return;
    this.startProcessing();
    this.loginService.loginGuest(this.baseUrl(), guest.data, guest.signature);
  }

  abort(): void {
    this.attempt++;
    this.loginService.abortLogin();
    this.endProcessing();
    this.selectedTab.set('Login');
  }

  triggerSend(method: MfaMethodEntry): Promise<void> {
    return this.secondFactor.triggerSend(method);
  }

  private async try(login: () => Promise<LoginOutcome>): Promise<void> {
    const attempt = ++this.attempt;
    this.loginsFailed.set(undefined);
    this.startProcessing();
    const outcome = await login().catch((error: unknown): LoginOutcome => {
      log.reason('The login', error)();
      return { success: false, error: 'SERVER_ERROR' };
    });
    // An older attempt has nothing to say any more.
    if (attempt !== this.attempt) return;
    if (outcome.success) {
      forgetLoginLink();
      // Usually the new login status ends this; it stays the same when somebody else owes the second factor now.
      if (outcome.mfaRequired) this.onLoggedInChanged('MfaRequired');
      return;
    }
    this.endProcessing();
    if (this.waitsForOthers()) this.selectedTab.set('Login');
    if (outcome.error === 'INVALID_BASE_URL') {
      this.baseUrlInvalid.set(true);
      this.validBaseUrl.set(false);
    } else if (outcome.error !== 'ABORTED' && outcome.error !== 'ALREADY_LOGGED_IN') {
      this.loginsFailed.set(outcome);
    }
  }

  private waitsForOthers(): boolean {
    return this.selectedTab() === 'WaitForExternalLogin' || this.selectedTab() === 'ShowLoginQR';
  }

  private async submitCode(): Promise<void> {
    const { mfaCode, trustDevice } = this.login();
    this.invalidCode.set(false);
    this.startProcessing();
    const result = await this.secondFactor.submit(mfaCode, trustDevice || this.alwaysTrusted());
    this.edit({ password: '', passwordAgain: '', mfaCode: '' });
    this.invalidCode.set(result === 'invalid');
    if (result === 'complete') {
      this.mfaCompleted = true;
      this.afterMfaTimer = setTimeout(() => this.giveUpAfterMfa(), afterMfaMsecs);
    } else {
      this.endProcessing();
    }
  }

  /** A connection lost between the right code and the login must not leave the page disabled. */
  private giveUpAfterMfa(): void {
    this.mfaCompleted = false;
    this.endProcessing();
  }

  private onLoggedInChanged(status: LoginStatus): void {
    log.i(`Login-status: ${status}`)();
    if (!this.baseUrl()) this.showKnownServer();
    this.edit({ password: '', passwordAgain: '' });
    if (status === 'Authenticated' || status === 'MfaRequired') this.loginsFailed.set(undefined);
    if (this.mfaCompleted && status !== 'Authenticated') return;
    this.mfaCompleted = false;
    this.endProcessing();
    if (status === 'MfaRequired') this.selectedTab.set('Mfa');
    else this.leaveSecondFactor();
  }

  /** Not for a new session that waits for the same code. */
  private leaveSecondFactor(): void {
    const isOwed = this.mfaRequired() || this.mfaCompleted;
    if (!isOwed && this.selectedTab() === 'Mfa') this.selectedTab.set('Login');
  }

  private showKnownServer(): void {
    const { baseUrl } = this.loginService;
    if (!baseUrl) return;
    this.baseUrl.set(baseUrl);
    this.validBaseUrl.set(true);
    this.lookup.start(baseUrl, false, false, 0);
  }

  private startProcessing(): void {
    this.processing.set(true);
    clearTimeout(this.progressTimer);
    this.progressTimer = setTimeout(() => this.processingDelayDetected.set(true), progressAfterMsecs);
  }

  private endProcessing(): void {
    if (this.mfaCompleted) return;
    clearTimeout(this.progressTimer);
    this.processing.set(false);
    this.processingDelayDetected.set(false);
  }
}
