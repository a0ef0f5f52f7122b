/*
 * Drives the call center dashboard and the call statistics in a browser, always signed in as the
 * same user, while `control` makes the telephone events happen on the server. The first test lets
 * one call come in, be answered and end, waiting for the page after each step, and then builds and
 * saves a dashboard of its own. The other two scroll back through a history and open the details
 * below the charts. The tests share one TestApp and run only where `ownServer` holds.
 */
import { describe, expect, it, vi } from 'vitest';
import { expectAccessible } from './support/accessible';
import { TestApp } from './support/app';
import { ownServer, users } from './support/server';

const app = new TestApp();
const { control } = app.server;
const lena = users[2]!;

describe.runIf(ownServer)('the call center', () => {
  it('shows who waits, and can be put together anew', async () => {
    const page = await app.open({ user: lena }, '?app=CallCenterDashboard');
    const queue = page.locator('cc-active-calls');
    await queue.getByText('Gerade keine Anrufe.').waitFor();

    await control.call({ from: '+49 40 66969 377', to: '200' });
    await queue.getByText('+49 40 66969 377').waitFor();
    // The count is part of the button's name, so waiting for the name waits for the number as
    // well.
    await page.locator('cc-agents').getByRole('button', { name: 'Beschäftigt 3' }).waitFor();
    await control.useDeskPhone({ user: 'miriam', action: 'answer' });
    await queue.getByText('Miriam Yılmaz').waitFor();
    await app.photograph(page, 'callcenter');
    await expectAccessible(page, 'cc-dashboard');
    await control.useDeskPhone({ user: 'miriam', action: 'hangUp' });
    await page.getByRole('img', { name: 'Anrufe', exact: true }).waitFor();

    // Whoever has hung up may still be changing places with somebody.
    const places = page.getByRole('button', { name: 'Unterwegs' });
    await vi.waitFor(async () => {
      // Another click would close them again.
      if (await places.isVisible()) return;
      // A try that loses its row to a change of order is given up after 5 seconds and begun again
      // from here, so one failed click cannot use up the whole minute.
      await page.locator('cc-agents li').last().scrollIntoViewIfNeeded();
      await page.locator('cc-agent-details').last().hover();
      await page.getByRole('button', { name: 'Wo diese Person Anrufe annimmt' }).click({ timeout: 5000 });
      await places.waitFor({ timeout: 5000 });
    }, 60_000);
    await page.keyboard.press('Escape');

    await page.locator('cc-dashboard-bar').getByRole('button', { name: 'Kundendienst' }).click();
    await page.getByRole('option', { name: 'Neue Übersicht' }).click();
    const editor = page.locator('cc-configuration');
    await editor.getByLabel('Name', { exact: true }).fill('Nachtdienst');
    await editor.getByRole('button', { name: 'Etwas hinzufügen' }).click();
    await page.getByRole('option', { name: 'Leitungen im Vergleich' }).click();
    await editor.getByRole('combobox', { name: 'Leitungen' }).fill('Störung');
    await page.getByRole('option', { name: 'Störungsannahme' }).click();
    // What is chosen has its name at once, however late the server answers.
    const chosen = editor.getByTitle('Löschen');
    // allInnerTexts reads what is there without waiting, so one entry has to exist first.
    await chosen.first().waitFor();
    expect(await chosen.allInnerTexts()).toContain('Störungsannahme');
    await editor.getByRole('button', { name: 'Speichern', exact: true }).click();
    await page.getByRole('button', { name: 'Nachtdienst' }).waitFor();
    await editor.getByRole('button', { name: 'Schließen' }).click();
    await page.getByRole('cell', { name: 'Störungsannahme' }).waitFor();
  });

  it('lists the calls of a line as far back as one reads', async () => {
    const page = await app.open({ user: lena }, '?app=CallCenterDashboard');
    await page.locator('cc-dashboard-bar').getByRole('button', { name: 'Kundendienst' }).click();
    await page.getByRole('option', { name: 'Leitstelle' }).click();
    const calls = page.locator('cc-history').getByText('Störungsannahme');
    await calls.first().hover();
    await page.mouse.wheel(0, 1500);
    // What scrolls is the surrounding .app element and not the list, hence the way up from a call.
    const scrolled = () => calls.first().evaluate((call) => call.closest('.app')!.scrollTop);
    // The wheel call returns before the scrolling has ended, so the position is asked for
    // repeatedly; more than 1400 of the 1500 pixels will do.
    await vi.waitFor(async () => expect(await scrolled()).toBeGreaterThan(1400));
    // A list that draws nothing there has none to point at.
    await calls.nth(8).hover();
  });

  it('leads to each moment below the charts, also in a small window', async () => {
    const page = await app.open({ user: lena, size: 'narrow' }, '?app=LiveCallStatsApp');
    await page.getByRole('img', { name: 'Beendete Anrufe' }).waitFor();
    await page.getByRole('grid').getByRole('row').last().click();
    await page.getByText('In diesem Moment', { exact: true }).waitFor();
    await expectAccessible(page);
  });
});
