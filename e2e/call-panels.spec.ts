/*
 * Checks how cards of calls share the room with what is opened from them, such as menus, notes,
 * device settings, the large view and live text. Most tests start with a call that is answered,
 * open something on its card, and then let another event happen: a new call, a caller who gives
 * up, a colleague who hangs up. Positions are measured before and after, and visibility is tested
 * by what really lies at a point, since an element can exist and still be covered. Anna's calls
 * are ended after each test, which also ends them for her partners.
 */
import { afterEach, describe, expect, it } from 'vitest';
import { TestApp } from './support/app';
import { answerCallOf, areInSight, button, cardOf, choose, press } from './support/call-cards';
import { closeNotifications } from './support/login';
import { ownServer, users } from './support/server';

const app = new TestApp();
const { control } = app.server;
const [anna, jonas] = users;
const [ruth, david, lena] = ['Ruth Abendroth', 'David Okafor', 'Lena Hartmann'];

describe.runIf(ownServer)('the calls of a user', () => {
  afterEach(() => control.endCalls({ user: anna.name, reason: 'Ended' }));

  it('are in sight below an open menu, whose entries stay where they are', async () => {
    const page = await app.open({ user: anna, size: 'narrow' });
    await answerCallOf(control, page, 'ruth', ruth);
    await answerCallOf(control, page, 'david', david);
    await choose(cardOf(page, david), 'Konferenz');
    const entry = page.getByRole('menuitem', { name: 'Melden' });
    // The conference is there a moment before all that can be done with it.
    await expect
      .poll(async () => {
        // Each round closes the menu and opens it afresh, until the entry is among those offered.
        // In the first round Escape finds no menu to close.
        await page.keyboard.press('Escape');
        await press(cardOf(page, 'Konferenz'), 'Mehr');
        return entry.count();
      })
      .toBe(1);
    // Measured before the third call, because its card must find room without moving an entry that
    // somebody is about to press.
    const place = await entry.boundingBox();
    await control.call({ from: 'lena', to: anna.name });
    await button(cardOf(page, lena), 'Annehmen').waitFor();
    await expect.poll(() => cardOf(page, lena).locator('button').evaluateAll(areInSight)).toBe(true);
    expect(await entry.boundingBox()).toEqual(place);
  });

  it('are in sight also where an open menu has no room above them', async () => {
    const page = await app.open({ user: anna, size: 'narrow' });
    await answerCallOf(control, page, 'ruth', ruth);
    await answerCallOf(control, page, 'david', david);
    // This time the menu belongs to Ruth's card, the one that was answered first and is on hold,
    // so it opens at another place than in the test before.
    await press(cardOf(page, ruth), 'Mehr');
    await control.call({ from: 'lena', to: anna.name });
    await button(cardOf(page, lena), 'Annehmen').waitFor();
    await expect.poll(() => cardOf(page, lena).locator('button').evaluateAll(areInSight)).toBe(true);
  });

  it('keep their open menu when somebody gives up, and then go', async () => {
    const page = await app.open({ user: anna });
    await page.setViewportSize({ width: 1366, height: 520 });
    await control.call({ from: 'ruth', to: anna.name });
    await press(cardOf(page, ruth), 'Mehr');
    const entry = page.getByRole('menuitem', { name: 'Chat' });
    await entry.waitFor();
    // The reason makes the difference: "Canceled" stands for a caller who gives up, so the card
    // shows a missed call.
    await control.endCalls({ user: anna.name, reason: 'Canceled' });
    await cardOf(page, ruth).getByText('Verpasst').waitFor();
    expect(await entry.count()).toBe(1);
    await page.keyboard.press('Escape');
    // The menu has been closed and the pointer now leaves the card as well. After that nothing
    // holds the card, and it may go.
    await page.mouse.move(600, 5);
    await cardOf(page, ruth).waitFor({ state: 'detached' });
  });

  it('are no higher than what is open with them, though the pointer rests there', async () => {
    const page = await app.open({ user: anna });
    await answerCallOf(control, page, 'ruth', ruth);
    const card = cardOf(page, ruth);
    // Measures anew at each call, so that it can be used once for the value before and then for
    // polling.
    const heightOf = async () => (await card.boundingBox())!.height;
    const before = await heightOf();
    // A hand that comes long after its last press, and rests before the next one.
    await card.getByRole('timer').getByText('00:02').waitFor();
    await button(card, 'Ton').hover();
    await card.getByRole('timer').getByText('00:03').waitFor();
    await press(card, 'Ton');
    // The panel is found by the same helper as a card, only inside this one.
    await cardOf(card, 'Ton').waitFor();
    // The card has to shrink by more than 50 pixels: if it was 300 high, it must come below 250
    // although the pointer is still over it.
    await expect.poll(heightOf).toBeLessThan(before - 50);
  });

  it('close by Escape what is open with them, and then the next words go where they went before', async () => {
    const page = await app.open({ user: anna });
    await answerCallOf(control, page, 'ruth', ruth);
    const card = cardOf(page, ruth);
    for (const panel of ['Notiz', 'Geräte']) {
      await choose(card, panel);
      await cardOf(card, panel).waitFor();
      await page.keyboard.press('Escape');
      // The panel must be gone before the next one is chosen, or the second Escape might close the
      // wrong one.
      await cardOf(card, panel).waitFor({ state: 'detached', timeout: 5000 });
    }
    // No field is clicked before this. The words can only arrive in the search field if closing
    // the panels has given the focus back.
    await page.keyboard.type('Lena');
    await expect.poll(() => page.getByPlaceholder('Name, Nummer oder Raum').inputValue()).toBe('Lena');
  });

  it.each(['wide', 'narrow'] as const)(
    'ring in sight of a note, and leave it in sight (%s)',
    async (size) => {
      const page = await app.open({ user: anna, size });
      await answerCallOf(control, page, 'ruth', ruth);
      await choose(cardOf(page, ruth), 'Notiz');
      const note = cardOf(page, ruth).getByRole('textbox', { name: 'Notiz' });
      await note.fill('Angebot');
      await control.call({ from: 'david', to: anna.name });
      await control.call({ from: 'lena', to: anna.name });
      const answer = (name: string) => button(cardOf(page, name), 'Annehmen');
      // Looks at two points, 9 pixels from the left edge and 9 from the top and the bottom: for a
      // left of 20, a top of 100 and a bottom of 140 these are 29, 109 and 29, 131. An element
      // that covers it isn't contained in it, and outside the window nothing is found at all, so
      // both cases count as not in sight.
      const isInSight = (element: Element) => {
        const { bottom, left, top } = element.getBoundingClientRect();
        return [top + 9, bottom - 9].every((y) => element.contains(document.elementFromPoint(left + 9, y)));
      };
      for (const place of [answer(david), answer(lena), note, button(page, 'Speichern')]) {
        await expect.poll(() => place.evaluate(isInSight)).toBe(true);
      }
      // The words go on, and then whom one talks to has the room.
      await answer(lena).click();
      await cardOf(page, lena).getByRole('timer').first().waitFor();
      // The click on Lena's button must not have taken the focus from the note, as these words are
      // typed without choosing a field.
      await page.keyboard.type(' bis Freitag');
      expect(await note.inputValue()).toBe('Angebot bis Freitag');
      // Enter finishes the note. With that out of the way, the buttons of the current call have to
      // appear, while David is still ringing.
      await page.keyboard.press('Enter');
      await note.waitFor({ state: 'detached' });
      await button(cardOf(page, lena), 'Stumm').waitFor();
      await button(cardOf(page, david), 'Annehmen').waitFor();
    },
  );

  it('stay for as long as somebody writes a note', async () => {
    const page = await app.open({ user: anna });
    await closeNotifications(page);
    await answerCallOf(control, page, 'ruth', ruth);
    // The name on the card is itself a button, and it opens the large view.
    await press(cardOf(page, ruth), ruth);
    const screen = page.locator('active-call');
    const stage = screen.locator('call-stage');
    const before = await stage.boundingBox();
    await press(screen, 'Notiz');
    const note = screen.getByRole('textbox', { name: 'Notiz' });
    await note.fill('Angebot');
    // The note may not push the picture of the call aside or make it smaller.
    expect(await stage.boundingBox()).toEqual(before);
    // The other side hangs up while the note is open. The view says so but stays, and goes only
    // when the note has been finished with Enter.
    await control.useDeskPhone({ user: 'ruth', action: 'hangUp' });
    await screen.getByText('Beendet').waitFor();
    // Adds to what is there, as a person would who goes on writing. Using fill would replace the
    // text.
    await note.pressSequentially(' bis Freitag');
    await note.press('Enter');
    await screen.waitFor({ state: 'detached' });
  });

  it('show the latest live text, however much was written before', async () => {
    const [page, colleague] = [await app.open({ user: anna }), await app.open({ user: jonas })];
    const search = colleague.getByRole('search').getByRole('combobox');
    await search.fill('143');
    await colleague.getByRole('option', { name: /143/ }).first().waitFor();
    // Jonas dials 143, which makes Anna's window ring.
    await search.press('Enter');
    await press(cardOf(page, 'Jonas Keller'), 'Annehmen');
    // Either side opens live text in its own window, where the call carries the name of the other.
    for (const [window, other] of [
      [page, 'Jonas Keller'],
      [colleague, 'Anna Berg'],
    ] as const) {
      const entry = window.getByRole('menuitem', { name: 'Live-Text' });
      // They can talk a moment before they can write.
      const isOffered = async () => {
        await window.keyboard.press('Escape');
        await press(cardOf(window, other), 'Mehr');
        return entry.count();
      };
      await expect.poll(isOffered).toBe(1);
      await entry.click();
    }
    const field = colleague.getByRole('textbox', { name: 'Live-Text' });
    for (let i = 1; i <= 12; i++) {
      await field.fill(`Satz ${i}, den jemand lesen will, der nicht hört`);
      await field.press('Enter');
      // An empty field shows that the sentence has been sent. Without this wait the next one could
      // overwrite it.
      await expect.poll(() => field.inputValue()).toBe('');
    }
    // The comma belongs to the text that is looked for and marks the end of the number.
    const latest = page.getByRole('log').getByText('Satz 12,');
    await latest.waitFor();
    // It isn't enough that the last sentence exists in the log. After twelve of them it has to be
    // scrolled to where it can be read.
    await expect.poll(() => latest.evaluateAll(areInSight)).toBe(true);
  });
});
