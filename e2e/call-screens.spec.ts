/*
 * Checks in a browser page how the cards of telephone calls behave under pointer, keys and
 * changing window sizes. The small helpers at the top find cards and buttons by their accessible
 * names, and the tests combine them with the server's control, which calls, answers and hangs up
 * for the other people. Expectations either compare bounding boxes from before and after an event
 * or ask the page what lies at a point. All tests use the same user, so her calls are ended after
 * each of them, and the suite depends on ownServer.
 */
import type { Locator, Page } from 'playwright-core';
import { afterEach, describe, expect, it } from 'vitest';
import { TestApp } from './support/app';
import { focused } from './support/keyboard';
import { callFromList } from './support/lists';
import { closeNotifications } from './support/login';
import { ownServer, users } from './support/server';

const app = new TestApp();
const { control } = app.server;
const [anna] = users;
const [ruth, david, lena] = ['Ruth Abendroth', 'David Okafor', 'Lena Hartmann'];

/**
 * Playwright otherwise accepts part of a name in any case, so a short name could match several
 * buttons and the click would fail for being ambiguous.
 */
const button = (place: Page | Locator, name: string) => place.getByRole('button', { name, exact: true });
const press = (place: Page | Locator, name: string) => button(place, name).click();
/**
 * Without exact, a group is also found when its name merely contains the given one. The place may
 * itself be a card, which is how the panels inside a card are found.
 */
const cardOf = (place: Page | Locator, name: string) => place.getByRole('group', { name });

/**
 * Returns only when the timer is there, so tests can rely on a running call. A card may hold more
 * than one timer, hence first(). Any call that was running before goes on hold by this.
 */
async function answerCallOf(page: Page, from: string, name: string): Promise<void> {
  await control.call({ from, to: anna.name });
  await press(cardOf(page, name), 'Annehmen');
  await cardOf(page, name).getByRole('timer').first().waitFor();
}

/**
 * Looks for the entry in the whole page instead of the card, so it doesn't matter where in the
 * document the menu is put.
 */
async function choose(card: Locator, more: string): Promise<void> {
  await press(card, 'Mehr');
  await card.page().getByRole('menuitem', { name: more }).click();
}

/**
 * Probes one point per element, 9 pixels from its left edge and halfway down: a button at left
 * 100, top 40 with a height of 30 is probed at (109, 55). Whatever lies over it, or a point
 * outside the window, makes the answer false. An empty list gives true, so callers must know that
 * the elements exist. It runs in the page and can't use anything else from this module.
 */
const areInSight = (elements: readonly Element[]) =>
  elements.every((element) => {
    const { height, left, top } = element.getBoundingClientRect();
    return element.contains(document.elementFromPoint(left + 9, top + height / 2));
  });

describe.runIf(ownServer)('the calls of a user', () => {
  // The next test opens its page for the same user and would find any call that is still there.
  afterEach(() => control.endCalls({ user: anna.name, reason: 'Ended' }));

  it('keep their buttons where they are, whoever else calls', async () => {
    const page = await app.open({ user: anna });
    await control.call({ from: 'ruth', to: anna.name });
    const card = cardOf(page, ruth);
    await press(card, 'Annehmen');
    await button(card, 'Stumm').waitFor();
    const names = ['Stumm', 'Halten', 'Weiterleiten', 'Tasten', 'Auflegen'];
    const places = () => Promise.all(names.map((name) => button(card, name).boundingBox()));
    const before = await places();
    // The places were taken before the timer showed up, so the comparison below covers its
    // appearance as well as the second call.
    await card.getByRole('timer').first().waitFor();
    await control.call({ from: 'david', to: anna.name });
    await button(cardOf(page, david), 'Annehmen').waitFor();
    expect(await places()).toEqual(before);
    // Others get lower to make room, but not below the pointer.
    await page.setViewportSize({ width: 1366, height: 640 });
    await control.call({ from: 'lena', to: anna.name });
    const answer = button(cardOf(page, david), 'Annehmen');
    await button(cardOf(page, lena), 'Annehmen').waitFor();
    await answer.hover();
    // Taken only after hovering, because from then on the card has to stay, whereas before it was
    // free to make room.
    const place = await answer.boundingBox();
    await control.call({ from: 'nele', to: anna.name });
    let x = 9;
    // Serves as both movement and question: each poll shifts the pointer by a pixel, first to x =
    // 10, and then looks for Nele's button. The box compared afterwards therefore belongs to a
    // button that was aimed at the whole time.
    const rings = async () => {
      // A hand that lies there for long aims at nothing any more.
      await answer.hover({ position: { x: ++x, y: 9 } });
      return button(cardOf(page, 'Nele Petersen'), 'Annehmen').isVisible();
    };
    await expect.poll(rings).toBe(true);
    expect(await answer.boundingBox()).toEqual(place);
  });

  it('can be answered and hung up at once, however low the window and large the text', async () => {
    const page = await app.open({ user: anna });
    await answerCallOf(page, 'ruth', ruth);
    for (const from of ['david', 'lena']) await control.call({ from, to: anna.name });
    // What can't wait for scrolling or a closed menu: ending the running call and answering the
    // two that ring.
    const urgent = [
      button(cardOf(page, ruth), 'Auflegen'),
      ...[david, lena].map((name) => button(cardOf(page, name), 'Annehmen')),
    ];
    for (const [width, height, text] of [
      [1366, 650, 24],
      [900, 600, 16],
      [683, 325, 16],
      [1024, 700, 16],
    ] as const) {
      // The function runs in the page and sees no variables of the test, so the size is handed
      // over as an argument. Set on the root element, it scales everything measured in rem.
      await page.evaluate(
        (size) => document.documentElement.style.setProperty('font-size', `${size}px`),
        text,
      );
      await page.setViewportSize({ width, height });
      // One look might come before the new layout is done, so each button is polled until it can
      // be seen.
      for (const one of urgent) await expect.poll(() => one.evaluateAll(areInSight)).toBe(true);
    }
    // Here they stand below the menu.
    await press(page, 'Menü');
    await page.getByRole('button', { name: 'Abmelden' }).waitFor();
    for (const one of urgent) await expect.poll(() => one.evaluateAll(areInSight)).toBe(true);
  });

  it('can be given up in the very moment in which somebody answers', async () => {
    const page = await app.open({ user: anna });
    await page.getByPlaceholder('Name, Nummer oder Raum').fill('lena');
    await press(page.locator('dial-card'), 'Anrufen');
    const hangUp = button(cardOf(page, lena), 'Auflegen');
    await hangUp.hover();
    // The place while it is still ringing, to be compared with the place once the call is
    // connected.
    const place = await hangUp.boundingBox();
    // The card is there before her phone rings.
    await expect
      .poll(async () => {
        // Answering is repeated in every round because an attempt before the phone rings achieves
        // nothing. Only the timer in the card tells that one of them worked.
        await control.useDeskPhone({ user: 'lena', action: 'answer' });
        return cardOf(page, lena).getByRole('timer').count();
      })
      .toBeGreaterThan(0);
    // A click that was already on its way must still hit the button, although the card has
    // meanwhile changed from ringing to talking.
    expect(await hangUp.boundingBox()).toEqual(place);
  });

  it.each([
    ['beside the center', 1024],
    ['over it', 900],
  ])('hold still under the pointer, and cover none of their buttons (%s)', async (_where, width) => {
    const page = await app.open({ user: anna });
    await page.setViewportSize({ width, height: 640 });
    await answerCallOf(page, 'ruth', ruth);
    await answerCallOf(page, 'david', david);
    // Only whom the user talks to next changes places with the large card.
    const placesOf = (...names: string[]) =>
      Promise.all(names.map(async (name) => (await cardOf(page, name).boundingBox())?.y));
    // Heights in the order of their roles, first the one talked to, then the one on hold. The loop
    // asks in the same order, so equal lists mean that the two people have swapped places exactly.
    const places = await placesOf(david, ruth);
    for (const [resumed, held] of [
      [ruth, david],
      [david, ruth],
    ] as const) {
      await press(cardOf(page, resumed), 'Fortsetzen');
      // The other call has to be on hold before measuring, or the cards might still be changing
      // places.
      await button(cardOf(page, held), 'Fortsetzen').waitFor();
      expect(await placesOf(resumed, held)).toEqual(places);
    }
    const more = button(cardOf(page, david), 'Mehr');
    await more.hover();
    const place = await more.boundingBox();
    const ofHeld = button(cardOf(page, ruth), 'Auflegen');
    const placeOfHeld = await ofHeld.boundingBox();
    await control.useDeskPhone({ user: 'ruth', action: 'hangUp' });
    // The card now shows the end of the call but is still there, and its button must not have
    // moved by then.
    await cardOf(page, ruth).getByText('Beendet').waitFor();
    expect(await ofHeld.boundingBox()).toEqual(placeOfHeld);
    await control.call({ from: 'lena', to: anna.name });
    await button(cardOf(page, lena), 'Annehmen').waitFor();
    expect(await more.boundingBox()).toEqual(place);
    // As long as the pointer rests on a card, the layout is expected to hold still. Moving it to
    // the bottom of the window lets the ended card go.
    await page.mouse.move(width / 2, 630);
    await cardOf(page, ruth).waitFor({ state: 'detached' });
    // On a slow machine, another call may end meanwhile, too.
    await expect.poll(() => page.locator('.call button').evaluateAll(areInSight)).toBe(true);
  });

  it('are in sight below an open menu, whose entries stay where they are', async () => {
    const page = await app.open({ user: anna, size: 'narrow' });
    await answerCallOf(page, 'ruth', ruth);
    await answerCallOf(page, 'david', david);
    await choose(cardOf(page, david), 'Konferenz');
    const entry = page.getByRole('menuitem', { name: 'Melden' });
    // The conference is there a moment before all that can be done with it.
    await expect
      .poll(async () => {
        // Closes the menu of the round before, so that the next click opens a new one, with the
        // entries that are possible by then.
        await page.keyboard.press('Escape');
        await press(cardOf(page, 'Konferenz'), 'Mehr');
        return entry.count();
      })
      .toBe(1);
    const place = await entry.boundingBox();
    await control.call({ from: 'lena', to: anna.name });
    await button(cardOf(page, lena), 'Annehmen').waitFor();
    // All buttons of the ringing card count here, not only the one for answering, and the menu is
    // still open while they are probed.
    await expect.poll(() => cardOf(page, lena).locator('button').evaluateAll(areInSight)).toBe(true);
    expect(await entry.boundingBox()).toEqual(place);
  });

  it('are in sight also where an open menu has no room above them', async () => {
    const page = await app.open({ user: anna, size: 'narrow' });
    await answerCallOf(page, 'ruth', ruth);
    await answerCallOf(page, 'david', david);
    // This is the card of the call on hold, as David was answered last. Its menu stays open while
    // the third call comes in.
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
    // The call was never answered, so its card tells of a missed one.
    await control.endCalls({ user: anna.name, reason: 'Canceled' });
    await cardOf(page, ruth).getByText('Verpasst').waitFor();
    // Counted once and without polling: the menu must still be open at the moment when the card
    // already shows the end.
    expect(await entry.count()).toBe(1);
    await page.keyboard.press('Escape');
    // Both the open menu and the pointer can keep the card, so the test removes the one and then
    // the other before it expects the card to go.
    await page.mouse.move(600, 5);
    await cardOf(page, ruth).waitFor({ state: 'detached' });
  });

  it('can be hung up while the pointer stays there and three others call', async () => {
    const page = await app.open({ user: anna });
    await page.setViewportSize({ width: 1024, height: 700 });
    await answerCallOf(page, 'ruth', ruth);
    // No step in this loop moves the mouse, so the pointer stays where the first call was answered
    // while the three cards arrive one after another.
    for (const [from, name] of [
      ['david', david],
      ['lena', lena],
      ['nele', 'Nele Petersen'],
    ] as const) {
      await control.call({ from, to: anna.name });
      await button(cardOf(page, name), 'Annehmen').waitFor();
    }
    // An ordinary click waits until the button stands still and nothing covers it, so this fails
    // if the new cards lie over it.
    await press(cardOf(page, ruth), 'Auflegen');
    await cardOf(page, ruth).getByText('Beendet').waitFor();
  });

  it('that were dialled by mistake are hung up at once', async () => {
    const page = await app.open({ user: anna });
    await callFromList(page, ruth);
    // Like a person, who doesn't wait until a click does something.
    await button(cardOf(page, ruth), 'Auflegen').click({ force: true });
    // The forced click skips Playwright's checks for a button that is still moving or covered, so
    // it comes as early as a hasty person's. The call has to end all the same.
    await cardOf(page, ruth).getByText('Beendet').waitFor();
  });

  it('take no click that was meant for what they come upon', async () => {
    const page = await app.open({ user: anna });
    await page.setViewportSize({ width: 1024, height: 700 });
    const contact = page
      .getByRole('region', { name: 'Kontakte' })
      .getByRole('button', { name: 'Nele Petersen' });
    const isInReach = () => contact.evaluateAll(areInSight);
    // Makes sure that the contact can be clicked at first, since otherwise its being out of reach
    // later would prove nothing.
    await expect.poll(isInReach).toBe(true);
    // Their first moment lasts until the click is done.
    const session = await page.context().newCDPSession(page);
    await session.send('Animation.enable');
    // A rate of 0 stops the animations of the page, so a card that appears stays in its first
    // moment until the rate is 1 again. This works through the protocol of Chromium.
    await session.send('Animation.setPlaybackRate', { playbackRate: 0 });
    await control.call({ from: 'ruth', to: anna.name });
    const decline = button(cardOf(page, ruth), 'Ablehnen');
    await decline.waitFor();
    const place = (await decline.boundingBox())!;
    // A bare click at the coordinates, since a click on the locator would wait for a button that
    // takes it. It must neither decline the call nor reach anything behind.
    await page.mouse.click(place.x + place.width / 2, place.y + place.height / 2);
    // Nor do the people who make room for them.
    await expect.poll(isInReach).toBe(false);
    await session.send('Animation.setPlaybackRate', { playbackRate: 1 });
    await expect.poll(isInReach).toBe(true);
    // That the call can still be answered shows that the click on 'Ablehnen' was ignored.
    await press(cardOf(page, ruth), 'Annehmen');
    await cardOf(page, ruth).getByRole('timer').first().waitFor();
  });

  it('take the clicks with them that were meant for them when they go', async () => {
    const page = await app.open({ user: anna, size: 'narrow' });
    await button(page, 'Kontakte').last().click();
    const contact = page.getByRole('button', { name: 'Nele Petersen' });
    // The count comes first because areInSight gives true for an empty list, and a contact that
    // isn't in the page would then pass as reachable.
    const isInReach = async () => (await contact.count()) > 0 && contact.evaluateAll(areInSight);
    await expect.poll(isInReach).toBe(true);
    await control.call({ from: 'ruth', to: anna.name });
    await expect.poll(isInReach).toBe(false);
    const session = await page.context().newCDPSession(page);
    await session.send('Animation.enable');
    // Stopped before the caller gives up, so that the moment of disappearing lasts as long as the
    // test needs.
    await session.send('Animation.setPlaybackRate', { playbackRate: 0 });
    await control.endCalls({ user: anna.name, reason: 'Canceled' });
    await cardOf(page, ruth).waitFor({ state: 'detached' });
    // The card has left the document, yet the contact must not be reachable until the animations
    // go on. A click aimed at the card would otherwise call somebody.
    await expect.poll(isInReach).toBe(false);
    await session.send('Animation.setPlaybackRate', { playbackRate: 1 });
    await expect.poll(isInReach).toBe(true);
  });

  it('are answered, forwarded and hung up by a few keys', async () => {
    const page = await app.open({ user: anna });
    await control.call({ from: 'ruth', to: anna.name });
    const card = cardOf(page, ruth);
    await button(card, 'Annehmen').waitFor();
    await page.keyboard.press('F6');
    await expect.poll(() => focused(page)).toBe('Annehmen');
    await page.keyboard.press('Enter');
    await card.getByRole('timer').first().waitFor();
    // The buttons have changed with the answer, so F6 goes to the card again, and two steps to the
    // right must end on 'Weiterleiten'.
    for (const key of ['F6', 'ArrowRight', 'ArrowRight']) await page.keyboard.press(key);
    await expect.poll(() => focused(page)).toBe('Weiterleiten');
    // A single Tab has to lead from there to hanging up, so the whole call needs no pointer.
    await page.keyboard.press('Tab');
    await expect.poll(() => focused(page)).toBe('Auflegen');
    await page.keyboard.press('Enter');
    await card.getByText('Beendet').waitFor();
  });

  it('take what is typed for them, whatever was clicked before', async () => {
    const page = await app.open({ user: anna });
    await answerCallOf(page, 'ruth', ruth);
    const card = cardOf(page, ruth);
    await press(card, 'Weiterleiten');
    await press(card, 'Stumm');
    // The last click was on 'Stumm', not on the search field, and the digit must arrive there
    // nevertheless.
    await page.keyboard.type('7');
    const search = card.getByRole('searchbox');
    await expect.poll(() => search.inputValue()).toBe('7');
    await search.fill('ruth');
    await card.getByRole('button', { name: ruth }).last().waitFor();
    // Enter takes what fits the last letter, however soon it comes.
    await search.fill('david');
    // Pressed without waiting for new results, while those for 'ruth' may still be shown. The
    // value in the field must come from 'david'.
    await search.press('Enter');
    await expect.poll(() => search.inputValue()).toBe('146');
    // As address books and letters write it.
    await search.fill('(0231) 77–12');
    await button(card, 'Erst fragen').waitFor();
    await choose(card, 'Notiz');
    const note = card.getByRole('textbox', { name: 'Notiz' });
    await expect.poll(() => note.evaluate((field) => field === document.activeElement)).toBe(true);
    await page.keyboard.type('Ein');
    // The click on a button interrupts the typing, and the rest must still go on in the note:
    // 'Ein' and ' Angebot' become 'Ein Angebot'.
    await press(card, 'Stumm');
    await page.keyboard.type(' Angebot');
    await expect.poll(() => note.inputValue()).toBe('Ein Angebot');
    // None of the typed text may have ended up in the general search field, which also takes words
    // typed without a focus.
    expect(await page.getByPlaceholder('Name, Nummer oder Raum').inputValue()).toBe('');
  });

  it('close by Escape what is open with them, and then the next words go where they went before', async () => {
    const page = await app.open({ user: anna });
    await answerCallOf(page, 'ruth', ruth);
    const card = cardOf(page, ruth);
    for (const panel of ['Notiz', 'Geräte']) {
      await choose(card, panel);
      await cardOf(card, panel).waitFor();
      await page.keyboard.press('Escape');
      // Each panel has to be gone before the next one is opened, so that one Escape is known to
      // close one panel.
      await cardOf(card, panel).waitFor({ state: 'detached', timeout: 5000 });
    }
    // Nothing was clicked after the last Escape, so the words have to find the general search
    // field by themselves.
    await page.keyboard.type('Lena');
    await expect.poll(() => page.getByPlaceholder('Name, Nummer oder Raum').inputValue()).toBe('Lena');
  });

  it.each(['wide', 'narrow'] as const)(
    'ring in sight of a note, and leave it in sight (%s)',
    async (size) => {
      const page = await app.open({ user: anna, size });
      await answerCallOf(page, 'ruth', ruth);
      await choose(cardOf(page, ruth), 'Notiz');
      const note = cardOf(page, ruth).getByRole('textbox', { name: 'Notiz' });
      await note.fill('Angebot');
      await control.call({ from: 'david', to: anna.name });
      await control.call({ from: 'lena', to: anna.name });
      const answer = (name: string) => button(cardOf(page, name), 'Annehmen');
      // Stricter than areInSight, as it probes 9 pixels below the top and 9 above the bottom: an
      // element from 100 to 160 is probed at 109 and 151. A note whose lower half is covered
      // fails.
      const isInSight = (element: Element) => {
        const { bottom, left, top } = element.getBoundingClientRect();
        return [top + 9, bottom - 9].every((y) => element.contains(document.elementFromPoint(left + 9, y)));
      };
      for (const place of [answer(david), answer(lena), note, button(page, 'Speichern')]) {
        await expect.poll(() => place.evaluate(isInSight)).toBe(true);
      }
      // Whom one talks to has the room first, and the note comes back after that.
      await answer(lena).click();
      await button(cardOf(page, lena), 'Stumm').waitFor();
      await note.waitFor({ state: 'detached' });
      await button(cardOf(page, david), 'Annehmen').waitFor();
      await control.useDeskPhone({ user: 'lena', action: 'hangUp' });
      // The field was removed in between, so its text must have been kept elsewhere to be there
      // again.
      await expect.poll(() => note.inputValue()).toBe('Angebot');
    },
  );

  it.each([
    ['', ruth],
    [' while another waits', lena],
  ])('take no words from whoever writes beside the large view%s', async (_, partner) => {
    const page = await app.open({ user: anna });
    await page.setViewportSize({ width: 1280, height: 620 });
    await answerCallOf(page, 'ruth', ruth);
    await press(cardOf(page, ruth), 'Gespräch groß zeigen');
    // In the second row Lena becomes the partner in the large view while Ruth's call is held, so
    // the chat must belong to the call that is running.
    if (partner !== ruth) {
      await control.call({ from: 'lena', to: anna.name });
      await press(cardOf(page, partner), 'Annehmen');
      await cardOf(page, ruth).getByText('Gehalten').waitFor();
    }
    await choose(page.locator('active-call').filter({ hasText: partner }), 'Chat');
    const box = page.getByRole('textbox', { name: `Nachricht an ${partner}` });
    await expect.poll(() => box.evaluate((field) => field === document.activeElement)).toBe(true);
    const words = ['Einen Moment bitte, ich frage eben Lena', ', ob sie den Vertrag schon gesehen hat.'];
    await page.keyboard.type(words[0]!);
    // The call comes in the middle of a sentence. No click follows before the second half is
    // typed, so the test fails if the new card takes the focus.
    await control.call({ from: 'david', to: anna.name });
    await button(cardOf(page, david), 'Annehmen').waitFor();
    await page.keyboard.type(words[1]!);
    await expect.poll(() => box.innerText()).toBe(words.join(''));
  });

  it('end one at a time in the top bar, however often somebody clicks', async () => {
    const page = await app.open({ user: anna });
    // Only cards that lie over one's work can be made smaller.
    await closeNotifications(page);
    await answerCallOf(page, 'ruth', ruth);
    await answerCallOf(page, 'david', david);
    await press(cardOf(page, david), 'Karte verkleinern');
    // Two clicks in a row, each held down for 80 milliseconds. The first ends David's call, after
    // which the bar turns to Ruth, whose call the second must not end.
    await button(page.locator('call-pill'), 'Auflegen').dblclick({ delay: 80 });
    await cardOf(page, david).getByText('Beendet').waitFor();
    await page.locator('call-pill').getByText(ruth).waitFor();
  });

  it('stay for as long as somebody writes a note', async () => {
    const page = await app.open({ user: anna });
    await closeNotifications(page);
    await answerCallOf(page, 'ruth', ruth);
    await press(cardOf(page, ruth), ruth);
    const screen = page.locator('active-call');
    const stage = screen.locator('call-stage');
    // Opening the note beside the stage must not change its size or place, so it is measured
    // before.
    const before = await stage.boundingBox();
    await press(screen, 'Notiz');
    const note = screen.getByRole('textbox', { name: 'Notiz' });
    await note.fill('Angebot');
    expect(await stage.boundingBox()).toEqual(before);
    await control.useDeskPhone({ user: 'ruth', action: 'hangUp' });
    await screen.getByText('Beendet').waitFor();
    // Typing goes on after the other side has hung up. Enter then finishes the note, and only
    // after that is the view expected to go.
    await note.pressSequentially(' bis Freitag');
    await note.press('Enter');
    await screen.waitFor({ state: 'detached' });
  });

  it('become a conference when one is dragged onto the other, and single ones when it is dissolved', async () => {
    const page = await app.open({ user: anna });
    await answerCallOf(page, 'ruth', ruth);
    await answerCallOf(page, 'david', david);
    // Takes hold near the upper edge of the card, 150 pixels in, so that the drag doesn't begin at
    // its left corner.
    await cardOf(page, david).hover({ position: { x: 150, y: 10 } });
    const target = (await cardOf(page, ruth).boundingBox())!;
    await page.mouse.down();
    await page.mouse.move(target.x + 100, target.y + 30, { steps: 12 });
    await page.mouse.up();
    await press(page, 'Konferenz beginnen');
    const conference = cardOf(page, 'Konferenz');
    await conference.getByText(ruth).waitFor();
    await conference.getByText(david).waitFor();
    await choose(conference, 'In einzelne Anrufe trennen');
    // After the separation neither call is running, so each card must first show that it is held
    // and then end its own call only.
    for (const name of [ruth, david]) {
      await cardOf(page, name).getByText('Gehalten').waitFor();
      await press(cardOf(page, name), 'Auflegen');
      await cardOf(page, name).getByText('Beendet').waitFor();
    }
  });
});
