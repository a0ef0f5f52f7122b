/*
 * Runs the desktop application against a server through one continuous story: log in, change
 * users, crash, close, quit, start again. All tests share one DesktopApp and one TestServer, and
 * each takes over the windows and the login that the one before has left. Windows are looked up by
 * title whenever they are needed, since a crash or a restart puts new page objects in place of the
 * old. Tests that steer or question the server through its control run only with a server of our
 * own.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { DesktopApp, placeOf } from './support/desktop';
import { logIn, logOut, menuButton } from './support/login';
import { ownServer, TestServer, users } from './support/server';

/**
 * For steps that cross processes, such as opening or closing a window; the default of vi.waitFor
 * is far shorter.
 */
const patient = { timeout: 30_000, interval: 100 };

const server = new TestServer();
const desktop = new DesktopApp();
/**
 * The first user is left out here; Jonas logs in first and Lena follows him.
 */
const [, jonas, lena] = users;

// The server comes first because the application is started with its address; the end goes the
// other way round.
beforeAll(async () => {
  await server.start();
  await desktop.start(server.address);
});
afterAll(async () => {
  await desktop.remove();
  await server.end();
});

/**
 * Kept as a function of the page because the question need not appear in the window that is
 * closing: desktop.press, seen and gone are handed it to look for it themselves.
 */
const closeQuestion = (page: Page) =>
  page.locator('notification-item', { hasText: 'Fenster trotzdem schließen?' });

/** Leaves something unsaved in the window. */
async function beginRole(main: Page) {
  await menuButton(main).click();
  const menu = main.getByRole('navigation', { name: /^Men[uü]$/ });
  await menu.getByRole('button', { name: 'Rollen' }).click();
  await main.getByRole('button', { name: 'Neu', exact: true }).click();
  const name = main.getByRole('textbox', { name: 'Name' });
  await name.fill('Nachtdienst');
  // What the server is asked from here takes the way of the news that something is unsaved, and comes after it.
  await main.getByRole('combobox', { name: 'Firma' }).fill('orvane');
  await main.getByRole('grid').getByText('Orvane GmbH').first().waitFor();
  // The host answers what the browser asks.
  main.on('dialog', () => {});
  return name;
}

// One user's day with the application; each step needs the ones before it.
describe('the desktop application', () => {
  it('offers on the right button what can be done with a text', async () => {
    const login = await desktop.window('Login');
    const name = login.getByLabel('Benutzername');
    await name.fill('anna');
    // The order matters: cutting takes only what is selected, so the field ends up empty only if
    // both choices have worked.
    for (const choice of ['Alles auswählen', 'Ausschneiden']) {
      await name.click({ button: 'right' });
      await login.getByRole('menuitem', { name: choice }).click();
    }
    await vi.waitFor(async () => expect(await name.inputValue()).toBe(''), patient);
  });

  it('asks for a login, and then opens its main window', async () => {
    const login = await desktop.window('Login');
    await logIn(login, jonas);
    await menuButton(await desktop.window('Tq')).waitFor();
    await vi.waitFor(() => expect(desktop.find('Login')).toBeUndefined(), patient);
  });

  it('shows nothing of one user to the next', async () => {
    const main = await desktop.window('Tq');
    const name = main.getByRole('main').locator('strong').first();
    const before = await name.textContent();
    // The window has to be there before the logout, or its absence afterwards would prove nothing.
    await desktop.window('Notification');
    await logOut(main);
    await vi.waitFor(() => expect(desktop.find('Notification')).toBeUndefined(), patient);
    await logIn(await desktop.window('Login'), lena);
    // The locator belongs to the page from before the logout, so this also needs the main window
    // to outlive the change of users.
    await vi.waitFor(async () => expect(await name.textContent()).not.toBe(before), patient);
    await vi.waitFor(() => expect(desktop.find('Login')).toBeUndefined(), patient);
  });

  it.runIf(ownServer)('reaches the server through one connection for all windows', async () => {
    const main = await desktop.window('Tq');
    const message = 'Beim Kunden';
    await server.control.changePhone({ user: 'jonas', state: { message } });
    await main.getByText(message).waitFor();
    // Waits for a further window first, so that the single client counted below stands for several
    // windows.
    await desktop.window('Call');
    await vi.waitFor(
      async () => expect(await server.control.clients({ user: lena.name })).toHaveLength(1),
      patient,
    );
  });

  it.runIf(ownServer)('corrects the message that was just sent, however quick the hand', async () => {
    const main = await desktop.window('Tq');
    await main.getByRole('button', { name: 'Ruth Abendroth' }).first().click();
    await main.getByRole('textbox', { name: 'Nachricht an Ruth Abendroth' }).click();
    await main.keyboard.type('Rückruf um acht');
    // Nothing is awaited between sending and correcting. If the arrow key did not reopen the sent
    // message, the rest would not join it, and no article would hold the whole sentence.
    for (const key of ['Enter', 'ArrowUp']) await main.keyboard.press(key);
    await main.keyboard.type(' Uhr');
    await main.keyboard.press('Enter');
    await main.getByRole('article').getByText('Rückruf um acht Uhr').waitFor();
  });

  it.runIf(ownServer)(
    'leads from the window with the contacts to all that is known of somebody',
    async () => {
      const main = await desktop.window('Tq');
      await menuButton(main).click();
      await main.getByRole('button', { name: 'Fenster mit den Kontakten' }).click();
      const contacts = await desktop.window('Presence');
      await contacts.getByRole('button', { name: 'Anna Berg' }).first().hover();
      await contacts.getByRole('button', { name: 'Mehr', exact: true }).click();
      await contacts.getByRole('menuitem', { name: 'Alle Angaben' }).click();
      await main.getByRole('tab', { name: 'Anna Berg' }).waitFor();
      await contacts.close();
    },
  );

  it('opens a crashed window again', async () => {
    const main = await desktop.window('Tq');
    await desktop.crash(main);
    // This is also met while there is no main window at all, hence the wait for the menu button of
    // the new one.
    await vi.waitFor(() => expect(desktop.find('Tq')).not.toBe(main), patient);
    await menuButton(await desktop.window('Tq')).waitFor();
  });

  it('asks before a window closes with something that is not saved', async () => {
    const main = await desktop.window('Tq');
    const name = await beginRole(main);
    // Playwright skips the beforeunload handlers unless told otherwise, and the question would
    // then never come up. With them it does not wait for the page to close either, so the outcome
    // is awaited separately.
    const close = () => main.close({ runBeforeUnload: true });
    const answer = (name: string) =>
      desktop.press((page) => closeQuestion(page).getByRole('button', { name, exact: true }));
    await close();
    await answer('Weiterarbeiten');
    await desktop.gone(closeQuestion);
    // Staying must keep the entry as it was typed, not just the window.
    expect(await name.inputValue()).toBe('Nachtdienst');
    await close();
    await answer('Fenster schließen');
    await vi.waitFor(() => expect(desktop.find('Tq')).toBeUndefined(), patient);
    // Brings the main window back for the next test, which expects to find one.
    expect(await desktop.startAgain()).toBe(0);
  });

  it('comes forward when it is started again', async () => {
    const main = await desktop.window('Tq');
    // Closes without beforeunload, so no question holds it up.
    await main.close();
    expect(await desktop.startAgain()).toBe(0);
    await menuButton(await desktop.window('Tq')).waitFor();
  });

  it('ends in order, whatever it is asking, and opens where it was, also once it is installed', async () => {
    const place = { left: 123, top: 45, width: 900, height: 700 };
    const main = await desktop.window('Tq');
    await beginRole(main);
    await main.close({ runBeforeUnload: true });
    // The question has to be open before quitting, since the test is about ending in spite of it.
    await desktop.seen(closeQuestion);
    await (await placeOf(main)).move(place);
    // Its place is kept a moment after the last move.
    expect(await desktop.quit()).toBe(0);
    if (ownServer) {
      // An empty list shows that the connection of the old run is gone before the next run opens
      // its own.
      await vi.waitFor(
        async () => expect(await server.control.clients({ user: lena.name })).toEqual([]),
        patient,
      );
    }

    desktop.pack();
    await desktop.start(server.address);
    const again = await desktop.window('Tq');
    await menuButton(again).waitFor();
    await vi.waitFor(async () => expect((await placeOf(again)).place).toEqual(place), patient);
    // No login window by now means that the login has outlived the restart.
    expect(desktop.find('Login')).toBeUndefined();
  });

  it.runIf(ownServer)('lets the next user in with a company account', async () => {
    await logOut(await desktop.window('Tq'));
    const login = await desktop.window('Login');
    await login.getByRole('button', { name: 'Mit Firmenkonto anmelden' }).click();
    // The link is looked for in whichever window shows it, not only in the login window.
    await (await desktop.seen((page) => page.getByRole('link', { name: 'Jonas Keller' }))).click();
    const main = await desktop.window('Tq');
    await main.getByRole('main').getByText('Jonas Keller', { exact: true }).waitFor();
  });

  it('connects again by itself, and offers to start anew when that does not last', async () => {
    const api = await desktop.window('Api');
    await desktop.crash(api);
    await vi.waitFor(() => expect(desktop.find('Api')).not.toBe(api), patient);
    await menuButton(await desktop.window('Tq')).waitFor();
    // The second crash follows soon after the recovery from the first; this time the user is told
    // instead of being reconnected silently.
    await desktop.crash(await desktop.window('Api'));
    await desktop.seen((page) => page.getByText('Die Verbindung zum Server ist abgebrochen.'));
    await (await desktop.seen((page) => page.getByRole('button', { name: 'Später' }))).click();
    expect(desktop.find('Tq')).toBeDefined();
  });
});
