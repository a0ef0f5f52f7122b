/*
 * Drives the app's menu in a browser page by keyboard, mouse wheel, double click and at phone
 * size, and tries out a saved window view besides. All tests share one TestApp and ask it for a
 * page, mostly through a helper that also waits for the main window. The steps then wait for what
 * appears or leaves on screen instead of for fixed times, since a key or click sent too early
 * would land on the wrong element. Elements are found by their German names, so a changed label
 * breaks the steps that look for it.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { expectAccessible } from './support/accessible';
import { type Look, TestApp } from './support/app';
import { focused } from './support/keyboard';
import { mainWindow, menuButton } from './support/login';
import { users } from './support/server';

const app = new TestApp();

/**
 * The user stands after the spread, so users[0] wins even if the look names another one. A test
 * that needs somebody else calls app.open itself, as the wheel test does.
 */
async function open(look?: Look): Promise<Page> {
  const page = await app.open({ ...look, user: users[0] });
  await mainWindow(page).waitFor();
  return page;
}
const menu = (page: Page) => page.getByRole('navigation', { name: 'Menü' });

it('the menu leads to an app and back out by keyboard alone', async () => {
  const page = await open();
  await menuButton(page).focus();
  await page.keyboard.press('Enter');
  await menu(page).waitFor();
  await expectAccessible(page);
  await app.photograph(page, 'menu');
  await page.keyboard.press('Escape');
  await menu(page).waitFor({ state: 'detached' });
  // Focus must be back on the menu button here, because the next Enter goes to whatever has focus
  // and is meant to open the menu again.
  await expect.poll(() => focused(page)).toBe('Menü');

  await page.keyboard.press('Enter');
  // Without waiting for focus inside the menu, End and Home could still reach the button. End
  // moves away first, so Home has a way to go even if focus began on the first entry.
  await menu(page).locator(':focus').waitFor();
  await page.keyboard.press('End');
  await page.keyboard.press('Home');
  await page.keyboard.press('Enter');
  await menu(page).waitFor({ state: 'detached' });
  await page.getByRole('tab', { name: 'Mein Verlauf', selected: true }).waitFor();
});

it('the menu gives way to what somebody finds', async () => {
  const page = await open();
  await menuButton(page).click();
  await menu(page).waitFor();
  await page.keyboard.press('Control+k');
  await page.keyboard.type('141');
  await page.getByRole('option').first().waitFor();
  await menu(page).waitFor({ state: 'detached' });
  // Typed after the menu has left, this shows that its closing took neither focus nor text from
  // the search: "141" becomes "141#".
  await page.keyboard.type('#');
  await expect.poll(() => page.getByRole('combobox').first().inputValue()).toBe('141#');
});

it.each([
  { size: 'wide', user: users[2] },
  { size: 'narrow', user: users[0] },
] as const)('the wheel leads to the end of the menu in a $size window', async (look) => {
  const page = await app.open(look);
  await menuButton(page).click();
  const last = menu(page).getByRole('button', { name: 'Rundgang' });
  await last.waitFor();
  // Wheel events go to what lies under the pointer, so it has to rest on the menu before
  // scrolling.
  await menu(page).getByRole('button', { name: 'Mein Verlauf' }).hover();
  // Runs in the page and tells whether the middle of the button is really on top there. A button
  // at x 10, y 900, 200 wide and 40 high is probed at (110, 920). In a window 800 high that point
  // yields null, and contains(null) is false. Hitting a child of the button counts as well.
  const isInSight = (button: Element) => {
    const { x, y, width, height } = button.getBoundingClientRect();
    return button.contains(document.elementFromPoint(x + width / 2, y + height / 2));
  };
  await expect
    .poll(async () => {
      // A menu that is still drawing its entries has nothing to scroll yet.
      await page.mouse.wheel(0, 10_000);
      return last.evaluate(isInSight);
    })
    .toBe(true);
});

it('a double click in the menu reaches nobody who stands below it', async () => {
  const page = await open();
  await menuButton(page).click();
  await menu(page).getByRole('button', { name: 'Willkommen' }).hover();
  await page.mouse.down();
  await page.mouse.up();
  await menu(page).waitFor({ state: 'detached' });
  // The pointer has not moved since the hover, so this second press of the double click lands on
  // whatever the closed menu had covered.
  await page.mouse.down({ clickCount: 2 });
  await page.mouse.up({ clickCount: 2 });
  await menuButton(page).click();
  await menu(page).getByRole('button', { name: 'Änderungen' }).click();
  await page.getByRole('tab', { name: 'Änderungen', selected: true }).waitFor();
  // The exact list matters: anything opened by the stray second press would show up as a further
  // or different tab.
  expect(await page.getByRole('tab').allInnerTexts()).toEqual(['Willkommen', 'Änderungen']);
});

it('on a phone, the menu ends the login and leaves nothing behind', async () => {
  const page = await open({ size: 'narrow', scheme: 'dark' });
  await menuButton(page).click();
  await app.photograph(page, 'menu-phone');
  await menu(page).getByRole('button', { name: 'Änderungen' }).click();
  await page.getByRole('heading', { name: 'Umfragen im Chat' }).waitFor();
  await expectAccessible(page);
  await menuButton(page).click();
  await menu(page).getByRole('button', { name: 'Abmelden' }).click();
  const everything = page.getByRole('button', { name: 'Abmelden und alles löschen' });
  await everything.waitFor();
  await app.photograph(page, 'menu-logout');
  await everything.click();
  await page.getByLabel('Benutzername').waitFor();
});

it('a view brings the window back as it was kept', async () => {
  const page = await open();
  const sideBars = page.getByRole('button', { name: 'Seitenleisten' });
  const colleagues = page.getByRole('region', { name: 'Kontakte' });
  await colleagues.waitFor();
  await sideBars.click();
  await page.getByLabel('Neue Ansicht').fill('Vormittag');
  await page.getByRole('button', { name: 'Speichern' }).click();
  const view = page.getByRole('button', { name: 'Vormittag' });
  await view.waitFor();
  await app.photograph(page, 'views');

  const contacts = page.getByRole('switch', { name: 'Kontakte' });
  // An odd number of clicks leaves the contacts hidden, unlike in the saved view, so choosing the
  // view has something to bring back. Each wait makes sure that one click has taken effect before
  // the next.
  for (const state of ['detached', 'visible', 'detached'] as const) {
    await contacts.click();
    await colleagues.waitFor({ state });
  }
  await view.click();
  await colleagues.waitFor();
  await expectAccessible(page);
});
