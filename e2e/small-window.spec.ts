/*
 * Drives the application in a narrow window of 390 by 844 pixels and checks switching between
 * apps, growing wide, an incoming call, the browser's history, the keyboard and accessibility.
 * Each test opens its own page from the shared `app` and finds elements mostly by role and German
 * name. Waiting for something to appear or go away is often the assertion itself, as a wait that
 * times out fails the test. Errors reported by the page fail it too, through the hooks of TestApp.
 */
import { type Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { expectAccessible } from './support/accessible';
import { type Look, TestApp } from './support/app';
import { focused } from './support/keyboard';
import { mainWindow } from './support/login';
import { ownServer, users } from './support/server';

/**
 * The constructor registers Vitest hooks, so it has to run while the file is loaded, not inside a
 * test. They start the server once and close the windows after each test.
 */
const app = new TestApp();

async function openSmallWindow(look: Look = {}): Promise<Page> {
  // `look` is spread last and wins over the values before it: `{ user: users[2] }` changes the
  // user but leaves the window narrow.
  const page = await app.open({ user: users[0], size: 'narrow', ...look });
  await mainWindow(page).waitFor();
  return page;
}

/**
 * Playwright matches names by substring unless told otherwise, so 'Änderungen' would also find
 * 'Änderungen schließen'.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
/** The app that fills the window. */
const shown = (page: Page, name: string) => page.getByRole('main', { name, exact: true });

describe.runIf(ownServer)('a small window', () => {
  it('shows one app at a time, and leads to all others', async () => {
    const page = await openSmallWindow();
    await shown(page, 'Willkommen').waitFor();
    await button(page, 'Kontakte').click();
    await shown(page, 'Kontakte').getByText('Jonas Keller').waitFor();
    await shown(page, 'Willkommen').waitFor({ state: 'hidden' });
    await app.photograph(page, 'small-window-contacts');

    await button(page, 'Menü').click();
    await button(page, 'Änderungen').click();
    await shown(page, 'Änderungen').waitFor();
    // The app in view has to survive a reload, so it can't be kept in the page's memory alone.
    await page.reload();
    await shown(page, 'Änderungen').waitFor();

    await button(page, 'Änderungen').click();
    const open = page.getByRole('dialog', { name: 'Geöffnete Tabs' });
    await open.getByRole('button', { name: 'Änderungen schließen' }).click();
    await open.getByRole('button', { name: 'Willkommen', exact: true }).click();
    await shown(page, 'Willkommen').waitFor();
    await open.waitFor({ state: 'detached' });
  });

  it('becomes a wide one with the same apps', async () => {
    const page = await openSmallWindow();
    await button(page, 'Kontakte').click();
    await shown(page, 'Kontakte').waitFor();
    await page.setViewportSize({ width: 1280, height: 800 });
    await page.getByRole('tab', { name: 'Willkommen', selected: true }).waitFor();
    await page.getByRole('region', { name: 'Kontakte', exact: true }).getByText('Jonas Keller').waitFor();
    // Kontakte has become a region, which leaves Willkommen as the one tab.
    await expect.poll(() => page.getByRole('tab').count()).toBe(1);
  });

  it('leaves whoever calls in sight while a menu is open', async () => {
    const page = await openSmallWindow({ user: users[2] });
    await button(page, 'Menü').click();
    await button(page, 'Geräte').click();
    await button(page, 'Mehr').click();
    await page.getByRole('menu').waitFor();
    await app.server.control.call({ from: 'ruth', to: 'lena' });
    // A trial click makes the checks of a real one, including that nothing covers the button, but
    // doesn't press it. The call goes on ringing and can still be declined below.
    await button(page, 'Annehmen').click({ trial: true });
    await page.getByRole('menuitemcheckbox', { name: 'Parallelruf' }).click();
    await page.getByRole('menu').waitFor({ state: 'detached' });
    await button(page, 'Ablehnen').click();
  });

  it("follows the browser's way back out of what is open, and only then away", async () => {
    const page = await openSmallWindow();
    // Going back finishes only after this returns, so each use is followed by a wait for its
    // effect. The four uses leave the menu, the contact, the Kontakte app and finally the page
    // itself.
    const back = async () => {
      // Nobody is quick enough to go back while the step before is still underway.
      await page.waitForFunction(() => history.state?.opened);
      await page.evaluate(() => history.back());
    };
    // As by a bookmark of this page.
    await page.evaluate(() => location.assign('#elsewhere'));
    await button(page, 'Kontakte').click();
    await shown(page, 'Kontakte').getByText('Jonas Keller').click();
    await shown(page, 'Jonas Keller').waitFor();
    await button(page, 'Menü').click();
    await button(page, 'Änderungen').waitFor();
    await back();
    await button(page, 'Änderungen').waitFor({ state: 'detached' });
    await shown(page, 'Jonas Keller').waitFor();
    // Where it opens no card.
    await page.mouse.move(0, 0);
    await back();
    await shown(page, 'Kontakte').waitFor();
    await back();
    await shown(page, 'Willkommen').waitFor();
    await back();
    await button(page, 'Kontakte').waitFor({ state: 'detached' });
  });

  it('is led by the keyboard alone', async () => {
    const page = await openSmallWindow();
    await button(page, 'Kontakte').focus();
    await page.keyboard.press('Enter');
    await shown(page, 'Kontakte').waitFor();
    await page.keyboard.press('F6');
    await expect.poll(() => focused(page)).toBe('Ihr Status: Erreichbar');
    await page.keyboard.press('Tab');
    await expect.poll(() => focused(page)).toMatch(/^Kontakte/);
    await page.keyboard.press('Enter');
    await page.getByRole('dialog', { name: 'Geöffnete Tabs' }).waitFor();
    await page.keyboard.press('Escape');
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    // The focus has to return to the button that opened the dialog, or whoever uses the keyboard
    // would lose their place.
    await expect.poll(() => focused(page)).toMatch(/^Kontakte/);
  });

  it('lets one type a name into a field whose list covers it', async () => {
    const page = await app.open({ user: users[2], size: 'narrow' }, '?app=UserApp');
    await shown(page, 'Benutzer').getByText('Anna Berg').waitFor();
    await button(page, 'Hinzufügen').click();
    await page.getByRole('combobox', { name: 'Rollen' }).focus();
    await page.keyboard.type('teamleitung', { delay: 50 });
    // The text has to arrive in the last search box, although the combobox was given the focus.
    // Waiting for all eleven letters keeps Enter from choosing by half a name.
    await expect.poll(() => page.getByRole('searchbox').last().inputValue()).toBe('teamleitung');
    await page.keyboard.press('Enter');
    await button(page, 'Entfernen Teamleitung').waitFor();
  });

  it.each(['light', 'dark'] as const)('can be used by everybody when it is %s', async (scheme) => {
    const page = await openSmallWindow({ scheme });
    await expectAccessible(page);
    // The check covers only what is there at that moment, so it is repeated with the dialog open.
    await button(page, 'Willkommen').click();
    await page.getByRole('dialog').waitFor();
    await expectAccessible(page);
    await app.photograph(page, `small-window-${scheme}`);
  });
});
