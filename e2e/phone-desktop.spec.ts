/*
 * Follows calls through the windows of the desktop program, from the login and the main window to
 * the call window and the corner of the screen. The tests share one running DesktopApp and build
 * on each other: the first logs in the user whom the next ones call, and the last logs her out,
 * logs in somebody else and quits. They therefore have to run in this order, and each has to leave
 * no call behind. Calls come from the server's control or from a colleague in a browser page.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { TestApp } from './support/app';
import { Phone } from './support/calls';
import { DesktopApp } from './support/desktop';
import { logIn, logOut } from './support/login';
import { ownServer, users } from './support/server';

/**
 * A crashed window has to load again and find its call before the test can go on, hence up to 30
 * seconds, with a look ten times a second.
 */
const patient = { timeout: 30_000, interval: 100 };

const app = new TestApp({ sharesWindows: true });
const { server } = app;
const desktop = new DesktopApp();
const [anna, jonas, lena] = users;

// The program gets the address of the server that belongs to app, so that control and the
// colleague's page reach the same user.
beforeAll(() => desktop.start(server.address));
afterAll(() => desktop.remove());

it.runIf(ownServer)(
  'a call is answered wherever the user works, and goes on in a window of its own',
  async () => {
    await logIn(await desktop.window('Login'), anna);
    const main = await desktop.window('Tq');

    await server.control.call({ from: 'ruth', to: 'anna' });
    // Over all programs, unless the main window is in front and shows it.
    const card = (page: Page) => page.getByRole('group', { name: 'Ruth Abendroth' });
    // Which window shows the card isn't settled beforehand, so press gets a function that finds
    // the button in a given page, not a locator that is bound to one page.
    await desktop.press((page) => card(page).getByRole('button', { name: 'Annehmen' }));
    const window = await desktop.window('Call');
    const button = (name: string) => card(window).getByRole('button', { name, exact: true });
    await button('Halten').waitFor();
    // 00:00 doesn't match, 00:01 does: the talk has run for at least a second before its window is
    // crashed.
    await card(window)
      .getByRole('timer')
      .filter({ hasText: /00:0[1-9]/ })
      .waitFor();
    // As long as no call window is found, the check below falls back to the old one and goes on
    // waiting. Only another page object ends it.
    await desktop.crash(window);
    // The talk comes back with its window.
    await vi.waitFor(() => expect(desktop.find('Call') ?? window).not.toBe(window), patient);
    // The locators from before belong to the crashed window, so card and buttons are looked up
    // again in the new one.
    const screen = card(await desktop.window('Call'));
    const press = (name: string) => screen.getByRole('button', { name, exact: true }).click();
    await press('Halten');
    await screen.getByText('Gehalten').waitFor();
    await press('Fortsetzen');
    // One line of it stays where the user works.
    await main.getByRole('timer').waitFor();
    await press('Auflegen');
    await screen.getByText('Beendet').waitFor();
    // Nothing of this may have raised an alert in the main window. The texts are compared instead
    // of their number, so that a failure shows what was said.
    expect(await main.getByRole('alert').allTextContents()).toEqual([]);
  },
);

it.runIf(ownServer)(
  'the call that is opened where the user works is the one that the call window shows',
  async () => {
    const cardOf = (page: Page, name: string) => page.getByRole('group', { name });
    for (const [from, name] of [
      ['ruth', 'Ruth Abendroth'],
      ['david', 'David Okafor'],
    ] as const) {
      await server.control.call({ from, to: 'anna' });
      await desktop.press((page) => cardOf(page, name).getByRole('button', { name: 'Annehmen' }));
      const main = await desktop.window('Tq');
      // A talk that was answered at the corner of the screen stays there until the user works elsewhere.
      await main.bringToFront();
      // The timer in the main window shows that the talk has arrived there. Only then does the
      // next call come.
      await cardOf(main, name).getByRole('timer').waitFor();
    }
    await cardOf(await desktop.window('Tq'), 'Ruth Abendroth')
      .getByRole('button', { name: 'Ruth' })
      .click();
    // The first of the two calls is on hold by now. Finding it here shows that the call window
    // followed the click and didn't stay with the later talk.
    await cardOf(await desktop.window('Call'), 'Ruth Abendroth')
      .getByText('Gehalten')
      .waitFor();
    await server.control.endCalls({ user: 'anna', reason: 'Ended' });
  },
);

it.runIf(ownServer)('whoever talks takes the next call at the corner of the screen', async () => {
  const card = (page: Page, name: string) => page.getByRole('group', { name });
  const answer = (page: Page, name: string) => card(page, name).getByRole('button', { name: 'Annehmen' });
  await server.control.call({ from: 'nele', to: 'anna' });
  await desktop.press((page) => answer(page, 'Nele Petersen'));
  // The second call may come only when the first is a talk, or the test would be about two calls
  // that ring.
  await desktop.seen((page) => card(page, 'Nele Petersen').getByRole('timer'));
  await server.control.call({ from: 'paul', to: 'anna' });
  const corner = await desktop.window('Notification');
  // The button is clicked in this very window and not looked for by press, because the place is
  // what matters here.
  await desktop.click(answer(corner, 'Paul Schreiber'));
  await card(corner, 'Paul Schreiber').getByRole('timer').waitFor();
  // Whoever waits stands there as well.
  await card(corner, 'Nele Petersen').getByRole('button', { name: 'Fortsetzen' }).waitFor();
  await server.control.endCalls({ user: 'anna', reason: 'Ended' });
});

it.runIf(ownServer)('a link in another program starts a call', async () => {
  // %20 is an encoded space, so the link says "1 41" and still has to reach the colleague at 141.
  // The program that runs already takes the number over, while the second start ends with 0.
  expect(await desktop.startAgain('tel:1%2041')).toBe(0);
  // The link alone doesn't dial: the user presses the button in the main window first.
  await (await desktop.window('Tq')).getByRole('button', { name: 'Anrufen', exact: true }).click();
  const screen = (await desktop.window('Call')).getByRole('group', { name: 'Jonas Keller' });
  await screen.getByRole('button', { name: 'Auflegen', exact: true }).click();
});

it.runIf(ownServer)('whoever logs out or quits has hung up', async () => {
  const colleague = await Phone.open(app, jonas);
  // The colleague dials whoever is logged in, 143 for the first user and 120 for the second.
  // Waiting for "Offen" on the colleague's side makes sure that the talk stands before the test
  // breaks it off.
  const takeCall = async (number: string) => {
    await colleague.dial(number);
    const card = (page: Page) => page.getByRole('group', { name: 'Jonas Keller' });
    await desktop.press((page) => card(page).getByRole('button', { name: 'Annehmen' }));
    await colleague.shows('Offen');
  };
  await takeCall('143');
  await logOut(await desktop.window('Tq'));
  // Logging out during a talk asks first, and the logout goes on only after this answer.
  await desktop.press((page) =>
    page
      .locator('notification-item', { hasText: 'Trotzdem abmelden?' })
      .getByRole('button', { name: 'Abmelden', exact: true }),
  );
  await colleague.shows('Beendet');

  await logIn(await desktop.window('Login'), lena);
  // The name shows that the new user is logged in, so that the call to 120 finds somebody.
  await (await desktop.window('Tq')).getByText('Lena Hartmann').first().waitFor();
  await takeCall('120');
  // The system doesn't wait for an answer.
  expect(await desktop.quit()).toBe(0);
  // The windows of the program are gone, so only the other side can still tell that the call has
  // ended.
  await colleague.shows('Beendet');
});
