import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { expectAccessible } from './support/accessible';
import { TestApp } from './support/app';
import { ownServer, type User, users } from './support/server';

const app = new TestApp();
const { control } = app.server;
const [anna, jonas] = users;

async function openChat(user: User, partner: string): Promise<Page> {
  const page = await app.open({ user });
  await page.getByRole('button', { name: partner }).first().click();
  await boxOf(page).waitFor();
  return page;
}

const boxOf = (page: Page) => page.getByRole('textbox', { name: /^Nachricht an/ });

async function write(page: Page, text: string): Promise<void> {
  await boxOf(page).click();
  await page.keyboard.type(text);
  await page.keyboard.press('Enter');
}

/** They appear when somebody points at the message. */
const actionsOf = (page: Page, message: string) =>
  page
    .getByRole('article')
    .filter({ hasText: message })
    .getByRole('button', { name: 'Weitere Aktionen' })
    .last();

describe.runIf(ownServer)('chat', () => {
  it('lets two people write, answer, react, edit and delete', async () => {
    const [one, other] = await Promise.all([openChat(anna, 'Jonas Keller'), openChat(jonas, 'Anna Berg')]);
    await write(one, 'Ist <b>Großmann</b> schon da?');
    const question = other.getByText('Ist <b>Großmann</b> schon da?', { exact: true });
    await question.hover();
    await other.getByRole('button', { name: 'Antworten', exact: true }).click();
    await write(other, 'Seit zehn');

    const answer = one.getByText('Seit zehn', { exact: true });
    await answer.hover();
    await one.getByRole('button', { name: 'Reagieren', exact: true }).click();
    await one.getByPlaceholder('Emoji suchen').fill('daumen hoch');
    await one.getByTitle('Daumen hoch').first().click();
    await other.getByRole('button', { name: '👍 1' }).waitFor();

    await boxOf(other).click();
    await other.keyboard.press('ArrowUp');
    await other.keyboard.type(' Uhr');
    await other.keyboard.press('Enter');
    await one.getByText('Seit zehn Uhr').waitFor();
    await expectAccessible(one, 'app-timeline');
    await expectAccessible(one, 'rich-text-editor');

    await other.getByText('Seit zehn Uhr').hover();
    await actionsOf(other, 'Seit zehn Uhr').click();
    await other.getByRole('menuitem', { name: 'Für alle löschen' }).click();
    await other.getByRole('alertdialog').getByRole('button', { name: 'Löschen' }).click();
    await one.getByText('Seit zehn Uhr').waitFor({ state: 'detached' });
  });

  it('brings a message to somebody else and makes a task of it', async () => {
    const one = await openChat(anna, 'Jonas Keller');
    await write(one, 'Angebot für Halle 4 prüfen');
    const choose = async (name: string) => {
      await one.getByText('Angebot für Halle 4 prüfen', { exact: true }).first().hover();
      await actionsOf(one, 'Angebot für Halle 4 prüfen').click();
      // The way to the menu leads out of the message.
      await one.getByRole('menuitem', { name: 'Text kopieren' }).hover();
      await one.getByRole('menuitem', { name }).click();
    };
    await choose('Aufgabe daraus machen');
    await one.getByRole('checkbox', { name: 'Aufgabe erledigt' }).last().waitFor();

    await choose('Weiterleiten');
    await one.getByPlaceholder('Name, Raum oder Chat-Adresse').fill('Lena');
    await one.locator('start-new-chat').getByRole('button', { name: /^Lena/ }).click();
    await one.getByRole('textbox', { name: /^Nachricht an Lena/ }).waitFor();
    await one
      .getByText('Angebot für Halle 4 prüfen', { exact: true })
      .filter({ visible: true })
      .first()
      .waitFor();
  });

  it('loses no message with the line or the window', async () => {
    const [one, other] = await Promise.all([openChat(anna, 'Jonas Keller'), openChat(jonas, 'Anna Berg')]);
    // Nothing gets into the database before the page is reloaded.
    await one.evaluate(() => {
      IDBObjectStore.prototype.put = () => new EventTarget() as IDBRequest<IDBValidKey>;
    });
    await write(one, 'Schnell noch');
    await one.reload();
    await other.getByText('Schnell noch').waitFor();

    app.expectErrors(/WebSocket/, /503/);
    await control.refuseSockets({ refuse: true });
    await control.cutSockets({ user: anna.name });
    await write(one, 'Aus dem Tunnel');
    await one.getByText('Wird gesendet, sobald die Verbindung steht').waitFor();
    await one.keyboard.type('Noch ein Gedanke');
    await one.reload();
    await control.refuseSockets({ refuse: false });

    await other.getByText('Aus dem Tunnel').waitFor({ timeout: 30_000 });
    await boxOf(one).getByText('Noch ein Gedanke').waitFor();
    await write(one, ', wieder da');
    await other.getByText('Noch ein Gedanke, wieder da').waitFor();
    expect(await other.locator('app-timeline').getByText('Aus dem Tunnel').count()).toBe(1);
  });
});
