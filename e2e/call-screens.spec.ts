import type { Locator, Page } from 'playwright-core';
import { afterEach, describe, expect, it } from 'vitest';
import { TestApp } from './support/app';
import { ownServer, users } from './support/server';

const app = new TestApp();
const { control } = app.server;
const [anna] = users;

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const cardOf = (place: Page | Locator, name: string) => place.getByRole('group', { name });

async function answerCallOf(page: Page, from: string, name: string): Promise<void> {
  await control.call({ from, to: anna.name });
  await cardOf(page, name).getByRole('button', { name: 'Annehmen', exact: true }).click();
  await cardOf(page, name).getByRole('timer').first().waitFor();
}

describe.runIf(ownServer)('the call screen', () => {
  afterEach(() => control.endCalls({ user: anna.name, reason: 'Ended' }));

  it('leaves nobody who still writes a note, and goes away afterwards', async () => {
    const page = await app.open({ user: anna });
    await answerCallOf(page, 'ruth', 'Ruth Abendroth');
    await press(page, 'Notiz');
    const note = page.getByRole('textbox', { name: 'Notiz' });
    await note.fill('Angebot');
    await control.useDeskPhone({ user: 'ruth', action: 'hangUp' });
    await page.getByText('Kein Gespräch').waitFor();
    await note.pressSequentially(' bis Freitag');
    await note.press('Enter');
    await page.getByText('Kein Gespräch').waitFor({ state: 'detached' });
  });

  it('makes a conference of two calls, one dragged onto the other', async () => {
    const page = await app.open({ user: anna });
    await answerCallOf(page, 'ruth', 'Ruth Abendroth');
    await answerCallOf(page, 'david', 'David Okafor');
    await page.getByRole('button', { name: 'Alle Anrufe' }).click();
    const list = page.locator('active-calls-list');
    await cardOf(list, 'David Okafor').hover({ position: { x: 150, y: 10 } });
    const target = (await cardOf(list, 'Ruth Abendroth').boundingBox())!;
    await page.mouse.down();
    await page.mouse.move(target.x + 150, target.y + 30, { steps: 12 });
    await page.mouse.up();
    await press(page, 'Konferenz beginnen');
    const conference = cardOf(page, 'Konferenz');
    await conference.getByText('Ruth Abendroth').waitFor();
    expect(await conference.getByText('David Okafor').count()).toBe(1);
  });
});
