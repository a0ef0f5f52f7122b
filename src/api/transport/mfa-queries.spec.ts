import { expect, it } from 'vitest';
import type { SendResult } from '../contract/connection';
import { MfaQueries } from './mfa-queries';

function setUp(result: SendResult = 'Acknowledged') {
  const sent: unknown[] = [];
  const told: unknown[][] = [];
  const queries = new MfaQueries(async (json) => {
    sent.push(JSON.parse(json));
    return result;
  });
  const tell =
    (name: string) =>
    (...args: unknown[]) =>
      void told.push([name, ...args]);
  const query = queries.authenticate(
    { subscribe: true, solution: '123456' },
    {
      onDone: tell('done'),
      onSuccess: tell('success'),
      onInvalidCode: tell('invalid'),
      onCodeSent: tell('sent'),
      onTrustedDevice: tell('trusted'),
    },
  );
  const answer = (message: object, id = 'mfaQuery1') => queries.take({ json: { id, ...message } });
  return { queries, query, sent, told, answer };
}

it('asks for the second factor and passes on what comes back', () => {
  const { sent, told, answer } = setUp();
  expect(sent).toEqual([
    {
      p: '/mfa/auth',
      l: 0,
      sub: true,
      c: { t: 'MfaAuthenticationQueryContent', solution: '123456' },
      id: 'mfaQuery1',
    },
  ]);
  answer({
    st: 'S',
    c: { t: 'MfaAuthenticationSentCodeStateResponseContent', authMethodId: '2', ip: '::1' },
  });
  answer({ st: 'S', c: { t: 'MfaAuthenticationInvalidCodeResponseContent', errorMessage: 'wrong' } });
  answer({ st: 'S', c: { t: 'MfaAuthenticationSetTrustedDeviceContent', trustedDevice: true } });
  answer({ st: 'S', c: { t: 'MfaAuthenticationResponseContentComplete' } });
  answer({ st: 'S' });
  expect(answer({ st: 'C' })).toBe(true);
  expect(answer({ st: 'C' })).toBe(false);
  expect(told).toEqual([
    ['sent', { authMethodId: '2', ip: '::1' }],
    ['invalid', 'wrong'],
    ['trusted', true],
    ['success'],
    ['done', 'Cancelled'],
  ]);
});

it.each([
  [{ st: 'E', c: 'locked' }, 'Error: locked'],
  [{ st: 'E' }, 'Error'],
  [{ l: true }, 'Done'],
])('ends with %j', (message, reason) => {
  const { told, answer } = setUp();
  answer(message);
  expect(told).toEqual([['done', reason]]);
});

it('ends once when it is cancelled, and leaves the answers of others', () => {
  const { query, queries, sent, told, answer } = setUp();
  expect(answer({ st: 'S' }, '7_12')).toBe(false);
  query.cancel();
  query.cancel();
  queries.reset();
  expect([sent.slice(1), told]).toEqual([[{ id: 'mfaQuery1', cancel: 1 }], [['done', 'connection reset']]]);
});

it('ends when it cannot be sent', async () => {
  const { told } = setUp('Timeout');
  await Promise.resolve();
  expect(told).toEqual([['done', 'send error Timeout']]);
});
