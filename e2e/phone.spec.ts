import type { Page } from 'playwright-core';
import { describe, it } from 'vitest';
import { type Look, TestApp } from './support/app';
import { logIn } from './support/login';
import { ownServer, type User, users } from './support/server';

const app = new TestApp();
const [anna, jonas] = users;
const numberOfJonas = '141';

async function open(user: User, look: Look = {}): Promise<Page> {
  const page = await app.open(look);
  await logIn(page, user);
  return page;
}

const card = (page: Page) => page.locator('call-card').first();

describe.runIf(ownServer)('phoning', () => {
  it('two people talk', async () => {
    const [caller, called] = await Promise.all([open(anna), open(jonas)]);
    await caller.getByLabel('Nummer').fill(numberOfJonas);
    await caller.getByRole('button', { name: 'Anrufen' }).click();
    await card(called).getByText('Eingehender Anruf').waitFor();
    await app.photograph(called, 'phone-ringing');
    await app.photograph(caller, 'phone-calling');
    await card(called).getByRole('button', { name: 'Annehmen' }).click();
    await card(caller).getByText('Im Gespräch').waitFor();
    await app.photograph(caller, 'phone-open');
  });
});
