import { describe, expect, it, vi } from 'vitest';
import { TestApp } from './support/app';
import { logIn, menuButton } from './support/login';
import { ownServer, users } from './support/server';

const app = new TestApp();
const { control } = app.server;
const [anna] = users;

const patient = { timeout: 10_000, interval: 100 };
const sessions = () => control.clients({ user: anna.name });

describe.runIf(ownServer)('the session at the server', () => {
  it('ends with the page, but not when the user decides to stay', async () => {
    const page = await app.open();
    await logIn(page, anna);
    await menuButton(page).waitFor();
    const [session] = await sessions();

    await page.evaluate(() => addEventListener('beforeunload', (event) => event.preventDefault()));
    const asked = page.waitForEvent('dialog');
    await page.close({ runBeforeUnload: true });
    await (await asked).dismiss();
    await control.changePhone({ user: 'jonas', state: { message: 'Noch da' } });
    await page.getByText('Noch da').waitFor();
    expect(await sessions()).toEqual([session]);

    await page.close();
    await vi.waitFor(async () => expect(await sessions()).toEqual([]), patient);
  });
});

it('keeps the colours that somebody chose, from the first moment on', async () => {
  const page = await app.open({ scheme: 'light' });
  await page.evaluate(() => localStorage.setItem('appDarkMode', 'Dark'));
  await page.reload();
  await page.getByRole('button', { name: 'Anmelden', exact: true }).waitFor();
  expect(await page.locator('html').getAttribute('class')).toBe('darkMode');
});
