/*
 * Checks that calls can be handled from the keyboard and that typed text ends up where the user
 * expects it. The tests alternate between clicks and bare key presses, which go to whatever has
 * the focus, and then read the focused element or the contents of the fields. Calls come from
 * control and are ended after each test. Nearly all results are polled, since the focus and the
 * fields follow the keys with a short delay.
 */
import { afterEach, describe, expect, it } from 'vitest';
import { TestApp } from './support/app';
import { answerCallOf, button, cardOf, choose, press } from './support/call-cards';
import { focused } from './support/keyboard';
import { ownServer, users } from './support/server';

const app = new TestApp();
const { control } = app.server;
const [anna] = users;
const [ruth, david, lena] = ['Ruth Abendroth', 'David Okafor', 'Lena Hartmann'];

describe.runIf(ownServer)('the calls of a user', () => {
  afterEach(() => control.endCalls({ user: anna.name, reason: 'Ended' }));

  it('are answered, forwarded and hung up by a few keys', async () => {
    const page = await app.open({ user: anna });
    // A card that comes while the window is still loading is drawn anew in its column.
    await page.getByText('Keine Mitteilungen').waitFor();
    await control.call({ from: 'ruth', to: anna.name });
    const card = cardOf(page, ruth);
    await button(card, 'Annehmen').waitFor();
    // F6 takes the focus into the card from wherever it was, so no click is needed to answer.
    await page.keyboard.press('F6');
    await expect.poll(() => focused(page)).toBe('Annehmen');
    await page.keyboard.press('Enter');
    await card.getByRole('timer').first().waitFor();
    // During the call F6 enters the card again, and the arrows move from button to button within
    // the row. Tab then goes on to "Auflegen".
    for (const key of ['F6', 'ArrowRight', 'ArrowRight']) await page.keyboard.press(key);
    await expect.poll(() => focused(page)).toBe('Weiterleiten');
    await page.keyboard.press('Tab');
    await expect.poll(() => focused(page)).toBe('Auflegen');
    await page.keyboard.press('Enter');
    await card.getByText('Beendet').waitFor();
  });

  it('take what is typed for them, whatever was clicked before', async () => {
    const page = await app.open({ user: anna });
    await answerCallOf(control, page, 'ruth', ruth);
    const card = cardOf(page, ruth);
    await press(card, 'Weiterleiten');
    await press(card, 'Stumm');
    // The last click went to "Stumm", not to the search field. The digit has to arrive there all
    // the same, because forwarding is still open.
    await page.keyboard.type('7');
    const search = card.getByRole('searchbox');
    await expect.poll(() => search.inputValue()).toBe('7');
    await search.fill('ruth');
    await card.getByRole('button', { name: ruth }).last().waitFor();
    // Enter takes what fits the last letter, however soon it comes.
    await search.fill('david');
    await search.press('Enter');
    // The number shows who was taken: 146 belongs to David, although the list was still showing
    // Ruth when his name was filled in.
    await expect.poll(() => search.inputValue()).toBe('146');
    // As address books and letters write it.
    await search.fill('(0231) 77–12');
    // Brackets, spaces and a dash don't keep the text from being taken as a number, since asking
    // first is offered for it.
    await button(card, 'Erst fragen').waitFor();
    await choose(card, 'Notiz');
    const note = card.getByRole('textbox', { name: 'Notiz' });
    await expect.poll(() => note.evaluate((field) => field === document.activeElement)).toBe(true);
    await page.keyboard.type('Ein');
    // Muting in the middle of a sentence must not take the focus from the note, so both halves
    // have to end up in it.
    await press(card, 'Stumm');
    await page.keyboard.type(' Angebot');
    await expect.poll(() => note.inputValue()).toBe('Ein Angebot');
    // None of the typing may have gone to the search field of the main window.
    expect(await page.getByPlaceholder('Name, Nummer oder Raum').inputValue()).toBe('');
  });

  // The first value only completes the title. In the second case Lena's call is answered as well,
  // which puts Ruth on hold and makes Lena the partner in the large view.
  it.each([
    ['', ruth],
    [' while another waits', lena],
  ])('take no words from whoever writes beside the large view%s', async (_, partner) => {
    const page = await app.open({ user: anna });
    await page.setViewportSize({ width: 1280, height: 620 });
    await answerCallOf(control, page, 'ruth', ruth);
    await press(cardOf(page, ruth), 'Gespräch groß zeigen');
    if (partner !== ruth) {
      await control.call({ from: 'lena', to: anna.name });
      await press(cardOf(page, partner), 'Annehmen');
      await cardOf(page, ruth).getByText('Gehalten').waitFor();
    }
    await choose(page.locator('active-call').filter({ hasText: partner }), 'Chat');
    const box = page.getByRole('textbox', { name: `Nachricht an ${partner}` });
    await expect.poll(() => box.evaluate((field) => field === document.activeElement)).toBe(true);
    const words = ['Einen Moment bitte, ich frage eben Lena', ', ob sie den Vertrag schon gesehen hat.'];
    // The sentence is typed in two parts with a new call in between. If its card took the focus,
    // the second part would be missing from the message.
    await page.keyboard.type(words[0]!);
    await control.call({ from: 'david', to: anna.name });
    await button(cardOf(page, david), 'Annehmen').waitFor();
    await page.keyboard.type(words[1]!);
    await expect.poll(() => box.innerText()).toBe(words.join(''));
  });
});
