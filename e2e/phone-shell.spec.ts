/*
 * Plays the phone around the application: the script from phoneShell goes into the page, the test
 * triggers events on fakeShell, and toldShell reads what the application answered. A colleague in
 * a second page is the other end of the call. The one test runs through login, call, shared file
 * and voice message, and each step needs the page as the step before has left it.
 */
import { describe, expect, it } from 'vitest';
import { TestApp } from './support/app';
import { Phone } from './support/calls';
import { logIn, mainWindow } from './support/login';
import { phoneShell, toldShell } from './support/phone-shell';
import { ownServer, users } from './support/server';

const app = new TestApp();

describe.runIf(ownServer)('in the app of a phone', () => {
  it('the application logs in, can be woken, and phones through the telephony of the phone', async () => {
    const colleague = await Phone.open(app, users[1]!);
    // No user is given here, because the login itself belongs to the test.
    const page = await app.open({ size: 'narrow' }, `?server=${app.server.address}`, await phoneShell());
    await logIn(page, users[0]);
    await mainWindow(page).waitFor();
    await expect
      .poll(() => toldShell(page, 'register'))
      .toMatchObject([{ pushService: 'orvaneAndroidPusher' }]);

    // The call begins on the side of the phone: nothing is pressed in the page, and the event
    // alone has to make 141 ring.
    await page.evaluate(() => fakeShell.calls.initiateCallEvent.trigger({ number: '141', video: false }));
    await colleague.click('Annehmen');
    await colleague.hears();
    await expect
      .poll(() => toldShell(page, 'updateCallList'))
      .toMatchObject([{ calls: [{ status: 'Open' }] }]);
    await app.photograph(page, 'phone-shell-call');

    await colleague.click('Auflegen');
    // The five letters of "Hallo" are the size of 5 that is given beside the content.
    const files = [{ name: 'plan.txt', mimeType: 'text/plain', size: 5, base64: btoa('Hallo') }];
    await page.evaluate((shared) => fakeShell.app.onSharedMediaFiles.trigger(shared), {
      files,
      targetJid: 'jonas@orvane.example',
      room: false,
    });
    // The button exists only if the shared file has arrived. Removing it leaves the message empty
    // for the recording.
    await page.getByRole('button', { name: 'plan.txt entfernen' }).click();

    // The telephony has the microphone as well, and can't record.
    await page.getByRole('button', { name: 'Sprachnachricht aufnehmen' }).click();
    await page
      .getByRole('timer')
      .filter({ hasText: /00:0[1-9]/ })
      .waitFor();
    await page.getByRole('button', { name: 'Aufnahme beenden' }).click();
    await page.getByRole('button', { name: 'Sprachnachricht.ogg entfernen' }).click();
  });
});
