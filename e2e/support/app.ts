import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { type Browser, type BrowserContext, chromium, type Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, inject } from 'vitest';
import { TestServer, type User } from './server';

export interface Look {
  /** Is logged in already, which takes half the time of a login by hand. */
  readonly user?: User;
  readonly language?: 'de' | 'en';
  readonly scheme?: 'light' | 'dark';
  readonly size?: 'wide' | 'narrow';
}

/** Runs in the page before its own scripts do. */
export type PageScript = (() => void) | { readonly content: string };

const sizes = { wide: { width: 1280, height: 800 }, narrow: { width: 390, height: 844 } };
const results = 'e2e/results';

/**
 * A practice server for one test file, and windows in the browser of all files. Every window of a test is closed after
 * it, unless all tests share theirs, and whatever a page reported as an error fails the test.
 */
export class TestApp {
  readonly server = new TestServer();
  private browser!: Browser;
  private contexts: BrowserContext[] = [];
  private errors: string[] = [];
  private expected: RegExp[] = [];

  constructor({ sharesWindows = false } = {}) {
    beforeAll(async () => {
      [this.browser] = await Promise.all([chromium.connect(inject('browser')), this.server.start()]);
    });
    afterAll(async () => {
      await this.browser?.close();
      await this.server.end();
    });
    afterEach(async ({ task }) => {
      const surprising = this.errors.filter((text) => !this.expected.some((pattern) => pattern.test(text)));
      if (task.result?.state === 'fail') await this.photographAll(task.name);
      if (!sharesWindows) await Promise.all(this.contexts.splice(0).map((context) => context.close()));
      [this.errors, this.expected] = [[], []];
      expect(surprising, 'errors of the page').toEqual([]);
    });
  }

  /** A window in a browser of its own. */
  async open(look: Look = {}, path = '', before?: PageScript): Promise<Page> {
    const { user, language = 'de', scheme = 'light', size = 'wide' } = look;
    const context = await this.browser.newContext({
      locale: language === 'de' ? 'de-DE' : 'en-GB',
      colorScheme: scheme,
      viewport: sizes[size],
      permissions: ['microphone', 'camera', 'notifications'],
    });
    this.contexts.push(context);
    context.on('page', (page) => this.watch(page));
    if (user) await this.server.logIn(context.request, user);
    const page = await context.newPage();
    if (before) await page.addInitScript(before);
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

  private watch(page: Page): void {
    page.on('pageerror', (error) => this.errors.push(error.stack ?? String(error)));
    page.on('console', (line) => {
      if (line.type() === 'error') this.errors.push(`${line.text()} (${line.location().url})`);
    });
  }

  private async photographAll(name: string): Promise<void> {
    const pages = this.contexts.flatMap((context) => context.pages());
    const file = `failed ${name}`.replace(/[^\wäöüß]+/gi, '-');
    for (const [index, page] of pages.entries()) {
      await this.photograph(page, `${file}-${index + 1}`).catch(() => undefined);
    }
  }
}
