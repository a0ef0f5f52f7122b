import { expect, it } from 'vitest';
import { TestApp } from './support/app';
import { mainWindow } from './support/login';
import { ownServer, users } from './support/server';

const app = new TestApp();

it.runIf(ownServer)('a message can be answered where it is told', async () => {
  const page = await app.open({ user: users[0], scheme: 'dark' });
  await mainWindow(page).waitFor();
  await app.server.control.writeChat({ from: 'jonas', to: 'anna', text: 'Telefonieren wir um 14 Uhr?' });

  const notification = page.getByRole('status').filter({ hasText: 'Telefonieren wir um 14 Uhr?' });
  await notification.getByLabel('Antworten').fill('Gerne');
  // Long enough for the message to count as read.
  await page.waitForTimeout(3000);
  await mainWindow(page).click();
  expect(await notification.getByLabel('Antworten').inputValue()).toBe('Gerne');
  await notification.getByLabel('Antworten').press('Enter');
  await notification.waitFor({ state: 'detached' });

  await app.server.control.writeChat({ from: 'jonas', to: 'anna', text: 'Bis dann' });
  await notification.page().getByRole('button', { name: 'Bis dann' }).click();
  await page.getByText('Gerne', { exact: true }).waitFor();
  expect(await notification.count()).toBe(0);
});
