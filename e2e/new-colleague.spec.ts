/*
 * Plays one story from end to end: an administrator sets up a person with user, phone, line and
 * team, a customer calls the team's number, and the dashboard counts the call. Each form is
 * opened, filled and saved through small helpers, and saving waits for the stored entry to be
 * shown. That order is essential, because later forms look up entries by name: the person comes
 * before user, phone, line and team, and the team before the group's number. Only then can the new
 * user log in and answer.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { TestApp } from './support/app';
import { mainWindow } from './support/login';
import { ownServer, users } from './support/server';

const app = new TestApp();
/**
 * Takes the third of the users and skips the first two.
 */
const [, , administrator] = users;

/** The form of a new entry, in a window of its own. */
async function begin(list: string, kind?: string) {
  const page = await app.open({ user: administrator }, `?app=${list}`);
  // Names match as substrings by default; without exact, a button such as "Neue Ansicht" would fit
  // as well.
  await page.getByRole('button', { name: 'Neu', exact: true }).click();
  // Lists called without a kind, here UserApp and TeamApp, go on to the form without this choice.
  if (kind) await page.getByRole('option', { name: kind, exact: true }).click();
  return page;
}

/**
 * Picks an existing entry for a field that refers to one. The pattern is anchored only at its
 * start, so "Firma" also finds a label like "Firma *". The field goes into the pattern unescaped,
 * so it must not contain characters with a special meaning there. Several rows may contain the
 * name, and a click on more than one match would fail, hence last().
 */
async function choose(page: Page, field: string, name: string) {
  await page.getByRole('combobox', { name: new RegExp(`^${field}`) }).fill(name);
  await page.getByRole('row', { name }).last().click();
}

/**
 * The edit button in the details appears once the form has given way to the stored entry. Callers
 * rely on this wait before they refer to the entry elsewhere.
 */
async function save(page: Page) {
  await page.getByRole('button', { name: 'Speichern', exact: true }).click();
  await page.locator('entity-details').getByRole('button', { name: 'Bearbeiten' }).waitFor();
}

it.runIf(ownServer)('customers reach a new colleague in a new team, and the dashboard shows it', async () => {
  // Six windows take their time on a slow machine.
  const [person, user, phone, line, team, number] = await Promise.all([
    begin('ContactApp', 'Beschäftigte Person'),
    begin('UserApp'),
    begin('DeviceApp', 'Telefon'),
    begin('RouteApp', 'Leitung einer Person'),
    begin('TeamApp'),
    begin('RouteApp', 'Leitung einer Gruppe'),
  ]);

  await person.getByLabel('Vorname').fill('Nora');
  await person.getByLabel('Nachname').fill('Neumann');
  await choose(person, 'Firma', 'Orvane GmbH');
  await save(person);

  await choose(user, 'Person', 'Nora Neumann');
  await user.getByLabel('Benutzername *').fill('nora');
  await choose(user, 'Rollen', 'Benutzer');
  await choose(user, 'Gruppen', 'Empfang');
  await user.getByRole('tab', { name: 'Anmeldung' }).click();
  await user.getByLabel('Neues Passwort', { exact: true }).fill('erster-tag');
  await user.getByLabel('Neues Passwort wiederholen').fill('erster-tag');
  await save(user);

  await phone.getByLabel('Name', { exact: true }).fill('App Nora');
  await choose(phone, 'Person', 'Nora Neumann');
  await choose(phone, 'Domäne', 'orvane.example');
  await phone.getByLabel('Konto').fill('177b');
  await save(phone);
  // The phone is saved a second time, now as an existing entry, to set the switch. check() turns
  // it on or leaves it on, but never off.
  await phone.locator('entity-details').getByRole('button', { name: 'Bearbeiten' }).click();
  await phone.getByRole('tab', { name: 'Technik' }).click();
  await phone.getByRole('switch', { name: 'Gehört zur App', exact: true }).check();
  await save(phone);

  await choose(line, 'Person', 'Nora Neumann');
  await line.getByLabel('Durchwahl').fill('177');
  await save(line);

  await choose(team, 'Firma', 'Orvane GmbH');
  await team.getByLabel('Name *').fill('Lieferungen');
  await team.getByRole('switch', { name: 'Nimmt Anrufe an' }).check();
  await choose(team, 'Mitglieder', 'Nora Neumann');
  await save(team);

  await number.getByRole('textbox', { name: 'Leitung' }).fill('Lieferungen');
  await number.getByLabel('Art').selectOption('Warteschlange');
  await number.getByLabel('Nummern').fill('+49 221 4710-300');
  await number.getByRole('tab', { name: 'Klingeln' }).click();
  await number.getByRole('button', { name: 'Hinzufügen' }).first().click();
  // Links the number to the team saved just before; Nora, the member chosen there, is thereby
  // reached through it.
  await choose(number, 'Teams', 'Lieferungen');
  await save(number);

  // Whoever was logged in before has got a new contact.
  await person.getByRole('button', { name: 'Nora Neumann' }).first().waitFor();
  // Name and password are those typed into the user form above, so this login depends on that
  // entry.
  const nora = await app.open({ user: { name: 'nora', password: 'erster-tag' } });
  await mainWindow(nora).waitFor();
  // The number called is the one entered for the group's line, so the call has to find its way
  // through line and team to Nora.
  await app.server.control.call({ from: '+49 40 66969 377', to: '+49 221 4710-300' });
  const call = nora.getByRole('group', { name: '+49 40 66969 377' });
  await call.getByRole('button', { name: 'Annehmen' }).click();
  await call.getByRole('button', { name: 'Auflegen' }).waitFor();

  const dashboard = await app.open({ user: administrator }, '?app=CallCenterDashboard');
  await dashboard.locator('cc-dashboard-bar').getByRole('button', { name: 'Kundendienst' }).click();
  await dashboard.getByRole('option', { name: 'Neue Übersicht' }).click();
  const editor = dashboard.locator('cc-configuration');
  await editor.getByLabel('Name', { exact: true }).fill('Lieferungen');
  await editor.getByRole('button', { name: 'Etwas hinzufügen' }).click();
  // The options are looked up in the whole page and not within the editor, unlike the fields and
  // buttons around them.
  await dashboard.getByRole('option', { name: 'Leitungen im Vergleich' }).click();
  await editor.getByRole('combobox', { name: 'Leitungen' }).fill('Lieferungen');
  await dashboard.getByRole('option', { name: 'Lieferungen' }).click();
  await editor.getByRole('button', { name: 'Speichern', exact: true }).click();
  await editor.getByRole('button', { name: 'Schließen' }).click();
  const figures = dashboard.getByRole('row', { name: 'Lieferungen' });
  // The call is still open, so one member is busy. \s+ bridges whatever white space innerText puts
  // between label and figure, a line break included. Hanging up before this check would take away
  // the state it waits for.
  await expect.poll(() => figures.innerText()).toMatch(/Nicht frei\s+1/);
  await call.getByRole('button', { name: 'Auflegen' }).click();
  await expect.poll(() => figures.innerText()).toMatch(/Angenommen\s+1/);
});
