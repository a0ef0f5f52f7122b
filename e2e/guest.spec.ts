/*
 * Follows people without an account through an invitation link: into a conference, to a colleague
 * who declines, through a lost connection, and with a link that isn't valid. The control of the
 * server makes the invitation, and its path is opened in a narrow page without a user, mostly next
 * to the page of a colleague who sees the other side. Each guest first chooses to take part as a
 * guest and then joins.
 */
import { describe, expect, it } from 'vitest';
import { TestApp } from './support/app';
import { watchMedia } from './support/calls';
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
    // The guest is in the conference first and alone; only then does the member join, so that each
    // has to see the other appear.
    await guest.getByText('Noch ist niemand da.').waitFor();

    await member.getByRole('combobox', { name: 'Name, Nummer oder Raum' }).fill('roomconference4711-1');
    await member.keyboard.press('Enter');
    await member.getByText('Gast Gabi Sommer').first().waitFor();
    await guest.getByText('Anna Berg').first().waitFor();
    await member.getByRole('button', { name: 'Mehr', exact: true }).last().click();
    // Started by the member, but the guest has to be told as well.
    await member.getByRole('menuitem', { name: 'Aufnahme' }).click();
    await guest.getByText('Dieses Gespräch wird aufgenommen.').waitFor();
    await app.photograph(guest, 'guest');

    await guest.getByRole('button', { name: 'Mehr', exact: true }).click();
    await guest.getByRole('menuitem', { name: 'Geräte' }).click();
    // Chooses by position, as the names of the devices depend on the browser.
    await guest.getByLabel('Mikrofon', { exact: true }).selectOption({ index: 1 });
    await guest.keyboard.press('Escape');

    await guest.getByRole('button', { name: 'Auflegen' }).click();
    await guest.getByText('Das Gespräch ist beendet.').waitFor();
  });

  it('is told what keeps them out, and that nobody has answered', async () => {
    const { path } = await app.server.control.inviteGuest({ to: 'anna' });
    // The guest's page also gets watchMedia; the calls to media below run inside that page and are
    // strings because the test itself has no such name.
    const [colleague, guest] = await Promise.all([
      app.open({ user: users[0] }),
      app.open({ size: 'narrow' }, path, watchMedia),
    ]);
    const join = guest.getByRole('button', { name: 'Teilnehmen', exact: true });
    await guest.getByRole('button', { name: 'Als Gast teilnehmen' }).click();
    await join.waitFor();
    await guest.evaluate('media.refuse()');
    await join.click();
    await guest.getByText('Das Mikrofon ist nicht freigegeben.').waitFor();

    // No reload in between: after a refusal, the same button has to work as soon as the microphone
    // is allowed.
    await guest.evaluate('media.allow()');
    await join.click();
    // The guest isn't told that somebody declined, only that nobody answered.
    await colleague.getByRole('group', { name: 'Gast' }).getByRole('button', { name: 'Ablehnen' }).click();
    await guest.getByText('Niemand hat den Anruf angenommen.').waitFor();
  });

  it('is let in soon, or not at all', async () => {
    const { control } = app.server;
    const { path } = await control.inviteGuest({ to: 'anna' });
    const [colleague, guest] = await Promise.all([
      app.open({ user: users[0] }),
      app.open({ size: 'narrow' }, path),
    ]);
    await guest.getByRole('button', { name: 'Als Gast teilnehmen' }).click();
    const join = guest.getByRole('button', { name: 'Teilnehmen', exact: true });
    await join.waitFor();
    // New connections are refused before the open ones are cut. The other way round, a page could
    // connect again in between.
    await control.refuseSockets({ refuse: true });
    await control.cutSockets({});
    app.expectErrors(/WebSocket/);
    await join.click();
    const sign = guest.getByText('Keine Verbindung. Sie wird gerade wiederhergestellt.');
    await sign.waitFor();
    // The attempt has to end while the server still refuses, instead of waiting for the connection
    // without limit.
    await guest.getByText('Der Server ist nicht erreichbar.').waitFor();
    await control.refuseSockets({ refuse: false });
    await sign.waitFor({ state: 'detached' });
    // Once connected again, the guest is back at the button and can try anew.
    await join.waitFor();
    // The attempt that was given up must not ring at the colleague's after all. Counting doesn't
    // wait, so it comes after the connection is back.
    expect(await colleague.getByRole('group', { name: 'Gast' }).count()).toBe(0);
  });

  it('is told to ask for another link when theirs is no longer valid', async () => {
    app.expectErrors(/ACCESS_DENIED/);
    // The link still opens the page and its form; it is turned down only when the guest joins.
    const guest = await app.open({ size: 'narrow' }, '?guestData=old&guestDataSig=practice');
    await guest.getByRole('button', { name: 'Als Gast teilnehmen' }).click();
    await guest.getByRole('button', { name: 'Teilnehmen', exact: true }).click();
    await guest.getByText('Bitten Sie um einen neuen Link.').waitFor();
  });
});
