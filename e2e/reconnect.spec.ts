/*
 * Breaks the line between page and server in several ways and checks that a colleague's news is
 * seen again afterwards. setUp logs in a page and returns functions that wait for a message, for
 * the sign of a lost line and for its end, while tell changes the message on the server. A longer
 * outage is made by refusing new sockets and then cutting the open ones. Before each test the
 * message is set back, so that the next one is a real change.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { TestApp } from './support/app';
import { callFromList } from './support/lists';
import { logIn, mainWindow } from './support/login';
import { ownServer, users } from './support/server';

const app = new TestApp();
const { control } = app.server;

/** Anna watches what Lena's phone tells. */
async function setUp(path = '') {
  const page = await app.open({}, path);
  // The wait begins before the login, because a socket that opens earlier would be missed. It is
  // awaited only further down.
  const line = page.waitForEvent('websocket');
  await logIn(page, users[0]);
  const lena = page.getByRole('button', { name: 'Lena Hartmann' }).first();
  await lena.waitFor();
  const sign = page.getByRole('status').filter({ hasText: 'Anrufe kommen gerade nicht an' });
  // The browser itself reports every line that breaks.
  app.expectErrors(/WebSocket|ERR_CONNECTION_REFUSED/);
  // The transport is the last part but one of the socket's path: /a/websocket/b splits into an
  // empty part, a, websocket and b, and at(-2) gives websocket.
  return {
    page,
    transport: new URL((await line).url()).pathname.split('/').at(-2),
    shows: (message: string) => lena.getByText(message).waitFor(),
    // This also resolves at once if the sign never appeared, so it says something only after
    // isAlone.
    isConnected: () => sign.waitFor({ state: 'detached' }),
    isAlone: () => sign.waitFor(),
  };
}

const tell = (message: string) => control.changePhone({ user: 'lena', state: { message } });

describe.runIf(ownServer)('what colleagues do is seen', () => {
  beforeEach(() => tell('Im Büro'));

  it.each([
    ['texts', '', 'websocket'],
    ['binary frames', '?protobuf=true', 'websocketprotobuf'],
  ])('at once, and again after every cut line, in %s', async (_, path, expected) => {
    const { transport, shows } = await setUp(path);
    expect(transport).toBe(expected);
    await shows('Im Büro');
    // The message changes after the cut, so it has to come over a new line. Three rounds show that
    // a line which has been restored once is restored again.
    for (const message of ['Beim Kunden', 'Auf dem Rückweg', 'Mittagspause']) {
      await control.cutSockets();
      await tell(message);
      await shows(message);
    }
  });

  it('after a while without a line', async () => {
    const { page, shows, isAlone, isConnected } = await setUp();
    // Refusing comes before cutting, or the page could be back before anybody sees the sign.
    await control.refuseSockets({ refuse: true });
    await control.cutSockets();
    await isAlone();
    await app.photograph(page, 'reconnect-offline');
    // This happens while the page has no line, so the page has to catch up on it after it has
    // connected again.
    await tell('Beim Kunden');
    await control.refuseSockets({ refuse: false });
    await isConnected();
    await shows('Beim Kunden');
  });

  it('by whoever was to be called meanwhile, and who is left in peace', async () => {
    const { page, shows, isAlone, isConnected } = await setUp();
    await control.refuseSockets({ refuse: true });
    await control.cutSockets();
    await isAlone();
    // The phone may not have been ready before the line broke.
    app.expectErrors(/call.* failed with (ConnectionError|Error: Cyclic bool check)/i);
    await callFromList(page, 'Lena Hartmann');
    await page.getByText('Der Anruf bei 120 kam nicht zustande').first().waitFor();
    await control.refuseSockets({ refuse: false });
    await isConnected();
    // What had waited would have come before.
    await tell('Beim Kunden');
    await shows('Beim Kunden');
    expect(await page.getByText('Anna Berg ruft an').count()).toBe(0);
  });

  it('in a new session, when the server has ended the old one', async () => {
    const { shows } = await setUp();
    await control.endSessions();
    // Nobody logs in again here: the page has to get its new session by itself.
    await tell('Beim Kunden');
    await shows('Beim Kunden');
  });

  it('after the server was restarted', async () => {
    const { page, shows, isAlone, isConnected } = await setUp();
    // The pages come from the same server, which may go away while the window still loads something ahead.
    app.expectErrors(/NG0750|Failed to load resource/);
    await mainWindow(page).waitFor();
    await page.waitForLoadState('networkidle');
    await app.server.stop();
    await isAlone();
    await app.server.start();
    await isConnected();
    await tell('Beim Kunden');
    await shows('Beim Kunden');
    await app.photograph(page, 'reconnect-restarted');
  });
});
