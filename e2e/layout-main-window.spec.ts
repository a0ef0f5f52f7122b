/*
 * Drives the main window as a logged-in user: opening, moving and closing tabs, side panels, the
 * menu, a change of language and the keyboard. The small helpers find buttons and tabs by their
 * accessible names, so a test also fails when such a name changes. Each test opens its own page,
 * and within a test the steps build on each other, since the tabs left by one step are the start
 * of the next. Everything here needs the own server.
 */
import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { expectAccessible } from './support/accessible';
import { type Look, TestApp } from './support/app';
import { focused } from './support/keyboard';
import { mainWindow } from './support/login';
import { ownServer, users } from './support/server';

const app = new TestApp();
const [anna] = users;

async function openMainWindow(look: Look = {}): Promise<Page> {
  const page = await app.open({ ...look, user: anna });
  await mainWindow(page).waitFor();
  return page;
}

/**
 * Playwright ignores exact for a regular expression, so it matters for plain strings only: 'Neu'
 * must not also find a longer name that contains it.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true });
/**
 * Waiting for this proves that the tab is in front, not merely that it exists.
 */
const selected = (page: Page, name: string) => page.getByRole('tab', { name, selected: true });

async function openChanges(page: Page): Promise<void> {
  await button(page, 'Menü').click();
  // The search is limited to the menu, because a button of the same name may stand elsewhere in
  // the window.
  await page
    .getByRole('navigation', { name: /^Men[uü]$/ })
    .getByRole('button', { name: 'Änderungen' })
    .click();
  await selected(page, 'Änderungen').waitFor();
}

describe.runIf(ownServer)('the main window', () => {
  it('opens, arranges and closes apps, and is found again as it was', async () => {
    const page = await openMainWindow();
    const contacts = page.getByRole('region', { name: 'Kontakte' });
    await contacts.getByText('Jonas Keller').waitFor();

    await openChanges(page);
    // Back and forward switch between tabs here. Both tabs stay open, which the order check below
    // relies on.
    await button(page, 'Zurück').click();
    await selected(page, 'Willkommen').waitFor();
    await button(page, 'Vor').click();
    await selected(page, 'Änderungen').waitFor();

    // Read anew at each poll, since the tabs may settle only some time after the drop.
    const order = () => page.getByRole('tab').allTextContents();
    await tab(page, 'Änderungen').dragTo(tab(page, 'Willkommen'));
    await expect.poll(order).toEqual(['Änderungen', 'Willkommen']);

    await button(page, 'Seitenleisten').click();
    await page.getByRole('switch', { name: 'Seitenleisten anzeigen' }).click();
    await contacts.waitFor({ state: 'hidden' });
    await page.keyboard.press('Escape');
    // Order, selected tab and hidden side panels must all come back after this. The panels are
    // checked last, when the tabs already stand, so that a page still empty does not pass for one
    // with hidden panels.
    await page.reload();
    await selected(page, 'Änderungen').waitFor();
    await expect.poll(order).toEqual(['Änderungen', 'Willkommen']);
    await contacts.waitFor({ state: 'hidden' });
    // The panels were switched off while 'Änderungen' was in front, and with 'Willkommen' in front
    // the contacts are shown again.
    await tab(page, 'Willkommen').click();
    await contacts.waitFor();

    await button(page, '2 geöffnete Tabs').click();
    await button(page, 'Änderungen schließen').click();
    await tab(page, 'Änderungen').waitFor({ state: 'detached' });
    await page.getByRole('heading', { name: 'Kontakte' }).hover();
    // Rooms stand above them, notifications behind them.
    await button(page, 'Schließen').nth(1).click();
    await contacts.waitFor({ state: 'detached' });
  });

  it('opens a conversation once, and asks before another language costs what is typed', async () => {
    // Another user than in the other tests, one who has 'Anna Berg' among the contacts.
    const page = await app.open({ user: users[2] });
    await mainWindow(page).waitFor();
    await page.getByRole('region', { name: 'Kontakte' }).getByText('Anna Berg').dblclick();
    await selected(page, 'Anna Berg').waitFor();
    await button(page, 'Menü').click();
    await page
      .getByRole('navigation', { name: /^Men[uü]$/ })
      .getByRole('button', { name: 'Rollen' })
      .click();
    await button(page, 'Neu').click();
    const name = page.getByRole('textbox', { name: 'Name' });
    await name.fill('Nachtdienst');
    // Only the first three titles are compared. The tab of the new role follows them, and its
    // title is left open.
    const tabs = await page.getByRole('tab').allTextContents();
    expect(tabs.slice(0, 3)).toEqual(['Willkommen', 'Anna Berg', 'Rollen']);

    await tab(page, 'Willkommen').click();
    await button(page, 'English').click();
    // The question names what is unsaved between the colon and the warning, and the pattern
    // accepts any text there.
    await page.getByText(/Noch nicht gespeichert: .+ Ihre Änderungen gehen verloren/).waitFor();
    await button(page, 'Weiterarbeiten').click();
    // The role being typed is in the last tab. Its text must have survived both the change of tab
    // and the refused change of language.
    await page.getByRole('tab').last().click();
    expect(await name.inputValue()).toBe('Nachtdienst');
  });

  it('is led by the keyboard alone', async () => {
    const page = await openMainWindow();
    await page.keyboard.press('F6');
    await expect.poll(() => focused(page)).toBe('Menü');
    await page.keyboard.press('Enter');
    const menu = page.getByRole('navigation', { name: /^Men[uü]$/ });
    await menu.waitFor();
    // The bound of 40 steps keeps a menu without this entry from looping for ever. The test then
    // fails at the wait below instead.
    for (let steps = 0; steps < 40 && (await focused(page)) !== 'Änderungen'; steps++) {
      await page.keyboard.press('ArrowDown');
    }
    await page.keyboard.press('Enter');
    await selected(page, 'Änderungen').waitFor();

    await page.keyboard.press('Alt+ArrowLeft');
    await selected(page, 'Willkommen').waitFor();
    // The arrow keys move between tabs only when a tab has the focus, so it is set here first.
    await tab(page, 'Willkommen').focus();
    await page.keyboard.press('ArrowRight');
    await expect.poll(() => focused(page)).toBe('Änderungen');
    await page.keyboard.press('Delete');
    await tab(page, 'Änderungen').waitFor({ state: 'detached' });
    // Focus must land on the remaining tab. If it fell back to the document, a keyboard user would
    // have to start over.
    await expect.poll(() => focused(page)).toBe('Willkommen');
  });

  it.each<[string, Look]>([
    ['light and German', { scheme: 'light', language: 'de' }],
    ['dark and English', { scheme: 'dark', language: 'en' }],
  ])('can be used by everybody when it is %s', async (name, look) => {
    const page = await app.open({ ...look, user: anna });
    // The name follows the language, while the pattern for the navigation below matches both
    // spellings.
    const menu = button(page, look.language === 'de' ? 'Menü' : 'Menu');
    await page.getByText('Jonas Keller').first().waitFor();
    await expectAccessible(page);
    // The name of the case becomes part of the picture's name: 'dark and English' gives
    // main-window-dark-and-English.
    await app.photograph(page, `main-window-${name.replaceAll(' ', '-')}`);
    await menu.click();
    await page.getByRole('navigation', { name: /^Men[uü]$/ }).waitFor();
    // Checked a second time, because the open menu adds elements that the first check could not
    // see.
    await expectAccessible(page);
  });
});
