/*
 * Logs in with a password and a code, first a wrong one and then the right one, and after a logout
 * once more without a code. After the password nothing is clicked until the greeting, so each key
 * has to find the focus in the right place.
 */
import { it } from 'vitest';
import { sampleCode, samplePassword } from '#practice-server/company/accounts';
import { TestApp } from './support/app';
import { logIn, logOut } from './support/login';
import { ownServer } from './support/server';

const app = new TestApp();
const clara = { name: 'clara', password: samplePassword };

it.runIf(ownServer)(
  'asks for a second factor, by keyboard alone, and only once on a trusted device',
  async () => {
    const page = await app.open();
    const greeting = page.getByRole('main').getByText('Clara Nguyen', { exact: true });
    // Matches only while the field for the code has the focus, so waiting for it is waiting for
    // the focus.
    const code = page.locator(':focus').and(page.getByLabel('Code', { exact: true }));
    await logIn(page, clara);

    await code.waitFor();
    await page.keyboard.type('000000');
    await page.keyboard.press('Enter');
    await page.getByText('Der Code stimmt nicht').waitFor();
    await app.photograph(page, 'login-second-factor');

    await code.waitFor();
    // Tab leads from the code to the choice to trust this device, and Space ticks it.
    await page.keyboard.press('Tab');
    await page.keyboard.press('Space');
    // Back in the field, a code such as 123456 is typed as 123 456: the pattern takes the first
    // three characters, and $& puts them back with a space behind them.
    await page.keyboard.press('Shift+Tab');
    // As apps show it.
    await page.keyboard.type(sampleCode.replace(/^.../, '$& '));
    await page.keyboard.press('Enter');
    await greeting.waitFor();

    await logOut(page);
    await logIn(page, clara);
    await greeting.waitFor();
  },
);
