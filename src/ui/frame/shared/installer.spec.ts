import { afterEach, expect, it, vi } from 'vitest';
import { findInstaller } from './installer';

const list = `version: 2.4.66
files:
  - url: client-2.4.66-mac.zip
    size: 1
  - url: client-2.4.66.dmg
    size: 2
path: client-2.4.66-mac.zip
`;

afterEach(() => vi.unstubAllGlobals());

it('is the newest one in the server’s list', async () => {
  const fetch = vi.fn(async (_: URL) => new Response(list));
  vi.stubGlobal('fetch', fetch);
  const folder = 'https://pbx.example/frontend/application/macarm/';
  expect(await findInstaller('https://pbx.example/v2/api/', 'macarm')).toBe(`${folder}client-2.4.66.dmg`);
  expect(fetch.mock.calls[0]?.[0].href).toBe(`${folder}latest-mac.yml`);
  await expect(findInstaller('https://pbx.example', 'windows')).rejects.toThrow('no installer for windows');
});
