import { expect, it } from 'vitest';
import { printableStatus } from './printable';

it('a status for the log holds neither key nor session', () => {
  const status = {
    online: true,
    suspended: false,
    mfaRequired: false,
    uuid: '6f1c2a34-0000-4000-8000-0123456789ab',
    userKey: 'secret-key',
    userRights: ['a', 'b', 'c'],
    lastOnlineDateTime: 1,
  };
  const text = JSON.stringify(printableStatus(status));
  expect(text).toMatch(/"3 rights".*"\*\*\*\*"|"\*\*\*\*".*"3 rights"/);
  expect(text).not.toMatch(/secret-key|0123456789ab/);
  expect(printableStatus(undefined)).toBeUndefined();
});
