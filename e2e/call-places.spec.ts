/*
 * Plays through telephone calls in a browser page and checks that call cards neither move their
 * buttons away from the pointer nor hide them. The tests open a page for one user, have the
 * server's control place calls to her, and mostly compare bounding boxes from before and after an
 * event. User and control are shared, so the calls are ended after every test. The suite depends
 * on ownServer, because the calls come from the server's side rather than from other pages.
 */
import { afterEach, describe, expect, it } from 'vitest';
import { TestApp } from './support/app';
import { answerCallOf, areInSight, button, cardOf, choose, press } from './support/call-cards';
import { ownServer, users } from './support/server';

const app = new TestApp();
const { control } = app.server;
const [anna] = users;
/**
 * Cards are found by these full names, while the control takes short ones such as 'ruth', so both
 * forms must mean the same person wherever they are used together.
 */
const [ruth, david, lena] = ['Ruth Abendroth', 'David Okafor', 'Lena Hartmann'];

describe.runIf(ownServer)('the calls of a user', () => {
  // A call left over would add a card to the next test and shift what is measured there. The
  // returned promise makes vitest wait until the calls have ended.
  afterEach(() => control.endCalls({ user: anna.name, reason: 'Ended' }));

  it('keep their buttons where they are, whoever else calls', async () => {
    const page = await app.open({ user: anna });
    await control.call({ from: 'ruth', to: anna.name });
    const card = cardOf(page, ruth);
    await press(card, 'Annehmen');
    await button(card, 'Stumm').waitFor();
    const names = ['Stumm', 'Halten', 'Weiterleiten', 'Tasten', 'Auflegen'];
    // Measures afresh whenever it is called and keeps the order of the names, so that toEqual
    // compares place and size button by button.
    const places = () => Promise.all(names.map((name) => button(card, name).boundingBox()));
    const before = await places();
    // The first measurement comes before this wait on purpose: the timer that appears in the card
    // must not push the buttons aside either.
    await card.getByRole('timer').first().waitFor();
    await control.call({ from: 'david', to: anna.name });
    await button(cardOf(page, david), 'Annehmen').waitFor();
    expect(await places()).toEqual(before);
    // Others get lower to make room, but not below the pointer.
    await page.setViewportSize({ width: 1366, height: 640 });
    await control.call({ from: 'lena', to: anna.name });
    const answer = button(cardOf(page, david), 'Annehmen');
    await button(cardOf(page, lena), 'Annehmen').waitFor();
    // The pointer has to lie on the button before it is measured, since the card may still move up
    // to then.
    await answer.hover();
    const place = await answer.boundingBox();
    await control.call({ from: 'nele', to: anna.name });
    let x = 9;
    // Every round moves the pointer one pixel to the right, beginning at 10, so it keeps aiming at
    // David's button until Nele's card can be seen. Her card has to find room without moving that
    // button.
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
    await answerCallOf(control, page, 'ruth', ruth);
    for (const from of ['david', 'lena']) await control.call({ from, to: anna.name });
    const urgent = [
      button(cardOf(page, ruth), 'Auflegen'),
      ...[david, lena].map((name) => button(cardOf(page, name), 'Annehmen')),
    ];
    // Each row holds the width and height of the window and the font size of the root element in
    // pixels. The first one, with 24, is one and a half times the usual 16.
    for (const [width, height, text] of [
      [1366, 650, 24],
      [900, 600, 16],
      [683, 325, 16],
      [1024, 700, 16],
    ] as const) {
      await page.evaluate(
        (size) => document.documentElement.style.setProperty('font-size', `${size}px`),
        text,
      );
      await page.setViewportSize({ width, height });
      // evaluateAll looks only once and doesn't wait, so polling gives the cards time to settle
      // after the change of size.
      for (const one of urgent) await expect.poll(() => one.evaluateAll(areInSight)).toBe(true);
    }
    // Here they stand below the menu, whose button was in the bar of a small window before.
    await page.getByRole('navigation', { name: 'Schnellleiste' }).waitFor({ state: 'hidden' });
    await press(page, 'Menü');
    await page.getByRole('button', { name: 'Abmelden' }).waitFor();
    for (const one of urgent) await expect.poll(() => one.evaluateAll(areInSight)).toBe(true);
  });

  it.each([
    ['beside the center', 1024],
    ['over it', 900],
  ])('hold still under the pointer, and cover none of their buttons (%s)', async (_where, width) => {
    const page = await app.open({ user: anna });
    await page.setViewportSize({ width, height: 640 });
    // The second answer puts the first call on hold, so from here on David is the one talked to
    // and Ruth waits.
    await answerCallOf(control, page, 'ruth', ruth);
    await answerCallOf(control, page, 'david', david);
    // Only whom the user talks to next changes places with the large card.
    const placesOf = (...names: string[]) =>
      Promise.all(names.map(async (name) => (await cardOf(page, name).boundingBox())?.y));
    // The one talked to comes first, the one on hold second. If David is at 100 and Ruth at 300,
    // this is [100, 300], and after Ruth is resumed she must be at 100 and he at 300.
    const places = await placesOf(david, ruth);
    // Two rounds lead back to the start, with David talking and Ruth on hold, which the steps
    // after the loop count on.
    for (const [resumed, held] of [
      [ruth, david],
      [david, ruth],
    ] as const) {
      await press(cardOf(page, resumed), 'Fortsetzen');
      await button(cardOf(page, held), 'Fortsetzen').waitFor();
      expect(await placesOf(resumed, held)).toEqual(places);
    }
    const more = button(cardOf(page, david), 'Mehr');
    await more.hover();
    const place = await more.boundingBox();
    const ofHeld = button(cardOf(page, ruth), 'Auflegen');
    const placeOfHeld = await ofHeld.boundingBox();
    await control.useDeskPhone({ user: 'ruth', action: 'hangUp' });
    await cardOf(page, ruth).getByText('Beendet').waitFor();
    // The card of an ended call stays for a while, and its button keeps its place, so nothing
    // slides under a pointer that was aimed at it.
    expect(await ofHeld.boundingBox()).toEqual(placeOfHeld);
    await control.call({ from: 'lena', to: anna.name });
    await button(cardOf(page, lena), 'Annehmen').waitFor();
    expect(await more.boundingBox()).toEqual(place);
    // Near the lower edge of the 640 pixels the pointer no longer rests on David's button, and the
    // ended card is then expected to go.
    await page.mouse.move(width / 2, 630);
    await cardOf(page, ruth).waitFor({ state: 'detached' });
    // On a slow machine, another call may end meanwhile, too.
    await expect.poll(() => page.locator('.call button').evaluateAll(areInSight)).toBe(true);
  });

  it('become a conference when one is dragged onto the other, and single ones when it is dissolved', async () => {
    const page = await app.open({ user: anna });
    await answerCallOf(control, page, 'ruth', ruth);
    await answerCallOf(control, page, 'david', david);
    await cardOf(page, david).hover({ position: { x: 150, y: 10 } });
    const target = (await cardOf(page, ruth).boundingBox())!;
    await page.mouse.down();
    // Twelve small moves take the place of one jump, so the page sees a drag under way. Dropping
    // only offers the conference, which begins with the button pressed afterwards.
    await page.mouse.move(target.x + 100, target.y + 30, { steps: 12 });
    await page.mouse.up();
    await press(page, 'Konferenz beginnen');
    const conference = cardOf(page, 'Konferenz');
    await conference.getByText(ruth).waitFor();
    await conference.getByText(david).waitFor();
    await choose(conference, 'In einzelne Anrufe trennen');
    // Separating leaves both calls on hold, and each must still be a call of its own that can be
    // hung up.
    for (const name of [ruth, david]) {
      await cardOf(page, name).getByText('Gehalten').waitFor();
      await press(cardOf(page, name), 'Auflegen');
      await cardOf(page, name).getByText('Beendet').waitFor();
    }
  });

  it('stay where they are in their list while one is dragged onto the next', async () => {
    const page = await app.open({ user: anna });
    await answerCallOf(control, page, 'ruth', ruth);
    await answerCallOf(control, page, 'david', david);
    await press(cardOf(page, david), 'Gespräch groß zeigen');
    await page.getByRole('button', { name: 'Laufende Anrufe' }).click();
    await button(cardOf(page, ruth), 'Verbinden').waitFor();
    await cardOf(page, ruth).hover({ position: { x: 150, y: 10 } });
    const target = cardOf(page, david);
    const place = (await target.boundingBox())!;
    await page.mouse.down();
    await page.mouse.move(place.x + 100, place.y + 30, { steps: 12 });
    // Measured while the mouse button is still down, since a target that gave way during the drag
    // would be missed by the drop.
    expect(await target.boundingBox()).toEqual(place);
    await page.mouse.up();
    await button(page, 'Konferenz beginnen').waitFor();
  });

  it('leave full screen for the chat beside them', async () => {
    const page = await app.open({ user: anna });
    await answerCallOf(control, page, 'ruth', ruth);
    await press(cardOf(page, ruth), 'Gespräch groß zeigen');
    await press(page, 'Vollbild');
    // Once this text is hidden, full screen has really begun. Without the wait, the chat could be
    // chosen before there is anything to leave.
    await page.getByText('Räume').waitFor({ state: 'hidden' });
    await choose(cardOf(page, ruth), 'Chat');
    await page.getByRole('textbox', { name: /^Nachricht an/ }).waitFor();
  });

  it('have all their buttons on a phone when the next one begins in full screen', async () => {
    const page = await app.open({ user: anna, size: 'narrow' });
    const session = await page.context().newCDPSession(page);
    await session.send('Emulation.setTouchEmulationEnabled', { enabled: true });
    await answerCallOf(control, page, 'ruth', ruth);
    await press(cardOf(page, ruth), 'Gespräch groß zeigen');
    await press(page, 'Vollbild');
    const bar = button(page, 'Kontakte');
    await bar.waitFor();
    // A click on the stage hides the bar, so that its return further down can only come from the
    // second call.
    await page.locator('call-stage').click({ position: { x: 100, y: 50 } });
    await bar.waitFor({ state: 'hidden' });
    await answerCallOf(control, page, 'david', david);
    await bar.waitFor();
    await session.send('Emulation.setTouchEmulationEnabled', { enabled: false });
  });
});
