/*
 * Runs the desktop app against a practice server and a contacts file of its own, and follows an
 * address book from import through search and an incoming call to a failed import. The three tests
 * share one app, one login and one file, and have to run in this order: the second needs the
 * contacts imported by the first, and the third then spoils the file.
 */
import { copyFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { expectAccessible } from './support/accessible';
import { DesktopApp } from './support/desktop';
import { logIn, menuButton } from './support/login';
import { ownServer, TestServer, users } from './support/server';

const server = new TestServer();
const desktop = new DesktopApp();
const [, , lena] = users;
/**
 * The process id keeps runs at the same time apart. A copy is used because the last test
 * overwrites it.
 */
const file = join(tmpdir(), `contacts-${process.pid}.json`);

// The app is given the server's address and the file's path when it starts, so both have to exist
// before.
beforeAll(async () => {
  await server.start();
  copyFileSync('practice-server/contacts-of-this-computer.json', file);
  await desktop.start(server.address, `--contacts=${file}`);
});
afterAll(async () => {
  // The app goes first, while its server still answers, and the file last, when nobody reads it
  // any more.
  await desktop.remove();
  await server.end();
  rmSync(file, { force: true });
});

it.runIf(ownServer)('an address book of this computer is imported and listed', async () => {
  await logIn(await desktop.window('Login'), lena);
  // After the login the app goes on in another window, which is looked up by its own name.
  const main = await desktop.window('Tq');
  await menuButton(main).click();
  await main.getByRole('button', { name: 'Einstellungen', exact: true }).first().click();
  await main.getByRole('button', { name: 'Lokale Adressbücher', exact: true }).click();
  const customers = main.getByRole('row', { name: 'Kunden' });
  await customers.getByRole('button', { name: 'Jetzt importieren' }).click();
  // This text appears once an import has succeeded, and the list below is empty without it.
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

  // The same number as '0431 / 555 01-20' in its international form: +49 takes the place of the
  // leading 0, and the separators are dropped. The caller is named only if both forms are
  // recognised as equal.
  await server.control.call({ from: '+494315550120', to: 'lena' });
  const ringing = (await desktop.window('Notification')).getByRole('group', { name: 'Mara Lindqvist' });
  await ringing.getByRole('button', { name: 'Ablehnen' }).click();
  // The rejected call must not leave an error message in the main window.
  expect(await main.getByRole('alert').allTextContents()).toEqual([]);
});

it.runIf(ownServer)('an import that fails says so, and the list follows what there is', async () => {
  const main = await desktop.window('Tq');
  const tab = (name: string) => main.getByRole('tab', { name, exact: true }).click();
  await tab('Einstellungen');
  // This is no JSON, so reading the file fails although it exists.
  writeFileSync(file, 'no contacts');
  const customers = main.getByRole('row', { name: 'Kunden' });
  await customers.getByRole('button', { name: 'Jetzt importieren' }).click();
  // The error is shown in the row of the address book, and reading the list of address books anew
  // then reports the file itself.
  await customers.getByText('Der letzte Import ist fehlgeschlagen.').waitFor();
  await main.getByRole('button', { name: 'Adressbücher neu einlesen' }).click();
  // The notification window may still be open from the call.
  await desktop.seen((page) => page.getByText('Nicht zu lesen: Kontaktdatei'));

  await main.getByRole('button', { name: 'Trennen' }).click();
  await tab('Kontakte dieses Computers');
  // Once disconnected, the list shows the hint to import instead of the earlier contacts.
  await main.getByText('Importieren Sie in den Einstellungen').waitFor();
});
