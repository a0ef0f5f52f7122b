import { EventEmitter } from 'node:events';
import { existsSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { DataEventDispatcher } from '#foundation/contract/events';
import { ApiImpl } from './api-state';
import { mayLeave } from './link-schemes';
import { answerPage, ownPagesUrl } from './own-pages';
import { Shutdown } from './shutdown';
import { checkSpelling } from './spellcheck';
import { detectPackedDistPath } from './start/paths';

it('follows the connection of the Api window', () => {
  const log: string[] = [];
  const api = new ApiImpl({ wentOnline: () => log.push('flush'), cameBackOnline: () => log.push('back') });
  api.onOnline.on((online) => log.push(online ? 'online' : 'offline'));
  log.length = 0;

  api.triggerApiOnline({ online: true, mfaRequired: true, userName: 'anna' });
  expect([api.online, api.loginOrMfaRequired, log]).toEqual([false, true, []]);

  api.triggerApiOnline({ online: true, userName: 'anna', userId: 7 });
  api.triggerApiOnline({ online: true, userName: 'bert', userId: 8 });
  expect([api.ready, api.onOnlineUserName.value]).toEqual([true, { userName: 'bert', userId: 8 }]);
  api.triggerApiOnline({});
  api.triggerApiOnline({ online: true });
  expect(log).toEqual(['flush', 'online', 'offline', 'flush', 'back', 'online']);
});

it('fetches the dictionaries once there is a network, and what is out of reach from the telephony server', async () => {
  const session = Object.assign(new EventEmitter(), {
    setSpellCheckerLanguages: vi.fn(),
    setSpellCheckerDictionaryDownloadURL: vi.fn(),
  });
  const online = new DataEventDispatcher(false);
  const serverUrl = async () => 'https://phone.example/';
  checkSpelling(session as EventEmitter as Electron.Session, serverUrl, online);
  const fail = () => {
    for (const language of ['de-DE', 'en-US'])
      session.emit('spellcheck-dictionary-download-failure', {}, language);
  };
  const both = ['de-DE', 'en-US'];
  const expectLoads = (...loads: string[][]) =>
    vi.waitFor(() => expect(session.setSpellCheckerLanguages.mock.calls.flat()).toEqual(loads));

  fail();
  online.trigger(true);
  await expectLoads(both, [], both);
  expect(session.setSpellCheckerDictionaryDownloadURL).not.toHaveBeenCalled();

  fail();
  fail();
  await expectLoads(both, [], both, [], both);
  expect(session.setSpellCheckerDictionaryDownloadURL).toHaveBeenCalledExactlyOnceWith(
    'https://phone.example/frontend/application/dictionaries/',
  );
});

describe('the end of the application', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  it('runs every step once, whatever one of them does', async () => {
    const ended: string[] = [];
    const shutdown = new Shutdown(() => [
      ['throws', () => Promise.reject(new Error('broken'))],
      ['absent', undefined],
      ['hangs', () => new Promise<void>(() => {})],
      ['works', () => void ended.push('works')],
    ]);
    const first = shutdown.prepareApplicationShutdown();
    expect(shutdown.prepareApplicationShutdown()).toBe(first);
    await vi.advanceTimersByTimeAsync(10_000);
    await first;
    expect([ended, shutdown.shutdownCompleted]).toEqual([['works'], true]);
  });
});

it.each([
  ['https://example.com/?file:', true],
  ['mailto:anna@example.com', true],
  ['tel:+49301234', true],
  ['LINNET://chat/1', true],
  ['file:///etc/passwd', false],
  ['javascript:alert(1)', false],
  ['ms-msdt:/id', false],
  ['x-apple.systempreferences:com.apple.preference.security?Privacy_Camera', true],
  ['x-apple.systempreferences:com.example.pane', false],
  ['smb://server/share', false],
  ['example.com', false],
  ['', false],
])('hands %s to the system: %j', (url, expected) => {
  expect(mayLeave(url, 'linnet')).toBe(expected);
});

describe('an installation', () => {
  let folder: string;
  const put = (path: string) => {
    mkdirSync(join(folder, path, '..'), { recursive: true });
    writeFileSync(join(folder, path), path);
  };

  beforeEach(() => {
    folder = mkdtempSync(join(tmpdir(), 'installation-'));
  });
  afterEach(() => rmSync(folder, { recursive: true }));

  it('finds the user interface that was packed with it', () => {
    expect(detectPackedDistPath(join(folder, 'app'))).toBe('');
    put('app.asar/dist/assets/logo.svg');
    expect(detectPackedDistPath(join(folder, 'app'))).toBe(join(folder, 'app.asar/dist'));
    put('app.asar/dist/ui/assets/logo.svg');
    expect(detectPackedDistPath(join(folder, 'app.asar'))).toBe(join(folder, 'app.asar/dist/ui'));
  });

  it('keeps the arguments of a guest apart from those of the user', async () => {
    put('ui/assets/logo.svg');
    const paths = new Map([['userData', join(folder, 'data')]]);
    const app = {
      isPackaged: false,
      getAppPath: () => join(folder, 'host'),
      getPath: (name: string) => paths.get(name),
      setPath: (name: string, path: string) => paths.set(name, path),
      commandLine: { hasSwitch: () => false },
    };
    vi.doMock('electron', () => ({ app }));
    vi.stubGlobal('process', { ...process, argv: ['node', 'main.js', '--guest'] });
    await import('./start/installation');
    expect(existsSync(join(folder, 'data', 'cmdline.json'))).toBe(false);
    expect(paths.get('userData')).toBe(join(folder, 'data Guest'));
  });

  it('serves its pages and nothing else', async () => {
    put('ui/index.html');
    put('ui/assets/logo.svg');
    put('secret.txt');
    const ask = (path: string, headers = {}) =>
      answerPage(join(folder, 'ui'), new Request(ownPagesUrl + path, { headers }));
    const text = async (path: string) => {
      const response = await ask(path);
      return response.ok ? response.text() : response.status;
    };
    expect(await text('?windowtype=tq')).toBe('ui/index.html');
    expect(await text('chat/anna')).toBe('ui/index.html');
    expect(await text('assets/logo.svg')).toBe('ui/assets/logo.svg');
    expect(await text('assets/missing.js')).toBe(404);
    expect(await text('..%2fsecret.txt')).toBe(404);
    expect(await text('%E0%A4%A')).toBe('ui/index.html');

    // As players of sounds do.
    const part = async (range: string) => {
      const response = await ask('assets/logo.svg', { Range: range });
      return [response.status, response.headers.get('Content-Range'), await response.text()];
    };
    expect(await part('bytes=3-8')).toEqual([206, 'bytes 3-8/18', 'assets']);
    expect(await part('bytes=15-')).toEqual([206, 'bytes 15-17/18', 'svg']);
    expect(await part('bytes=18-')).toEqual([416, 'bytes */18', '']);
  });
});
