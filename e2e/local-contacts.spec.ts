import { afterAll, beforeAll, expect, it } from 'vitest';
import { expectAccessible } from './support/accessible';
import { DesktopApp } from './support/desktop';
import { logIn, menuButton } from './support/login';
import { ownServer, TestServer, users } from './support/server';

const server = new TestServer();
const desktop = new DesktopApp();
const [, , lena] = users;

beforeAll(async () => {
  await server.start();
  await desktop.start(server.address, '--contacts=practice-server/contacts-of-this-computer.json');
});
afterAll(async () => {
  await desktop.remove();
  await server.end();
});

it.runIf(ownServer)('an address book of this computer is imported and listed', async () => {
  await logIn(await desktop.window('Login'), lena!);
  const main = await desktop.window('Tq');
  await menuButton(main).click();
  await main.getByRole('button', { name: 'Einstellungen', exact: true }).first().click();
  await main.getByRole('button', { name: 'Lokale Adressbücher', exact: true }).click();
  const customers = main.getByRole('row', { name: 'Kunden' });
  await customers.getByRole('button', { name: 'Jetzt importieren' }).click();
  await customers.getByText('Stand:').waitFor();
  await expectAccessible(main, 'local-addressbook-settings');

  await menuButton(main).click();
  await main.getByRole('button', { name: 'Kontakte dieses Computers' }).click();
  const list = main.getByRole('grid', { name: 'Kontakte dieses Computers' });
  await list.getByText('Bloemen de Wit').waitFor();
  await expectAccessible(main, 'local-contact-list');
});

it.runIf(ownServer)('its contacts are found, and name who calls', async () => {
  const main = await desktop.window('Tq');
  await main.getByPlaceholder('Name, Nummer oder Raum').fill('lindq');
  await main.getByRole('option', { name: 'Mara Lindqvist' }).click();
  await main.getByRole('button', { name: '0431 / 555 01-20 Büro' }).waitFor();
  await main.keyboard.press('Escape');

  await server.control.call({ from: '+494315550120', to: 'lena' });
  const ringing = (await desktop.window('Notification')).getByRole('group', { name: 'Mara Lindqvist' });
  await ringing.getByRole('button', { name: 'Ablehnen' }).click();
  expect(await main.getByRole('alert').allTextContents()).toEqual([]);
});
