import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import type { ConsoleMessage, Page, WebError } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect } from 'vitest';
import { ownServer, TestServer, type User } from './server';
import { giveBackWindow, takeWindow } from './windows';

export interface Look {
  /** Is logged in already, which takes half the time of a login by hand. */
  readonly user?: User;
  readonly language?: 'de' | 'en';
  readonly scheme?: 'light' | 'dark';
  readonly size?: 'wide' | 'narrow';
}

/** Runs in the page before its own scripts do. */
export type PageScript = (() => void) | { readonly content: string };

/** A window that a test has opened, and how to leave it as if nothing had happened. */
interface OpenWindow {
  readonly page: Page;
  close(): Promise<void>;
}

const sizes = { wide: { width: 1280, height: 800 }, narrow: { width: 390, height: 844 } };
const results = 'e2e/results';

/** Our own address, where the application itself is not needed; it loads at once. */
export const emptyPage = 'assets/branding/edition.json';

/**
 * A practice server for one test file, and windows in the browser of all files. Every window of a test is emptied after
 * it, unless all tests share theirs, and whatever a page reported as an error fails the test.
 */
export class TestApp {
  readonly server = new TestServer();
  private readonly opened: OpenWindow[] = [];
  private errors: string[] = [];
  private expected: RegExp[] = [];

  constructor({ sharesWindows = false } = {}) {
    beforeAll(() => this.server.start());
    afterAll(async () => {
      await this.closeAll();
      await this.server.end();
    });
    afterEach(async ({ task }) => {
      const surprising = this.errors.filter((text) => !this.expected.some((pattern) => pattern.test(text)));
      if (task.result?.state === 'fail') await this.photographAll(task.name);
      if (!sharesWindows) await this.closeAll();
      if (task.result?.state === 'fail') await this.server.recover();
      [this.errors, this.expected] = [[], []];
      expect(surprising, 'errors of the page').toEqual([]);
    });
  }

  /** A window in a browser of its own. */
  async open(look: Look = {}, path = '', before?: PageScript): Promise<Page> {
    const { user, language = 'de', scheme = 'light', size = 'wide' } = look;
    const locale = language === 'de' ? 'de-DE' : 'en-GB';
    const page = await takeWindow(locale);
    const context = page.context();
    context.on('weberror', this.heardError).on('console', this.heardLine);
    // Whoever tests another server knows it.
    if (!ownServer) {
      const key = `known-server:${new URL(this.server.address).href}`;
      await page.addInitScript((name) => localStorage.setItem(name, 'true'), key);
    }
    const script = before && (await page.addInitScript(before));
    this.opened.push({
      page,
      close: async () => {
        context.off('weberror', this.heardError).off('console', this.heardLine);
        await script?.dispose();
        await giveBackWindow(page, locale, this.server.pageUrl(emptyPage));
      },
    });
    await Promise.all([
      page.setViewportSize(sizes[size]),
      page.emulateMedia({ colorScheme: scheme }),
      user && this.server.logIn(context.request, user),
    ]);
    await page.goto(this.server.pageUrl(path));
    return page;
  }

  /** Errors that belong to the test, such as those about a server that is switched off. */
  expectErrors(...patterns: RegExp[]): void {
    this.expected.push(...patterns);
  }

  /** Lands as NAME.png among the results, to be looked at. */
  async photograph(page: Page, name: string): Promise<void> {
    mkdirSync(results, { recursive: true });
    await page.screenshot({ path: join(results, `${name}.png`) });
  }

  private readonly heardError = (error: WebError) => {
    const reason = error.error();
    this.errors.push(reason.stack ?? String(reason));
  };

  private readonly heardLine = (line: ConsoleMessage) => {
    if (line.type() === 'error') this.errors.push(`${line.text()} (${line.location().url})`);
  };

  private async closeAll(): Promise<void> {
    await Promise.all(this.opened.splice(0).map((window) => window.close()));
  }

  private async photographAll(name: string): Promise<void> {
    const pages = this.opened.flatMap(({ page }) => page.context().pages());
    const file = `failed ${name}`.replace(/[^\wäöüß]+/gi, '-');
    for (const [index, page] of pages.entries()) {
      await this.photograph(page, `${file}-${index + 1}`).catch(() => undefined);
    }
  }
}
