import type { MfaAuthMethod } from '#api/contract/connection';

/** What the page shows; a wide and a narrow window arrange the same states differently. */
export type SelectedTab =
  'Guest' | 'Login' | 'Mfa' | 'WaitForExternalLogin' | 'ShowLoginQR' | 'PasswordReset' | 'InitPassword';

/** What the user types. */
export interface LoginFormModel {
  readonly userName: string;
  /** Also the new one, when it is being reset. */
  readonly password: string;
  readonly passwordAgain: string;
  /** Whom to log in as, with the password of `userName`. */
  readonly loginAsUserName: string;
  readonly rememberMe: boolean;
  readonly trustDevice: boolean;
  readonly resetOtherDevices: boolean;
  readonly mfaCode: string;
}

export const emptyForm: LoginFormModel = {
  userName: '',
  password: '',
  passwordAgain: '',
  loginAsUserName: '',
  rememberMe: false,
  trustDevice: false,
  resetOtherDevices: true,
  mfaCode: '',
};

/** A way to prove the second factor, and the code that was last sent by it. */
export interface MfaMethodEntry {
  readonly template: MfaAuthMethod;
  readonly sentAt?: string;
  readonly sentIp?: string;
  readonly sentUserAgent?: string;
  /** The key of a text: why no code is on its way since the user last asked for one. */
  readonly problem?: string;
}

/** What an application-wide notification looks like on this page. */
export interface LoginNotificationItem {
  readonly id: string;
  readonly notificationType: string;
  readonly message: string;
  readonly subMessages: readonly string[];
  readonly createdMs: number;
  readonly iconCssClass?: string;
  readonly showLoadingIndicator: boolean;
  readonly buttons: readonly {
    readonly text: string;
    readonly styleClass?: string;
    readonly action: (index: number) => void;
  }[];
}
