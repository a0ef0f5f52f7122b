/*
 * Checks how the application starts and ends: its session at the server, the notice in an old
 * browser, the content security policy, and what works while scripts are still loading. The two
 * loading tests hold a script back with a route and a promise, act in the meantime, and let it
 * through with `arrive`. Only the session test depends on `ownServer`.
 */
import { describe, expect, it, vi } from 'vitest';
import { TestApp } from './support/app';
import { menuButton } from './support/login';
import { ownServer, users } from './support/server';

const app = new TestApp();
const { control } = app.server;
const [anna] = users;

const sessions = () => control.clients({ user: anna.name });

describe.runIf(ownServer)('the session at the server', () => {
  it('ends with the page, but not when the user decides to stay', async () => {
    const page = await app.open({ user: anna });
    await menuButton(page).waitFor();
    const [session] = await sessions();

    await page.evaluate(() => addEventListener('beforeunload', (event) => event.preventDefault()));
    // Listening starts before the close, or the dialog could come unheard.
    const asked = page.waitForEvent('dialog');
    await page.close({ runBeforeUnload: true });
    await (await asked).dismiss();
    await control.changePhone({ user: 'lena', state: { message: 'Noch da' } });
    await page.getByText('Noch da').waitFor();
    // The same `connected` value as before means that the session lived on and was not replaced by
    // a new one.
    expect(await sessions()).toMatchObject([{ connected: session?.connected }]);

    // Without `runBeforeUnload`, the page closes without asking, despite the handler added above.
    await page.close();
    // Without a word from the page, it would take a minute.
    await vi.waitFor(async () => expect(await sessions()).toEqual([]), 40_000);
  });
});

it('says in an old browser which ones will do', async () => {
  const page = await app.open({}, '', () => {
    CSS.supports = () => false;
  });
  await page.getByText('This browser is not supported').waitFor();
  // Errors are compared with these patterns only after the test, so naming them this late is
  // enough.
  app.expectErrors(/NG05104/);
});

it('runs nothing but the application itself', async () => {
  const page = await app.open();
  app.expectErrors(/Content Security Policy/);
  const ran = await page.evaluate(async () => {
    const script = document.createElement('script');
    script.textContent = 'window.injected = true';
    document.body.append(script);
    const image = document.createElement('img');
    image.setAttribute('onerror', 'window.injected = true');
    // Set before `src`, so that the failure can't be missed. It runs after the inline `onerror`,
    // which has had its chance by then.
    const failed = new Promise((resolve) => image.addEventListener('error', resolve));
    image.src = 'data:,';
    document.body.append(image);
    await failed;
    return 'injected' in window;
  });
  expect(ran).toBe(false);
});

it('says that it loads before it is there, and keeps the colours that somebody chose from the first moment on', async () => {
  // The emulated system prefers light, so `darkMode` can only come from the stored choice.
  const page = await app.open({ scheme: 'light' });
  await page.evaluate(() => localStorage.setItem('appDarkMode', 'Dark'));
  const { promise: arrives, resolve: arrive } = Promise.withResolvers<void>();
  await page.route('**/main.js', async (route) => {
    await arrives;
    await route.continue();
  });
  // Waiting for the whole page could hang here, as main.js is held until `arrive` is called
  // further down.
  await page.reload({ waitUntil: 'commit' });
  const colours = () => page.locator('html').getAttribute('class');
  await page.locator('.loading-circle').waitFor();
  await expect.poll(colours).toBe('darkMode');
  arrive();
  await page.getByRole('button', { name: 'Anmelden', exact: true }).waitFor();
  expect(await colours()).toBe('darkMode');
  await page.unroute('**/main.js');
});

it('has the search take what is typed after its key before it is there', async () => {
  const page = await app.open({ user: anna });
  const { promise: typed, resolve: arrive } = Promise.withResolvers<void>();
  await page.route('**/*.js', async (route) => {
    const response = await route.fetch();
    // Every script is fetched and read first, but only one with this marker has to wait, whatever
    // its file is called.
    if (/\[\[.global-search.\]\]/.test(await response.text())) await typed;
    await route.fulfill({ response });
  });
  await page.reload({ waitUntil: 'commit' });
  await page.locator('top-bar-area').waitFor({ state: 'attached' });
  await page.keyboard.press('Control+k');
  await page.keyboard.type('ruth');
  arrive();
  const search = page.getByRole('combobox', { name: 'Name, Nummer oder Raum' });
  await expect.poll(() => search.inputValue()).toBe('ruth');
  // Other parts of the application may still be on their way.
  await page.unrouteAll({ behavior: 'wait' });
});
