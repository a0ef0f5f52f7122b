import { expect, it } from 'vitest';
import { LogHelper } from '#foundation/contract/logging';
import { MfaAuthenticationQueryContent } from '../messages/login-flow';

it('shows a message in the log by its kind alone', () => {
  const content = MfaAuthenticationQueryContent.of({ solution: '123456' });
  expect(LogHelper.logStringify({ sent: [content] })).toBe('{sent: [MfaAuthenticationQueryContent]}');
});
