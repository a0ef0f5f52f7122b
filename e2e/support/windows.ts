import type { Browser, Page } from 'playwright-core';

/** Emptied windows, by language: a browser knows our programs there, which saves half the work of a start. */
export class Windows {
  private readonly spare = new Map<string, Page[]>();

  constructor(private readonly browser: Browser) {}

  async take(language: string): Promise<Page> {
    const used = this.spare.get(language)?.pop();
    if (used) return used;
    const context = await this.browser.newContext({
      locale: language,
      permissions: ['microphone', 'camera', 'notifications'],
    });
    return context.newPage();
  }

  /** Nothing of what a test did may last: not even its place in the window's history. */
  async giveBack(page: Page, language: string, emptyPage: string): Promise<void> {
    const context = page.context();
    try {
      for (const other of context.pages()) if (other !== page) await other.close();
      await page.goto(emptyPage);
      await page.evaluate(async () => {
        localStorage.clear();
        sessionStorage.clear();
        for (const { name } of await indexedDB.databases()) if (name) indexedDB.deleteDatabase(name);
        for (const name of await caches.keys()) await caches.delete(name);
      });
      const session = await context.newCDPSession(page);
      await session.send('Page.resetNavigationHistory');
      await session.detach();
      await Promise.all([context.clearCookies(), page.unrouteAll(), page.mouse.move(-1, -1)]);
      this.spare.set(language, [...(this.spare.get(language) ?? []), page]);
    } catch {
      // The test has closed it, or switched the server off.
      await context.close();
    }
  }
}
