import type { Page } from 'playwright-core';
import type { User } from './server';

/** From the login page, in German. */
export async function logIn(page: Page, { name, password }: User): Promise<void> {
  await page.getByLabel('Benutzername').fill(name);
  await page.getByLabel('Passwort', { exact: true }).fill(password);
  await page.getByRole('button', { name: 'Anmelden', exact: true }).click();
}

/** All that the main window starts with: whatever still loads would take the keyboard. */
export const mainWindow = (page: Page) => page.getByRole('heading', { name: 'Willkommen bei' });

/** Stands in the main window alone, so somebody is logged in. */
export const menuButton = (page: Page) => page.getByRole('button', { name: 'Menü', exact: true });

/** They stand beside the center at first, where calls then appear; a list and its form need the room side by side. */
export async function closeNotifications(page: Page): Promise<void> {
  const notifications = page.getByRole('region', { name: 'Mitteilungen', exact: true });
  await notifications.waitFor();
  await page.getByRole('button', { name: 'Mitteilungen und Anrufe zeigen' }).click();
  await notifications.waitFor({ state: 'detached' });
}

export async function logOut(page: Page): Promise<void> {
  await menuButton(page).click();
  const button = page.getByRole('button', { name: 'Abmelden', exact: true });
  await button.click();
  await page.getByText('Was Sie auf dem Server gespeichert haben').waitFor();
  await button.last().click();
}
