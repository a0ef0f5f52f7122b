/*
 * Plays one call from ringing to its end with headset buttons, while a route inside the browser
 * answers in place of the local service that the page asks. Pressed buttons wait in a queue until
 * the page next asks for Events. What the page wants of the headset's ring is noted in told, which
 * the test polls before it goes on.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { TestApp } from './support/app';
import { logIn } from './support/login';
import { ownServer, users } from './support/server';

const app = new TestApp();
const [anna] = users;

/** The program of a headset's maker, with one headset that sounds through the browser's pretended devices. */
async function plugInHeadset(page: Page) {
  const buttons: string[] = [];
  const told: string[] = [];
  const headset = { Uid: '1', BaseSerialNumber: 'B1', ProductId: 1, ProductName: 'Fake Audio' };
  const answer = (name = '') => {
    if (name === 'Info') return { Type: 5, Result: [headset] };
    if (name === 'Attach') return { Type: 7, Result: 'session' };
    if (name !== 'Events') return { Type: 2, Result: true };
    // splice(0) empties the queue while reading it, so a press is handed out once and the next
    // request gets an empty list.
    return { Type: 6, Result: buttons.splice(0).map((Event_Name) => ({ Event_Name })) };
  };
  await page.route('http://127.0.0.1:32017/**', (route) => {
    const { pathname, searchParams } = new URL(route.request().url());
    const name = pathname.split('/').at(-1);
    if (name === 'Ring') told.push(`Ring=${searchParams.get('enabled')}`);
    // A request with credentials is refused under a wildcard origin, so the asking origin is sent
    // back as it came.
    const headers = {
      'Access-Control-Allow-Origin': route.request().headers().origin ?? '',
      'Access-Control-Allow-Credentials': 'true',
    };
    return route.fulfill({ json: answer(name), headers });
  });
  return { press: (button: string) => buttons.push(button), told };
}

it.runIf(ownServer)('a call is answered, muted and ended with the buttons of a headset', async () => {
  const page = await app.open({}, '?app=UnifiedSettingsApp&section=headsets');
  const headset = await plugInHeadset(page);
  await logIn(page, anna);
  // The route has to be in place by now, as switching this on sets off the requests.
  await page.getByRole('switch', { name: 'Headsets von Poly und Plantronics' }).click();
  await expect.poll(() => headset.told).toContain('Ring=false');
  await app.server.control.call({ from: 'ruth', to: 'anna' });
  await expect.poll(() => headset.told).toContain('Ring=true');
  headset.press('Talk');

  const card = page.getByRole('group', { name: 'Ruth Abendroth' });
  const isMuted = card.getByRole('button', { name: 'Stumm', exact: true, pressed: true });
  /** Until sound flows there is nothing to mute or to end. */
  const pressUntil = (button: string, done: Locator) =>
    expect
      .poll(() => {
        // Each attempt presses again, so a press that came too early does no harm.
        headset.press(button);
        return done.isVisible();
      })
      .toBe(true);
  await pressUntil('MuteON', isMuted);
  await pressUntil('Talk', card.getByText('Beendet'));
});
