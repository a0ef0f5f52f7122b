/*
 * Changes settings as a user does and checks that they are found, applied and kept. Pages come to
 * them through the menu or directly, by an address that names the app and often the section. What
 * was kept is looked for in a second page, after a reload or after leaving and coming back. The
 * server's control adds what happens elsewhere, such as a change at a phone or a refused request,
 * and small scripts change the Notification object of the browser before the page uses it.
 */
import { expect, it } from 'vitest';
import { expectAccessible } from './support/accessible';
import { TestApp } from './support/app';
import { mainWindow, menuButton } from './support/login';
import { ownServer, users } from './support/server';

const app = new TestApp();
const [anna] = users;

it.runIf(ownServer)(
  'what the user sets up is found by its name, and is still there the next time',
  async () => {
    const page = await app.open({ user: anna });
    await mainWindow(page).waitFor();
    await menuButton(page).click();
    await page.getByRole('button', { name: 'Einstellungen', exact: true }).first().click();
    await page.getByRole('heading', { name: 'Konto', exact: true }).waitFor();
    await expectAccessible(page, 'unified-settings-app');

    // The wheel turns whatever lies under the pointer, so the pointer has to be over the content
    // first. The jump to a chapter then starts from a place that is scrolled already.
    await page.getByRole('heading', { name: 'Konto', exact: true }).hover();
    await page.mouse.wheel(0, 300);
    const chapters = page.getByRole('navigation').filter({ hasText: 'Telefonie' });
    await chapters.getByText('Telefonie', { exact: true }).click();
    await chapters.getByText(/^Umleitung und/).click();
    const redirections = page.getByRole('button', { name: 'Umleitungen', exact: true });
    await redirections.click();
    await page.getByLabel('Keine Antwort', { exact: true }).waitFor();
    // After the jump the whole button has to be in the window. toJSON makes a plain object of the
    // rectangle, which can be handed from the page to the test.
    const { top, bottom } = await redirections.evaluate((button) => button.getBoundingClientRect().toJSON());
    expect([top > 0, bottom < page.viewportSize()!.height]).toEqual([true, true]);
    // Folds the section again, so that the search below has to lead to something that is closed.
    await redirections.click();

    await page.getByLabel('Einstellung suchen').fill('Keine Antwort');
    await page.getByRole('heading', { name: 'Konto', exact: true }).waitFor({ state: 'hidden' });
    await page.getByRole('button', { name: 'Umleitungen', exact: true }).click();
    await page.getByLabel('Keine Antwort', { exact: true }).selectOption('Rufnummer');
    const number = page.getByLabel('Rufnummer für „Keine Antwort“');
    // The number is typed in two parts with a change from the server in between. If that change
    // built the form anew, the first part would be gone, and the number found at the end wouldn't
    // be the whole one.
    await number.pressSequentially('+49 171 39200 2');
    // Whatever a desk phone says meanwhile, nobody has to begin anew.
    await app.server.control.changePhone({ user: anna.name, state: { dnd: true } });
    // Puts the cursor behind the first part, so that the 7 is added at the end.
    await number.press('End');
    await number.pressSequentially('7');
    await page.getByLabel('Sekunden').waitFor();
    await number.press('Enter');
    // The field for the seconds was left as it came, and the summary tells its 20.
    await page.getByText('Keine Antwort nach 20 Sekunden').waitFor();

    const next = await app.open({ user: anna }, '?app=UnifiedSettingsApp&section=dndKnockRedirect');
    const kept = next.getByText('+49 171 39200 27');
    await kept.waitFor();

    // On paper, nothing lies over the settings.
    await next.emulateMedia({ media: 'print' });
    // A trial click checks that the text is visible and would get the click, but doesn't press.
    // Anything that lay over it would make this fail.
    await kept.click({ trial: true });
    await next.emulateMedia({ media: null });
  },
);

it.runIf(ownServer)('a second factor counts from its first code on; a new key dials', async () => {
  const page = await app.open({ user: users[1] }, '?app=UnifiedSettingsApp');
  const details = { path: '/access/userOtpAuthenticationMethod/details/query' };
  // The first attempt has to fail so that the dialog offers another. The refusal is lifted before
  // that button is pressed, and the same dialog goes on.
  await app.server.control.refuse({ ...details, refuse: true });
  app.expectErrors(/NOT_NOW/);
  await page.getByRole('button', { name: 'Authenticator-App' }).click();
  await page.getByLabel('Name, zum Beispiel des Telefons').fill('Telefon');
  await page.getByRole('button', { name: 'Weiter', exact: true }).click();
  const again = page.getByRole('dialog').getByRole('button', { name: 'Noch einmal versuchen' });
  await again.waitFor();
  await app.server.control.refuse({ ...details, refuse: false });
  await again.click();
  const code = page.getByLabel('Code', { exact: true });
  await code.waitFor();
  // Typed without a click, so the field has to have the focus already. No button follows either
  // code: it is checked as soon as it is complete.
  await page.keyboard.type('111111');
  await page.getByText('Dieser Code stimmt nicht').waitFor();
  await code.fill('246810');
  await page.getByText('Aktiv', { exact: true }).waitFor();

  await page.getByRole('button', { name: 'Kurzwahl hinzufügen' }).click();
  await page.getByText('Neue Kurzwahl').waitFor();
  // last() picks the field furthest down in the page, as the settings may have others with the
  // same label.
  await page.getByRole('textbox', { name: 'Name', exact: true }).last().fill('Pforte');
  await page.getByRole('textbox', { name: 'Rufnummer', exact: true }).last().fill('131');
  await page.getByRole('button', { name: 'Speichern', exact: true }).last().click();
  await page.getByRole('button', { name: 'Pforte' }).click();
  await page.getByText('131').last().waitFor();
});

it.runIf(ownServer)(
  'a redirection waits in sight until it is saved, whatever is folded or chosen meanwhile',
  async () => {
    const path = '?app=UnifiedSettingsApp&section=dndKnockRedirect&profile=true';
    const page = await app.open({ user: users[3], size: 'narrow' }, path);
    await page.getByRole('switch', { name: 'Anklopfen' }).click();
    const applies = page.getByText('Gilt ab jetzt.');
    await applies.waitFor();
    await page.getByLabel('Immer, sofort', { exact: true }).selectOption('Rufnummer');
    const number = page.getByLabel('Rufnummer für „Immer, sofort“');
    await number.fill('143');
    // An unsaved number takes the notice away. It comes back at the end, when the redirection has
    // been saved.
    await applies.waitFor({ state: 'hidden' });
    // With the section folded the field is out of sight, and the warning has to say in its place
    // that something isn't saved.
    await page.getByRole('button', { name: 'Umleitungen', exact: true }).click();
    await number.waitFor({ state: 'hidden' });
    const warning = page.getByText('Nicht gespeichert: Umleitungen');
    // The draft has to outlast both this choice and the way to the contacts. The first question is
    // answered by staying, the second by putting it off.
    await page.getByRole('button', { name: 'Feierabend' }).click();
    await page.getByRole('button', { name: 'Weiter bearbeiten' }).click();
    await page.getByRole('button', { name: 'Kontakte', exact: true }).click();
    await page.getByRole('alertdialog').getByRole('button', { name: 'Später' }).click();
    await page.goBack();
    // Waits until the warning can be reached and isn't covered, without pressing it.
    await warning.click({ trial: true });
    await page.getByRole('button', { name: 'Speichern', exact: true }).last().click();
    await warning.waitFor({ state: 'hidden' });
    await page.getByRole('button', { name: 'Umleitungen', exact: true }).click();
    await page.getByText('143', { exact: true }).waitFor();
    await applies.waitFor();
  },
);

it.runIf(ownServer)('the chapter that one has chosen is in sight on a phone', async () => {
  const page = await app.open({ user: anna, size: 'narrow' }, '?app=UnifiedSettingsApp');
  const chapters = page.getByRole('navigation', { name: 'Einstellungen' });
  await chapters.getByRole('button', { name: 'Erweitert' }).click();
  const chosen = chapters.locator('[aria-current]');
  // The chosen entry is known by aria-current, which may move a moment after the click, so its
  // text is polled.
  await expect.poll(() => chosen.innerText()).toBe('Erweitert');
  // The left edge has to end up left of 390. It is polled as well, because the list may still be
  // scrolling.
  await expect.poll(async () => (await chosen.boundingBox())!.x).toBeLessThan(390);
});

it.runIf(ownServer)(
  'notifications are switched on, whenever the question of the browser is answered',
  async () => {
    // This promise never settles. A switch that waited for the answer before it saved would be off
    // again after the reload, and the script runs again on that load too.
    const neverAnswered = () => {
      Notification.requestPermission = () => new Promise(() => {});
    };
    const path = '?app=UnifiedSettingsApp&section=notifications';
    const page = await app.open({ user: anna }, path, neverAnswered);
    const shown = page.getByRole('switch', { name: 'Mitteilungen über anderen Programmen' });
    await shown.click();
    await page.reload();
    await expect.poll(() => shown.isChecked()).toBe(true);
  },
);

it.runIf(ownServer)('whose browser blocks notifications reads how to allow them', async () => {
  // The permission is a read-only property of the browser, so a plain assignment would change
  // nothing. It is defined anew with a getter.
  const blocked = () => Object.defineProperty(Notification, 'permission', { get: () => 'denied' });
  const page = await app.open({ user: anna }, '?app=UnifiedSettingsApp', blocked);
  const permissions = page.getByRole('group', { name: 'Berechtigungen' });
  await permissions.getByText('Mitteilungen zeigen').waitFor();
  await permissions.getByRole('button', { name: 'Hilfe' }).first().click();
  await page.getByRole('heading', { name: 'Wenn sich nichts meldet' }).waitFor();
});
