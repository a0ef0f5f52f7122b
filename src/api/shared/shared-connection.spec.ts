import { afterEach, expect, test, vi } from 'vitest';
import { createIpcServer } from '#foundation/contract/messaging';
import { TestHost, type TestWindow } from '#foundation/messaging/testing';
import { ApiClientServiceImpl } from '../client/api-client-service';
import { FakeServer } from '../client/testing';
import { isText } from '../contract/api-client';
import { QueryBuilder } from '../contract/envelope';
import { defaultConnectionSettings } from '../transport/settings';
import { ApiConnectionHostService } from './connection-host';
import { sharedConnectionDescription } from './shared-connection';
import { SharedConnectionFactory } from './shared-connection-factory';

const settings = { ...defaultConnectionSettings, allowAnonymous: false, baseUrl: 'http://localhost:8190/' };

let host: TestHost;
afterEach(() => host.close());

function setUp() {
  host = new TestHost();
  const server = new FakeServer();
  const apiWindow = host.open('Api');
  /** What the Api window does whenever its page starts. */
  const startApi = () => {
    const shared = new ApiConnectionHostService(apiWindow.id, server);
    const api = new ApiClientServiceImpl(shared, settings);
    shared.onConnectWithBaseUrl.on((baseUrl) => api.connect({ ...settings, baseUrl }));
    createIpcServer(apiWindow.ipc, shared, sharedConnectionDescription);
    return api;
  };
  return { server, apiWindow, startApi, api: startApi() };
}

function openClient(window: TestWindow = host.open('Tq')) {
  const client = new ApiClientServiceImpl(new SharedConnectionFactory(window.ipc), settings);
  client.connect();
  return client;
}

const ask = (client: ApiClientServiceImpl, path: string) =>
  client.simplePromiseSingleResponse(isText, QueryBuilder.query(path));

const sent = (server: FakeServer, path: string) =>
  vi.waitFor(() => expect(server.current.idOf(path)).toBeDefined());

async function logIn(server: FakeServer, ...clients: ApiClientServiceImpl[]) {
  await vi.waitFor(() => expect(server.connections).not.toHaveLength(0));
  server.current.logIn();
  await Promise.all(clients.map((client) => client.onConnectionReady.awaitValue(true)));
}

test('all windows share one connection, and each gets the answers to its own questions', async () => {
  const { server, api } = setUp();
  const clients = [openClient(), openClient(), api];
  await logIn(server, ...clients);
  const answers = clients.map((client, index) => ask(client, `/${index}`));
  for (const index of [2, 0, 1]) {
    await sent(server, `/${index}`);
    server.current.answer(`/${index}`, `answer ${index}`);
  }
  expect(await Promise.all(answers)).toEqual(['answer 0', 'answer 1', 'answer 2']);
  expect(server.connections).toHaveLength(1);
});

test('a window that comes later learns how things stand', async () => {
  const { server } = setUp();
  const first = openClient();
  await vi.waitFor(() => expect(server.connections).toHaveLength(1));
  server.current.askForLogin('anna');
  const late = openClient();
  expect(await late.onLoginRequired.awaitNextEvent()).toBe('anna');
  expect(late.baseUrl).toBe(settings.baseUrl);

  await logIn(server, first, late);
  const loginRequired = vi.fn();
  const latest = openClient();
  latest.onLoginRequired.on(loginRequired);
  await latest.onConnectionReady.awaitValue(true);
  expect(loginRequired).not.toHaveBeenCalled();
  expect(server.connections).toHaveLength(1);
});

test('what a closed page subscribed ends at the server and reaches no later page', async () => {
  const { server } = setUp();
  const window = host.open('Tq');
  const client = openClient(window);
  await logIn(server, client);
  for (const path of ['/accepted', '/open']) {
    client.simpleObserve(isText, QueryBuilder.subscribe(path)).subscribe();
    await sent(server, path);
  }
  const [accepted, open] = ['/accepted', '/open'].map((path) => server.current.idOf(path));
  server.current.answer('/accepted', 'first', { sub: true });

  window.reload();
  await vi.waitFor(() => expect(server.current.sent).toContainEqual({ id: accepted, cancel: 1 }));
  const next = openClient(window);
  const heard = vi.fn();
  next.onQueryContentFromServer.on(heard);
  await next.onConnectionReady.awaitValue(true);
  server.current.push({ id: accepted, st: 'S', sub: true, l: true, c: 'late' });
  server.current.push({ id: open, st: 'S', sub: true, l: true, c: 'too late' });
  await vi.waitFor(() => expect(server.current.sent).toContainEqual({ id: open, cancel: 1 }));

  const answer = ask(next, '/new');
  await sent(server, '/new');
  server.current.answer('/new', 'answer');
  await answer;
  expect(heard).toHaveBeenCalledOnce();
});

test('a message that belongs to nobody costs no other', async () => {
  const { server } = setUp();
  const client = openClient();
  await logIn(server, client);
  const answer = ask(client, '/a');
  await sent(server, '/a');
  server.current.push({ st: 'S', c: 'without id' });
  server.current.push({ id: '99_12', st: 'S', sub: false, c: 'for nobody' });
  server.current.answer('/a', 'mine');
  expect(await answer).toBe('mine');
});

test('what a window wrote for one session is not sent in the next one', async () => {
  const { server } = setUp();
  const client = openClient();
  await logIn(server, client);
  const nextSession = client.onNewConnectionReady.awaitNextEvent();
  const answer = ask(client, '/pay');
  server.current.logIn('session-2');
  await expect(answer).rejects.toMatchObject({ type: expect.stringMatching(/Disconnect|ConnectionError/) });
  await nextSession;
  expect(server.current.sent).toEqual([]);
});

test('a closed connection is opened again as soon as a window needs it', async () => {
  const { server, api } = setUp();
  const client = openClient();
  await logIn(server, client);
  server.current.report({ online: false, errorMessage: 'The server could not be reached' });
  await api.disconnect();

  client.connect();
  await vi.waitFor(() => expect(server.connections).toHaveLength(2));
  await logIn(server, client);
});

test('whoever corrects the address hears nothing more of the server that did not answer', async () => {
  const { server } = setUp();
  const client = openClient();
  await vi.waitFor(() => expect(server.connections).toHaveLength(1));
  const [wrong] = server.connections;
  const report = () => wrong!.report({ online: false, errorMessage: 'The server could not be reached' });
  report();
  await client.onConnectionStatus.awaitChecked(({ errorMessage }) => !!errorMessage);
  wrong!.close = async () => {
    report();
    return true;
  };

  const heard: (string | undefined)[] = [];
  client.connect({ ...settings, baseUrl: 'http://right.example/' });
  client.onConnectionStatus.on(({ errorMessage }) => heard.push(errorMessage));
  await vi.waitFor(() => expect(server.connections).toHaveLength(2));
  await logIn(server, client);
  expect(heard.filter(Boolean)).toEqual([]);
});

test('without the Api window all others are offline, until it is back', async () => {
  const { server, apiWindow, startApi } = setUp();
  const client = openClient();
  await logIn(server, client);
  const open = ask(client, '/never').catch((error: unknown) => error);
  await sent(server, '/never');
  apiWindow.crash();
  await client.onConnectionStatus.awaitChecked(({ online }) => !online);
  expect(await client.login({ username: 'anna', password: 'secret' })).toMatchObject({ success: false });

  apiWindow.reload();
  startApi();
  await vi.waitFor(() => expect(server.connections).toHaveLength(2));
  server.current.logIn('session-2');
  expect(await open).toMatchObject({ type: 'Disconnect' });
  await client.onConnectionReady.awaitValue(true);
});
