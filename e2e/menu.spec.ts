import { it } from 'vitest';
import { type Look, TestApp } from './support/app';
import { logIn } from './support/login';
import { users } from './support/server';

const app = new TestApp();

const looks: readonly (readonly [string, Look])[] = [
  ['wide-light-de', { language: 'de', scheme: 'light', size: 'wide' }],
  ['narrow-dark-de', { language: 'de', scheme: 'dark', size: 'narrow' }],
];

it.each(looks)('the menu is there: %s', async (name, look) => {
  const page = await app.open(look);
  await logIn(page, users[0]);
  await page.getByRole('button', { name: 'Menü' }).click();
  await page.getByRole('navigation', { name: 'Menü' }).waitFor();
  await app.photograph(page, `menu-${name}`);
  await page.getByRole('button', { name: 'Änderungen' }).click();
  await page.getByText('Umfragen im Chat').waitFor();
  await app.photograph(page, `changes-${name}`);
  await page.getByRole('button', { name: 'Menü' }).click();
  await page.getByRole('navigation', { name: 'Menü' }).getByRole('button', { name: 'Abmelden' }).click();
  await page.getByRole('dialog').waitFor();
  await app.photograph(page, `logout-${name}`);
});
