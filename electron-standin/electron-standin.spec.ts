import { once } from 'node:events';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'esbuild';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { app, BrowserWindow, ipcMain } from './main';
import type { MessagePortMain } from './message-port';
import { TestDisplay } from './test-display';

// One real browser for all of it: a page that echoes what comes through its port, and notes keys and its end.
const preload = `
  const { port1, port2 } = new MessageChannel();
  port1.onmessage = ({ data }) => port1.postMessage(data);
  require('electron').ipcRenderer.postMessage('port', 'hello', [port2]);`;
const page = `Keys: <input autofocus><script>
  const keys = [];
  addEventListener('keydown', ({ key }) => keys.push(key));
  addEventListener('beforeunload', () => navigator.sendBeacon('/left'));
</script>`;

// A second or so each, unless the machine is busy.
vi.setConfig({ testTimeout: 20_000 });

const display = new TestDisplay();
const folder = mkdtempSync(join(tmpdir(), 'standin-'));
const left = vi.fn();
/**
 * Any path gets the same page, '/left' too; that one is also counted, as the page's sign that it
 * was told of its end.
 */
const server = createServer((request, response) => {
  if (request.url === '/left') left();
  response.setHeader('Content-Type', 'text/html').end(page);
});
let url: string;

beforeAll(async () => {
  // Set before the build below, which takes its output path from here.
  process.env.STANDIN_PAGE = join(folder, 'page.js');
  writeFileSync(join(folder, 'preload.cjs'), preload);
  await Promise.all([
    display.start(),
    once(server.listen(0, 'localhost'), 'listening'),
    build({
      entryPoints: [join(import.meta.dirname, 'page/main.ts')],
      outfile: process.env.STANDIN_PAGE,
      bundle: true,
      format: 'iife',
      globalName: 'electronInPage',
    }),
  ]);
  // Port 0 lets the system pick a free one, so the address is known only once the server listens.
  url = `http://localhost:${(server.address() as AddressInfo).port}/`;
  process.env.DISPLAY = display.name;
  app.setPath('userData', join(folder, 'data'));
  app.on('window-all-closed', () => {}); // or the first test would end the browser
  await app.whenReady();
}, 30_000);

afterEach(() => {
  for (const window of BrowserWindow.getAllWindows()) window.destroy();
});

afterAll(() => {
  server.close();
  display.stop();
  rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
});

async function open(options = {}) {
  const window = new BrowserWindow({ ...options, webPreferences: { preload: join(folder, 'preload.cjs') } });
  // Listening starts before the page loads, because the preload posts its port during the load.
  const handedOver = once(ipcMain, 'port');
  await window.loadURL(url);
  const [event] = await handedOver;
  const port = event.ports[0] as MessagePortMain;
  port.start();
  return { window, port, page: window.webContents };
}

it('sends values through a port of the page, and takes them back as they were', async () => {
  const { window, port } = await open({ show: false });
  const values = [1, -0, Number.NaN, 5n, undefined, null, new Date(5), new Map([[1, { a: new Set(['b']) }]])];
  const echoed: unknown[] = [];
  const all = new Promise<void>((resolve) => {
    // `push` answers the new length: with eight values and the byte array sent after them, the
    // ninth echo resolves.
    port.on('message', ({ data }) => echoed.push(data) === values.length + 1 && resolve());
  });
  for (const value of [...values, new Uint8Array([1, 255])]) port.postMessage(value);
  await all;
  expect(echoed).toEqual([...values, new Uint8Array([1, 255])]);
  // The refusal comes straight from `postMessage`, as it encodes before it sends.
  expect(() => port.postMessage({ act() {} })).toThrow('could not be cloned');

  const ended = once(port, 'close');
  window.destroy();
  await ended;
});

it('shows the host every key first', async () => {
  const { window, page } = await open();
  page.on('before-input-event', (event, input) => {
    if (input.key === 'k' && input.control) event.preventDefault();
  });
  window.focus();
  // The browser drops keys until the page has shown something.
  const takesKeys = () =>
    page.executeJavaScript(
      `document.hasFocus() && performance.getEntriesByName('first-contentful-paint').length === 1`,
    );
  await vi.waitFor(async () => expect([window.isFocused(), await takesKeys()]).toEqual([true, true]), 10_000);
  // The second is the one that the listener above must see as 'k' with control, and hold back.
  for (const [key, modifiers] of [
    ['a', 0],
    ['k', 2],
    ['b', 0],
  ] as const) {
    await page.debugger.sendCommand('Input.dispatchKeyEvent', { type: 'keyDown', key, text: key, modifiers });
  }
  // The page notes its keydowns, so a missing 'k' shows that the refused key never reached it.
  expect(await page.executeJavaScript('keys.join()')).toBe('a,b');
});

it('closes a window only if the host agrees, and tells the page only then', async () => {
  const { window, page } = await open();
  let agrees = false;
  window.on('close', (event) => agrees || event.preventDefault());
  const byUser = () => page.debugger.sendCommand('Page.close');

  const asked = once(window, 'close');
  await byUser();
  await asked;
  // Nothing here clears `left`, so the 0 also says that no page of an earlier test sent its beacon
  // when destroyed.
  expect([window.isDestroyed(), left.mock.calls.length]).toEqual([false, 0]);

  agrees = true;
  // The browser overlooks a click that follows a refused one at once.
  await vi.waitFor(
    async () => {
      // Asked anew in each round, as a command to a window that has gone would fail.
      if (!window.isDestroyed()) await byUser();
      expect(window.isDestroyed()).toBe(true);
    },
    { timeout: 10_000, interval: 300 },
  );
  await vi.waitFor(() => expect(left).toHaveBeenCalledOnce(), 10_000);
});

it('leads no page elsewhere against the host, and brings a crashed one back', async () => {
  const { page } = await open();
  page.on('will-navigate', (event) => event.preventDefault());
  const wanted = once(page, 'will-navigate');
  await page.executeJavaScript(`location.href = '/elsewhere'`);
  // The event's arguments are the event itself and then the address that was wanted.
  expect((await wanted)[1]).toBe(`${url}elsewhere`);

  const gone = once(page, 'render-process-gone');
  page.forcefullyCrashRenderer();
  await gone;
  const loaded = once(page, 'did-finish-load');
  page.reload();
  await loaded;
  // Still the first address, so neither the refused navigation nor the crash has replaced it.
  expect(page.getURL()).toBe(url);
});

// Stands last, as the `app` that the tests share has quit afterwards.
it('quits in order, and not while a window refuses to close', async () => {
  // Without this the quit would end the test process itself.
  const exit = vi.spyOn(process, 'exit').mockReturnValue(undefined as never);
  const { window } = await open();
  const { window: closing } = await open();
  const log: string[] = [];
  for (const event of ['before-quit', 'will-quit', 'quit']) app.on(event, () => log.push(event));
  // Refuses once: the first quit stops here, and the second goes through.
  window.once('close', (event) => event.preventDefault());
  window.on('closed', () => log.push('closed'));

  app.quit();
  expect(window.isDestroyed()).toBe(false);
  closing.destroy(); // has gone by the time it would be its turn
  app.quit();
  await vi.waitFor(() => expect(exit).toHaveBeenCalledWith(0), 10_000);
  // Two quits give two 'before-quit', but the refused one gets no further. 'closed' appears once
  // because only `window` logs it, not `closing`.
  expect(log).toEqual(['before-quit', 'before-quit', 'closed', 'will-quit', 'quit']);
});
