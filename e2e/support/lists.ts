import type { Locator, Page } from 'playwright-core';
import { vi } from 'vitest';

/** Presses what a row is called: names of other entities beside it open those. */
export const openRow = (list: Page | Locator, name: string, row = name): Promise<void> =>
  list.getByRole('row', { name: row }).getByText(name, { exact: true }).first().click();

/** The button comes with the pointer; a list that still loads moves away from it. */
export const callFromList = (page: Page, name: string) =>
  vi.waitFor(
    async () => {
      await page.getByRole('button', { name }).first().hover();
      await page.getByRole('button', { name: `${name} anrufen` }).click({ timeout: 5000 });
    },
    { timeout: 50_000 },
  );
