import { describe, expect, it } from 'vitest';
import { TestApp } from './support/app';
import { Phone } from './support/calls';
import { ownServer, type User, users } from './support/server';

const app = new TestApp();
const { control } = app.server;
const [anna, jonas, lena, david] = users as User[] as [User, User, User, User];
const [numberOfJonas, numberOfLena] = ['141', '120'];

const open = (...owners: User[]) => Promise.all(owners.map((user) => Phone.open(app, user)));

/** Anna and Jonas, who hear each other. */
async function talk(media = 'Audio') {
  const [caller, called] = (await open(anna, jonas)) as [Phone, Phone];
  await caller.dial(numberOfJonas, media);
  await called.click(media === 'Audio' ? 'Annehmen' : 'Mit Kamera annehmen');
  await Promise.all([caller.hears(), called.hears()]);
  return { caller, called };
}

// Some of these need up to five browsers, or a client that takes its time to come back to the server.
describe.runIf(ownServer)('a call', { timeout: 150_000 }, () => {
  it('rings on every device, and only one of them wins', async () => {
    const [caller, ...devices] = (await open(anna, jonas, jonas)) as [Phone, Phone, Phone];
    await caller.dial(numberOfJonas);
    await Promise.all(devices.map((device) => device.shows('Klingelt')));
    await Promise.all(devices.map((device) => device.click('Annehmen')));
    await caller.shows('Offen', 'Datenkanal');

    const won = await Promise.race(devices.map((device) => device.shows('Offen').then(() => device)));
    const lost = devices.find((device) => device !== won)!;
    await Promise.all([won.hears(), caller.hears(), lost.shows('Beendet: OtherHangup')]);
    await lost.hasClosedDevices();
  });

  it('stays muted whatever else changes', async () => {
    const { caller, called } = await talk();
    await caller.click('Stumm');
    await caller.shows('stumm');
    await called.hearsNothing();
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
    const { caller, called } = await talk();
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
    const { caller, called } = await talk();
    app.expectErrors(/WebSocket connection/);
    await control.refuseSockets({ refuse: true });
    await control.cutSockets({});
    const before = await called.received();
    await new Promise((resolve) => setTimeout(resolve, 10_000));
    // Fifty packets a second.
    expect((await called.received()).audio - before.audio).toBeGreaterThan(450);
    await control.refuseSockets({ refuse: false });
    await caller.click('Auflegen');
    await called.shows('Beendet: RemoteHangup');
  });

  it('that ends during the question for the microphone leaves none open', async () => {
    const [caller, called] = (await open(anna, jonas)) as [Phone, Phone];
    await caller.dial(numberOfJonas);
    await called.hesitate();
    await called.click('Annehmen');
    await caller.click('Auflegen');
    await called.shows('Beendet');
    await called.allow();
    await Promise.all([caller.hasClosedDevices(), called.hasClosedDevices()]);

    await caller.dial(numberOfJonas);
    await called.click('Annehmen');
    await Promise.all([caller.hears(), called.hears()]);
  });

  it('moves to another device and to a colleague', async () => {
    const { caller, called } = await talk();
    const [mobile, lenas, colleague] = (await open(jonas, lena, david)) as [Phone, Phone, Phone];
    await mobile.dial(`*898*${await called.callId()}`);
    await Promise.all([caller.hears(), mobile.hears(), called.shows('Beendet: OtherHangup')]);

    await mobile.dial(numberOfLena);
    await lenas.shows('Klingelt');
    await colleague.dial(`*80*${await lenas.callId()}`);
    await Promise.all([mobile.hears(), colleague.hears(), lenas.shows('Beendet: OtherHangup')]);
  });

  it('with a phone that is no client has everything but sound', async () => {
    const [phone] = (await open(anna)) as [Phone];
    await phone.dial('+49 231 55010-12');
    await phone.shows('Ruft an', 'Offen');
    await phone.click('Halten');
    await phone.shows('von mir gehalten');
    await phone.click('Auflegen');

    await control.call({ from: 'ruth', to: 'anna' });
    await phone.click('Annehmen');
    await phone.shows('Offen');
    await control.useDeskPhone({ user: 'ruth', action: 'hangUp' });
    await phone.shows('Beendet: RemoteHangup');
  });
});
