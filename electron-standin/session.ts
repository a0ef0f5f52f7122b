import type { Session as ElectronSession } from 'electron';
import { runtime } from './runtime';
import { unavailable } from './unavailable';

type PermissionHandler = Parameters<ElectronSession['setPermissionRequestHandler']>[0];
type Surface = Pick<
  ElectronSession,
  'flushStorageData' | 'setPermissionRequestHandler' | 'setSpellCheckerLanguages'
>;

/** The browser's names for what pages may be allowed, by Electron's. */
const permissions = {
  media: ['audioCapture', 'videoCapture'],
  'speaker-selection': ['speakerSelection'],
  notifications: ['notifications'],
  'clipboard-read': ['clipboardReadWrite'],
} as const;

class DefaultSession implements Surface {
  private decide: PermissionHandler = null;
  readonly cookies = { flushStore: async () => {} }; // the browser writes them when it ends

  flushStorageData(): void {}
  /** Every permission is settled when a page loads. */
  setPermissionCheckHandler(): void {}
  setSpellCheckerLanguages = () => unavailable('spell checking');

  setPermissionRequestHandler(handler: PermissionHandler): void {
    this.decide = handler;
  }

  /** Asks the host for all permissions at once, as the browser can't wait for its answer later. */
  async preparePermissions(page: unknown, url: string): Promise<void> {
    const { decide } = this;
    if (!decide || !url.startsWith('http')) return;
    const { origin } = new URL(url);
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
