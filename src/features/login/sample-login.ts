import { Injectable, inject, signal } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { TranslateService } from '#foundation/contract/texts';
import type { LoginError } from './login-errors';
import type { MfaMethodEntry } from './login-model';
import { LoginPage } from './login-page';

const nothing = async () => {};

/** A login that only looks like one: its buttons do nothing, its links change the picture. */
@Injectable()
export class SampleLogin extends LoginPage {
  private readonly texts = inject(TranslateService);

  readonly baseUrlRequired = true;
  readonly havePasswordResetId = false;
  readonly guestLoginEnabled = false;
  readonly loginAsSupported = false;

  readonly connectionFailed = signal(false);
  readonly errors = signal<readonly LoginError[]>([]);
  readonly mfaRequired = signal(false);
  readonly mfaMethods = signal<readonly MfaMethodEntry[]>([]);
  readonly alwaysTrusted = signal(false);
  readonly resolvingThirdParty = signal(false);
  readonly thirdPartyLoginProviders = signal([]);
  readonly loginWithSmartphoneSupported = signal(false);

  constructor() {
    super();
    this.baseUrl.set(inject(LoginService).baseUrl ?? '');
  }

  showSecondFactor(shown: boolean): void {
    this.selectedTab.set(shown ? 'Mfa' : 'Login');
    this.mfaMethods.set(shown ? this.sampleMethods() : []);
  }

  onBaseURLChange(address: string): void {
    this.baseUrl.set(address);
  }

  acceptBaseUrl(): void {
    this.validBaseUrl.set(true);
  }

  readonly onExecuteLogin = nothing;
  readonly onExecuteInitPassword = nothing;
  readonly loginWithThirdParty = nothing;
  readonly loginWithExternalDevice = nothing;
  readonly triggerSend = nothing;
  readonly loginGuest = nothing;
  readonly abort = nothing;

  private sampleMethods(): readonly MfaMethodEntry[] {
    const format = new Intl.DateTimeFormat(this.texts.getUsedLocale(), {
      dateStyle: 'short',
      timeStyle: 'short',
    });
    const sent = { sentAt: format.format(new Date()), sentIp: '127.0.0.1', sentUserAgent: '' };
    const digitLength = 6;
    return [
      {
        ...sent,
        template: {
          id: '0',
          type: 'SendCode',
          displayType: 'EMAIL',
          info: 'a***@firma.example',
          digitLength,
        },
      },
      { ...sent, template: { id: '1', type: 'Otp', displayType: 'TOTP', info: 'MFA', digitLength } },
    ];
  }
}
