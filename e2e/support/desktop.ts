import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { cpSync, mkdirSync, mkdtempSync, readFileSync, rmSync, symlinkSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join, resolve } from 'node:path';
import { type Browser, chromium, type Locator, type Page } from 'playwright-core';
import { vi } from 'vitest';
import type { AppWindow } from '#foundation/contract/windows';
import { TestDisplay } from '../../electron-standin/test-display';

/** Windows take their time on a busy machine. */
const patient = { timeout: 50_000, interval: 100 };

/** The desktop application on a screen of its own; what it keeps lasts until `remove`. */
export class DesktopApp {
  private readonly display = new TestDisplay();
  private readonly folder = mkdtempSync(join(tmpdir(), 'desktop-'));
  private process: ChildProcess | undefined;
  private browser: Browser | undefined;
  private program = 'dist/host-standin/main.js';

  async start(server: string, ...args: string[]): Promise<void> {
    if (!this.display.name) await this.display.start();
    const portFile = join(this.folder, 'DevToolsActivePort');
    rmSync(portFile, { force: true });
    this.process = this.spawn(`--server=${server}`, '--remote-debugging-port=0', ...args);
    const port = await vi.waitFor(() => {
      const [written] = readFileSync(portFile, 'utf8').split('\n');
      // The file is there a moment before its content.
      if (!written) throw new Error('The port is not known yet');
      return written;
    }, patient);
    this.browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`);
    // After a login, a window loads its whole application anew.
    this.browser.contexts()[0]?.setDefaultTimeout(patient.timeout);
  }

  /** From the next start on, it runs with nothing but what an installer brings. */
  pack(): void {
    const archive = join(this.folder, 'resources/app.asar');
    const { main, dependencies, optionalDependencies } = JSON.parse(readFileSync('package.json', 'utf8'));
    this.program = join(archive, main);
    cpSync('dist/host-standin', dirname(this.program), { recursive: true });
    cpSync('package.json', join(archive, 'package.json'));
    symlinkSync(resolve('dist/ui'), join(archive, 'dist/ui'));
    // The last one is what the stand-in for Electron needs.
    for (const name of Object.keys({ ...dependencies, ...optionalDependencies, x11: '' })) {
      const link = join(archive, 'node_modules', name);
      mkdirSync(dirname(link), { recursive: true });
      symlinkSync(resolve('node_modules', name), link);
    }
  }

  /** Waits until a window of this type shows its page; a crashed one doesn't count. */
  window(type: AppWindow): Promise<Page> {
    return vi.waitFor(() => {
      const page = this.find(type);
      if (!page) throw new Error(`There is no ${type} window`);
      return page;
    }, patient);
  }

  /** Whether there is such a window right now. */
  find(type: AppWindow): Page | undefined {
    return this.pages.find((page) => page.url().includes(`windowtype=${type.toLowerCase()}&`));
  }

  /** Whatever window shows this, such as a question of the host or somebody else's page. */
  seen(what: (page: Page) => Locator): Promise<Locator> {
    return vi.waitFor(async () => {
      for (const found of this.pages.map(what)) if (await found.isVisible()) return found;
      throw new Error('No window shows this');
    }, patient);
  }

  /** No window shows this any more. */
  gone(what: (page: Page) => Locator): Promise<void> {
    return vi.waitFor(async () => {
      for (const found of this.pages.map(what))
        if (await found.isVisible()) throw new Error('It is still there');
    }, patient);
  }

  /** Wherever the button is; what it stands on may just be moving to another window. */
  press(what: (page: Page) => Locator): Promise<void> {
    return vi.waitFor(async () => (await this.seen(what)).click({ timeout: 8000 }), patient);
  }

  /** With the mouse of the screen, which also brings the window in front. */
  async click(target: Locator): Promise<void> {
    await target.click({ trial: true });
    const { x, y, width, height } = (await target.boundingBox())!;
    const { left = 0, top = 0 } = (await placeOf(target.page())).place;
    await this.display.click(left + x + width / 2, top + y + height / 2);
  }

  async crash(page: Page): Promise<void> {
    const crashed = new Promise((resolve) => page.once('crash', resolve));
    const session = await page.context().newCDPSession(page);
    session.send('Page.crash').catch(() => {}); // it can't answer any more
    await crashed;
  }

  /** The program once more, as if the user clicked its icon or a link; it ends by itself. */
  async startAgain(...link: string[]): Promise<number | null> {
    const [code] = await once(this.spawn(...link), 'exit');
    return code;
  }

  /** As the system asks a program to end. */
  async quit(): Promise<number | null> {
    const { process } = this;
    if (!process) return null;
    const isRunning = process.exitCode === null && process.signalCode === null;
    const exit = isRunning ? once(process, 'exit') : [process.exitCode];
    process.kill();
    const [code] = await exit;
    this.process = undefined;
    return code;
  }

  async remove(): Promise<void> {
    await this.quit();
    this.display.stop();
    rmSync(this.folder, { recursive: true, force: true, maxRetries: 5 });
  }

  private get pages(): Page[] {
    return this.browser?.contexts()[0]?.pages() ?? [];
  }

  private spawn(...args: string[]): ChildProcess {
    return spawn('node', [this.program, `--user-data-dir=${this.folder}`, '--accept-lang=de-DE', ...args], {
      stdio: 'ignore',
      env: { ...process.env, DISPLAY: this.display.name },
    });
  }
}

/** Where the window stands, and putting it elsewhere as a user would. */
export async function placeOf(page: Page) {
  const session = await page.context().newCDPSession(page);
  const { windowId, bounds } = await session.send('Browser.getWindowForTarget');
  const { left, top, width, height } = bounds;
  return {
    place: { left, top, width, height },
    move: (to: { left: number; top: number; width: number; height: number }) =>
      session.send('Browser.setWindowBounds', { windowId, bounds: to }),
  };
}
