import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { DesktopApp } from './support/desktop';
import { logIn } from './support/login';
import { ownServer, TestServer, users } from './support/server';

const server = new TestServer();
const desktop = new DesktopApp();
const [anna] = users;

beforeAll(async () => {
  await server.start();
  await desktop.start(server.address);
});
afterAll(async () => {
  await desktop.remove();
  await server.end();
});

it.runIf(ownServer)(
  'a call is answered wherever the user works, and goes on in a window of its own',
  async () => {
    await logIn(await desktop.window('Login'), anna);
    const main = await desktop.window('Tq');

    await server.control.call({ from: 'ruth', to: 'anna' });
    // Over all programs, unless the main window is in front and shows it.
    const card = (page: Page) => page.getByRole('group', { name: 'Ruth Abendroth' });
    await desktop.press((page) => card(page).getByRole('button', { name: 'Annehmen' }));
    const screen = card(await desktop.window('Call'));
    const press = (name: string) => screen.getByRole('button', { name, exact: true }).click();
    await press('Halten');
    await screen.getByText('Gehalten').waitFor();
    await press('Fortsetzen');
    // One line of it stays where the user works.
    await main.getByRole('timer').waitFor();
    await press('Auflegen');
    await screen.getByText('Beendet').waitFor();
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
      await cardOf(await desktop.window('Tq'), name)
        .getByRole('timer')
        .waitFor();
    }
    await cardOf(await desktop.window('Tq'), 'Ruth Abendroth')
      .getByRole('button', { name: 'Ruth' })
      .click();
    await cardOf(await desktop.window('Call'), 'Ruth Abendroth')
      .getByText('Gehalten')
      .waitFor();
    await server.control.endCalls({ user: 'anna', reason: 'Ended' });
  },
);

it.runIf(ownServer)('a link in another program starts a call', async () => {
  expect(await desktop.startAgain('tel:1%2041')).toBe(0);
  await (await desktop.window('Tq')).getByRole('button', { name: 'Anrufen', exact: true }).click();
  const screen = (await desktop.window('Call')).getByRole('group', { name: 'Jonas Keller' });
  await screen.getByRole('button', { name: 'Auflegen', exact: true }).click();
});
