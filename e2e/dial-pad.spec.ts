/*
 * Drives the dial pad in a browser page and checks that its buttons and the keyboard write into
 * one field at the caret, that it is there again after a reload, and that its keys can still be
 * clicked in a narrow window.
 */
import { describe, expect, it } from 'vitest';
import { TestApp } from './support/app';
import { ownServer, users } from './support/server';

const app = new TestApp();
const [anna] = users;

describe.runIf(ownServer)('the dial pad', () => {
  it('writes into the field for numbers, and comes back with the window', async () => {
    const page = await app.open({ user: anna });
    const pad = page.locator('dialpad-app');
    await page.getByRole('button', { name: 'Tastenfeld' }).click();
    const type = async (...keys: string[]) => {
      for (const name of keys) await pad.getByRole('button', { name, exact: true }).click();
    };
    const field = page.getByLabel('Nummer');
    await type('1', '4');
    await page.keyboard.type('2');
    // The field holds 142 and the caret goes before the 2, so 1 and # land there: 14, 1#, 2.
    await field.press('ArrowLeft');
    await type('1', '#');
    await expect.poll(() => field.inputValue()).toBe('141#2');
    await app.photograph(page, 'dial-pad');
    await page.reload();
    await pad.waitFor();

    // In a narrow window, what the first digit finds leaves the keys free.
    await page.setViewportSize({ width: 700, height: 700 });
    await type('3');
    await page.getByRole('option').first().waitFor();
    await type('6', '9', '#');
    await expect.poll(() => field.inputValue()).toBe('369#');
  });
});
