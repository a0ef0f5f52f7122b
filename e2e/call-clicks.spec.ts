/*
 * Checks that clicks and touches hit what they were meant for while cards of calls appear, move
 * and vanish. The other side is played by control, which lets colleagues call, answer or give up,
 * while Playwright acts for the user in the window. Several tests set the playback rate of
 * animations to zero through the DevTools protocol, which stretches a moment that is otherwise too
 * short to test, and set it back to one before they end. After each test Anna's calls are ended,
 * so that none rings on in the next.
 */
import { afterEach, describe, expect, it } from 'vitest';
import { TestApp } from './support/app';
import { answerCallOf, areInSight, button, cardOf, press } from './support/call-cards';
import { callFromList } from './support/lists';
import { closeNotifications } from './support/login';
import { ownServer, users } from './support/server';

const app = new TestApp();
const { control } = app.server;
const [anna, , administrator] = users;
const [ruth, david, lena] = ['Ruth Abendroth', 'David Okafor', 'Lena Hartmann'];

describe.runIf(ownServer)('the calls of a user', () => {
  afterEach(() => control.endCalls({ user: anna.name, reason: 'Ended' }));

  it('can be given up in the very moment in which somebody answers', async () => {
    const page = await app.open({ user: anna });
    await page.getByPlaceholder('Name, Nummer oder Raum').fill('lena');
    await press(page.locator('dial-card'), 'Anrufen');
    const hangUp = button(cardOf(page, lena), 'Auflegen');
    // The pointer rests on the button before its place is measured, so that any change that
    // hovering brings about is already included.
    await hangUp.hover();
    const place = await hangUp.boundingBox();
    // The card is there before her phone rings.
    await expect
      .poll(async () => {
        // Each round tries to answer again, because an attempt that comes before the phone rings
        // achieves nothing. A timer on the card tells that the call is connected.
        await control.useDeskPhone({ user: 'lena', action: 'answer' });
        return cardOf(page, lena).getByRole('timer').count();
      })
      .toBeGreaterThan(0);
    // Compares position and size exactly. If the button moved when the call is answered, a click
    // already under way would miss it.
    expect(await hangUp.boundingBox()).toEqual(place);
  });

  it('can be hung up while the pointer stays there and three others call', async () => {
    const page = await app.open({ user: anna });
    // The window is low, so four cards have to share little room and are likely to push each other
    // about.
    await page.setViewportSize({ width: 1024, height: 700 });
    await answerCallOf(control, page, 'ruth', ruth);
    for (const [from, name] of [
      ['david', david],
      ['lena', lena],
      ['nele', 'Nele Petersen'],
    ] as const) {
      await control.call({ from, to: anna.name });
      await button(cardOf(page, name), 'Annehmen').waitFor();
    }
    await press(cardOf(page, ruth), 'Auflegen');
    await cardOf(page, ruth).getByText('Beendet').waitFor();
  });

  it('that were dialled by mistake are hung up at once', async () => {
    const page = await app.open({ user: anna });
    await callFromList(page, ruth);
    // Like a person, who doesn't wait until a click does something.
    await button(cardOf(page, ruth), 'Auflegen').click({ force: true });
    await cardOf(page, ruth).getByText('Beendet').waitFor();
  });

  it('take no click that was meant for what they come upon', async () => {
    const page = await app.open({ user: anna });
    await page.setViewportSize({ width: 1024, height: 700 });
    const contact = page
      .getByRole('region', { name: 'Kontakte' })
      .getByRole('button', { name: 'Nele Petersen' });
    const isInReach = () => contact.evaluateAll(areInSight);
    await expect.poll(isInReach).toBe(true);
    await page.getByText('Keine Mitteilungen').waitFor();
    // Measured before the call comes, because this is where somebody would be aiming while the
    // card slides in.
    const aimed = (await page.getByRole('button', { name: /^Buchhaltung/ }).boundingBox())!;
    // Their first moment lasts until the click is done.
    const session = await page.context().newCDPSession(page);
    await session.send('Animation.enable');
    // At a rate of zero the animation stands still, so the card stays in its first state for as
    // long as the steps below take.
    await session.send('Animation.setPlaybackRate', { playbackRate: 0 });
    await control.call({ from: 'ruth', to: anna.name });
    await button(cardOf(page, ruth), 'Annehmen').waitFor();
    // A point on the button, 40 pixels from its left edge and at half its height: a box at x 900
    // and y 300 that is 40 high gives 940 and 320.
    const at = [aimed.x + 40, aimed.y + aimed.height / 2] as const;
    // This function runs inside the page and can't see the variables of the test, which is why the
    // point is handed over as an argument. It tells whether a button lies at that point.
    const takesClicks = ([x, y]: typeof at) => !!document.elementFromPoint(x, y)?.closest('button');
    await expect.poll(() => page.evaluate(takesClicks, at)).toBe(false);
    // The mouse clicks at bare coordinates. A click on a locator would wait until its target can
    // be reached and so hide the very case that is tested.
    await page.mouse.click(...at);
    // Where there was nothing to press, they are answered at once.
    await press(cardOf(page, ruth), 'Annehmen');
    await cardOf(page, ruth).getByRole('timer').first().waitFor();
    expect(await cardOf(page, ruth).getByRole('textbox').count()).toBe(0);
    await session.send('Animation.setPlaybackRate', { playbackRate: 1 });
  });

  it('take no click that was meant for a row of a table', async () => {
    const page = await app.open({ user: administrator }, '?app=UserApp');
    await closeNotifications(page);
    await page.getByRole('row', { name: 'Emil Lindqvist' }).waitFor();
    const session = await page.context().newCDPSession(page);
    await session.send('Animation.enable');
    await session.send('Animation.setPlaybackRate', { playbackRate: 0 });
    await control.call({ from: 'ruth', to: administrator.name });
    const answer = button(cardOf(page, ruth), 'Annehmen');
    await answer.waitFor();
    // With the animation stopped, the button exists but isn't in sight, so the table below keeps
    // its clicks. It can be pressed once the animation runs on.
    await expect.poll(() => answer.evaluateAll(areInSight)).toBe(false);
    await session.send('Animation.setPlaybackRate', { playbackRate: 1 });
    await answer.click();
    // The call went to the administrator, and afterEach ends only those of Anna, so it has to be
    // hung up here.
    await press(cardOf(page, ruth), 'Auflegen');
  });

  it('take the touches with them that were meant for them when they go', async () => {
    const page = await app.open({ user: anna, size: 'narrow' });
    await button(page, 'Kontakte').last().click();
    const contact = page.getByRole('button', { name: 'Nele Petersen' });
    // The count comes first because evaluateAll doesn't wait: with no match it would hand over an
    // empty list, which says nothing about the contact.
    const isInReach = async () => (await contact.count()) > 0 && contact.evaluateAll(areInSight);
    await expect.poll(isInReach).toBe(true);
    await control.call({ from: 'ruth', to: anna.name });
    await expect.poll(isInReach).toBe(false);
    const session = await page.context().newCDPSession(page);
    await session.send('Emulation.setTouchEmulationEnabled', { enabled: true });
    await session.send('Animation.enable');
    await session.send('Animation.setPlaybackRate', { playbackRate: 0 });
    await control.endCalls({ user: anna.name, reason: 'Canceled' });
    await cardOf(page, ruth).waitFor({ state: 'detached' });
    // The card has gone, yet the contact still can't be touched while the animation stands still.
    // A late touch meant for the card thus doesn't start something else.
    await expect.poll(isInReach).toBe(false);
    await session.send('Animation.setPlaybackRate', { playbackRate: 1 });
    await expect.poll(isInReach).toBe(true);
    await session.send('Emulation.setTouchEmulationEnabled', { enabled: false });
  });

  it('end one at a time in the top bar, however often somebody clicks', async () => {
    const page = await app.open({ user: anna });
    // Only cards that lie over one's work can be made smaller.
    await closeNotifications(page);
    await answerCallOf(control, page, 'ruth', ruth);
    await answerCallOf(control, page, 'david', david);
    await press(cardOf(page, david), 'Karte verkleinern');
    // Both clicks fall on the same spot, but only David's call may end. That "Fortsetzen" appears
    // afterwards shows that Ruth's call is still there and on hold.
    await button(page.locator('call-pill'), 'Auflegen').dblclick({ delay: 80 });
    // What was small ends small, and the next one takes its place.
    await press(page.locator('call-pill'), 'Fortsetzen');
    await page.locator('call-pill').getByText(ruth).click();
    await button(cardOf(page, ruth), 'Halten').waitFor();
  });
});
