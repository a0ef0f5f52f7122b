/*
 * Walks through the help as a reader would: search, open a topic from a passage of its text,
 * follow a link, go back, and widen a search from one topic to all of them. Each step waits for a
 * heading or a sentence of the page it leads to, so the next one never acts on the page before.
 */
import { expect, it } from 'vitest';
import { expectAccessible } from './support/accessible';
import { TestApp } from './support/app';
import { mainWindow, menuButton } from './support/login';
import { users } from './support/server';

const app = new TestApp();

it('somebody looks something up, follows a link and finds the way back', async () => {
  const page = await app.open({ user: users[0] });
  await mainWindow(page).waitFor();
  await menuButton(page).click();
  await page.getByRole('button', { name: 'Hilfe', exact: true }).first().click();
  await page.getByRole('searchbox', { name: 'In der Hilfe suchen' }).fill('Erst fragen');
  await page.getByRole('article').getByText('sprechen Sie zuerst selbst').click();
  await page.getByRole('heading', { name: 'Telefonieren' }).waitFor();
  // A real card of a call, with somebody who does not exist.
  await page.getByText('Ruft an').first().waitFor();
  await app.photograph(page, 'documentation');
  await expectAccessible(page);

  // Looked up within the article only, as the same word may also stand in a list of topics.
  const link = page.getByRole('article').getByRole('link', { name: 'Anrufbeantworter' });
  // On a page of its own, too.
  expect(await link.getAttribute('href')).toMatch(/\?app=Docu&article=voice-mail$/);
  await link.click();
  await page.getByRole('heading', { name: 'Anrufbeantworter' }).waitFor();
  await page.getByRole('button', { name: 'Zurück', exact: true }).last().click();
  // Back has to lead to the topic the link was in, not to the search.
  await page.getByRole('heading', { name: 'Telefonieren' }).waitFor();

  // What this topic doesn't tell stands in another one.
  await page.getByRole('searchbox', { name: 'Auf dieser Seite suchen' }).fill('Faxe');
  await page.getByRole('button', { name: 'Alle Themen durchsuchen' }).click();
  await page.getByText('Dokumente als Fax senden und empfangen.').waitFor();
});
