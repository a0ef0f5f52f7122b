/*
 * Works through the forms of several lists as an administrator: renaming, choosing another entry
 * in a field, moving by keyboard, adding, deleting, and going on while a save is under way. The
 * tests share one TestApp, and each opens pages of its own from it. Where timing matters, a test
 * first has the server delay a path by 500 ms and then types or clicks without waiting, so that
 * the answer comes in the middle of it. Keys sent with page.keyboard go to whatever has the focus,
 * which is what many of the tests are about; fill and press on a locator pick their field
 * themselves.
 */
import type { Page } from 'playwright-core';
import { expect, it, vi } from 'vitest';
import { expectAccessible } from './support/accessible';
import { TestApp } from './support/app';
import { openRow } from './support/lists';
import { closeNotifications, mainWindow, menuButton } from './support/login';
import { ownServer, users } from './support/server';

const app = new TestApp();
const [, , administrator] = users;

/**
 * Goes by the menu instead of an address, and returns only when the grid is there, so that callers
 * can look for rows at once.
 */
async function openCategories(): Promise<Page> {
  const page = await app.open({ user: administrator });
  await mainWindow(page).waitFor();
  await closeNotifications(page);
  await menuButton(page).click();
  await page.getByRole('button', { name: 'Kategorien' }).click();
  await page.getByRole('grid', { name: 'Kategorien' }).waitFor();
  return page;
}

it.runIf(ownServer)('an entry is renamed, and the list shows it at once', async () => {
  const page = await openCategories();
  await app.photograph(page, 'forms-list');
  await page.getByRole('button', { name: 'Filter', exact: true }).last().click();
  await page.getByLabel('Auch ausgeblendete zeigen').click();
  // The list has to be without this row before another one is opened in it.
  await page.getByRole('row', { name: 'Presse' }).waitFor({ state: 'detached' });
  await openRow(page, 'Lieferant');
  await page.locator('entity-details').getByRole('button', { name: 'Bearbeiten' }).click();
  await app.photograph(page, 'forms-details');
  await expectAccessible(page);

  const name = page.getByLabel('Name *', { exact: true });
  // This name is taken, so the save is refused and the form stays open; the same field then gets a
  // free name.
  await name.fill('Neukunde');
  await page.getByRole('button', { name: 'Speichern' }).click();
  await page.getByText('Eine Kategorie mit diesem Namen gibt es schon.').waitFor();
  await app.photograph(page, 'forms-refused');
  await name.fill('Zulieferer');
  await page.getByRole('button', { name: 'Speichern' }).click();
  await page.getByRole('row', { name: 'Zulieferer' }).waitFor();
  // The list may show the new name before the form has closed, so both are waited for.
  await page.getByRole('button', { name: 'Speichern' }).waitFor({ state: 'detached' });
});

it.runIf(ownServer)('a field finds another entry as its name is typed', async () => {
  const page = await app.open({ user: administrator }, '?app=NumberListApp');
  await openRow(page, 'Umfragen');
  await page.locator('entity-details').getByRole('button', { name: 'Bearbeiten' }).click();
  const field = page.getByRole('combobox', { name: 'Gilt zusammen mit' });
  // Lower case on purpose: groß has to find Großkunden.
  await field.pressSequentially('groß');
  await page.getByRole('grid').getByText('Großkunden').last().waitFor();
  await app.photograph(page, 'forms-lookup');
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: 'Speichern' }).click();
  // This button is back only when the form has been left, so the pill below belongs to the saved
  // entry and not to the field.
  await page.locator('entity-details').getByRole('button', { name: 'Bearbeiten' }).waitFor();
  await page.locator('value-pill').getByText('Großkunden').waitFor();

  // Whoever saves without Enter means what was found, however late that is.
  const edit = page.locator('entity-details').getByRole('button', { name: 'Bearbeiten' });
  await edit.click();
  await field.pressSequentially('werbe');
  await page.getByRole('button', { name: 'Speichern' }).click();
  // The click on Speichern doesn't wait for any result of the search, so the save has to.
  await edit.waitFor();
  await page.locator('value-pill').getByText('Werbeanrufe').waitFor();

  // What nobody is called is no choice, and isn't lost without a word.
  await edit.click();
  await field.pressSequentially('niemand');
  await page.getByRole('button', { name: 'Speichern' }).click();
  await page.getByText('Nichts gefunden zu „niemand“.').waitFor();
  await page.getByText('Bitte wählen Sie etwas aus der Liste.').waitFor();

  // What is made for the field is as little lost as what stands in it.
  await field.fill('Mess');
  // The list of the field comes last in the page, after the one the entry was opened from, and
  // what its button opens is the last entity-details in turn.
  await page.locator('entity-list').last().getByRole('button', { name: 'Neu', exact: true }).click();
  const name = page.locator('entity-details').last().getByRole('textbox', { name: /^Name/ });
  await name.fill('Messen');
  await openRow(page, 'Werbeanrufe', 'Werbeanrufe Abweisen');
  // Going to another row has to ask first. Whoever stays finds the inner form as it was, with
  // Messen in it.
  await page.getByRole('button', { name: 'Weiter bearbeiten' }).click();
  expect(await name.inputValue()).toBe('Messen');
});

it.runIf(ownServer)('without Enter, a field takes nobody from whom the keys have gone on', async () => {
  const page = await app.open({ user: administrator }, '?app=DeviceApp');
  await openRow(page, 'Anrufbeantworter Anna Berg');
  await page.locator('entity-details').getByRole('button', { name: 'Bearbeiten' }).click();
  const field = page.getByRole('combobox', { name: 'Person' });
  await field.fill('berg');
  // The arrow key needs results to move in, so the search has to have answered.
  await page.getByRole('row', { name: /^Katharina/ }).waitFor();
  // Moving on from the first find leaves open who is meant. Tab then chooses nobody, and the field
  // asks for a choice.
  await field.press('ArrowDown');
  await field.press('Tab');
  await page.getByText('Bitte wählen Sie etwas aus der Liste.').waitFor();
  // Without an arrow key, leaving the field takes what was found: dav becomes David Okafor.
  await field.fill('dav');
  await field.press('Tab');
  await expect.poll(() => field.inputValue()).toBe('David Okafor');
});

it.runIf(ownServer)('a name takes the place of what was chosen, also after clicks into it', async () => {
  const page = await app.open({ user: administrator }, '?app=TeamApp');
  await openRow(page, 'Störungsannahme');
  await page.locator('entity-details').getByRole('button', { name: 'Bearbeiten' }).click();
  const field = page.getByRole('combobox', { name: 'Firma' });
  await expect.poll(() => field.inputValue()).toBe('Orvane GmbH');
  // A second click could put the caret into the chosen name. The typed word has to replace all of
  // Orvane GmbH even so, which the exact comparison below shows.
  await field.click();
  await field.click();
  await page.keyboard.type('groß');
  await expect.poll(() => field.inputValue()).toBe('groß');

  // The words beside a switch switch, also while a chosen name is selected.
  await field.press('Escape');
  await expect.poll(() => field.inputValue()).toBe('Orvane GmbH');
  const takesCalls = page.getByLabel('Nimmt Anrufe an');
  const before = await takesCalls.isChecked();
  // The 40 ms between press and release leave time for what the press alone sets off, such as the
  // field losing the focus, before the release makes it a click.
  await page.locator('entity-details').getByText('Nimmt Anrufe an').click({ delay: 40 });
  // Compared with the state before, so the test doesn't depend on how the team is set up. A click
  // that switched twice would fail here too.
  await expect.poll(() => takesCalls.isChecked()).toBe(!before);
});

it.runIf(ownServer)(
  'the Tab key leads from field to field, whatever was changed or chosen before',
  async () => {
    const page = await app.open({ user: administrator }, '?app=ContactApp');
    await openRow(page, 'Ulrike Feldkamp');
    const details = page.locator('entity-details');
    await details.getByRole('button', { name: 'Bearbeiten' }).click();
    const company = details.getByRole('combobox', { name: 'Firma' });
    await company.click();
    await company.pressSequentially('orvane');
    // Enter only takes the company that was found. The form has to stay open, with the focus still
    // in the field, or the Tab below would start elsewhere.
    await page.keyboard.press('Enter');
    await expect.poll(() => company.inputValue()).toBe('Orvane GmbH');
    await page.keyboard.press('Tab');
    await page.keyboard.type('Büroleitung');
    await page.keyboard.press('Tab');
    await page.keyboard.type('Einkauf');
    // Both are compared in full, so a letter that went to the neighbouring field would show in
    // either.
    expect(await details.getByLabel('Position').inputValue()).toBe('Büroleitung');
    expect(await details.getByLabel('Funktion').inputValue()).toBe('Einkauf');

    // There and back, past what takes the changes back; a name that is emptied is no choice any more.
    await page.keyboard.press('Shift+Tab');
    // From Funktion, the first step back leads to Position and the second to Firma. A single
    // Backspace has to empty it, so the name must be selected on arrival.
    await page.keyboard.press('Shift+Tab');
    await page.keyboard.press('Backspace');
    await page.keyboard.press('Tab');
    await expect.poll(() => company.inputValue()).toBe('');
    await page.keyboard.press('Shift+Tab');
    // Undo has to work after the field was left and entered again, and bring back the choice as a
    // whole.
    await page.keyboard.press('Control+z');
    await expect.poll(() => company.inputValue()).toBe('Orvane GmbH');
  },
);

it.runIf(ownServer)('a form goes on when the window gets smaller while its choices are open', async () => {
  const page = await app.open({ user: administrator }, '?app=TeamApp');
  // Wide enough at first for the choices to stand in an area beside the form; half the width, 960,
  // takes that area away.
  await page.setViewportSize({ width: 1920, height: 1000 });
  await openRow(page, 'Störungsannahme');
  await page.locator('entity-details').getByRole('button', { name: 'Bearbeiten' }).click();
  const field = page.getByRole('combobox', { name: 'Firma' });
  await field.click();
  // Looks for the list in the popup area only, so the list of teams doesn't match.
  const choices = page.locator('[data-area=Popup] entity-list');
  await choices.waitFor();
  await page.setViewportSize({ width: 960, height: 1000 });
  await choices.waitFor({ state: 'detached' });
  // The form may still be on its way to its new place.
  await vi.waitFor(
    async () => {
      // Emptied first, so that each attempt writes the name anew. An attempt gives the list 5
      // seconds, and 50 seconds in all leave room for about ten.
      await field.fill('');
      await field.fill('groß');
      await choices.waitFor({ timeout: 5000 });
    },
    { timeout: 50_000 },
  );
});

it.runIf(ownServer)('an entry is made and deleted without the mouse', async () => {
  const page = await app.open({ user: administrator }, '?app=BankApp');
  await closeNotifications(page);
  const button = page.getByRole('button', { name: 'Neu', exact: true });
  await button.focus();
  await page.keyboard.press('Enter');
  // Typing before the first field has the focus would send the letters elsewhere.
  await page.locator('entity-details input:focus').waitFor();
  await page.keyboard.type('Hafenbank');
  await page.keyboard.press('Enter');
  await page.getByRole('row', { name: 'Hafenbank' }).waitFor();
  // After saving, the focus has to be on a button of the entry, or whoever has no mouse would have
  // to start over from the top of the page.
  await page.locator('entity-details button:focus', { hasText: 'Bearbeiten' }).waitFor();

  const remove = page.locator('entity-details').getByRole('button', { name: 'Löschen', exact: true });
  // The first Enter only asks. The locator is looked up anew each time, so the second Enter
  // presses the button of that name which stands there with the question.
  await remove.press('Enter');
  await page.getByText('Nicht löschen').waitFor();
  await remove.press('Enter');
  await page.getByRole('row', { name: 'Hafenbank' }).waitFor({ state: 'detached' });
  // The focused button went away with the entry, so the list has to take over the focus.
  await page.locator('entity-list :focus').waitFor();
});

it.runIf(ownServer)('an entry within a form is given up, and begun again', async () => {
  const page = await app.open({ user: administrator! }, '?app=DialplanApp');
  await openRow(page, 'Werktags');
  // The rules are a list inside the details of the dialplan; everything below that belongs to a
  // rule is looked up in here.
  const rules = page.locator('entity-details entity-list');
  const add = rules.getByRole('button', { name: 'Hinzufügen' });
  await add.click();
  // Giving up the new rule must leave the button usable, which the next click shows.
  await rules.getByRole('button', { name: 'Abbrechen' }).click();
  await add.click();
  const numbers = rules.getByLabel('Gewählte Nummern');
  await numbers.fill('0800*');
  // The same button doesn't add what was typed, but keeps it.
  await add.click();
  await page.locator('entity-details textarea:focus').waitFor();
  expect(await numbers.inputValue()).toBe('0800*');
  // It is saved also for whoever goes on at once.
  await app.server.control.delay({ path: '/voip/dialplanEntry/update', msecs: 500 });
  await rules.getByRole('button', { name: 'Speichern' }).click();
  // Clicked while the save is still held back. The first rule has to reach the list, and the form
  // for the next one has to open empty.
  await add.click();
  await rules.getByRole('row', { name: '0800*' }).waitFor();
  // Polled, since the field may hold 0800* until the new form has taken its place.
  await expect.poll(() => numbers.inputValue()).toBe('');
  await numbers.fill('0900*');
  await rules.getByRole('button', { name: 'Speichern' }).click();
  // Leaves the dialplan right after the click on Speichern. Coming back then shows whether the
  // rule was really stored and not just displayed.
  await page.getByRole('row', { name: 'Nachts' }).click();
  await page.locator('entity-details').getByText('Nachts').first().waitFor();
  await page.getByRole('row', { name: 'Werktags' }).click();
  await rules.getByRole('row', { name: '0900*' }).waitFor();
});

it.runIf(ownServer)(
  'whoever writes in a row of a form is told when somebody deletes it, and can still copy what is there',
  async () => {
    const open = () => app.open({ user: administrator }, '?app=HolidayCollectionApp');
    // Two pages of the same user, opened one after the other: the first writes, the second
    // deletes.
    const [page, other] = [await open(), await open()];
    for (const each of [page, other]) {
      await openRow(each, 'Nordrhein-Westfalen');
      await openRow(each.locator('entity-details entity-list'), 'Allerheiligen');
    }
    const day = page.locator('entity-list entity-details');
    // Typed but not saved, so this name exists in the first page only, and the message below still
    // calls the day Allerheiligen.
    await day.getByLabel('Name *').fill('Reformationstag');
    const deleted = other.locator('entity-details entity-list').getByRole('row', { name: 'Allerheiligen' });
    // The pointer has to be on the row first, as its buttons are meant for the row being pointed
    // at.
    await deleted.first().hover();
    await deleted.getByRole('button', { name: 'Löschen' }).first().click();
    // The button in the row leads to the details, and the one in there confirms.
    await other
      .locator('entity-list entity-details')
      .getByRole('button', { name: 'Löschen', exact: true })
      .click();
    await page.getByText('Allerheiligen wurde inzwischen gelöscht.').waitFor();
    expect(await day.getByLabel('Name *').inputValue()).toBe('Reformationstag');
    // Only giving up the form closes it; after that the deleted day has to be gone from the list
    // here as well.
    await day.getByRole('button', { name: 'Abbrechen' }).click();
    await page.getByRole('row', { name: 'Allerheiligen' }).waitFor({ state: 'detached' });
  },
);

it.runIf(ownServer)(
  'a new entry has what is typed, and nothing of the one that is still being saved',
  async () => {
    const page = await app.open({ user: administrator }, '?app=BankApp');
    await closeNotifications(page);
    // Holds the first save back long enough for the second form to open and be written in.
    await app.server.control.delay({ path: '/access/bank/update', msecs: 500 });
    const create = page.getByRole('button', { name: 'Neu', exact: true });
    const name = page.getByLabel('Name *', { exact: true });
    await create.click();
    await name.fill('Deichbank');
    await page.getByRole('button', { name: 'Speichern' }).click();
    await create.click();
    await page.keyboard.type('Elbbank');
    // This row shows that the answer to the first save has arrived. Only now could it overwrite
    // the second form, so the name is compared after it.
    await page.getByRole('row', { name: 'Deichbank' }).waitFor();
    await expect.poll(() => name.inputValue()).toBe('Elbbank');
  },
);

it.runIf(ownServer)('what is typed on a button of a form calls nobody, and presses nothing', async () => {
  const page = await app.open({ user: administrator }, '?app=BankApp');
  await closeNotifications(page);
  await page.getByRole('button', { name: 'Neu', exact: true }).click();
  const name = page.getByLabel('Name *', { exact: true });
  // Else the keys still wait for the form to open, and the next field gets them.
  await name.click();
  // Not the final name on purpose: a save pressed by accident would store this one and close the
  // form.
  await name.fill('Alsterbnk');
  await page.getByRole('button', { name: 'Speichern' }).focus();
  // The space matters: browsers press a focused button with the space bar as well as with Enter.
  await page.keyboard.type('0800 1234');
  await page.keyboard.press('Enter');
  // The digits could have ended up in either of two fields outside the form, the one for calls and
  // the search of the list. Both have to be empty.
  expect(await page.getByRole('combobox', { name: 'Name, Nummer oder Raum' }).inputValue()).toBe('');
  expect(await page.locator('entity-list').getByPlaceholder('Suchen').inputValue()).toBe('');
  // It is still being written.
  await name.fill('Alsterbank');
  await page.getByRole('button', { name: 'Speichern' }).click();
  await page.getByRole('row', { name: 'Alsterbank' }).waitFor();
});

it.runIf(ownServer)('what is typed right after a row was added to a form stands in that row', async () => {
  const page = await app.open({ user: administrator }, '?app=TenantApp');
  const form = page.locator('entity-details');
  await openRow(page, 'Orvane');
  await form.getByRole('button', { name: 'Bearbeiten' }).click();
  await page.getByRole('tab', { name: 'Eigene Felder' }).click();
  // Nothing waits for the new row before the typing starts; that is the point of the test.
  await form.getByRole('button', { name: 'Hinzufügen' }).first().click();
  // Only letters that the browser has a key for: the others reach no field that isn't there yet.
  await page.keyboard.type('Dienstwagen');
  const names = form.getByLabel('Bezeichnung');
  // Reads the fields of all rows, so it doesn't matter where the new one is put. An element has to
  // equal the whole word, so a lost first letter fails.
  const written = () =>
    names.evaluateAll((fields) => fields.map((field) => (field as HTMLInputElement).value));
  await expect.poll(written).toContain('Dienstwagen');
});

it.runIf(ownServer)(
  'whoever goes on to another row while the server saves gets there, and goes on writing',
  async () => {
    const page = await openCategories();
    await app.server.control.delay({ path: '/crm/category/update', msecs: 500 });
    await openRow(page, 'Bestandskunde');
    await page.locator('entity-details').getByRole('button', { name: 'Bearbeiten' }).click();
    await page.getByLabel('Name *', { exact: true }).fill('Stammkunde');
    await page.getByRole('button', { name: 'Speichern' }).click();
    // The save is still held back at this point; its answer must not lead back to the first row.
    await openRow(page, 'Interessent');
    const search = page.locator('entity-list').getByPlaceholder('Suchen');
    await search.click();
    // Waited for with the focus in the search, as details that load late must not take it away.
    await page.locator('entity-details').getByText('Interessent').waitFor();
    await page.keyboard.type('kunde');
    await expect.poll(() => search.inputValue()).toBe('kunde');
    // The new name contains kunde, so the row passes the filter, but it can only be there once the
    // save has gone through.
    await page.getByRole('row', { name: 'Stammkunde' }).waitFor();
    // The second entry has to be shown for reading, not left in the editing state of the first.
    await page.locator('entity-details').getByRole('button', { name: 'Bearbeiten' }).waitFor();
  },
);

it.runIf(ownServer)('what one writes elsewhere while the server saves or reads stays there', async () => {
  const page = await openCategories();
  const search = page.locator('entity-list').getByPlaceholder('Suchen');
  const name = page.getByLabel('Name *', { exact: true });
  await app.server.control.delay({ path: '/crm/category/update', msecs: 500 });
  await openRow(page, 'Interessent');
  await page.locator('entity-details').getByRole('button', { name: 'Bearbeiten' }).click();
  // Taken already, so the delayed answer will be a refusal.
  await name.fill('Presse');
  await page.getByRole('button', { name: 'Speichern' }).click();
  await search.click();
  // Half the word comes before the refusal and half after it. If the message pulled the focus into
  // the form, essent would end up in the name.
  await page.keyboard.type('Inter');
  await page.getByText('Eine Kategorie mit diesem Namen gibt es schon.').waitFor();
  await page.keyboard.type('essent');
  await expect.poll(() => search.inputValue()).toBe('Interessent');
  // The refused name stays in the form for correcting.
  expect(await name.inputValue()).toBe('Presse');

  // Whoever asks for a new one writes there, however late it comes.
  await search.fill('');
  await page.getByRole('button', { name: 'Abbrechen' }).click();
  // Delays the reading this time, so that the form for the new entry isn't ready when the typing
  // starts.
  await app.server.control.delay({ path: '/crm/category/query', msecs: 500 });
  await page.getByRole('button', { name: 'Neu', exact: true }).click();
  await page.keyboard.type('orvane');
  const tenant = page.getByRole('combobox', { name: 'Mandant' });
  // The keys have to be kept until the form is there and then go to its first field, not to the
  // search the focus was in before.
  await expect.poll(() => tenant.inputValue()).toBe('orvane');
  expect(await search.inputValue()).toBe('');
});
