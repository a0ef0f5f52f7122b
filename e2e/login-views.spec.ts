/*
 * Checks the login page and several sample pages for accessibility, and goes through the login
 * with keys alone. The accessibility checks need the own server, the keyboard test does not.
 */
import { describe, expect, it } from 'vitest';
import { expectAccessible } from './support/accessible';
import { type Look, TestApp } from './support/app';
import { focused } from './support/keyboard';
import { ownServer } from './support/server';

const app = new TestApp();

/**
 * Two rows that differ in language, scheme and size at once, so each value is covered without
 * trying all combinations.
 */
const looks: readonly Look[] = [
  { language: 'de', scheme: 'light', size: 'wide' },
  { language: 'en', scheme: 'dark', size: 'narrow' },
];

describe.runIf(ownServer)('everybody can use', () => {
  it.each(looks)('the login page in $language, $scheme and $size', async (look) => {
    const page = await app.open(look);
    // These names are matched as parts, so 'Forgot' is enough to find the longer English label.
    const [forgotten, back] = look.language === 'de' ? ['Passwort vergessen', 'Zurück'] : ['Forgot', 'Back'];
    await page.getByRole('button', { name: forgotten }).waitFor();
    await expectAccessible(page);
    await page.getByRole('button', { name: forgotten }).click();
    await page.getByRole('button', { name: back }).waitFor();
    // The view for a forgotten password replaces the first one and has to pass by itself.
    await expectAccessible(page);
  });

  it.each([
    ['widgets', 'Bausteine'],
    ['forms', 'Modify, one'],
    ['login', 'Zweiter Faktor'],
  ])('the samples of %s', async (name, text) => {
    const page = await app.open({}, `?devpage=${name}`);
    await page.getByText(text).first().waitFor();
    await expectAccessible(page);
  });
});

it('the keyboard alone leads through the login', async () => {
  const page = await app.open();
  // Only the starting point is set directly. From here on, every step is a key press.
  await page.getByLabel('Benutzername').focus();
  await page.keyboard.type('nobody');
  await page.keyboard.press('Tab');
  await page.keyboard.type('wrong');
  const stops: unknown[] = [];
  for (let i = 0; i < 4; i++) {
    await page.keyboard.press('Tab');
    stops.push(await focused(page));
  }
  expect(stops).toEqual(['Passwort anzeigen', 'Angemeldet bleiben', 'Passwort vergessen', 'Anmelden']);
  // The last of the four stops was 'Anmelden', so Enter presses that button. The alert proves that
  // the refused login came back from the server.
  await page.keyboard.press('Enter');
  await page.getByRole('alert').waitFor();
});
