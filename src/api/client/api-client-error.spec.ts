import { expect, test, vi } from 'vitest';
import { errorFromJson, errorToJson } from '#foundation/contract/errors';
import type { Logger } from '#foundation/contract/logging';
import { ErrorMessage, QueryBuilder, QueryContent, Response } from '../contract/envelope';
import { MfaAuthenticationQueryContent } from '../messages/login-flow';
import { ApiClientError, apiClientErrorKey } from './api-client-error';
import { ApiLogHelper, describeApiMessage } from './describe-message';

const request = { requestInfo: '/chat/send' };
const full = new ApiClientError('ErrorResponse', {
  ...request,
  errorMessage: ErrorMessage.of({ msg: 'Send queue size exceeded' }),
});
const code = ErrorMessage.of({ error: 'BLOCKED' });

test.each<[string, ApiClientError, string, ReturnType<typeof apiClientErrorKey>]>([
  [
    'a message',
    full,
    'ErrorResponse - /chat/send ErrorMessage: Send queue size exceeded',
    ['generic.error.errorResponse.msg', ['Send queue size exceeded']],
  ],
  [
    'a code among what came',
    new ApiClientError('ApiError', { messages: [QueryContent.of({}), code] }),
    'ApiError ErrorMessage - BLOCKED',
    ['generic.error.apiError.error', ['BLOCKED']],
  ],
  [
    'a text as content',
    new ApiClientError('ErrorStatus', { ...request, messages: [Response.of({ content: 'No sipphones' })] }),
    'ErrorStatus - /chat/send String Error No sipphones',
    ['generic.error.errorStatus'],
  ],
  [
    'nothing but its place',
    new ApiClientError('Timeout', { ...request, requestInfoStack: 'at home' }),
    'Timeout - /chat/send\nat home',
    ['generic.error.timeout'],
  ],
])('an error with %s has a text for the log and one for the user', (_, error, text, key) => {
  expect(`${error}`).toBe(text);
  expect(apiClientErrorKey(error)).toEqual(key);
});

test('errors are themselves again behind a port, without what only concerned the asking window', () => {
  const error = new ApiClientError('ErrorResponse', {
    ...request,
    errorMessage: code,
    messages: [new Response()],
  });
  const arrived = errorFromJson('here', structuredClone(errorToJson(error)));
  expect(arrived).toBeInstanceOf(ApiClientError);
  expect(arrived).toMatchObject({ type: 'ErrorResponse', ...request, messages: undefined });
  expect((arrived as ApiClientError).errorMessage?.equals(code)).toBe(true);

  const message = errorFromJson('here', structuredClone(errorToJson(code)));
  expect(message).toBeInstanceOf(ErrorMessage);
  expect(code.equals(message)).toBe(true);
});

test('log lines tell about messages without their content', () => {
  const content = MfaAuthenticationQueryContent.of({ solution: '246810' });
  expect(describeApiMessage(QueryBuilder.query('/mfa/auth', content))).toEqual({
    type: 'Query',
    path: '/mfa/auth',
    subscribe: false,
    last: true,
    content: 'MfaAuthenticationQueryContent',
  });

  const lines: string[] = [];
  const log = { d: vi.fn((line: string) => () => lines.push(line)) } as unknown as Logger;
  const raw = {
    id: 'mfaQuery0',
    p: '/mfa/auth',
    sub: true,
    c: { t: 'MfaAuthenticationQueryContent', solution: '246810' },
  };
  for (const message of [raw, { id: 7, error: 'BLOCKED' }, new Uint8Array([1]), undefined]) {
    ApiLogHelper.logConfidential(log, 'onMessage ', message);
  }
  expect(lines).toEqual([
    'onMessage  id:mfaQuery0 p:/mfa/auth c.t:MfaAuthenticationQueryContent sub:true',
    'onMessage {"id":7,"error":"BLOCKED"}',
    'onMessage  id:-',
    'onMessage  undefined',
  ]);
});
