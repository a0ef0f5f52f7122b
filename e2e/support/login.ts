import type { Page } from 'playwright-core';
import type { User } from './server';

/** From the login page, in German. */
export async function logIn(page: Page, { name, password }: User): Promise<void> {
  await page.getByLabel('Benutzername').fill(name);
  await page.getByLabel('Passwort', { exact: true }).fill(password);
  await page.getByRole('button', { name: 'Anmelden', exact: true }).click();
}

export const logOutButton = (page: Page) => page.getByRole('button', { name: 'Abmelden' });
