import { type Session, session, type WebContents } from 'electron';
import { getLogger } from '#foundation/contract/logging';
import { isHarmlessFile } from '#foundation/format/file-kinds';
import { openExternal } from '../outside-links';

const log = getLogger('LinkGuard');

export interface LinkGuardOptions {
  readonly isMyDataUrl: (url: string) => boolean;
  readonly showFile: (url: string) => void;
}

/** Where links lead: a window that shares the login shows what it was made for, and nothing else. */
export class LinkGuard {
  constructor(
    private readonly options: LinkGuardOptions,
    private readonly files: () => Pick<Session, 'downloadURL' | 'fetch'> = () => session.defaultSession,
  ) {}

  /** Within its own pages a window may go on. */
  watch(page: WebContents, ownPages?: string): void {
    page.on('will-navigate', (event) => {
      if (ownPages && event.url.startsWith(ownPages)) return;
      event.preventDefault();
      if (this.options.isMyDataUrl(event.url)) this.files().downloadURL(event.url);
      else this.leave(event.url);
    });
    page.setWindowOpenHandler(({ url }) => {
      if (this.options.isMyDataUrl(url)) void this.openFile(url);
      else this.leave(url);
      return { action: 'deny' };
    });
  }

  /** What could run something would do so with all rights of its reader. */
  async openFile(url: string): Promise<void> {
    if (await this.isShownInPlace(url)) this.options.showFile(url);
    else this.files().downloadURL(url);
  }

  private async isShownInPlace(url: string): Promise<boolean> {
    const known = new AbortController();
    try {
      const { headers } = await this.files().fetch(url, { credentials: 'include', signal: known.signal });
      const isAttached = /^\s*attachment/i.test(headers.get('Content-Disposition') ?? '');
      return !isAttached && isHarmlessFile(headers.get('Content-Type'));
    } catch (error) {
      log.reason('Kind of a file', error)();
      return false;
    } finally {
      known.abort();
    }
  }

  private leave(url: string): void {
    openExternal(url).catch((error) => log.reason('Link from a page', error)());
  }
}
