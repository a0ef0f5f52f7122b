/*
 * Offers the application object of Electron on top of a separately started Chromium and the X11
 * desktop. whenReady starts the question server, the desktop connection and the browser in turn,
 * and only then reports ready. From there, events of the browser and of the desktop are matched to
 * a BrowserWindow and passed on under Electron's names. Quitting asks the windows one after the
 * other and ends the browser last; the fields quitting and chromium tell a wanted end from an
 * unexpected one.
 */
import { spawn } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { EventEmitter, once } from 'node:events';
import { homedir, tmpdir } from 'node:os';
import { dirname, join, resolve } from 'node:path';
import type { App as ElectronApp } from 'electron';
import { BrowserWindow, find, focusMoved } from './browser-window';
import { Chromium } from './chromium';
import { isPrevented } from './preventable';
import { startQuestionServer } from './question-server';
import { setRuntime } from './runtime';
import { screen } from './screen';
import { session } from './session';
import { lockInstance } from './single-instance';
import { unavailable } from './unavailable';
import { WebContents } from './web-contents';
import { X11Desktop } from './x11-desktop';

/**
 * Picked from Electron's own type, so the compiler complains when a member here no longer fits the
 * signature there.
 */
type Surface = Pick<
  ElectronApp,
  | 'name'
  | 'isPackaged'
  | 'userAgentFallback'
  | 'getAppPath'
  | 'getVersion'
  | 'getLocale'
  | 'getPath'
  | 'setPath'
  | 'isReady'
  | 'whenReady'
  | 'quit'
  | 'relaunch'
  | 'exit'
  | 'focus'
  | 'requestSingleInstanceLock'
  | 'setBadgeCount'
  | 'isDefaultProtocolClient'
  | 'setAsDefaultProtocolClient'
  | 'removeAsDefaultProtocolClient'
  | 'showEmojiPanel'
  | 'setAppUserModelId'
>;

class App extends EventEmitter implements Surface {
  name = 'electron';
  isPackaged = false;
  userAgentFallback =
    'Mozilla/5.0 (X11; Linux x86_64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/156.0.0.0 Electron/45.0.0 Safari/537.36';

  /** Like Electron we hand the program's own switches to the browser, which ignores those it doesn't know. */
  private readonly switches = process.argv.slice(2).filter((argument) => argument.startsWith('--'));
  /**
   * Works on the same list that start hands to the browser. A switch appended after that still
   * answers here but no longer reaches the browser.
   */
  readonly commandLine = {
    appendSwitch: (name: string, value?: string) => {
      this.switches.push(value === undefined ? `--${name}` : `--${name}=${value}`);
    },
    hasSwitch: (name: string) => this.switchValue(name) !== undefined,
    getSwitchValue: (name: string) => this.switchValue(name) ?? '',
  };

  /**
   * What setPath has laid down; it goes before the usual places.
   */
  private readonly paths = new Map<string, string>();
  private starting: Promise<void> | undefined;
  private ready = false;
  /**
   * Set from the moment a quit is accepted until it is refused. It keeps a second quit from
   * running alongside and the last closed window from counting as window-all-closed.
   */
  private quitting = false;
  private chromium: Chromium | undefined;

  /** The archive that holds the program, or else its folder. */
  getAppPath(): string {
    const folder = dirname(resolve(process.argv[1] ?? '.'));
    // With a folder of /opt/x/app.asar/dist this gives /opt/x/app.asar; a folder with no archive
    // above it is returned whole.
    return /^.*\.asar(?=\/)/.exec(folder)?.[0] ?? folder;
  }

  getVersion = () => process.env.npm_package_version ?? '0.0.0';
  getLocale = () => Intl.DateTimeFormat().resolvedOptions().locale;

  getPath(name: string): string {
    const config = process.env.XDG_CONFIG_HOME ?? join(homedir(), '.config');
    // Read first because userData and logs are built on it: moving appData moves them too, unless
    // they have been set themselves or, for userData, a switch names the folder.
    const appData = this.paths.get('appData') ?? config;
    const usual: Record<string, string> = {
      appData,
      home: homedir(),
      temp: tmpdir(),
      desktop: join(homedir(), 'Desktop'),
      downloads: join(homedir(), 'Downloads'),
      exe: process.execPath,
      userData: this.switchValue('user-data-dir') ?? join(appData, this.name),
      logs: join(appData, this.name, 'logs'),
    };
    const path = this.paths.get(name) ?? usual[name];
    if (!path) throw new Error(`Failed to get '${name}' path`);
    return path;
  }

  setPath(name: string, path: string): void {
    this.paths.set(name, path);
  }

  requestSingleInstanceLock(): boolean {
    // The lock goes by the userData folder as it is at this moment, so a setPath for it has to
    // come before.
    return lockInstance(this.getPath('userData'), (args, workingDirectory) =>
      this.emit('second-instance', {}, args, workingDirectory, {}),
    );
  }

  isReady = () => this.ready;

  whenReady(): Promise<void> {
    // Later callers get the same promise, so the browser is started once however often this is
    // called.
    this.starting ??= this.start();
    return this.starting;
  }

  /** Asks everybody first: whoever keeps a window open keeps the program running. */
  quit(): void {
    if (this.quitting || isPrevented(this, 'before-quit')) return;
    this.quitting = true;
    void this.closeAll();
  }

  /** Once this one has ended. */
  relaunch(): void {
    const [program = '', ...args] = process.argv;
    // Only arranged here; nothing starts until the process exits. Detached and unreferenced, the
    // new process does not depend on this one.
    process.once('exit', () => spawn(program, args, { stdio: 'inherit', detached: true }).unref());
  }

  exit(code = 0): void {
    void this.end(code);
  }

  focus(): void {
    BrowserWindow.getAllWindows()
      .find((window) => window.isVisible())
      ?.focus();
  }

  setBadgeCount(): boolean {
    unavailable('badge of the application');
    return false;
  }

  isDefaultProtocolClient = () => false;
  removeAsDefaultProtocolClient = () => true;
  showEmojiPanel = () => unavailable('emoji panel');

  setAsDefaultProtocolClient(): boolean {
    unavailable('handler for links');
    return false;
  }

  setAppUserModelId(): void {}

  private switchValue(name: string): string | undefined {
    // The last entry wins, as when a switch is given twice. For lang, the entry --lang=de is cut
    // after 7 characters and gives de, while a bare --lang gives an empty string; undefined means
    // that it was not given.
    const found = this.switches.findLast((entry) => entry === `--${name}` || entry.startsWith(`--${name}=`));
    return found?.slice(name.length + 3);
  }

  private async start(): Promise<void> {
    // The random part lets the anchor be told from any other window on the desktop when it is
    // looked up by title to be hidden.
    const anchorTitle = `anchor ${randomUUID()}`;
    const { anchorUrl, questionUrl } = await startQuestionServer(
      anchorTitle,
      (id, input) => WebContents.fromId(id)?.offerKey(input) ?? false,
    );
    const desktop = await X11Desktop.open();
    const chromium = await Chromium.start({
      anchorUrl,
      userData: this.getPath('userData'),
      userAgent: this.userAgentFallback,
      switches: this.switches,
    });
    this.chromium = chromium;
    // Comes before ready is announced, since the windows that the program makes from then on need
    // the browser and the desktop.
    setRuntime({ chromium, desktop, questionUrl });
    this.follow(chromium, desktop);
    WebContents.created = (page) => this.emit('web-contents-created', {}, page);
    desktop.hide(await desktop.find(anchorTitle));
    await screen.read(desktop);
    await session.defaultSession.followDownloads(chromium, this.getPath('downloads'));
    for (const signal of ['SIGINT', 'SIGTERM'] as const) {
      // Having a handler also keeps the signal from ending the process at once, so the windows can
      // still be asked.
      process.on(signal, async () => {
        // Electron always knows where its windows are; we may not have heard of the last move yet.
        await Promise.all(BrowserWindow.getAllWindows().map((window) => window.refresh()));
        this.quit();
      });
    }
    this.ready = true;
    this.emit('ready', {});
  }

  private follow(chromium: Chromium, desktop: X11Desktop): void {
    chromium.on('exit', () => {
      // end clears the field before it stops the browser, so only an exit that nobody asked for
      // gets here and ends the program with code 1.
      if (this.chromium) void this.end(1);
    });
    chromium.on('closed', (page) => {
      // The window leaves the list first; otherwise the count on the next line would still include
      // it.
      find((window) => window.hasPage(page))?.gone();
      if (!this.quitting && BrowserWindow.getAllWindows().length === 0) this.allClosed();
    });
    const windowOf = (xWindow: number) => find((window) => window.isXWindow(xWindow));
    desktop.on('active', (xWindow) => {
      const window = windowOf(xWindow);
      const before = focusMoved(window);
      if (before) this.emit('browser-window-blur', {}, before);
      // Asks the window again because focusMoved ignores one that is still hidden, and that one
      // must not be reported as focused.
      if (window?.isFocused()) this.emit('browser-window-focus', {}, window);
    });
    desktop.on('title', (xWindow, title) => windowOf(xWindow)?.titleChanged(title));
    desktop.on('changed', (xWindow) => {
      const refresh = () => void windowOf(xWindow)?.refresh();
      refresh();
      setTimeout(refresh, 100); // the browser may hear of it later than we do
    });
  }

  private allClosed(): void {
    // emit returns false when nobody listens, and then the program quits by itself, as Electron
    // does.
    if (!this.emit('window-all-closed')) this.quit();
  }

  private async closeAll(): Promise<void> {
    for (const window of BrowserWindow.getAllWindows()) {
      if (window.isDestroyed()) continue; // while another one closed
      // Listens before asking, so that the event cannot be missed.
      const closed = once(window, 'closed');
      if (!window.requestClose()) {
        // One refusal calls off the whole quit; windows that have closed by then stay closed.
        this.quitting = false;
        return;
      }
      await closed;
    }
    if (isPrevented(this, 'will-quit')) this.quitting = false;
    else await this.end(0);
  }

  private async end(code: number): Promise<void> {
    const { chromium } = this;
    this.chromium = undefined;
    this.quitting = true;
    this.emit('quit', {}, code);
    await chromium?.end();
    process.exit(code);
  }
}

export const app = new App();
