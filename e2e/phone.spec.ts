/*
 * Lets people phone each other from pages of their own: they dial, answer, hold, confer and hang
 * up. watchMedia puts a media object into these pages, and receives reads its counters, so a talk
 * counts as working when sound or picture comes in and not when a label says so. The helpers take
 * the page as their first argument and serve either side of a call. The last tests photograph the
 * same calls in different looks, with callers that the server's control plays.
 */
import type { Page } from 'playwright-core';
import { afterEach, describe, expect, it } from 'vitest';
import { expectAccessible } from './support/accessible';
import { type Look, TestApp } from './support/app';
import { watchMedia } from './support/calls';
import { logOut } from './support/login';
import { ownServer, type User, users } from './support/server';

const app = new TestApp();
const { control } = app.server;
const [anna, jonas, , david] = users;

/** What the words of a person's own main window are. */
const words = {
  de: {
    answer: 'Annehmen',
    held: 'Gehalten',
    all: 'Laufende Anrufe',
  },
  en: {
    answer: 'Answer',
    held: 'On hold',
    all: 'Calls in progress',
  },
};

/**
 * The user comes after the look in the object, so a look changes language, scheme and size but not
 * who is logged in.
 */
const open = (user: User, look?: Look) => app.open({ ...look, user }, '', watchMedia);

const cardOf = (page: Page, name: string) => page.getByRole('group', { name });
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

/** So much more comes in, whatever the page says. */
async function receives(page: Page, what: 'energy' | 'video', amount: number): Promise<void> {
  const received = async () => (await page.evaluate<Record<string, number>>('media.received()'))[what]!;
  // The first reading is the mark to pass: if the energy is 5 now, hears waits until it is above
  // 5.01. Sound from before a hold therefore can't pass for sound after it.
  const before = await received();
  await expect.poll(received).toBeGreaterThan(before + amount);
}

const hears = (page: Page) => receives(page, 'energy', 0.01);

/**
 * Returns once the button is pressed. Whether it rings, the test has to await on the other side.
 */
async function dial(page: Page, number: string): Promise<void> {
  await page.getByLabel('Nummer').fill(number);
  await press(page, 'Anrufen');
}

describe.runIf(ownServer)('phoning', () => {
  afterEach(() => control.endCalls({ user: anna.name, reason: 'Ended' }));

  it('brings two people together, who hold, go on and hang up', async () => {
    const [caller, called] = await Promise.all([open(anna), open(jonas)]);
    await dial(caller, '141');
    await cardOf(called, 'Anna Berg').getByText('Ruft an').waitFor();
    await press(called, 'Annehmen');
    await Promise.all([hears(caller), hears(called)]);

    await press(caller, 'Halten');
    await cardOf(called, 'Anna Berg').getByText('Die andere Seite hält den Anruf').waitFor();
    await press(caller, 'Fortsetzen');
    await Promise.all([hears(caller), hears(called)]);

    // During a talk this brings up a question instead of the logout. Hanging up two steps later
    // works only if session and call have outlasted it.
    await logOut(caller);
    await caller.getByText('Sie telefonieren gerade').waitFor();
    await press(caller, 'Weiterarbeiten');
    await press(caller, 'Auflegen');
    await cardOf(called, 'Anna Berg').getByText('Beendet').waitFor();
    // The ended card has to go by itself before the second call, whose card bears the same name.
    await cardOf(called, 'Anna Berg').waitFor({ state: 'detached' });

    await dial(caller, '141');
    await press(called, 'Annehmen');
    await hears(caller);
    // With runBeforeUnload the page runs its own handlers for leaving, and Playwright doesn't wait
    // until it is closed. The caller's page tells when the call has ended.
    await called.close({ runBeforeUnload: true });
    await caller.getByText('Beendet').first().waitFor();
  });

  it('works in each of two tabs', async () => {
    const [tab, colleague] = await Promise.all([open(anna), open(jonas)]);
    // A page in the same context shares the login of the first, so nobody logs in again.
    const other = await tab.context().newPage();
    // Init scripts run when a page loads, so this one has to be added before goto, or hears would
    // find no media object in this tab.
    await other.addInitScript(watchMedia);
    await other.goto(app.server.pageUrl());
    await other.getByLabel('Nummer').waitFor();
    await dial(tab, '141');
    await press(colleague, 'Annehmen');
    await Promise.all([hears(tab), hears(colleague)]);
    await press(colleague, 'Auflegen');

    await dial(colleague, '143');
    await press(other, 'Annehmen');
    await Promise.all([hears(other), hears(colleague)]);
  });

  it('lets those in a conference hear, see and notice each other, whoever has begun it', async () => {
    const [host, jonass, davids] = await Promise.all([open(anna), open(jonas), open(david!)]);
    for (const [page, name] of [
      [jonass, 'Jonas Keller'],
      [davids, 'David Okafor'],
    ] as const) {
      await dial(page, '143');
      await press(host, 'Annehmen');
      // The first talk has to stand before the next person calls, since the host answers with a
      // button that bears the same name each time.
      await cardOf(host, name).getByRole('timer').waitFor();
    }
    const choose = async (page: Page, name: string) => {
      // With several talks there are several such buttons, and last() takes the one furthest down
      // in the page.
      await page.getByRole('button', { name: 'Mehr', exact: true }).last().click();
      await page.getByRole('menuitem', { name }).click();
    };
    await choose(host, 'Konferenz');
    // With the host muted, what the two others hear below has to come from each other, and so
    // through the conference.
    await cardOf(host, 'Konferenz').getByRole('button', { name: 'Stumm', exact: true }).click();
    for (const page of [jonass, davids]) await press(page, 'Konferenz');
    await Promise.all([hears(host), hears(jonass), hears(davids)]);

    const tileOf = (page: Page, name: string) => page.getByRole('figure', { name });
    await choose(jonass, 'Melden');
    await tileOf(davids, 'Jonas Keller').getByRole('img', { name: 'Meldet sich' }).waitFor();
    await choose(davids, 'Applaus');
    await tileOf(jonass, 'David Okafor').getByText('👏').waitFor();
    await press(jonass, 'Kamera');
    await tileOf(davids, 'Jonas Keller').locator('video').first().waitFor();
    // A video element can be there without a picture, so the counter for video has to rise by more
    // than 20 as well.
    await receives(davids, 'video', 20);
  });

  it('says why a call does not come about', async () => {
    const caller = await open(anna);
    await dial(caller, '999');
    await caller.getByText('Nicht erreichbar').first().waitFor();
  });

  it.each<Look>([
    { language: 'de', scheme: 'light', size: 'wide' },
    { language: 'en', scheme: 'dark', size: 'wide' },
    { language: 'de', scheme: 'dark', size: 'narrow' },
    { language: 'en', scheme: 'light', size: 'narrow' },
  ])('shows its calls in $language, $scheme and $size', async (look) => {
    // The language is optional in a look and falls back to German, because it picks the words that
    // the test looks for.
    const { language = 'de', scheme, size } = look;
    const { answer, held, all } = words[language];
    const page = await open(anna, look);
    // The second look, for example, gives phone-ringing-en-dark-wide, so no look overwrites the
    // pictures of another.
    const photograph = (what: string) => app.photograph(page, `phone-${what}-${language}-${scheme}-${size}`);
    await control.call({ from: 'ruth', to: 'anna' });
    await page.getByRole('button', { name: answer, exact: true }).waitFor();
    await expectAccessible(page, 'call-cards');
    await photograph('ringing');
    await press(page, answer);
    await page.getByRole('timer').first().waitFor();
    await expectAccessible(page, 'call-cards');
    await photograph('talk');
    await press(page, 'Ruth Abendroth');
    await page.locator('active-call').waitFor();
    await expectAccessible(page, 'active-calls-app');
    await photograph('open');

    await control.call({ from: 'david', to: 'anna' });
    await press(page, answer);
    await page.getByRole('button', { name: all }).click();
    // Answering the second call has put the first on hold. Without first(), this also fails if
    // more than one place says so.
    await page.getByText(held).waitFor();
    await expectAccessible(page, 'active-calls-app');
    await photograph('list');
  });
});
