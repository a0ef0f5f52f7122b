/*
 * Finds, watches and calls colleagues in real browser pages. One TestApp supplies these pages
 * together with a server, whose control object plays the world outside: it places calls, slows
 * down or refuses requests and changes the state of a phone. Where several people take part, each
 * has a page of their own, and what is done in one is awaited in the others. App and control are
 * created once for the whole file, so a test that delays or refuses a request takes this back at
 * its end.
 */
import type { Page } from 'playwright-core';
import { afterEach, describe, expect, it } from 'vitest';
import { expectAccessible } from './support/accessible';
import { TestApp } from './support/app';
import { watchMedia } from './support/calls';
import { focused } from './support/keyboard';
import { mainWindow, menuButton } from './support/login';
import { ownServer, type User, users } from './support/server';

const app = new TestApp();
const { control } = app.server;
const [anna, jonas, lena] = users;

/**
 * Resolves only when the main window is there, so that a test may press keys or look for lists at
 * once.
 */
async function open(user: User): Promise<Page> {
  const page = await app.open({ user }, '', watchMedia);
  await mainWindow(page).waitFor();
  return page;
}

describe.runIf(ownServer)('colleagues', () => {
  // Each call in this block has this user on one side, even after somebody else has picked it up,
  // so ending hers leaves no ringing card for the next test.
  afterEach(() => control.endCalls({ user: anna.name, reason: 'Ended' }));

  it('are found by name and called, and others see it and pick the call up', async () => {
    const [caller, called, other] = await Promise.all([open(anna), open(jonas), open(lena)]);
    await caller.keyboard.press('Control+k');
    await caller.keyboard.type('jonas');
    await caller.getByRole('option', { name: 'Jonas Keller' }).first().waitFor();
    await expectAccessible(caller, 'global-search-results');
    // Without exact, Playwright takes the name as a part of the text and ignores case, so any
    // button with "anrufen" in its name would match too, and a click on several matches fails.
    await caller.locator('dial-card').getByRole('button', { name: 'Anrufen', exact: true }).click();
    await called.getByRole('group', { name: 'Anna Berg' }).waitFor();

    const contacts = other.getByRole('region', { name: 'Kontakte' });
    await contacts.getByText('Anna Berg ruft an').waitFor();
    await app.photograph(other, 'colleague-rings');
    // It has to be where it was seen before the pointer came.
    const pickup = contacts.getByRole('button', { name: 'Heranholen' });
    // The box is read once and the mouse goes to its middle without looking for the button again:
    // at x 200 with a width of 40 that is 220. A click on the locator would follow a button that
    // moves when the pointer comes, and the test would pass all the same.
    const seen = (await pickup.boundingBox())!;
    await other.mouse.click(seen.x + seen.width / 2, seen.y + seen.height / 2);
    await contacts.getByText('Im Gespräch mit Ihnen').waitFor();
    // Once a third person has the call, it has to stop ringing where it was meant to go.
    await called.getByRole('group', { name: 'Anna Berg' }).waitFor({ state: 'detached' });
  });

  it('are helped with their call by whoever points at them already', async () => {
    const page = await open(lena);
    const contacts = page.getByRole('region', { name: 'Kontakte' });
    await contacts.getByText('Clara Nguyen').hover();
    const callButton = contacts.getByRole('button', { name: 'Clara Nguyen anrufen' });
    // The place is kept now, because the button disappears as soon as she rings. The later click
    // at these coordinates hits whatever lies there by then.
    const phone = (await callButton.boundingBox())!;
    await control.call({ from: anna.name, to: 'clara' });
    const pickup = contacts.getByRole('button', { name: 'Heranholen' });
    await pickup.waitFor();
    // Who goes on with the keyboard doesn't call her either.
    await expect.poll(() => callButton.count()).toBe(0);
    // Who was about to call her takes nobody's customer.
    await page.mouse.click(phone.x + phone.width / 2, phone.y + phone.height / 2);
    // That this button can still be clicked shows that the click at the old place before did not
    // pick the call up.
    await pickup.click();
    await contacts.getByText('Im Gespräch mit Ihnen').waitFor();
  });

  it('are chosen by what was typed last, not by what was found before', async () => {
    const page = await open(anna);
    await page.keyboard.press('Control+k');
    await page.keyboard.type('ruth');
    // Whoever points at a result keeps it only as long as they look for the same.
    const formerly = page.getByRole('option', { name: 'Ruth Abendroth' });
    // nth counts from 0, so this is the second result. The first would be a weaker test, as a new
    // search could choose it without any pointer.
    await formerly.nth(1).hover();
    await page.getByPlaceholder('Name, Nummer oder Raum').fill('vertrieb');
    await page.getByRole('option', { name: 'Vertriebsinnendienst' }).waitFor();
    // count() doesn't wait. It stands behind the wait for the new result, so that it speaks of the
    // new list and not of the old one.
    expect(await formerly.count()).toBe(0);
    await page.keyboard.press('Control+a');
    await page.keyboard.type('nordlicht');
    await page.getByRole('option', { name: 'Projekt Nordlicht' }).waitFor();
    await page.keyboard.press('Control+a');
    await page.keyboard.type('großmann');
    // Enter follows the last letter without a wait for the result, at a time when the room of the
    // search before may still be listed.
    await page.keyboard.press('Enter');
    await page.locator('dial-card').getByRole('heading', { name: 'Großmann & Söhne' }).waitFor();
    // The next Enter calls, although their number comes later than their name.
    await expect.poll(() => focused(page)).toBe('Anrufen');
    // A tab of the room would mean that Enter took the earlier result. By now the card is open, so
    // the choice has been made and a count without waiting is enough.
    expect(await page.getByRole('tab', { name: 'Projekt Nordlicht' }).count()).toBe(0);
  });

  it('are found with their rooms, which get all that is typed after the choice, however late they are found', async () => {
    // The delay is longer than the pause between two letters below, so the search is still under
    // way when the message begins.
    await control.delay({ path: '/access/contact/query', msecs: 300 });
    const page = await open(anna);
    await page.keyboard.press('Control+k');
    await page.keyboard.type('nordlicht');
    await page.keyboard.press('Enter');
    // 24 letters at 50 milliseconds take about 1.2 seconds. About six of them fit into the delay
    // of 300, so the text starts before the room can be found and ends after it, and no letter may
    // get lost at the change.
    await page.keyboard.type('Nicht vor morgen liefern', { delay: 50 });
    const message = page.getByRole('textbox', { name: 'Nachricht an Projekt Nordlicht' });
    await expect.poll(() => message.innerText()).toBe('Nicht vor morgen liefern');
    await control.delay({ path: '/access/contact/query', msecs: 0 });
  });

  it('are called by their number and Enter, wherever one types it', async () => {
    const page = await open(anna);
    // The focus lies on a button and not in a text field, so the digits reach no input by
    // themselves and the page has to take them up.
    await menuButton(page).focus();
    await page.keyboard.type('141');
    await page.keyboard.press('Enter');
    await page.getByRole('group', { name: 'Jonas Keller' }).waitFor();
  });

  it('are not called by a finger beside their name, where a mouse finds a telephone', async () => {
    const page = await open(anna);
    const { x, y, width, height } = (await page
      .locator('.row', { hasText: 'Nele Petersen' })
      .first()
      .boundingBox())!;
    // Touches are sent through the DevTools protocol of Chromium, as bare points without an
    // element. What a finger at this place means is left to the page.
    const browser = await page.context().newCDPSession(page);
    // 18 pixels in from the right edge and half way down: in a row that starts at 0, 0 and is 300
    // wide and 64 high, the finger comes down at 282, 32.
    const touchPoints = [{ x: x + width - 18, y: y + height / 2 }];
    // At once, or it would be a long touch.
    await Promise.all([
      browser.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints }),
      browser.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] }),
    ]);
    // The text box for messages shows that the touch opened the chat and didn't call.
    await page.getByRole('textbox', { name: 'Nachricht an Nele Petersen' }).waitFor();
  });

  it('stand below each other on a tablet, too', async () => {
    const page = await open(anna);
    const browser = await page.context().newCDPSession(page);
    await browser.send('Emulation.setTouchEmulationEnabled', { enabled: true });
    const rows = page.getByRole('region', { name: 'Kontakte' }).locator('person-row');
    // Counts the rows that begin more than one pixel above the end of the row before them, in
    // their order from top to bottom. After a row from 0 to 64, one that begins at 64 is fine,
    // while one at 60 counts, since 60 is less than 63. The first row has none before it and is
    // measured against 0.
    const covered = () =>
      rows.evaluateAll((all) => {
        const boxes = all.map((row) => row.getBoundingClientRect()).sort((one, other) => one.top - other.top);
        return boxes.filter(({ top }, index) => top < (boxes[index - 1]?.bottom ?? 0) - 1).length;
      });
    const height = async () => (await rows.first().boundingBox())?.height;
    // The height comes first: as long as the rows haven't taken on their size for touch, a count
    // of 0 says nothing about it.
    await expect.poll(height).toBe(64);
    await expect.poll(covered).toBe(0);
    await browser.send('Emulation.setTouchEmulationEnabled', { enabled: false });
  });

  it('are followed by their lines, where somebody has no chat', async () => {
    const page = await open({ name: 'tobias', password: 'secret' });
    const contacts = page.getByRole('region', { name: 'Kontakte' });
    await contacts.getByRole('button', { name: 'Kontakt hinzufügen' }).last().click();
    // The search goes by the number 141, while the button that it brings bears the name of the
    // colleague.
    await page.getByPlaceholder('Name oder Nummer').last().fill('141');
    await page.locator('add-buddy').getByRole('button', { name: 'Jonas Keller' }).click();
    await page.locator('add-buddy').getByRole('button', { name: 'Hinzufügen' }).click();
    await contacts.getByText('Jonas Keller').waitFor();
  });

  it('are not said to be missing when nobody may look for them', async () => {
    const page = await app.open({ user: anna }, '?app=StartNewChat');
    const refused = { path: '/access/contact/query' };
    await control.refuse({ ...refused, refuse: true });
    // Announced before anything is typed, so that the error is already expected when the refused
    // search brings it.
    app.expectErrors(/NOT_NOW/);
    await page.getByPlaceholder('Name, Raum oder Chat-Adresse').fill('Unbekannt');
    await page.getByText('Der Server hat die Anfrage abgelehnt.').waitFor();
    await control.refuse({ ...refused, refuse: false });
  });

  it('show who can be reached, in the colours that somebody has set for all programs too', async () => {
    const page = await open(anna);
    await page.emulateMedia({ forcedColors: 'active' });
    const sign = (name: string) =>
      page.locator('person-row', { hasText: 'Miriam' }).getByRole('img', { name }).screenshot();
    const available = await sign('Erreichbar');
    await control.changePhone({ user: 'miriam', state: { dnd: true } });
    // Compares the two pictures byte by byte. Forced colours replace those of the page, so signs
    // that differ in nothing but their colour could come out alike. The second picture can't be
    // taken too early, because it waits for an image with the new name.
    expect((await sign('Nicht stören')).equals(available)).toBe(false);
    await page.emulateMedia({ forcedColors: 'none' });
  });
});
