import type { LoginOutcome } from '#api/contract/login';

/** The field at which a failure is shown; without one it stands above the button. */
export type ErrorPlace = 'baseUrl' | 'password' | 'passwordAgain' | 'mfaCode';

/** What went wrong with a login, as the server or the connection says; anything else counts as a wrong password. */
type LoginErrorCode =
  | 'SERVER_ERROR'
  | 'TIMEOUT'
  | 'PASSWORD_RULES'
  | 'INVALID_PASSWORD_RESET'
  | 'BLOCKED'
  | 'SMARTPHONE_ACCESS_DENIED'
  | 'INVALID_LOGIN';

/** A failure in the user's words: a translation key and what to fill in. */
export interface LoginError {
  readonly key: string;
  readonly args: readonly unknown[];
  readonly place?: ErrorPlace;
}

export interface LoginFailures {
  readonly connectionFailed?: boolean;
  readonly baseUrlInvalid?: boolean;
  readonly loginsFailed?: LoginOutcome;
  readonly clientVersionInsufficient?: boolean;
  readonly serverVersionInsufficient?: boolean;
  readonly passwordNotSameError?: boolean;
  readonly invalidCode?: boolean;
}

const error = (key: string, place?: ErrorPlace, ...args: readonly unknown[]): LoginError => ({
  key: `login.${key}`,
  args,
  place,
});

/** Every present failure, always in the same order. */
export function determineLocalizedErrorMessages(failures: LoginFailures): LoginError[] {
  const { connectionFailed, loginsFailed, serverVersionInsufficient } = failures;
  // A server that is too old does answer, only not in a way that helps; and a missing connection is said once.
  const isSaid = ({ key }: LoginError) =>
    (serverVersionInsufficient && key === 'login.connectionFailed') ||
    ((serverVersionInsufficient || connectionFailed) && key === 'login.noAnswer');
  return [
    connectionFailed && error('connectionFailed'),
    failures.baseUrlInvalid && error('baseUrlInvalid', 'baseUrl'),
    loginsFailed && failedLogin(loginsFailed),
    failures.clientVersionInsufficient && error('insufficientAppVersion'),
    serverVersionInsufficient && error('insufficientServerVersion'),
    failures.passwordNotSameError && error('passwordNotSameError', 'passwordAgain'),
    failures.invalidCode && error('invalidCode', 'mfaCode'),
  ]
    .filter((message) => !!message)
    .filter((message) => !isSaid(message));
}

function failedLogin({ error: code, passwordRules, failedLogins }: LoginOutcome): LoginError {
  switch (code as LoginErrorCode | undefined) {
    case 'SERVER_ERROR':
    case 'TIMEOUT':
      return error('noAnswer');
    case 'SMARTPHONE_ACCESS_DENIED':
      return error('smartphoneAccessDenied');
    case 'INVALID_PASSWORD_RESET':
      return error('invalidPasswordReset', 'password');
    case 'BLOCKED':
      return error('blocked', 'password');
    case 'PASSWORD_RULES':
      return passwordRule(passwordRules);
    default:
      return error('invalidLogin', 'password', failedLogins ?? 1);
  }
}

/**
 * Long passwords may be allowed fewer kinds of characters; only then both rules are worth saying. Any password has one
 * kind, so that is no condition.
 */
function passwordRule(rules: LoginOutcome['passwordRules'] = {}): LoginError {
  const { minChars = 0, minCharClasses = 1, longMinChars = 0, longMinCharClasses = 0 } = rules;
  if (minChars <= 0) return error('invalidPasswordReset', 'password');
  if (minCharClasses <= 1) return error('passwordLength', 'password', minChars);
  if (longMinChars > 0 && longMinCharClasses > 0 && longMinCharClasses !== minCharClasses) {
    const rules = [minChars, minCharClasses, longMinChars];
    return longMinCharClasses === 1
      ? error('passwordRulesLongFree', 'password', ...rules)
      : error('passwordRulesLong', 'password', ...rules, longMinCharClasses);
  }
  return error('passwordRules', 'password', minChars, minCharClasses);
}
