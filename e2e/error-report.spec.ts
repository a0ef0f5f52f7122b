/*
 * Sends a problem report from the window that the menu opens for it, and checks what the report
 * shows before it goes out.
 */
import { expect, it } from 'vitest';
import { expectAccessible } from './support/accessible';
import { TestApp } from './support/app';
import { mainWindow, menuButton } from './support/login';
import { users } from './support/server';

const app = new TestApp();

it('whoever has a problem sees what would be sent, and sends it', async () => {
  const page = await app.open({ user: users[0] });
  await mainWindow(page).waitFor();
  await menuButton(page).click();
  // Waited for before the click, since a popup that opens in between would be missed.
  const opened = page.waitForEvent('popup');
  await page.getByRole('button', { name: 'Problem melden' }).click();
  const report = await opened;

  await report.getByLabel('Kommentar:').fill('Es hat zweimal geklingelt.');
  // The report has to be there first: an empty field contains no password either, and the next
  // check would prove nothing.
  await expect.poll(() => report.getByLabel('Bericht:').inputValue()).toMatch(/ Info /);
  expect(await report.getByLabel('Bericht:').inputValue()).not.toContain(users[0].password);
  await expectAccessible(report);
  await app.photograph(report, 'error-report');
  await report.getByRole('button', { name: 'Bericht senden' }).first().click();
  await report.getByText('Ihr Bericht wurde erhalten.').waitFor();
});
