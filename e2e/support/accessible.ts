import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import type { AxeResults } from 'axe-core';
import type { Page } from 'playwright-core';
import { expect } from 'vitest';

const axe = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8');

/** Everybody can use the page, or a part of it, as it stands now, as far as a program can tell. */
export async function expectAccessible(page: Page, part = 'body'): Promise<void> {
  // Not as an element of the page, which runs nothing but its own files.
  await page.evaluate(axe);
  // Describing all that is in order would take it three times as long.
  const options = `{ resultTypes: ['violations'] }`;
  const { violations } = await page.evaluate<AxeResults>(`axe.run(${JSON.stringify(part)}, ${options})`);
  const serious = violations.filter(({ impact }) => impact === 'serious' || impact === 'critical');
  expect(
    serious.map(({ help, nodes }) => `${help}: ${nodes.map(({ target }) => target.join(' ')).join(', ')}`),
  ).toEqual([]);
}
