import { expect, test } from 'vitest';
import { getValidUrl, type NativeInfo } from './server-address';

const browser: NativeInfo = {};
const desktop: NativeInfo = { desktopHost: true };
const iosShell: NativeInfo = { customSchemes: { plain: 'tq', secure: 'tqs' } };

test.each<[NativeInfo, string, string | undefined]>([
  // Public servers are always reached encrypted.
  [browser, '  Phone.Example.COM ', 'https://phone.example.com/'],
  [browser, 'http://phone.example.com', 'https://phone.example.com/'],
  [browser, 'phone.example.com:8190', 'https://phone.example.com:8190/'],
  [browser, 'https://phone.example.com/some/path?a=b#c', 'https://phone.example.com/'],
  [browser, 'phone.example.com?a=b', 'https://phone.example.com/'],
  [browser, 'INTERN.example.com', 'https://intern.example.com/'],
  [browser, '8.8.4.4', 'https://8.8.4.4/'],
  // Local ones get the ports of a server under development.
  [browser, 'localhost', 'http://localhost:8190/'],
  [browser, 'localhost/path', 'http://localhost:8190/'],
  [browser, 'https://localhost', 'https://localhost:8191/'],
  [browser, 'http://localhost:4711/', 'http://localhost:4711/'],
  [browser, '192.168.1.20', 'http://192.168.1.20:8190/'],
  [browser, '192.168.1.20:8191', 'https://192.168.1.20:8191/'],
  [browser, '10.2.0.5', 'http://10.2.0.5:8190/'],
  // What only looks local is not.
  [browser, 'localhost.example.com', 'https://localhost.example.com/'],
  [browser, '110.2.0.5', 'https://110.2.0.5/'],
  [browser, '210.2.0.5', 'https://210.2.0.5/'],
  [browser, 'http://127.0.0.1.example.com', 'https://127.0.0.1.example.com/'],
  // Servers for tests.
  [browser, 'phone.test', 'http://phone.test:8190/'],
  [browser, 'phone.test:8191', 'https://phone.test:8191/'],
  [desktop, 'phone.test', 'https://phone.test:8191/'],
  [desktop, 'http://phone.test', 'http://phone.test:8190/'],
  // The iOS shell answers under schemes of its own.
  [iosShell, 'phone.example.com', 'tqs://phone.example.com/'],
  [iosShell, 'http://phone.example.com', 'tqs://phone.example.com/'],
  [iosShell, 'https://phone.example.com', 'tqs://phone.example.com/'],
  [iosShell, 'tq://phone.example.com', 'tqs://phone.example.com/'],
  [iosShell, 'tq://localhost', 'tq://localhost/'],
  [iosShell, 'localhost', 'http://localhost:8190/'],
  // Refused.
  [browser, '', undefined],
  [browser, '   ', undefined],
  [browser, 'phone', undefined],
  [browser, 'ftp://phone.example.com', undefined],
  [browser, 'tqs://phone.example.com', undefined],
  [browser, 'javascript:alert(1)', undefined],
  [browser, 'phone.example.com.', undefined],
  [browser, '-phone.example.com', undefined],
  [browser, 'phone example.com', undefined],
  [browser, 'anna:secret@phone.example.com', undefined],
  [browser, 'phone.example.com\\@elsewhere.com', undefined],
  [browser, 'phone.example.com:99999', undefined],
  [browser, '999.1.1.1', undefined],
])('%o: "%s" becomes %s', (native, typed, expected) => {
  expect(getValidUrl(typed, native)).toBe(expected);
});

test.each(['a', 'a.', 'a-', '1', '-', '.'])(
  'fifty thousand times "%s" is refused without a pause',
  (part) => {
    expect(getValidUrl(`${part.repeat(50_000)}_`)).toBeUndefined();
  },
);
