import { expect, it } from 'vitest';
import { withoutSecrets } from './secrets';

it.each([
  ['Login with password=hunter2&user=anna', 'Login with password=…&user=anna'],
  ['{"user":"anna","password":"a \\" b, c"}', '{"user":"anna","password":…}'],
  [String.raw`sent "{\"accessToken\":\"x y\",\"id\":7}"`, String.raw`sent "{\"accessToken\":…,\"id\":7}"`],
  ['Authorization: Bearer abc.def', 'Authorization: …'],
  ['Set-Cookie: JSESSIONID=1; other=2\nnext line', 'Set-Cookie: …\nnext line'],
  ['GET https://anna:hunter2@example.org/x', 'GET https://…@example.org/x'],
  ['The password was wrong; call anna@example.org', 'The password was wrong; call anna@example.org'],
])('%s', (line, kept) => {
  expect(withoutSecrets(line)).toBe(kept);
});
