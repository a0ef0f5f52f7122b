import { expect, it } from 'vitest';
import { TestApp } from './support/app';
import { closeNotifications, mainWindow, menuButton } from './support/login';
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
  // What one writes next is for the same person, until one turns elsewhere.
  await page.keyboard.type('Ich rufe an');
  await page.keyboard.press('Enter');
  await expect.poll(() => notification.getByLabel('Antworten').inputValue()).toBe('');
  await mainWindow(page).click();
  await notification.waitFor({ state: 'detached' });

  await app.server.control.writeChat({ from: 'jonas', to: 'anna', text: 'Bis dann' });
  await notification.page().getByRole('button', { name: 'Bis dann' }).click();
  for (const text of ['Gerne', 'Ich rufe an']) await page.getByText(text, { exact: true }).waitFor();
  expect(await notification.count()).toBe(0);
});

it.runIf(ownServer)('whoever takes their time with a message still answers it by keyboard', async () => {
  const page = await app.open({ user: users[0] });
  await page.clock.install();
  await mainWindow(page).waitFor();
  const notices = page.getByRole('status');
  for (const from of ['david', 'jonas']) {
    await app.server.control.writeChat({ from, to: 'anna', text: `Grüße von ${from}` });
    await notices.filter({ hasText: from }).waitFor();
  }
  const message = notices.filter({ hasText: 'jonas' });
  await message.getByRole('button', { name: 'Grüße von jonas' }).focus();
  await page.clock.fastForward(14_000);
  await notices.filter({ hasText: 'david' }).waitFor({ state: 'detached' });

  const answer = message.getByLabel('Antworten');
  for (const key of ['Tab', 'Tab']) await page.keyboard.press(key);
  await page.keyboard.type('Danke');
  expect(await answer.inputValue()).toBe('Danke');
});

it.runIf(ownServer)('messages leave the field in sight in which one types', async () => {
  const page = await app.open({ user: users[2] });
  await closeNotifications(page);
  await menuButton(page).click();
  const menu = page.getByRole('navigation', { name: /^Men[uü]$/ });
  await menu.getByRole('button', { name: 'Benutzer', exact: true }).click();
  await page.getByRole('main').getByText('Jonas Keller').click();
  await page.getByRole('button', { name: 'Bearbeiten', exact: true }).first().click();
  const field = page.getByRole('textbox', { name: 'Benutzername' }).first();
  await field.fill('jonas.keller');
  for (const text of ['Hallo', 'Bist du da?', 'Ruf bitte an']) {
    for (const from of ['jonas', 'david']) await app.server.control.writeChat({ from, to: 'lena', text });
  }
  const messages = page.locator('notification-toasts');
  await expect
    .poll(async () => (await messages.boundingBox())!.y - (await field.boundingBox())!.y)
    .toBeGreaterThan(0);
  expect(await field.evaluate((element) => element === document.activeElement)).toBe(true);
});
