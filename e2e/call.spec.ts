/*
 * Runs real calls between four phones in browser pages and checks sound, picture and state on both
 * ends. The phones are opened once and used by all tests, while the calls of every user are ended
 * after each test, so no test may leave a phone changed in another way. Most tests begin with
 * talk, which connects the first two phones, and then act on one side and look for the effect on
 * the other. The server's control cuts connections, joins calls and plays the desk phones.
 */
import { afterEach, beforeAll, describe, it } from 'vitest';
import { TestApp } from './support/app';
import { Phone } from './support/calls';
import { ownServer, users } from './support/server';

const app = new TestApp({ sharesWindows: true });
const { control } = app.server;
const [anna, jonas, , david] = users;
const [numberOfJonas, numberOfLena] = ['141', '120'];

describe.runIf(ownServer)('a call', () => {
  let caller: Phone, called: Phone, mobile: Phone, colleague: Phone;

  beforeAll(async () => {
    // Jonas appears twice because he has two devices, and the order must match the four variables
    // filled below.
    const owners = [anna, jonas, jonas, david];
    const phones = await Promise.all(owners.map((owner) => Phone.open(app, owner)));
    // Promise.all over a mapped array gives a list of unknown length, so the cast tells the
    // compiler that there are four.
    [caller, called, mobile, colleague] = phones as [Phone, Phone, Phone, Phone];
  });

  afterEach(async () => {
    for (const { name } of users) await control.endCalls({ user: name, reason: 'Ended' });
  });

  /** Anna and Jonas, who hear each other. */
  async function talk(media = 'Audio') {
    await caller.dial(numberOfJonas, media);
    // The way of answering follows the kind of call, so that anything but 'Audio' is taken with
    // the camera on.
    await called.click(media === 'Audio' ? 'Annehmen' : 'Mit Kamera annehmen');
    await Promise.all([caller.hears(), called.hears()]);
  }

  it('rings on every device, and only one of them wins', async () => {
    const devices = [called, mobile];
    await caller.dial(numberOfJonas);
    await Promise.all(devices.map((device) => device.shows('Klingelt')));
    // Aiming and clicking are separate steps: both devices get ready first, and the clicks then
    // start together, so neither wins merely because its button was found sooner.
    const answers = await Promise.all(devices.map((device) => device.aimAt('Annehmen')));
    await Promise.all(answers.map((answer) => answer()));
    await caller.shows('Offen', 'Datenkanal');

    // Either device may win, so the test takes the first that shows an open call and expects the
    // other to be told and to close its devices.
    const won = await Promise.race(devices.map((device) => device.shows('Offen').then(() => device)));
    const lost = devices.find((device) => device !== won)!;
    await Promise.all([won.hears(), caller.hears(), lost.shows('Beendet: OtherHangup')]);
    await lost.hasClosedDevices();
  });

  it('stays muted whatever else changes', async () => {
    await talk();
    await caller.click('Stumm');
    await caller.shows('stumm');
    await called.hearsNothing();
    // The listening spans all the changes inside, so even a short burst of sound during a new
    // microphone, a hold or a camera would be noticed. The caller's own hearing is checked in
    // between to show that the call is alive.
    await called.hearsNothingWhile(async () => {
      await caller.click('Anderes Mikrofon');
      await caller.hears();
      await caller.click('Halten');
      await called.shows('vom anderen gehalten');
      await caller.click('Fortsetzen');
      await caller.hears();
      await caller.click('Kamera an');
      await called.sees();
      await caller.hears();
    });
    await caller.click('Ton an');
    await called.hears();
  });

  it('takes changes of both sides at once', async () => {
    await talk();
    // Both ends change the same call at the same moment, so their proposals can cross, and neither
    // change may get lost.
    await Promise.all([caller.click('Kamera an'), called.click('Kamera an')]);
    await Promise.all([caller.sees(), called.sees()]);
    await Promise.all([caller.hears(), called.hears()]);

    await Promise.all([caller.click('Halten'), called.click('Kamera aus')]);
    await called.shows('vom anderen gehalten', 'sendet Audio');
    await caller.click('Fortsetzen');
    await Promise.all([caller.hears(), called.hears()]);
    await Promise.all([caller, called].map((phone) => phone.shows('Datenkanal')));
  });

  it('goes on without a line to the server', async () => {
    await talk();
    app.expectErrors(/WebSocket connection/);
    // New connections are refused before the old ones are cut, or the pages could be back at once.
    await control.refuseSockets({ refuse: true });
    await control.cutSockets({});
    await Promise.all([caller.hears(), called.hears()]);
    await control.refuseSockets({ refuse: false });
    // Pressed without waiting for the connection to return, so the command must reach the other
    // side once it does.
    await caller.click('Halten');
    await called.shows('vom anderen gehalten');
    await caller.click('Auflegen');
    await called.shows('Beendet: RemoteHangup');
  });

  it('that ends during the question for the microphone leaves none open', async () => {
    await caller.dial(numberOfJonas);
    await called.hesitate();
    await called.click('Annehmen');
    await caller.click('Auflegen');
    await called.shows('Beendet');
    // Consent comes after the call has ended, and a microphone opened that late must be closed
    // again.
    await called.allow();
    await Promise.all([caller.hasClosedDevices(), called.hasClosedDevices()]);

    await caller.dial(numberOfJonas);
    await called.click('Annehmen');
    await Promise.all([caller.hears(), called.hears()]);
  });

  it('is heard by who has blocked the microphone, and has it when resumed', async () => {
    await called.refuse();
    await caller.dial(numberOfJonas);
    await called.click('Annehmen');
    await called.plays();
    await called.hears();
    await called.allow();
    // Blocked at first, the microphone is allowed during the call, and holding and resuming is
    // what brings it in.
    await called.click('Halten');
    await called.click('Fortsetzen');
    await Promise.all([caller.hears(), called.hears()]);
  });

  it('moves to another device and to a colleague', async () => {
    await talk();
    // The code with the call's ID fetches the running call to the second device, and the first one
    // sees it end.
    await mobile.dial(`*898*${await called.callId()}`);
    await Promise.all([caller.hears(), mobile.hears(), called.shows('Beendet: OtherHangup')]);

    await mobile.dial(numberOfLena);
    await mobile.shows('es klingelt');
    // A colleague takes over the call that still rings at Lena's, again by its ID.
    await colleague.dial(`*80*${await mobile.callId()}`);
    await Promise.all([mobile.hears(), colleague.hears()]);

    // Jonas has two calls on his mobile by now. Joining them leaves Anna and the colleague with
    // each other and takes him out.
    await control.connectCalls({ user: 'jonas' });
    await Promise.all([caller.hears(), colleague.hears(), mobile.shows('Beendet: OtherHangup')]);
  });

  it('with a phone that is no client has everything but sound', async () => {
    await caller.dial('+49 231 55010-12');
    await caller.shows('Es klingelt', 'Offen');
    await caller.click('Halten');
    await caller.shows('von mir gehalten');
    await caller.click('Auflegen');

    // The same in the other direction, with a desk phone calling. Only states are checked, since
    // no sound comes from such a phone here.
    await control.call({ from: 'ruth', to: 'anna' });
    await caller.click('Annehmen');
    await caller.shows('Offen');
    await control.useDeskPhone({ user: 'ruth', action: 'hangUp' });
    await caller.shows('Beendet: RemoteHangup');
  });
});
