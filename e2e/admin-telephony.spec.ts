/*
 * Walks an administrator through the lists of lines and desk phones and checks that what is
 * entered there takes effect. Both tests begin with openList, which logs in, goes through the menu
 * and returns the page together with the grid of that name. They then choose rows, fill the form
 * beside them and mostly end an edit with save, so that the next step meets a form that is no
 * longer being edited. Nothing runs unless ownServer is true, since the tests change data that
 * others would see.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { expectAccessible } from './support/accessible';
import { TestApp } from './support/app';
import { mainWindow, menuButton } from './support/login';
import { ownServer, users } from './support/server';

const app = new TestApp();
const [, , administrator] = users;

/**
 * One name serves twice, for the button in the menu and for the grid behind it, so both must be
 * labelled exactly alike. The grid is returned as a locator, which is looked up anew at each use
 * and so still fits after the list has been filtered.
 */
async function openList(name: string) {
  const page = await app.open({ user: administrator });
  await mainWindow(page).waitFor();
  await menuButton(page).click();
  await page.getByRole('button', { name, exact: true }).click();
  return { page, list: page.getByRole('grid', { name, exact: true }) };
}

async function save(page: Page) {
  await page.getByRole('button', { name: 'Speichern' }).click();
  // "Bearbeiten" is offered again once the form has left editing. Without this wait, the next
  // click could meet a form that is still being saved.
  await page.locator('entity-details').getByRole('button', { name: 'Bearbeiten' }).waitFor();
}

it.runIf(ownServer)('lines are redirected at certain times, or not at all', async () => {
  const { page, list: lines } = await openList('Leitungen');
  await page.getByRole('button', { name: 'Gruppen', exact: true }).click();
  await page.getByRole('heading', { name: 'Leitungen von Gruppen' }).waitFor();
  await lines.getByRole('row', { name: 'Störungsannahme' }).click();
  await page.locator('entity-details').getByRole('button', { name: 'Bearbeiten' }).click();
  await page.getByRole('tab', { name: 'Umleitung' }).click();
  await page.getByRole('combobox', { name: 'Immer' }).selectOption('Rufnummer');
  await page.getByRole('textbox', { name: 'Rufnummer für' }).fill('100');
  await page.getByRole('button', { name: 'Hinzufügen' }).last().click();
  await page.getByLabel('Zielnummer').fill('+49 171 555');
  // This takes Sunday out rather than choosing it: after saving, the text is expected to name the
  // other six days and the holiday.
  await page.getByRole('button', { name: 'So', exact: true }).click();
  await app.photograph(page, 'admin-telephony-line');
  await expectAccessible(page);
  await save(page);
  await page.getByText('Mo, Di, Mi, Do, Fr, Sa, Feiertag').waitFor();

  await page.getByRole('button', { name: 'Alle', exact: true }).click();
  await lines.getByRole('row', { name: 'Katharina' }).click();
  // Control adds the second row to the first, so that the form stands for both lines at once.
  await lines.getByRole('row', { name: 'Anna Berg' }).click({ modifiers: ['Control'] });
  await page.locator('entity-details').getByRole('button', { name: 'Bearbeiten' }).click();
  await page.getByRole('tab', { name: 'Umleitung' }).click();
  const always = page.getByRole('combobox', { name: 'Immer' });
  // The two lines differ here, so the form shows how many values there are instead of one of them.
  // Polling gives it time to change from the first line to both.
  await expect.poll(() => always.locator('option:checked').textContent()).toContain('2 verschiedene Werte');
  await page.getByRole('button', { name: 'Alle Umleitungen entfernen' }).click();
  await save(page);
  await expect.poll(() => always.locator('option:checked').textContent()).toContain('Nicht umleiten');

  // Each has its own.
  await page.locator('entity-details').getByRole('button', { name: 'Bearbeiten' }).click();
  await page.getByRole('combobox', { name: 'Besetzt' }).selectOption('Anrufbeantworter');
  await save(page);
  // A plain click replaces the choice of two by one, which shows the mailbox that this line got
  // out of the common edit.
  await lines.getByRole('row', { name: 'Anna Berg' }).click();
  await page.getByText('Anrufbeantworter Anna Berg').waitFor();
  const busy = page.getByRole('combobox', { name: 'Besetzt' }).locator('option:checked');
  await expect.poll(() => busy.textContent()).toContain('Anrufbeantworter');
});

it.runIf(ownServer)('a new phone rings for its person, and any phone does as it is told', async () => {
  const { page, list: phones } = await openList('Tischtelefone');
  await page.getByRole('button', { name: 'Neu', exact: true }).first().click();
  await page.getByRole('combobox', { name: 'Person' }).fill('Sofia');
  await page.getByRole('row', { name: 'Sofia Marković' }).click();
  // Choosing the person is enough to put a line on the phone; no step of its own adds it.
  await page.locator('phone-lines').getByText('Sofia Marković').waitFor();
  await page.getByLabel('Modell').selectOption('Modell 33');
  await save(page);
  await page.getByText('Zugangsdaten').click();
  await page.getByText('SIP-Account: 148-').waitFor();

  await phones.getByRole('row', { name: 'Jonas Keller' }).click();
  // Its keys have buttons of that name, too.
  await page.locator('entity-actions').getByRole('button', { name: 'Weitere Aktionen' }).click();
  await page.getByRole('menuitem', { name: 'Neu starten' }).click();
  await page.locator('entity-action').getByRole('button', { name: 'Neu starten' }).click();
  await page.getByText('Erfolgreich').waitFor();
  await page.getByRole('grid', { name: 'Tasten' }).getByRole('row', { name: 'P2' }).click();
  await page.getByLabel('Funktion').selectOption('Kurzwahl');
  await page.getByLabel('Beschriftung').fill('Empfang');
  // Pressed directly and not through save, because the warning is what has to be awaited here, and
  // the key is filled in further without another "Bearbeiten".
  await page.getByRole('button', { name: 'Speichern' }).click();
  const warning = page.getByText('P2 wählt noch keine Nummer.');
  await warning.waitFor();
  // The key is now found by its new label, no longer by "P2".
  await page.getByRole('grid', { name: 'Tasten' }).getByRole('row', { name: 'Empfang' }).click();
  await page.getByLabel('Nummer', { exact: true }).fill('100');
  await app.photograph(page, 'admin-telephony-phone');
  await page.getByRole('button', { name: 'Speichern' }).click();
  await warning.waitFor({ state: 'hidden' });
});
