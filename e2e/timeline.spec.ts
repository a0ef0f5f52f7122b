import type { Locator } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { expectAccessible } from './support/accessible';
import { type Look, TestApp } from './support/app';
import { menuButton } from './support/login';
import { ownServer, users } from './support/server';

const app = new TestApp();
const { control } = app.server;
const [, , lena] = users;
const open = (look: Look = {}, path = '') => app.open({ ...look, user: lena }, path);

describe.runIf(ownServer)('a timeline', () => {
  it('shows what happened with a colleague, and keeps its place while they write', async () => {
    const page = await open();
    await page.getByRole('button', { name: /^Jonas Keller/ }).click();
    const call = page.getByRole('listitem').filter({ hasText: 'mit Sprachnachricht' });
    await call.getByRole('button', { name: 'Abspielen' }).waitFor();
    await page.getByRole('button', { name: 'Neu', exact: true }).waitFor();
    await expectAccessible(page, 'app-timeline');
    await app.photograph(page, 'timeline');

    // Whoever turns to a missed call has seen it, but not yet heard its message.
    const waiting = (count: number) =>
      page.getByRole('button', { name: `Verpasste Anrufe, Sprachnachrichten und Faxe: ${count}` }).waitFor();
    await waiting(1);
    await call.getByText('Verpasster Anruf').click();
    await waiting(1);

    await control.writeChat({ from: 'jonas', to: 'lena', text: 'Noch eine Frage dazu', times: 15 });
    const timeline = page.locator('app-timeline');
    // The last of them would move what is in sight now.
    await expect.poll(() => timeline.getByText('Noch eine Frage dazu').count()).toBe(15);
    await call.scrollIntoViewIfNeeded();
    const place = async () => (await call.boundingBox())?.y;
    await expect.poll(place).toBeGreaterThan(0);
    const before = await place();
    await control.writeChat({ from: 'jonas', to: 'lena', text: 'Hat sich erledigt' });
    const newest = page.getByRole('button', { name: 'Zum Neuesten' });
    await newest.waitFor();
    expect(await place()).toBe(before);
    await newest.click();
    const last = timeline.getByRole('listitem').filter({ hasText: 'Hat sich erledigt' });
    await last.waitFor();

    // Whoever aims at a button presses that one, though a message comes; just after a click, the hand only leaves it.
    const answer = last.getByRole('button', { name: 'Antworten' });
    // Without waiting: a row that has moved away from the mouse has no buttons any more.
    const top = () =>
      answer.evaluateAll(
        ([button]) =>
          button?.checkVisibility({ visibilityProperty: true }) && button.getBoundingClientRect().top,
      );
    let written = 0;
    const stays = async () => {
      await last.getByText('Hat sich erledigt').hover();
      await answer.hover();
      const aimed = await top();
      await control.writeChat({ from: 'jonas', to: 'lena', text: `Bis dann ${++written}` });
      await timeline.getByText(`Bis dann ${written}`).waitFor({ state: 'attached' });
      return !!aimed && (await top()) === aimed;
    };
    await expect.poll(stays).toBe(true);
    const { y } = (await last.boundingBox())!;
    await page.mouse.move(0, 0);
    await expect.poll(async () => (await last.boundingBox())!.y).toBeLessThan(y);

    // The bar at the top names the day whose own name it covers.
    const day = timeline.getByRole('heading', { name: 'Gestern' });
    // Only what is near the view is drawn, and in the morning that day lies further up.
    await expect
      .poll(async () => {
        const isThere = (await day.count()) > 0;
        if (!isThere) await timeline.evaluate((scroller) => scroller.scrollBy(0, -300));
        return isThere;
      })
      .toBe(true);
    await day.scrollIntoViewIfNeeded();
    await day.evaluate((heading) => {
      const scroller = heading.closest('app-timeline')!;
      scroller.scrollTop += heading.getBoundingClientRect().top - scroller.getBoundingClientRect().top - 5;
    });
    await timeline.locator('timeline-search').getByText('Gestern').waitFor();

    // Whoever rereads something for a note goes on with it, and never writes to the person it is about.
    await call.hover();
    await call.getByRole('button', { name: 'Weitere Aktionen' }).click();
    await page.getByRole('menuitem', { name: 'Notiz schreiben' }).click();
    const note = timeline.getByRole('textbox', { name: 'Notiz' });
    await expect.poll(() => note.evaluate((field) => field === document.activeElement)).toBe(true);
    await page.keyboard.type('Ruft');
    await timeline.evaluate((scroller) => scroller.scrollTo(0, 0));
    await expect
      .poll(() => note.evaluate((field) => field.getBoundingClientRect().top > innerHeight))
      .toBe(true);
    await page.keyboard.type(' wieder an');
    expect(await note.inputValue()).toBe('Ruft wieder an');

    await timeline.getByRole('button', { name: 'Filter' }).focus();
    await page.keyboard.press('Tab');
    const box = page.getByRole('textbox', { name: 'Nachricht an Jonas Keller' });
    await expect.poll(() => box.evaluate((field) => field === document.activeElement)).toBe(true);
    expect((await box.textContent())?.trim()).toBe('');
  });

  it('leaves the note of a call to its card for as long as that is there', async () => {
    const page = await open();
    await page.getByRole('button', { name: /^Jonas Keller/ }).click();
    await control.call({ from: 'jonas', to: lena.name });
    const card = page.getByRole('group', { name: 'Jonas Keller' });
    await card.getByRole('button', { name: 'Annehmen' }).click();
    await card.getByRole('button', { name: 'Mehr' }).click();
    await page.getByRole('menuitem', { name: 'Notiz' }).click();
    await card.getByRole('textbox', { name: 'Notiz' }).fill('Angebot');
    await control.useDeskPhone({ user: 'jonas', action: 'hangUp' });
    const entry = page.locator('timeline-entry-call').last();
    await entry.getByText('Sek.').waitFor();
    expect(await page.getByRole('textbox', { name: 'Notiz' }).count()).toBe(1);
    await card.getByRole('button', { name: 'Speichern' }).click();
    await entry.getByText('Angebot').waitFor();
  });

  it('opens at its newest end, also when older entries arrive after the first ones', async () => {
    const page = await open();
    await menuButton(page).click();
    await page.getByRole('navigation', { name: 'Menü' }).getByText('Mein Verlauf').click();
    const timeline = page.locator('app-timeline');
    const pages = () =>
      timeline.evaluate(({ scrollTop, scrollHeight, clientHeight }) => ({
        areLoaded: scrollHeight > 7 * clientHeight,
        belowView: Math.round((scrollHeight - scrollTop) / clientHeight) - 1,
      }));
    await expect.poll(pages).toEqual({ areLoaded: true, belowView: 0 });
  });

  it('leads to the first of many new messages', async () => {
    await control.writeChat({ from: 'emil', to: 'lena', text: 'Bitte den Vertrag kündigen' });
    await control.writeChat({ from: 'emil', to: 'lena', text: 'Und noch etwas', times: 600 });
    const page = await open();
    await page.getByRole('button', { name: /^Emil Lindqvist/ }).click();
    const timeline = page.locator('app-timeline');
    const others = timeline.getByText('Und noch etwas');
    await others.last().waitFor();

    // However far somebody scrolls at once, what they see there stays while older messages arrive.
    const height = () => timeline.evaluate(({ scrollHeight }) => scrollHeight);
    await expect.poll(height).toBeGreaterThan(3000);
    const before = await height();
    await timeline.evaluate((scroller) => scroller.scrollTo(0, 700));
    await expect.poll(height).toBeGreaterThan(before + 1000);
    const seen = () =>
      others.evaluateAll((messages) => {
        const places = messages.map((message) => message.getBoundingClientRect());
        return places.filter(({ top, bottom }) => top > 150 && bottom < innerHeight - 150).length;
      });
    await expect.poll(seen).toBeGreaterThan(0);

    // Who has read all that is there goes on from the same message, not from the beginning of its day.
    const loaded = await height();
    await timeline.evaluate((scroller) => scroller.scrollTo(0, 0));
    await expect.poll(height).toBeGreaterThan(loaded + 1000);
    await expect.poll(() => timeline.evaluate(({ scrollTop }) => scrollTop)).toBeGreaterThan(1000);

    await timeline.getByRole('button', { name: 'Zu den neuen Nachrichten' }).click();
    const first = timeline.getByText('Bitte den Vertrag kündigen');
    const mark = timeline.getByRole('button', { name: 'Neu', exact: true });
    const top = async (element: Locator) => (await element.boundingBox())?.y ?? Number.NaN;
    const inSight = async () => {
      const [line, message] = [await top(mark), await top(first)];
      return line < message && message < line + 100 && message < page.viewportSize()!.height;
    };
    await expect.poll(inSight).toBe(true);
  });

  it('shows the calls while the chat is refused, and the chat once it can be read', async () => {
    const history = { path: '/chat/send', content: 'ChatRequestHistoryContent' };
    await control.refuse({ ...history, refuse: true });
    app.expectErrors(/NOT_NOW/);
    const page = await open();
    await page.getByRole('button', { name: /^Jonas Keller/ }).click();
    const timeline = page.locator('app-timeline');
    await timeline.getByText('mit Sprachnachricht').waitFor();
    const again = timeline.getByRole('button', { name: 'Noch einmal versuchen' });
    await again.waitFor();
    await control.refuse({ ...history, refuse: false });
    await again.click();
    await timeline.getByText('Wollen wir um 14 Uhr kurz telefonieren?').waitFor();
  });

  it('offers to write a fax as soon as the server tells from where', async () => {
    const devices = { path: '/voip/device/query' };
    await control.refuse({ ...devices, refuse: true });
    app.expectErrors(/NOT_NOW/);
    const page = await open({}, '?app=SendFaxApp');
    const again = page.locator('send-fax').getByRole('button', { name: 'Noch einmal versuchen' });
    await again.waitFor();
    await control.refuse({ ...devices, refuse: false });
    await again.click();
    await page.getByLabel('Faxnummern').waitFor();
  });

  it('finds the calls that were missed, and calls back', async () => {
    const page = await open({}, '?app=PersonalCallHistory');
    await page.getByRole('button', { name: 'Verpasst', exact: true }).click();
    const calls = page.getByRole('listitem').filter({ has: page.locator('timeline-entry-call') });
    await expect
      .poll(async () => (await calls.allTextContents()).every((text) => /Verpasster/.test(text)))
      .toBe(true);
    const jonas = calls.filter({ hasText: 'Jonas Keller' }).first();
    await jonas.hover();
    await jonas.getByRole('button', { name: /zurückrufen$/ }).click();
    await page.getByRole('group', { name: 'Jonas Keller' }).waitFor();
  });

  it('opens the calls of somebody who tried several times, also with the buttons that the mouse brings', async () => {
    const page = await open({}, '?app=PersonalCallHistory');
    for (const _ of 'ab') {
      await control.call({ from: 'paul', to: lena.name });
      await page.getByRole('button', { name: 'Ablehnen' }).click();
      await page.getByRole('button', { name: 'Ablehnen' }).waitFor({ state: 'detached' });
    }
    const tries = page.locator('timeline-entry-call', { hasText: 'Paul Schreiber' }).first();
    const count = tries.getByRole('button', { name: '2 ähnliche Anrufe' });
    await count.waitFor();
    await tries.hover();
    await tries.getByRole('button', { name: /zurückrufen$/ }).waitFor();
    await count.click();
    await tries.getByRole('listitem').getByText('Paul Schreiber').waitFor();
  });

  it('lets a finger that rests on a call choose how to call', async () => {
    const page = await open({ size: 'narrow' }, '?app=PersonalCallHistory');
    const call = page.locator('timeline-entry-call', { hasText: 'Jonas Keller' }).first();
    await call.dispatchEvent('pointerdown', { pointerType: 'touch', isPrimary: true });
    const sheet = page.locator('entry-action-overlay');
    await sheet.getByText('Anruf bei 141').waitFor();
    await sheet.getByRole('button', { name: 'Mit Bild anrufen' }).waitFor();
    await sheet.getByRole('button', { name: 'Anrufen', exact: true }).click();
    await page.getByRole('button', { name: 'Auflegen' }).waitFor();
    await sheet.waitFor({ state: 'detached' });
  });
});
