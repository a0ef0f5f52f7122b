import { describe, it } from 'vitest';
import { TestApp } from './support/app';
import { ownServer, users } from './support/server';

const app = new TestApp();

describe.runIf(ownServer)('somebody without an account', () => {
  it('follows an invitation into the conference of a room, and can come back', async () => {
    const { path } = await app.server.control.inviteGuest({ to: 'roomconference4711-1' });
    const [member, guest] = await Promise.all([
      app.open({ user: users[0] }),
      app.open({ size: 'narrow' }, path),
    ]);
    await guest.getByRole('button', { name: 'Als Gast teilnehmen' }).click();
    await guest.getByLabel('Ihr Name').fill('Gabi Sommer');
    await guest.getByRole('button', { name: 'Teilnehmen', exact: true }).click();
    await guest.getByRole('button', { name: 'Stumm' }).waitFor();

    await member.getByRole('combobox', { name: 'Name, Nummer oder Raum' }).fill('roomconference4711-1');
    await member.keyboard.press('Enter');
    await member.getByText('Gabi Sommer').first().waitFor();
    await guest.getByText('Anna Berg').first().waitFor();
    await app.photograph(guest, 'guest');

    await guest.getByRole('button', { name: 'Mehr', exact: true }).click();
    await guest.getByRole('menuitem', { name: 'Geräte' }).click();
    await guest.getByLabel('Mikrofon', { exact: true }).selectOption({ index: 1 });
    await guest.keyboard.press('Escape');

    await guest.getByRole('button', { name: 'Auflegen' }).click();
    await guest.getByText('Das Gespräch ist beendet.').waitFor();
  });
});
