import type { Locator, Page } from 'playwright-core';

/** Presses what a row is called: names of other entities beside it open those. */
export const openRow = (list: Page | Locator, name: string, row = name): Promise<void> =>
  list.getByRole('row', { name: row }).getByText(name, { exact: true }).first().click();
