import { computed, type Signal, signal } from '@angular/core';
import type { ThirdPartyProvider } from '#api/contract/login';
import { MobileNativeHelper } from '#foundation/platform/shell';
import type { ErrorPlace, LoginError } from './login-errors';
import { emptyForm, type LoginFormModel, type MfaMethodEntry, type SelectedTab } from './login-model';

/** What the login's views show and ask for; behind it stands a real login, or a sample for the documentation. */
export abstract class LoginPage {
  readonly selectedTab = signal<SelectedTab>('Login');
  readonly login = signal<LoginFormModel>(emptyForm);
  readonly initPsw = signal({ userNameOrEmail: '', initExecuted: false, initPasswordFailed: false });

  /** The server's address, as typed or known. */
  readonly baseUrl = signal('');
  /** People choose the server themselves, where the page does not come from it. */
  abstract readonly baseUrlRequired: boolean;
  /** The address was accepted, so the credentials are next. */
  readonly validBaseUrl = signal(false);

  readonly processing = signal(false);
  /** The request takes long enough to show that it runs. */
  readonly processingDelayDetected = signal(false);
  abstract readonly connectionFailed: Signal<boolean>;
  abstract readonly errors: Signal<readonly LoginError[]>;

  abstract readonly mfaRequired: Signal<boolean>;
  abstract readonly mfaMethods: Signal<readonly MfaMethodEntry[]>;
  /** A remembered login always trusts its device. */
  abstract readonly alwaysTrusted: Signal<boolean>;

  /** The server is being asked which other ways in it offers. */
  abstract readonly resolvingThirdParty: Signal<boolean>;
  abstract readonly thirdPartyLoginProviders: Signal<readonly ThirdPartyProvider[]>;
  abstract readonly loginWithSmartphoneSupported: Signal<boolean>;
  readonly externalLoginQrCodeData = signal<string | undefined>(undefined);

  abstract readonly havePasswordResetId: boolean;
  abstract readonly guestLoginEnabled: boolean;
  abstract readonly loginAsSupported: boolean;

  /** There is no server to send anything to, and no other one can be given. */
  readonly unreachable = computed(() => this.connectionFailed() && !this.baseUrlRequired);
  readonly host = computed(() => hostOf(this.baseUrl()));
  /** The length of the code, where all methods agree on one. */
  readonly mfaDigitLength = computed(() => {
    const lengths = new Set(this.mfaMethods().map(({ template }) => template.digitLength ?? 0));
    return lengths.size === 1 ? [...lengths][0]! : 0;
  });

  edit(changes: Partial<LoginFormModel>): void {
    this.login.update((login) => ({ ...login, ...changes }));
  }

  errorsAt(place: ErrorPlace | undefined): readonly LoginError[] {
    return this.errors().filter((error) => error.place === place);
  }

  abstract onBaseURLChange(address: string, skipCache?: boolean, force?: boolean): void;
  /** Goes on from the address to the credentials, if it is one. */
  abstract acceptBaseUrl(): void;

  /** Submits the form of the current state. */
  abstract onExecuteLogin(): Promise<void>;
  abstract onExecuteInitPassword(): Promise<void>;
  abstract loginWithThirdParty(provider: ThirdPartyProvider): Promise<void>;
  abstract loginWithExternalDevice(): Promise<void>;
  abstract loginGuest(): void;
  /** Gives up what another window or device was to do. */
  abstract abort(): void;
  /** Has a code sent. */
  abstract triggerSend(method: MfaMethodEntry): Promise<void>;
}

/** An address as it was typed: the iOS shell reaches servers by schemes that only it knows. */
export function displayUrl(url: string, inIosShell = MobileNativeHelper.nativeIos): string {
  const { customScheme, customSchemes } = MobileNativeHelper;
  const scheme = [customSchemes, customScheme].find((own) => inIosShell && url.startsWith(`${own}://`));
  return scheme ? url.slice(`${scheme}://`.length).replace(/\/$/, '') : url;
}

/** An address as people say it. */
function hostOf(baseUrl: string): string {
  return URL.canParse(baseUrl) ? new URL(baseUrl).host : baseUrl;
}
