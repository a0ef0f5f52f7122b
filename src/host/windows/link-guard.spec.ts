import { EventEmitter } from 'node:events';
import type { WebContents } from 'electron';
import { expect, it, vi } from 'vitest';
import { LinkGuard } from './link-guard';

const openExternal = vi.hoisted(() => vi.fn(async () => {}));
vi.mock('electron', () => ({ shell: { openExternal } }));

const data = 'https://phone.example/v2/api/data/';

/** A window whose links are watched, and what becomes of the files that they lead to. */
function setUp(headers: Record<string, string> | undefined = {}) {
  const outcome = { shown: [] as string[], fetched: [] as string[] };
  const files = {
    fetch: async () => {
      if (!headers['Content-Type']) throw new Error('Not reached');
      return new Response('x', { headers });
    },
    downloadURL: (url: string) => void outcome.fetched.push(url),
  };
  const showFile = (url: string) => void outcome.shown.push(url);
  const guard = new LinkGuard({ isMyDataUrl: (url) => url.startsWith(data), showFile }, () => files);
  const page = Object.assign(new EventEmitter(), { setWindowOpenHandler: vi.fn() });
  guard.watch(page as unknown as WebContents, 'app://pages/');
  const open = (url: string): { action: string } => page.setWindowOpenHandler.mock.calls[0]![0]({ url });
  const navigate = (url: string) => {
    const event = { url, preventDefault: vi.fn() };
    page.emit('will-navigate', event);
    return !event.preventDefault.mock.calls.length;
  };
  return { outcome, open, navigate };
}

it.each([
  ['a PDF file', { 'Content-Type': 'application/pdf' }, true],
  ['a page', { 'Content-Type': 'text/html' }, false],
  ['a page that calls itself a text, too', { 'Content-Type': 'text/plain;a,text/html' }, false],
  ['a file to be saved', { 'Content-Type': 'image/png', 'Content-Disposition': 'attachment' }, false],
  ['a file that does not say what it is', {}, false],
])('%s opens in a window that shares the login: %j, %s', async (_, headers, isShown) => {
  const { outcome, open } = setUp(headers);
  expect(open(`${data}a`)).toEqual({ action: 'deny' });
  await vi.waitFor(() => expect(Object.values(outcome).flat()).toEqual([`${data}a`]));
  expect(outcome.shown.length > 0).toBe(isShown);
});

it('a window never leaves its pages, not even for a file of the server', () => {
  const { outcome, navigate } = setUp({ 'Content-Type': 'application/pdf' });
  const addresses = ['app://pages/?app=Docu', `${data}a`, 'https://other.example/'];
  expect(addresses.map(navigate)).toEqual([true, false, false]);
  expect(outcome).toEqual({ shown: [], fetched: [`${data}a`] });
  expect(openExternal.mock.calls).toEqual([['https://other.example/']]);
});
