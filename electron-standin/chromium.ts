import { spawn } from 'node:child_process';
import { EventEmitter } from 'node:events';
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { DebugPipe, type Session } from './debug-pipe';

export interface ChromiumOptions {
  readonly userData: string;
  readonly userAgent: string;
  readonly switches: readonly string[];
  /** The page of the anchor, a hidden window from which all others are opened. */
  readonly anchorUrl: string;
}

export interface Page {
  readonly targetId: string;
  readonly session: Session;
}

interface ChromiumEvents {
  exit: [];
  closed: [page: Page];
}

/** The installed browser, started for us alone and steered through its debugging pipe. */
export class Chromium extends EventEmitter<ChromiumEvents> {
  readonly browser: Session;
  anchor!: Page;
  private readonly pages = new Map<string, Page>();
  /** Whoever waits for the page that it has just asked for. */
  private expected: ((page: Page) => void) | undefined;
  /** Who is about to open a page that may not be, once for each. */
  private readonly refused: string[] = [];
  private lastOpened: Promise<unknown> = Promise.resolve();

  private constructor(
    private readonly pipe: DebugPipe,
    private readonly kill: () => void,
    private readonly anchorOrigin: string,
  ) {
    super();
    this.browser = pipe.session();
  }

  static async start(options: ChromiumOptions): Promise<Chromium> {
    preferWhatElectronDoes(options.userData);
    const process = spawn(executable(), [...fixedSwitches, ...switchesFor(options)], {
      stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
    });
    const chromium = new Chromium(new DebugPipe(process), () => process.kill('SIGKILL'), options.anchorUrl);
    const started = new Promise<void>((_, reject) => {
      process.once('error', reject);
      process.once('exit', () => {
        reject(new Error('Chromium ended at its start. Does the display exist?'));
        chromium.emit('exit');
      });
    });
    await Promise.race([started, chromium.attach()]);
    return chromium;
  }

  /** A window of its own with an empty page, which waits until it is told to go on. */
  openPage(): Promise<Page> {
    const open = async () => {
      const page = this.nextPage();
      // Only a page opened by a page gets a window without tabs and address bar.
      await this.anchor.session.send('Runtime.evaluate', {
        expression: `void open('about:blank', '_blank', 'popup,noopener')`,
        userGesture: true,
      });
      return page;
    };
    const opened = this.lastOpened.then(open, open);
    this.lastOpened = opened;
    return opened;
  }

  /** For what this page is about to open. */
  refuseNextPage({ targetId }: Page): void {
    this.refused.push(targetId);
  }

  /** Closes it without asking it. */
  close({ targetId }: Page): void {
    this.browser.send('Target.closeTarget', { targetId }).catch(() => {});
  }

  async grant(permissions: readonly string[], origin = this.anchorOrigin): Promise<void> {
    const names = permissions as 'notifications'[];
    if (names.length) await this.browser.send('Browser.grantPermissions', { origin, permissions: names });
  }

  async end(): Promise<void> {
    if (this.pipe.closed) return;
    const ended = new Promise<void>((resolve) => this.once('exit', resolve));
    const impatient = setTimeout(this.kill, 3000);
    this.browser.send('Browser.close').catch(() => {});
    await ended;
    clearTimeout(impatient);
  }

  private async attach(): Promise<void> {
    this.browser.on('Target.attachedToTarget', ({ sessionId, targetInfo }) => {
      const page = { targetId: targetInfo.targetId, session: this.pipe.session(sessionId) };
      if (targetInfo.type === 'page') {
        this.pages.set(sessionId, page);
        const { openerId } = targetInfo;
        const refusal = this.refused.indexOf(openerId ?? '');
        if (refusal >= 0) {
          this.refused.splice(refusal, 1);
          return this.refuse(page);
        }
        const { expected } = this;
        if (expected && (!openerId || openerId === this.anchor.targetId)) {
          this.expected = undefined;
          return expected(page);
        }
      }
      page.session.send('Runtime.runIfWaitingForDebugger').catch(() => {});
    });
    this.browser.on('Target.detachedFromTarget', ({ sessionId }) => {
      const page = this.pages.get(sessionId);
      this.pages.delete(sessionId);
      this.pipe.forget(sessionId);
      if (page) this.emit('closed', page);
    });

    const anchor = this.nextPage();
    await this.browser.send('Target.setAutoAttach', {
      autoAttach: true,
      waitForDebuggerOnStart: true,
      flatten: true,
    });
    this.anchor = await anchor;
    this.anchor.session.send('Runtime.runIfWaitingForDebugger').catch(() => {});
  }

  private refuse(page: Page): void {
    // Nothing is loaded meanwhile.
    page.session.send('Fetch.enable').catch(() => {});
    // While it is held, the page that opened it may stand still too.
    page.session.send('Runtime.runIfWaitingForDebugger').catch(() => {});
    this.close(page);
  }

  private nextPage(): Promise<Page> {
    return new Promise((resolve) => {
      this.expected = resolve;
    });
  }
}

const fixedSwitches = [
  '--remote-debugging-pipe',
  '--ozone-platform=x11',
  '--window-size=100,60',
  '--test-type',
  '--no-first-run',
  '--no-default-browser-check',
  '--disable-popup-blocking',
  '--autoplay-policy=no-user-gesture-required',
  // Hidden windows hold the server connection and the calls.
  '--disable-background-timer-throttling',
  '--disable-backgrounding-occluded-windows',
  '--disable-renderer-backgrounding',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--password-store=basic',
  '--disable-features=Translate,LocalNetworkAccessChecks',
];

function switchesFor({ userData, userAgent, switches, anchorUrl }: ChromiumOptions): string[] {
  return [
    ...switches,
    `--user-data-dir=${userData}`,
    `--app=${anchorUrl}`,
    // The host's own schemes have such names here.
    `--host-resolver-rules=MAP *.localhost ${new URL(anchorUrl).host}`,
    `--user-agent=${userAgent}`,
    // Its sandbox refuses to run as root, which is usual in containers.
    ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
  ];
}

function executable(): string {
  return process.env.CHROMIUM || 'chromium';
}

function preferWhatElectronDoes(userData: string): void {
  const profile = join(userData, 'Default');
  mkdirSync(profile, { recursive: true });
  try {
    const preferences = JSON.stringify({
      // With the browser's own frame a window could not be shown without one.
      browser: { custom_chrome_frame: false },
      translate: { enabled: false },
      // The telephony server is another site than the pages of the host.
      profile: { cookie_controls_mode: 0 },
    });
    writeFileSync(join(profile, 'Preferences'), preferences, { flag: 'wx' });
  } catch {
    // The browser has written its own since; it holds ours too.
  }
}
