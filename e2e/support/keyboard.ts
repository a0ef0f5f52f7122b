import type { Page } from 'playwright-core';

/** What has the focus, in the words of a screen reader. */
export const focused = (page: Page) =>
  page.evaluate(() => {
    const { activeElement: at } = document;
    const label = (at as HTMLInputElement | null)?.labels?.[0];
    return (label ?? at)?.ariaLabel ?? (label ?? at)?.textContent?.trim();
  });
