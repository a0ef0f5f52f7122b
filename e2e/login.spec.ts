/*
 * Follows a login from the password to the logout: over a reload, in several tabs, in browsers
 * that refuse storage, through a company account, and through the link of a mail. Tabs that are
 * meant to share a login are opened in the same browser context, since they share storage and
 * cookies there. The group at the end needs the own server, because it depends on its sample users
 * and steers it directly, for example to end logins.
 */
import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { type PageScript, TestApp } from './support/app';
import { logIn, logOut, menuButton } from './support/login';
import { ownServer, users } from './support/server';

const app = new TestApp();
const [anna, jonas, lena] = users;

it('takes the right password only, lasts over a reload and ends with the logout', async () => {
  const page = await app.open();
  // Everything but the password is right, so the refusal can only come from that.
  await logIn(page, { ...anna, password: 'wrong' });
  await page.getByText('Benutzername oder Passwort stimmt nicht').waitFor();

  await logIn(page, anna);
  await menuButton(page).waitFor();
  await page.reload();
  await logOut(page);
  await page.getByLabel('Benutzername').waitFor();
  // A fresh tab must ask for the login as well. Otherwise the logout would have cleared only the
  // page and not what the browser keeps.
  const another = await page.context().newPage();
  await another.goto(page.url());
  await another.getByLabel('Benutzername').waitFor();
});

it('counts in all tabs, as does the logout', async () => {
  const page = await app.open();
  await page.getByLabel('Benutzername').waitFor();
  // Opened before anybody has logged in, so both tabs start at the login form.
  const another = await page.context().newPage();
  await another.goto(page.url());
  await logIn(another, jonas);
  await menuButton(another).waitFor();
  // The user looks at the first tab again.
  await page.evaluate(() => dispatchEvent(new Event('focus')));
  // The first tab takes over the login without a reload or a password of its own.
  await menuButton(page).waitFor();
  await logOut(page);
  // The logout in one tab reaches the other without any event sent by the test.
  for (const tab of [page, another]) await tab.getByLabel('Benutzername').waitFor();
});

it.each<[string, PageScript]>([
  [
    'keeps nothing',
    () => {
      const refuse = () => {
        throw new DOMException('not allowed', 'SecurityError');
      };
      // The getter throws as soon as the property is touched, as in a browser that blocks storage.
      // Code that only guards getItem and setItem would still fail.
      for (const name of ['localStorage', 'sessionStorage'])
        Object.defineProperty(window, name, { get: refuse });
      IDBFactory.prototype.open = refuse;
      // Being async, this gives a rejected promise, as request does for real, while open above
      // throws at once.
      LockManager.prototype.request = async () => refuse();
    },
  ],
  [
    'has no room left',
    () => {
      // Only writing fails. Reading works, so the page has to cope with values that were never
      // stored.
      Storage.prototype.setItem = () => {
        throw new DOMException('full', 'QuotaExceededError');
      };
    },
  ],
])('leads to what a link names, also in a browser that %s', async (_, before) => {
  // Announced before the page opens, because the errors may already occur while it loads.
  app.expectErrors(/SecurityError|QuotaExceededError/);
  const page = await app.open({}, '?app=Timeline', before);
  await logIn(page, anna);
  // The link names an app, and its tab has to open after the login although nothing could be
  // stored on the way.
  await page.getByRole('tab', { name: 'Mein Verlauf' }).waitFor();
});

it('speaks English, and fits a phone at night', async () => {
  const page = await app.open({ language: 'en', scheme: 'dark', size: 'narrow' });
  await page.getByRole('button', { name: 'Log in', exact: true }).waitFor();
  await app.photograph(page, 'login-narrow-dark');
  const { scrollWidth, clientWidth } = await page.evaluate(() => document.documentElement);
  expect(scrollWidth).toBe(clientWidth);
});

describe.runIf(ownServer)('in the sample company', () => {
  const greets = (page: Page, name: string) =>
    page.getByRole('main').getByText(name, { exact: true }).waitFor();

  it('a company account will do', async () => {
    const page = await app.open();
    // The wait starts before the click and is awaited after it. A popup that opens at once would
    // otherwise be missed.
    const opened = page.waitForEvent('popup');
    await page.getByRole('button', { name: 'Mit Firmenkonto anmelden' }).click();
    await (await opened).getByRole('link', { name: 'Jonas Keller' }).click();
    await greets(page, 'Jonas Keller');
  });

  it('a login ends as a whole, whatever its tabs still show', async () => {
    const page = await app.open({ user: lena });
    // Whoever is asked by the browser stays.
    page.on('dialog', (question) => void question.dismiss());
    await menuButton(page).click();
    await page
      .getByRole('navigation', { name: /^Men[uü]$/ })
      .getByRole('button', { name: 'Rollen' })
      .click();
    await page.getByRole('button', { name: 'Neu', exact: true }).click();
    // Leaves something unsaved in this tab, which both the question in the other tab and the end
    // of the login depend on.
    await page.getByRole('textbox', { name: 'Name' }).fill('Nachtdienst');

    const another = await page.context().newPage();
    await another.goto(page.url());
    await menuButton(another).waitFor();
    await logOut(another);
    const question = another.getByRole('alertdialog', { name: 'Trotzdem abmelden?' });
    // The tab that logs out has nothing unsaved itself and has to learn of it from the first one.
    await question.getByText('In einem anderen Tab: Noch nicht gespeichert').waitFor();
    // Going on with the work cancels the logout, so lena is still logged in when the server ends
    // her logins below.
    await question.getByRole('button', { name: 'Weiterarbeiten' }).click();

    await app.server.control.endLogins({ user: lena.name });
    await page.getByText('Sie wurden abgemeldet').waitFor();
    // Logs in as somebody else on the very page that held the unsaved role. What lena typed must
    // not be shown to anna.
    await logIn(page, anna);
    await greets(page, 'Anna Berg');
    expect(await page.getByText('Nachtdienst').count()).toBe(0);
  });

  it('the link of a mail leads to a new password, also where one is still logged in', async () => {
    const { id } = await app.server.control.startPasswordReset({ user: 'david' });
    // The link belongs to david while anna is logged in, so the page has to offer a logout before
    // it asks for the new password.
    const page = await app.open({ user: anna }, `?resetId=${id}`);
    await page.getByRole('button', { name: 'Abmelden und neues Passwort wählen' }).click();
    await page.getByLabel('Neues Passwort', { exact: true }).fill('new secret');
    await page.getByLabel('Neues Passwort wiederholen').fill('new secret');
    await page.getByRole('button', { name: 'Passwort speichern' }).click();
    // Saving also logs in, and it is david who is greeted, not anna.
    await greets(page, 'David Okafor');
  });
});
