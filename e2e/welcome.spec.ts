/*
 * Walks through the welcome page and its guided tour by way of one shared TestApp. Every test
 * opens a page as the first user with its own look and goes on once the main window is there. From
 * then on it acts through roles and accessible names, and most steps end in a wait, so a step that
 * never arrives shows up as a timeout.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { expectAccessible } from './support/accessible';
import { type Look, TestApp } from './support/app';
import { mainWindow } from './support/login';
import { users } from './support/server';

const app = new TestApp();

async function welcome(look: Look): Promise<Page> {
  const page = await app.open({ ...look, user: users[0] });
  await mainWindow(page).waitFor();
  return page;
}

it('greets whoever logs in, and takes them to the search', async () => {
  const page = await welcome({ scheme: 'light' });
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Zur Suche' }).click();
  // The keys go to whatever holds the focus, so the digits reach the field only if the button has
  // moved the focus there.
  await page.keyboard.type('0221');
  await expect
    .poll(() => page.getByRole('combobox', { name: 'Name, Nummer oder Raum' }).inputValue())
    .toBe('0221');
  // What was found may lie over the buttons by now.
  await page.keyboard.press('Escape');
  await page.getByRole('button', { name: 'Dunkel' }).click();
  await page.locator('html.darkMode').waitFor({ state: 'attached' });
});

it('shows people around in a small window, by keyboard alone', async () => {
  const page = await welcome({ scheme: 'dark', size: 'narrow' });
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Rundgang starten' }).press('Enter');
  // Without exact a name matches as part of a longer one, and the wait could be met by the wrong
  // step.
  const at = (name: string) => page.getByRole('dialog', { name, exact: true }).waitFor();
  const dial = page.locator('[tour-step=DialAppSearch]');

  await at('Ein kurzer Rundgang');
  for (const step of ['Die Leiste unten', 'Menü']) {
    await page.keyboard.press('ArrowRight');
    await at(step);
  }
  await page.keyboard.press('ArrowLeft');
  await at('Die Leiste unten');
  // Two steps back from the second one: the first leads to the opening step, the next goes round
  // past the start to the last step.
  await page.keyboard.press('ArrowLeft');
  await page.keyboard.press('ArrowLeft');
  await at('Das war es schon');
  await page.keyboard.press('ArrowLeft');
  await at('Wechseln');
  await page.getByRole('heading', { name: 'Geöffnete Tabs', includeHidden: true }).waitFor();
  const back = ['Was offen ist', 'Ihr Status', 'Die Leiste oben', 'Kurzwahl und Wahlwiederholung'];
  for (const step of [...back, 'Tastenfeld', 'Suche', 'Alles zum Telefonieren', 'Anrufen']) {
    await page.keyboard.press('ArrowLeft');
    await at(step);
  }
  await dial.waitFor();
  await page.keyboard.press('Escape');
  await dial.waitFor({ state: 'detached' });
  // Ending the tour has to give the focus back to the button that began it, or somebody without a
  // mouse would lose their place.
  const focused = () => page.evaluate(() => document.activeElement?.textContent?.trim());
  await expect.poll(focused).toBe('Rundgang starten');
});

it('shows people around in a large window, with an example where there may be nothing to see', async () => {
  const page = await welcome({ scheme: 'light' });
  await page.getByRole('button', { name: 'Rundgang starten' }).click();
  const at = (name: string) => page.getByRole('dialog', { name, exact: true }).waitFor();
  await at('Rundgang durch Linnet');
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Weiter', exact: true }).click();
  await at('Ihr Status');
  await page.getByRole('button', { name: 'Zu einem späteren Schritt' }).click();
  await page.getByRole('menuitem', { name: 'Einen Anruf annehmen' }).click();
  await at('Einen Anruf annehmen');
  const example = page.getByRole('group', { name: 'Maria Beispiel', includeHidden: true });
  await example.waitFor();
  await page.keyboard.press('Escape');
  await example.waitFor({ state: 'detached' });
  // A click waits until nothing covers the button, so this also shows that the tour has left
  // nothing lying over the page.
  await page.getByRole('button', { name: 'Zur Suche' }).click();
});
