import { expect, it } from 'vitest';
import { determineLocalizedErrorMessages, type LoginFailures } from './login-errors';

const rules = (passwordRules: object): LoginFailures => ({
  loginsFailed: { success: false, error: 'PASSWORD_RULES', passwordRules },
});

it.each<[string, LoginFailures, string[]]>([
  ['nothing wrong', {}, []],
  [
    'an unknown code',
    { loginsFailed: { success: false, error: 'ODD', failedLogins: 3 } },
    ['invalidLogin 3'],
  ],
  ['no code and no count', { loginsFailed: { success: false } }, ['invalidLogin 1']],
  [
    'no server, said once',
    { connectionFailed: true, loginsFailed: { success: false, error: 'TIMEOUT' } },
    ['connectionFailed'],
  ],
  ['a server that was away', { loginsFailed: { success: false, error: 'TIMEOUT' } }, ['noAnswer']],
  ['plain rules', rules({ minChars: 8 }), ['passwordLength 8']],
  [
    'a server that is too old, however it shows',
    {
      connectionFailed: true,
      loginsFailed: { success: false, error: 'SERVER_ERROR' },
      serverVersionInsufficient: true,
    },
    ['insufficientServerVersion'],
  ],
  [
    'fewer kinds of characters in long ones',
    rules({ minChars: 8, minCharClasses: 3, longMinChars: 16, longMinCharClasses: 1 }),
    ['passwordRulesLongFree 8 3 16'],
  ],
  [
    'fewer in long ones, but still several',
    rules({ minChars: 8, minCharClasses: 3, longMinChars: 16, longMinCharClasses: 2 }),
    ['passwordRulesLong 8 3 16 2'],
  ],
  [
    'no relief in long ones',
    rules({ minChars: 8, minCharClasses: 3, longMinChars: 16, longMinCharClasses: 3 }),
    ['passwordRules 8 3'],
  ],
  ['rules without a length', rules({ minChars: 0 }), ['invalidPasswordReset']],
  [
    'several at once, in their order',
    { invalidCode: true, baseUrlInvalid: true, passwordNotSameError: true, clientVersionInsufficient: true },
    ['baseUrlInvalid', 'insufficientAppVersion', 'passwordNotSameError', 'invalidCode'],
  ],
])('%s', (_, failures, expected) => {
  const messages = determineLocalizedErrorMessages(failures);
  expect(messages.map(({ key, args }) => [key.replace('login.', ''), ...args].join(' '))).toEqual(expected);
});
