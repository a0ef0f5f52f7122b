/*
 * Checks what an administrator can do in the forms and lists of users, groups, roles, app keys,
 * contacts, calls and address books. Apart from the first test, which goes through the menu, each
 * opens its app directly by a query such as "?app=UserApp". From there openRow leads from a list
 * into a form, and the tests look at what happens between forms: unsaved input, several entries at
 * once, questions before saving. Where something must be absent, a test first waits for a sign
 * that the page is ready, because an empty page would pass as well.
 */
import { expect, it } from 'vitest';
import { expectAccessible } from './support/accessible';
import { TestApp } from './support/app';
import { openRow } from './support/lists';
import { closeNotifications, mainWindow, menuButton } from './support/login';
import { ownServer, users } from './support/server';

const app = new TestApp();
const [anna, , administrator] = users;

it.runIf(ownServer)('whoever has forgotten the password gets a new one from the administration', async () => {
  const page = await app.open({ user: administrator });
  await mainWindow(page).waitFor();
  await menuButton(page).click();
  await page.getByRole('button', { name: 'Benutzer', exact: true }).click();
  await openRow(page, 'Anna Berg');
  await page.getByRole('tab', { name: 'Anmeldung' }).click();
  await page.locator('entity-details').getByRole('button', { name: 'Bearbeiten' }).click();
  await page.getByLabel('Neues Passwort', { exact: true }).fill('geheim-2');
  // The repetition differs in its last character on purpose: "geheim-2" against "geheim-3" has to
  // be refused before the matching pair is saved.
  await page.getByLabel('Neues Passwort wiederholen').fill('geheim-3');
  await page.getByRole('button', { name: 'Speichern' }).click();
  await page.getByText('Die beiden Passwörter sind verschieden.').waitFor();
  await expectAccessible(page);
  await page.getByLabel('Neues Passwort wiederholen').fill('geheim-2');
  await page.getByRole('button', { name: 'Speichern' }).click();
  await page.locator('entity-details').getByRole('button', { name: 'Bearbeiten' }).waitFor();
  // The content is the markup of the page, so this finds the password in texts and attributes, but
  // not in what an input merely holds as its current value.
  expect(await page.content()).not.toContain('geheim-2');

  // The spread makes a copy with another password and leaves the shared entry of users as it was.
  // That this login reaches the main window proves that the new password works.
  const other = await app.open({ user: { ...anna, password: 'geheim-2' } });
  await mainWindow(other).waitFor();
});

it.runIf(ownServer)(
  'a redirection that is begun for a colleague is not lost by looking elsewhere',
  async () => {
    const page = await app.open({ user: administrator }, '?app=UserApp');
    // With less beside it, the list stays next to the form.
    await closeNotifications(page);
    await openRow(page, 'Jonas Keller');
    await page.getByRole('tab', { name: 'Telefonie' }).click();
    await page.getByText('Umleitung, „Nicht stören“ und Profile').click();
    await page.getByRole('button', { name: 'Umleitungen' }).click();
    await page.getByLabel('Besetzt', { exact: true }).selectOption('Rufnummer');
    // Defined once and looked up again at the end, after the form has been left for another tab
    // and for another user.
    const number = page.getByLabel('Rufnummer für „Besetzt“');
    await number.fill('143');
    await page.getByRole('tab', { name: 'Anmeldung' }).click();
    // It would be gone as soon as the rest of the user is changed.
    expect(await page.locator('entity-details .footer').getByText('Bearbeiten').count()).toBe(0);
    await page.getByRole('tab', { name: 'Telefonie' }).click();
    // Opening somebody else while the redirection is unsaved brings up a question. "Weiter
    // bearbeiten" stays with Jonas Keller, and the number must still be 143.
    await openRow(page, 'David Okafor');
    await page.getByRole('button', { name: 'Weiter bearbeiten' }).click();
    expect(await number.inputValue()).toBe('143');
  },
);

it.runIf(ownServer)('the lists of a form open entries of different kinds one after the other', async () => {
  const page = await app.open({ user: administrator }, '?app=UserApp');
  await openRow(page, 'Jonas Keller');
  await page.getByRole('tab', { name: 'Telefonie' }).click();
  await openRow(page, 'Tischtelefon Jonas Keller');
  // Waiting for a field inside the dialog makes sure that the phone has been loaded before the
  // next entry is opened out of it.
  await page.getByRole('dialog', { name: 'Tischtelefon Jonas Keller' }).getByText('Domäne').waitFor();
  await openRow(page, 'Jonas Keller', 'Jonas Keller 141');
  await page.getByRole('tab', { name: 'Klingeln' }).waitFor();
});

// Runs once for each size, which also takes the place of %s in the title.
it.runIf(ownServer).each(['narrow', 'wide'] as const)(
  'where a list has no room beside a form, several are chosen before the form takes its place: %s',
  async (size) => {
    const page = await app.open({ user: administrator, size }, '?app=RoleApp');
    // From here on, opening a row adds it to the choice. The form comes only with "Alle zusammen
    // öffnen", and then for both roles.
    await page.getByRole('button', { name: 'Mehrere auswählen' }).click();
    await openRow(page, 'Administration');
    await openRow(page, 'Teamleitung');
    await page.getByRole('button', { name: 'Alle zusammen öffnen' }).click();
    await page.getByText('2 Einträge').first().waitFor();
  },
);

it.runIf(ownServer)('whoever closes the form of several entries is done with choosing them', async () => {
  const page = await app.open({ user: administrator }, '?app=GroupApp');
  await closeNotifications(page);
  // The button is a toggle, and "pressed" is part of how it is found. The same function therefore
  // tells whether choosing is on: false at the start, true while rows are chosen, false once the
  // form has been closed.
  const several = (pressed: boolean) => page.getByRole('button', { name: 'Mehrere auswählen', pressed });
  await several(false).click();
  await openRow(page, 'Kundendienst');
  await page.getByRole('tab', { name: 'Kundendienst' }).waitFor();
  // Without the last one, others can follow.
  await openRow(page, 'Kundendienst');
  // The second opening of the same row took it out again. With nothing left the form goes, but
  // choosing has to stay on, as the next line checks.
  await page.locator('entity-details').waitFor({ state: 'detached' });
  await several(true).waitFor();
  await page.getByRole('checkbox', { name: 'Alle auswählen' }).click();
  // Delete on the tab closes the form. The pattern leaves the number of entries open, since it
  // depends on how many groups there are.
  await page.getByRole('tab', { name: /Einträge/ }).press('Delete');
  await several(false).waitFor();
});

it.runIf(ownServer)('nobody leaves several groups unseen when somebody else is put into them', async () => {
  const page = await app.open({ user: administrator }, '?app=GroupApp');
  await closeNotifications(page);
  await page.getByRole('button', { name: 'Mehrere auswählen' }).click();
  await openRow(page, 'IT und Telefonie');
  await openRow(page, 'Kundendienst');
  const form = page.locator('entity-details');
  await page.getByText('2 Einträge').first().waitFor();
  await form.getByRole('button', { name: 'Bearbeiten' }).click();
  const members = form.getByRole('combobox', { name: 'Benutzer' });
  await members.fill('Anna');
  await members.press('Enter');
  await form.getByRole('button', { name: 'Speichern' }).click();
  // Saving stops at a question that names Clara Nguyen, who is a member already and would be lost
  // from sight if Anna simply took the place of the former members.
  const question = page.getByRole('alertdialog');
  await question.getByText('Clara Nguyen').waitFor();
  await question.getByRole('button', { name: 'Weiter bearbeiten' }).click();
  // With "Ergänzen" the new member is added to those who are there, so the same "Speichern" now
  // goes through without a question.
  await form.getByRole('button', { name: 'Ergänzen' }).first().click();
  await form.getByRole('button', { name: 'Speichern' }).click();
  await form.getByRole('button', { name: 'Bearbeiten' }).waitFor();
  // One of the two groups is opened alone, to see that it has kept Clara Nguyen and gained Anna
  // Berg.
  await openRow(page, 'IT und Telefonie');
  await form.getByText('Clara Nguyen').waitFor();
  await form.getByText('Anna Berg').waitFor();
});

it.runIf(ownServer)('the password of an app key is shown this once', async () => {
  const page = await app.open({ user: administrator }, '?app=UserAppKeyApp');
  await openRow(page, 'Kalender');
  await page.getByRole('button', { name: 'Neues Passwort erzeugen' }).click();
  // The password is generated, so its value can't be written down here. It is kept for the
  // comparison after the reload, and its length guards against comparing with an empty text.
  const password = await page.getByRole('status').locator('code').innerText();
  expect(password.length).toBeGreaterThan(10);
  await page.reload();
  // The button shows that the entry has been loaded again. Without this wait the next check would
  // also pass on a page that is still blank.
  await page.getByRole('button', { name: 'Neues Passwort erzeugen' }).waitFor();
  expect(await page.content()).not.toContain(password);
});

it.runIf(ownServer)('contacts are found by what the company has noted about them', async () => {
  const page = await app.open({ user: administrator }, '?app=ContactApp');
  // A function and not a list, so that each round of polling reads the names afresh. The
  // comparison includes their order.
  const names = () => page.locator('name-cell .cut').allInnerTexts();
  const filter = page.locator('generic-filter-popup');
  await page.locator('entity-list').getByRole('button', { name: 'Filter' }).click();
  await filter.getByLabel('Als Kunde').selectOption('Aktuell');
  await expect.poll(names).toEqual(['Großmann & Söhne', 'Anna Weidenfeller']);
  // The second condition is added to the first: "Aktuell" leaves two contacts, and the category
  // reduces them to one.
  await filter.getByLabel('Kategorie').fill('Bestandskunde');
  await page.keyboard.press('Enter');
  await expect.poll(names).toEqual(['Großmann & Söhne']);
});

it.runIf(ownServer)(
  'a call between others opens from the list of the company, and so do those who took part',
  async () => {
    const page = await app.open({ user: administrator }, '?app=VoipCallApp');
    // This row proves that the list has been filled. Only then does a count of zero for Ruth
    // Abendroth mean that her call isn't shown among one's own.
    await page.getByRole('row', { name: 'Paul Schreiber' }).waitFor();
    expect(await page.getByRole('row', { name: 'Ruth Abendroth' }).count()).toBe(0);
    await page.getByText('Firma', { exact: true }).click();
    const record = page.getByRole('row', { name: 'Ruth Abendroth' });
    // One row leads to two places: the button with the name opens the person, the first cell opens
    // the call itself. Escape closes the person in between, so that the row can be reached again.
    await record.getByRole('button', { name: 'Ruth Abendroth' }).click();
    await page.getByRole('button', { name: 'Anrufen', exact: true }).waitFor();
    await page.keyboard.press('Escape');
    await record.getByRole('gridcell').first().click();
    await page.locator('call-stations').getByText('Ruth Abendroth', { exact: true }).waitFor();
  },
);

it.runIf(ownServer)(
  'a business card makes each of its contacts once, however often one goes back',
  async () => {
    const page = await app.open({ user: administrator }, '?app=VcardScannerApp');
    const scanner = page.locator('vcard-scanner-app');
    const press = (name: string) =>
      scanner.getByRole('button', { name, exact: true }).filter({ visible: true }).click();
    // Headings and buttons of the same name can occur in more than one step, so both helpers take
    // only what is visible at the moment.
    const at = (name: string) =>
      scanner.getByRole('heading', { name, exact: true }).filter({ visible: true });
    // Three lines for three findings: the company, the person and the number.
    await scanner.getByLabel('Text der Visitenkarte').fill('Sturm Möbel GmbH\nKarla Sturm\n+49 30 5550123');
    await press('Person und Firma finden');
    await at('Firma').waitFor();
    await press('Speichern');
    await at('Person').waitFor();
    // This is typed but not saved when "Zurück" is pressed, so it has to survive the way back to
    // the company and forward again.
    await scanner.getByLabel('Position').fill('Einkauf');
    await press('Zurück');
    // The company exists by now. Its step therefore offers "Bearbeiten", and "Weiter" leads on
    // without saving it a second time.
    await scanner.getByRole('button', { name: 'Bearbeiten' }).filter({ visible: true }).waitFor();
    await press('Weiter');
    await expect.poll(() => scanner.getByLabel('Position').inputValue()).toBe('Einkauf');
    await expect
      .poll(() => scanner.getByRole('combobox', { name: 'Firma' }).inputValue())
      .toBe('Sturm Möbel GmbH');
    await press('Speichern');
    await at('Angelegt oder gefunden').waitFor();
    await press('Zurück');
    await at('Person').waitFor();
    // After going back from the end there is nothing left to save, so the same person can't be
    // created twice.
    expect(await scanner.getByRole('button', { name: 'Speichern' }).count()).toBe(0);
  },
);

it.runIf(ownServer)('old contacts are deleted as they were counted', async () => {
  const page = await app.open({ user: administrator }, '?app=AddressBookApp');
  await openRow(page, 'Kunden');
  const jobs = page.locator('address-book-jobs');
  const date = jobs.getByRole('textbox', { name: 'Nicht geändert seit' });
  await date.fill('01.01.2000');
  await jobs.getByRole('button', { name: 'Alte Einträge löschen' }).click();
  await jobs.getByRole('button', { name: 'Nicht löschen' }).waitFor();
  // The question that is open belongs to the first date. Another date has to withdraw it and bring
  // back the first button, so that nobody confirms a number that was counted for something else.
  // The test itself never confirms.
  await date.fill('01.01.2027');
  // Leaving the field makes the new date count as entered.
  await date.press('Tab');
  await jobs.getByRole('button', { name: 'Alte Einträge löschen' }).waitFor();
});
