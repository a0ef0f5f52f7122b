import { expect, it } from 'vitest';
import { expectAccessible } from './support/accessible';
import { TestApp } from './support/app';
import { logIn, mainWindow, menuButton } from './support/login';
import { ownServer, users } from './support/server';

const app = new TestApp();
const [anna] = users;

it.runIf(ownServer)(
  'what the user sets up is found by its name, and is still there the next time',
  async () => {
    const page = await app.open();
    await logIn(page, anna);
    await mainWindow(page).waitFor();
    await menuButton(page).click();
    await page.getByRole('button', { name: 'Einstellungen', exact: true }).first().click();
    await page.getByRole('heading', { name: 'Konto', exact: true }).waitFor();
    await expectAccessible(page, 'settings-app');

    await page.getByLabel('Einstellung suchen').fill('Keine Antwort');
    await page.getByRole('heading', { name: 'Konto', exact: true }).waitFor({ state: 'hidden' });
    await page.getByLabel('Keine Antwort', { exact: true }).selectOption('Rufnummer');
    const number = page.getByLabel('Rufnummer für „Keine Antwort“');
    await number.pressSequentially('+49 171 39200 27');
    await number.press('Tab');
    await page.getByLabel('Sekunden').waitFor();

    const next = await app.open({}, '?app=UnifiedSettingsApp&section=dndKnockRedirect');
    await logIn(next, anna);
    const kept = next.getByLabel('Rufnummer für „Keine Antwort“');
    await kept.waitFor();
    expect(await kept.inputValue()).toBe('+49 171 39200 27');
  },
);
