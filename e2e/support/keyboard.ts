import type { Page } from 'playwright-core';

/** What has the focus, in the words of a screen reader. */
export const focused = (page: Page) =>
  page.evaluate(() => {
    const { activeElement: at } = document;
    const label = (at as HTMLInputElement | null)?.labels?.[0];
    return (label ?? at)?.ariaLabel ?? (label ?? at)?.textContent?.trim();
  });

/**
 * The start leads the keyboard to its page, and would take it back from whoever is quicker than people are. A window that
 * lies behind others keeps it where it is.
 */
export const keyboardIsLed = (page: Page) =>
  page
    .waitForFunction(() => document.activeElement !== document.body, undefined, { timeout: 3000 })
    .catch(() => undefined);
