import { EventEmitter } from 'node:events';
import type { Session as ElectronSession } from 'electron';
import type { Chromium } from './chromium';
import { DownloadItem } from './download-item';
import { toBrowser } from './protocol';
import { runtime } from './runtime';
import { unavailable } from './unavailable';

type PermissionHandler = Parameters<ElectronSession['setPermissionRequestHandler']>[0];
type Surface = Pick<
  ElectronSession,
  'clearStorageData' | 'flushStorageData' | 'setPermissionRequestHandler' | 'setSpellCheckerLanguages'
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
  readonly cookies = { flushStore: async () => {} }; // the browser writes them when it ends

  async clearStorageData(): Promise<void> {
    const { session: page } = runtime().chromium.anchor;
    for (const origin of this.origins)
      await page.send('Storage.clearDataForOrigin', { origin, storageTypes: 'all' });
  }

  /** Tells of every file that a page loads; all of them go into one folder, as nobody can be asked. */
  async followDownloads({ browser }: Chromium, downloadPath: string): Promise<void> {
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
    await browser.send('Browser.setDownloadBehavior', {
      behavior: 'allow',
      downloadPath,
      eventsEnabled: true,
    });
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
    if (!decide || !origin.startsWith('http')) return;
    this.origins.add(origin);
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
