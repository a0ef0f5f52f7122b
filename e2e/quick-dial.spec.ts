/*
 * Follows quick dial keys from the form in which they are set up to the ring at a colleague, which
 * is what proves them. The first test makes two keys in the user's own settings, and their order
 * decides the combination: the first gets Alt+Shift+1, the second Alt+Shift+2. The other test sets
 * up a key for somebody else through the administration and then uses it as that person.
 */
import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { TestApp } from './support/app';
import { menuButton } from './support/login';
import { ownServer, users } from './support/server';

const app = new TestApp();
const [anna, jonas, administrator] = users;

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

describe.runIf(ownServer)('quick dial', () => {
  it('calls with two fingers, and calls for help without a sound', async () => {
    const [page, colleague] = await Promise.all([app.open({ user: anna }), app.open({ user: jonas })]);
    await menuButton(page).click();
    await page.getByText('Einstellungen', { exact: true }).first().click();
    await page.getByRole('navigation').getByText('Telefonie', { exact: true }).click();

    const editor = page.getByRole('dialog', { name: 'Neue Kurzwahl' });
    const ring = colleague.getByRole('group', { name: 'Anna Berg' });
    await press(page, 'Kurzwahl hinzufügen');
    // Typed without a click, so the letters arrive only if the dialog has put the focus into the
    // name by itself.
    await page.keyboard.type('Vertrieb');
    await expect.poll(() => editor.getByLabel('Name').inputValue()).toBe('Vertrieb');
    await editor.getByLabel('Rufnummer').fill('141');
    await editor.getByRole('button', { name: 'Speichern' }).click();
    // The combination shows up once the key has been saved. Pressed earlier, it might not be known
    // yet.
    await page.locator('kbd', { hasText: 'Alt + Shift ⇧ + 1' }).waitFor();
    await page.keyboard.press('Alt+Shift+1');
    await ring.getByText('Ruft an').waitFor();
    await ring.getByRole('button', { name: 'Ablehnen' }).click();
    // The next call comes from the same person, so a ring that is left over would be taken for the
    // silent one.
    await ring.waitFor({ state: 'detached' });

    await press(page, 'Kurzwahl hinzufügen');
    await editor.getByLabel('Name').fill('Hilfe');
    await editor.getByLabel('Die Kurzwahl').selectOption({ label: 'setzt einen stillen Notruf ab' });
    // The index counts from 0, so this is the second announcement in the list.
    await editor.getByLabel('Ansage').selectOption({ index: 1 });
    await editor.getByLabel('Rufnummer').fill('141');
    await editor.getByRole('button', { name: 'Speichern' }).click();
    await editor.waitFor({ state: 'detached' });
    await page.locator('kbd', { hasText: 'Alt + Shift ⇧ + 2' }).waitFor();
    await page.keyboard.press('Alt+Shift+2');
    await ring.getByText('Ruft an').waitFor();
  });

  it('is set up for somebody by the administration, and kept once the form is saved', async () => {
    const page = await app.open({ user: administrator }, '?app=UserApp');
    await page.getByRole('row', { name: 'Jonas Keller' }).click();
    await page.getByRole('tab', { name: 'Einstellungen' }).click();
    const form = page.locator('entity-details');
    await form.getByRole('button', { name: 'Bearbeiten' }).click();
    await form.locator('quick-dial-keys').getByRole('button', { name: 'Hinzufügen' }).click();
    const editor = page.getByRole('dialog', { name: 'Neue Kurzwahl' });
    await editor.getByLabel('Name').fill('Vertrieb');
    await editor.getByLabel('Rufnummer').fill('143');
    // This closes only the dialog. The key then stands in the form, but it is kept only when the
    // form itself is saved.
    await press(page, 'OK');
    await form.getByText('Alt + Shift ⇧ + 1').waitFor();
    await press(page, 'Speichern');
    // The button to edit comes back when saving is done. Only after that may the colleague log in
    // and expect the key.
    await form.getByRole('button', { name: 'Bearbeiten' }).waitFor();

    const [colleague, called] = await Promise.all([app.open({ user: jonas }), app.open({ user: anna })]);
    await colleague.getByRole('button', { name: 'Vertrieb' }).first().waitFor();
    await colleague.keyboard.press('Alt+Shift+1');
    await called.getByRole('group', { name: 'Jonas Keller' }).getByText('Ruft an').waitFor();
  });
});
