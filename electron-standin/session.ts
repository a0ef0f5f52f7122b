/*
 * Provides the default session on top of the browser's protocol, mostly by way of the anchor page.
 * `preparePermissions` collects the host's answers for an address, grants them to its origin and
 * remembers that origin, which `clearStorageData` later goes through. Downloads start either in
 * the browser or in `downloadURL`; both are announced as `will-download` and use the folder that
 * `followDownloads` sets.
 */
import { EventEmitter } from 'node:events';
import { mkdir, writeFile } from 'node:fs/promises';
import { basename, join } from 'node:path';
import type { Session as ElectronSession } from 'electron';
import type { Chromium } from './chromium';
import { DownloadItem } from './download-item';
import { toBrowser } from './protocol';
import { runtime } from './runtime';
import { unavailable } from './unavailable';

type PermissionHandler = Parameters<ElectronSession['setPermissionRequestHandler']>[0];
type Surface = Pick<
  ElectronSession,
  | 'clearStorageData'
  | 'downloadURL'
  | 'fetch'
  | 'flushStorageData'
  | 'setPermissionRequestHandler'
  | 'setSpellCheckerLanguages'
>;

/** The browser's names for what pages may be allowed, by Electron's. */
const permissions = {
  media: ['audioCapture', 'videoCapture'],
  'speaker-selection': ['speakerSelection'],
  notifications: ['notifications'],
  'clipboard-read': ['clipboardReadWrite'],
} as const;

class DefaultSession extends EventEmitter implements Surface {
  private readonly origins = new Set<string>();
  private decide: PermissionHandler = null;
  private downloadPath = '';
  readonly cookies = { flushStore: async () => {} }; // the browser writes them when it ends

  async clearStorageData(): Promise<void> {
    const { session: page } = runtime().chromium.anchor;
    for (const origin of this.origins)
      await page.send('Storage.clearDataForOrigin', { origin, storageTypes: 'all' });
  }

  /** Tells of every file that a page loads; all of them go into one folder, as nobody can be asked. */
  async followDownloads({ browser }: Chromium, downloadPath: string): Promise<void> {
    this.downloadPath = downloadPath;
    // Progress events name a download only by its guid, so the item is kept under it until
    // `progressed` returns something truthy.
    const items = new Map<string, DownloadItem>();
    browser.on('Browser.downloadWillBegin', ({ guid, url, suggestedFilename }) => {
      const cancel = () => void browser.send('Browser.cancelDownload', { guid });
      const item = new DownloadItem(url, suggestedFilename, cancel);
      items.set(guid, item);
      this.emit('will-download', {}, item);
    });
    browser.on('Browser.downloadProgress', ({ guid, ...progress }) => {
      if (items.get(guid)?.progressed(progress)) items.delete(guid);
    });
    // Events are switched on only after both listeners are in place, so the first download can't
    // slip by.
    await browser.send('Browser.setDownloadBehavior', {
      behavior: 'allow',
      downloadPath,
      eventsEnabled: true,
    });
  }

  /** As the pages would ask, with their cookies. */
  async fetch(input: string | Request, init?: RequestInit): Promise<Response> {
    const { url } = new Request(input);
    const { cookies } = await runtime().chromium.anchor.session.send('Network.getCookies', { urls: [url] });
    const headers = new Headers(init?.headers);
    // Replaces a cookie header that the caller may have passed. Cookies a=1 and b=2 become "a=1;
    // b=2".
    headers.set('Cookie', cookies.map(({ name, value }) => `${name}=${value}`).join('; '));
    return fetch(input, { ...init, headers });
  }

  /** The browser can't be told to, so this process does it. */
  downloadURL(url: string): void {
    const save = async () => {
      const answer = await this.fetch(url);
      // Only the encoded form of the name is looked for; without it the last part of the address's
      // path is used.
      const given = /filename\*=UTF-8''([^;]+)/i.exec(answer.headers.get('Content-Disposition') ?? '')?.[1];
      // `basename` comes after decoding, so an encoded slash can't lead into another folder:
      // "..%2Fa.txt" becomes "a.txt".
      const name = basename(given ? decodeURIComponent(given) : new URL(url).pathname);
      const item = new DownloadItem(url, name, () => {});
      // Announced before the content is read, so listeners can attach to the item before it
      // completes.
      this.emit('will-download', {}, item);
      const content = new Uint8Array(await answer.arrayBuffer());
      await mkdir(this.downloadPath, { recursive: true });
      await writeFile(join(this.downloadPath, name), content);
      const { length } = content;
      // The only progress told for such a download, and told after writing, so the file is there
      // once the item is completed.
      item.progressed({ receivedBytes: length, totalBytes: length, state: 'completed' });
    };
    save().catch((error) => console.error('[electron stand-in] Download:', error));
  }

  flushStorageData(): void {}
  /** Every permission is settled when a page loads. */
  setPermissionCheckHandler(): void {}
  /** The browser asks the user itself. */
  setDisplayMediaRequestHandler(): void {}
  setSpellCheckerLanguages = () => unavailable('spell checking');

  setPermissionRequestHandler(handler: PermissionHandler): void {
    this.decide = handler;
  }

  /** Asks the host for all permissions at once, as the browser can't wait for its answer later. */
  async preparePermissions(page: unknown, url: string): Promise<void> {
    const { decide } = this;
    const { origin } = new URL(toBrowser(url));
    // Without a handler nothing is asked or granted here. Addresses such as "about:blank" have the
    // origin "null" and are left out too.
    if (!decide || !origin.startsWith('http')) return;
    this.origins.add(origin);
    // One promise for each permission, settled by the handler's callback. The grant waits for all
    // of them, so a callback that is never called holds it up. Yes to media and notifications
    // alone grants audioCapture, videoCapture and notifications in one go.
    const answers = Object.entries(permissions).map(
      ([name, granted]) =>
        new Promise<readonly string[]>((resolve) => {
          const details = { requestingUrl: url, isMainFrame: true };
          decide(page as never, name as never, (yes) => resolve(yes ? granted : []), details);
        }),
    );
    await runtime().chromium.grant((await Promise.all(answers)).flat(), origin);
  }
}

export const session = { defaultSession: new DefaultSession() };
