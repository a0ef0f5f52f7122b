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

it.runIf(ownServer)('a call is answered over other programs, and goes on in the main window', async () => {
  await logIn(await desktop.window('Login'), anna);
  const main = await desktop.window('Tq');
  const card = main.getByRole('group', { name: 'Ruth Abendroth' });
  const press = (name: string) => card.getByRole('button', { name, exact: true }).click();

  await server.control.call({ from: 'ruth', to: 'anna' });
  // Over all programs, so that it can be answered wherever the user works.
  const ringing = (await desktop.window('Notification')).getByRole('group', { name: 'Ruth Abendroth' });
  await ringing.getByRole('button', { name: 'Annehmen' }).click();
  await card.getByText('Im Gespräch').waitFor();
  await press('Halten');
  await press('Fortsetzen');
  await card.getByText('Im Gespräch').waitFor();

  await press('Auflegen');
  await card.getByText('Beendet').waitFor();
  expect(await main.getByRole('alert').allTextContents()).toEqual([]);
});

it.runIf(ownServer)('a link in another program starts a call', async () => {
  expect(await desktop.startAgain('tel:1%2041')).toBe(0);
  const card = (await desktop.window('Tq')).getByRole('group', { name: 'Jonas Keller' });
  await card.getByRole('button', { name: 'Auflegen', exact: true }).click();
});
