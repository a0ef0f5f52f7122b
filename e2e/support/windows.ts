import { type Browser, chromium, type Page } from 'playwright-core';
import { inject } from 'vitest';
import { PromiseHelper } from '#foundation/contract/promises';

/** Makes every page so many times slower, which shows the tests that read too early. */
const { SLOWER } = process.env;

/** A page that was just reloading by itself may never come to the next one. */
const emptyingMsecs = 10_000;

/** Files that run one after the other share what follows. */
let browser: Promise<Browser> | undefined;

/** Emptied windows, by language: a browser knows our programs there, which saves half the work of a start. */
const spare = new Map<string, Page[]>();

export async function takeWindow(language: string): Promise<Page> {
  const used = spare.get(language)?.pop();
  if (used) return used;
  browser ??= chromium.connect(inject('browser'));
  const context = await (await browser).newContext({
    locale: language,
    permissions: ['microphone', 'camera', 'notifications'],
  });
  // So that a slow machine fails no test, and a failing one still says what it waited for.
  context.setDefaultTimeout(60_000);
  const page = await context.newPage();
  if (SLOWER) {
    const session = await context.newCDPSession(page);
    await session.send('Emulation.setCPUThrottlingRate', { rate: Number(SLOWER) });
  }
  return page;
}

/** Nothing of what a test did may last, not even its place in the window's history. */
export async function giveBackWindow(page: Page, language: string, emptyPage: string): Promise<void> {
  try {
    await PromiseHelper.timeoutPromise(empty(page, emptyPage), emptyingMsecs);
    spare.set(language, [...(spare.get(language) ?? []), page]);
  } catch {
    // The test has closed it, switched the server off, or left it on its way to another page.
    await page.context().close();
  }
}

async function empty(page: Page, emptyPage: string): Promise<void> {
  const context = page.context();
  for (const other of context.pages()) if (other !== page) await other.close();
  // Who still answered the browser's questions would do so in the next test, too.
  page.removeAllListeners('dialog');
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
}
