import { beforeEach, describe, expect, test, vi } from 'vitest';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import type { StorageProperty, StorageService, StorageUpdate } from '#foundation/contract/storage';
import { FakeServer } from '../client/testing';
import type { ApiClientService, ApiConnectionStatus, LoginStatus } from '../contract/api-client';
import type { ConnectionSettings, Credentials, LoginResult } from '../contract/connection';
import type { LogoutRecord, ThirdPartyLoginResult, ThirdPartyLoginService } from '../contract/login';
import type { Message } from '../contract/messages';
import { ThirdPartyLoginFinishedContent, ThirdPartyLoginResponseContent } from '../messages/login-flow';
import { defaultConnectionSettings } from '../transport/settings';
import { LoginServiceImpl } from './login-service';

const offline: ApiConnectionStatus = { online: false, suspended: false, mfaRequired: false, loggedIn: false };
const anna: ApiConnectionStatus = {
  ...offline,
  online: true,
  loggedIn: true,
  uuid: 'session-1',
  userName: 'anna',
  userId: 11,
};

/** Speaks for the server: notes what reaches it, and says what the test wants it to say. */
class FakeApi {
  readonly onLoginRequired = new EventDispatcher<string | undefined>();
  readonly onLogoutDone = new EventDispatcher();
  readonly onLoginChanged = new DataEventDispatcher<LoginStatus>('Unknown');
  readonly onConnectionStatus = new DataEventDispatcher<ApiConnectionStatus>(offline);
  baseUrl: string | undefined;

  readonly connections: Partial<ConnectionSettings>[] = [];
  readonly logins: Credentials[] = [];
  readonly logout = vi.fn();
  readonly disconnect = vi.fn(() => Promise.resolve());
  readonly forceRecheck = vi.fn(() => Promise.resolve(true));
  answer: LoginResult = { success: true };

  connect(settings: ConnectionSettings): void {
    this.baseUrl = `${settings.baseUrl}v2/api/`;
    this.connections.push(settings);
  }

  login(credentials: Credentials): Promise<LoginResult> {
    this.logins.push(credentials);
    return Promise.resolve(this.answer);
  }

  askForLogin(userName?: string): void {
    this.onLoginChanged.trigger('NotLoggedIn');
    this.onLoginRequired.trigger(userName);
  }

  logIn(status = anna): void {
    this.onConnectionStatus.trigger(status);
    this.onLoginChanged.trigger('Authenticated');
  }
}

class FakeStorage implements StorageService {
  readonly values = new Map<string, string>();
  private update: StorageUpdate | undefined;

  addStorageProperty(): void {}
  registerUpdate(_: string, onUpdate: StorageUpdate) {
    this.update = onUpdate;
    onUpdate(baseUrlProperty, this.getValue('baseUrl'));
    return () => {};
  }
  getValue = (name: string) => this.values.get(name) ?? '';
  setProperty(name: string, value: string): void {
    this.values.set(name, value);
  }
  load(value: string): void {
    this.setProperty('baseUrl', value);
    this.update?.(baseUrlProperty, value);
  }
}

const baseUrlProperty: StorageProperty = { name: 'baseUrl', storageType: 'Local' };
const here = 'http://localhost:8190/';
const elsewhere = 'https://phone.example.com/';

let api: FakeApi;
/** For logins that need a connection of their own. */
let server: FakeServer;
let storage: FakeStorage;

beforeEach(() => {
  api = new FakeApi();
  server = new FakeServer();
  storage = new FakeStorage();
});

function start(
  options: { address?: string; thirdParty?: ThirdPartyLoginService; knownServers?: Set<string> } = {},
): LoginServiceImpl {
  return new LoginServiceImpl(api as unknown as ApiClientService, {
    settings: { ...defaultConnectionSettings, clientInfo: 'test' },
    storage,
    baseUrlProperty,
    defaultBaseUrl: options.address ?? here,
    thirdParty: options.thirdParty,
    knownServers: options.knownServers,
    ownConnection: server,
    appUrlScheme: 'phone-app',
  });
}

test('tells a server that a link has named nothing before the user agrees, once', () => {
  const knownServers = new Set<string>();
  const service = start({ knownServers });
  storage.load(elsewhere);
  service.connect();
  expect([service.unknownServer.value, service.baseUrl, api.connections]).toEqual([elsewhere, undefined, []]);
  service.acceptServer();
  expect([service.unknownServer.value, service.baseUrl]).toEqual([undefined, elsewhere]);

  start({ knownServers }).connect();
  start({ knownServers: new Set() }).connect();
  expect(api.connections.map(({ baseUrl }) => baseUrl)).toEqual([elsewhere, elsewhere]);
});

/** Connected to a server that asks for a login. */
function startAtLogin(): LoginServiceImpl {
  const service = start();
  service.connect();
  api.askForLogin();
  return service;
}

test('logs in at once where the server already asks for it, and keeps the address', async () => {
  const service = startAtLogin();
  expect(service.onLoggedInChanged.value).toBe('NotLoggedIn');

  expect(await service.login('anna', 'secret', true)).toEqual({ success: true });
  api.logIn();

  expect(api.logins).toEqual([{ username: 'anna', password: 'secret', rememberMe: true }]);
  expect(api.connections).toHaveLength(1);
  expect(service.loggedIn).toBe(true);
  expect(service.user.value).toMatchObject({ userName: 'anna', userId: 11 });
  expect(storage.values.get('baseUrl')).toBe(here);
  expect(await service.login('bert', 'secret', true)).toEqual({ success: false, error: 'ALREADY_LOGGED_IN' });
});

test('sends the password to a new server only when that one asks for it', async () => {
  const service = startAtLogin();
  const login = service.login('anna', 'secret', false, ' Phone.example.com ');
  expect(api.connections.at(-1)).toMatchObject({ baseUrl: elsewhere, allowAnonymous: false });
  expect(api.logins).toEqual([]);

  api.askForLogin();
  expect(await login).toEqual({ success: true });
  expect(api.logins).toHaveLength(1);
});

test('never logs in at the former server when the new address is refused, however often it is tried', async () => {
  const service = startAtLogin();
  for (let attempt = 0; attempt < 3; attempt++) {
    const outcome = await service.login('anna', 'secret', false, 'phone');
    expect(outcome).toEqual({ success: false, error: 'INVALID_BASE_URL' });
  }
  expect(api.logins).toEqual([]);
  expect(service.baseUrl).toBe(here);
});

test('the address that was named last counts, not the server that happens to ask', async () => {
  const service = startAtLogin();
  storage.load('phone.example.com');
  const login = service.login('anna', 'secret', false);
  expect(api.logins).toEqual([]);
  // Another window leads the shared connection to a third server, which asks as well.
  api.baseUrl = 'https://third.example.com/v2/api/';
  api.askForLogin();
  expect(await login).toEqual({ success: false, error: 'SERVER_ERROR' });
  expect(api.logins).toEqual([]);
});

test.each([undefined, elsewhere])(
  'somebody else can log in instead of giving the second factor (server: %s)',
  async (address) => {
    const service = startAtLogin();
    await service.login('anna', 'secret', false);
    api.onLoginChanged.trigger('MfaRequired');

    const login = service.login('bert', 'secret', false, address);
    if (address) api.askForLogin();
    expect(await login).toEqual({ success: true });
    expect(api.logins.map(({ username }) => username)).toEqual(['anna', 'bert']);
  },
);

test.each<[string, () => void, object]>([
  ['the server knows the user already', () => api.logIn(), { success: true, mfaRequired: false }],
  [
    'a second factor is missing',
    () => api.onLoginChanged.trigger('MfaRequired'),
    { success: true, mfaRequired: true },
  ],
  [
    'the server cannot be reached',
    () => api.onConnectionStatus.trigger({ ...offline, errorMessage: 'refused' }),
    { success: false, error: 'SERVER_ERROR' },
  ],
])('a login that waits for the server ends when %s', async (_, happens, outcome) => {
  const service = startAtLogin();
  const login = service.login('anna', 'secret', false, elsewhere);
  happens();
  expect(await login).toEqual(outcome);
  expect(api.logins).toEqual([]);
});

test('no attempt waits for a server that is out of reach, whatever was tried before', async () => {
  const service = startAtLogin();
  for (const address of ['https://phne.example.com/', 'https://fone.example.com/']) {
    const login = service.login('anna', 'secret', false, address);
    api.onConnectionStatus.trigger({ ...offline, errorMessage: `No answer from ${address}` });
    expect(await login).toEqual({ success: false, error: 'SERVER_ERROR' });
  }
});

test('a second attempt replaces one that still waits', async () => {
  const service = startAtLogin();
  const first = service.login('anna', 'secret', false, elsewhere);
  const second = service.login('bert', 'secret', false, elsewhere);
  expect(await first).toEqual({ success: false, error: 'ABORTED' });
  api.askForLogin();
  expect(await second).toEqual({ success: true });
  expect(api.logins.map(({ username }) => username)).toEqual(['bert']);
});

test('counts failures until the user or the server changes', async () => {
  const service = startAtLogin();
  api.answer = { success: false, error: 'INVALID_LOGIN' };
  const attempt = async (userName: string) => (await service.login(userName, 'wrong', false)).failedLogins;
  expect([await attempt('anna'), await attempt('anna'), await attempt('bert')]).toEqual([1, 2, 1]);
});

test('a lost login logs out once, and wrong passwords after it do not', async () => {
  const service = startAtLogin();
  api.logIn();
  const records: LogoutRecord[] = [];
  service.onBeforeLogout.on((record) => records.push(record));

  api.askForLogin();
  const record = {
    userName: 'anna',
    baseUrl: here,
    removeDevice: false,
    clearLocalStorage: 'UnencryptedCache',
    lost: true,
  };
  expect(records).toEqual([expect.objectContaining(record)]);
  expect(api.logout).toHaveBeenCalledWith(false);

  api.answer = { success: false, error: 'INVALID_LOGIN' };
  await service.login('anna', 'wrong', false);
  api.askForLogin();
  expect(records).toHaveLength(1);
});

test.each([true, false])('follows the logout of another window without repeating it: %j', (heardAtOnce) => {
  const service = startAtLogin();
  api.logIn();
  const left = vi.fn();
  service.onLogout.on(left);
  if (heardAtOnce) {
    api.onConnectionStatus.trigger({ ...offline, logoutPending: true });
    expect(left).toHaveBeenCalledOnce();
  }
  api.onLogoutDone.trigger();
  api.askForLogin();
  expect(left).toHaveBeenCalledOnce();
  expect(service.user.value).toBeUndefined();
  expect(api.logout).not.toHaveBeenCalled();
});

test('a page that has slept through a logout and the next login ends what belonged to the former user', () => {
  const service = startAtLogin();
  api.logIn();
  const left: unknown[] = [];
  service.onLogout.on(({ userName }) => left.push([userName, service.user.value]));
  api.onLoginChanged.trigger('NotLoggedIn');
  const bert = { ...anna, uuid: 'session-2', userName: 'bert', userId: 12 };
  api.logIn(bert);
  api.logIn({ ...bert, lastOnlineDateTime: 5 });
  expect(left).toEqual([['anna', undefined]]);
  expect(service.user.value?.userName).toBe('bert');
  expect(api.logout).not.toHaveBeenCalled();
});

test('a logout forgets the user at once, and late reports of the old session do not bring them back', () => {
  const service = startAtLogin();
  api.logIn();
  const seen: unknown[] = [];
  service.onLogout.on(() => seen.push(service.user.value));

  service.logout(true, 'All');
  expect(api.logout).toHaveBeenCalledWith(true);
  api.onConnectionStatus.trigger({ ...anna, lastOnlineDateTime: 5 });
  expect(seen).toEqual([undefined]);
  expect(service.user.value).toBeUndefined();

  api.askForLogin();
  api.logIn({ ...anna, uuid: 'session-2' });
  expect(service.user.value?.userName).toBe('anna');
});

test('connects as soon as the address is loaded', () => {
  const service = start({ address: '' });
  service.connect();
  expect(service.onLoggedInChanged.value).toBe('NotLoggedIn');
  storage.load('phone.example.com');
  expect(api.connections).toEqual([expect.objectContaining({ baseUrl: elsewhere })]);
});

test.each<[string, object, number]>([
  ['without a login gives way to another server', { mfaRequired: true, loggedIn: false }, 1],
  ['with a login stays', {}, 0],
])('a session %s', (_, status, connections) => {
  const service = startAtLogin();
  api.onConnectionStatus.trigger({ ...anna, ...status });
  api.onLoginChanged.trigger(connections ? 'MfaRequired' : 'Authenticated');
  service.connectWithBaseUrl(here);
  expect(api.connections.splice(0)).toHaveLength(1);
  service.connectWithBaseUrl(elsewhere);
  expect(api.connections).toHaveLength(connections);
});

test('the server may insist on one user, as long as it is the same server', async () => {
  const service = startAtLogin();
  api.askForLogin('anna');
  service.connectWithBaseUrl(here);
  service.connectWithBaseUrl(elsewhere);
  expect(api.connections.slice(1).map(({ enforceUserName }) => enforceUserName)).toEqual(['anna', undefined]);
});

test('a guest needs no login, whoever comes after them does', () => {
  const service = start();
  service.loginGuest(here, 'data', 'signature');
  service.connectWithBaseUrl(here);
  expect(api.connections).toEqual([
    expect.objectContaining({ allowAnonymous: true, guestData: 'data', guestDataSig: 'signature' }),
    expect.objectContaining({ allowAnonymous: false }),
  ]);
  expect(api.connections[1]).not.toHaveProperty('guestData');
});

test.each<[string, ThirdPartyLoginResult, object, Credentials[], number]>([
  ['connects after the login at a provider', { success: true }, { success: true }, [], 1],
  ['is silent when the page was closed', { success: false }, { success: false, error: 'ABORTED' }, [], 0],
  [
    'logs in with what the provider handed out',
    { success: true, credentials: { username: 'anna', password: 'once' } },
    { success: true },
    [{ username: 'anna', password: 'once', rememberMe: true }],
    1,
  ],
])('%s', async (_, result, outcome, logins, connections) => {
  const thirdParty = { login: () => Promise.resolve(result) } as unknown as ThirdPartyLoginService;
  const service = start({ thirdParty });
  const login = service.loginWithThirdParty('phone.example.com', { displayName: 'Provider' }, true);
  await vi.waitFor(() => expect(api.connections).toHaveLength(connections));
  if (logins.length) api.askForLogin();
  expect(await login).toEqual(outcome);
  expect(api.logins).toEqual(logins);
});

describe('with another device', () => {
  async function waitForApproval() {
    const service = startAtLogin();
    const showCode = vi.fn();
    const login = service.loginWithOtherDevice('phone.example.com', true, showCode);
    server.current.report({ uuid: 'session-1' });
    await vi.waitFor(() => expect(server.current.sent).toHaveLength(1));
    const answer = (content: Message) =>
      server.current.answer('/thirdpartylogin/subscribe', content, { sub: true });
    answer(ThirdPartyLoginResponseContent.of({ loginUuid: 'waiting-1' }));
    expect(showCode).toHaveBeenCalledWith('phone-app://phone.example.com/?loginUuid=waiting-1');
    return { service, login, answer };
  }

  test('an approval brings the credentials', async () => {
    const { login, answer } = await waitForApproval();
    answer(ThirdPartyLoginFinishedContent.of({ success: true, loginName: 'anna', oneTimePassword: 'once' }));
    await vi.waitFor(() => expect(api.connections.at(-1)?.baseUrl).toBe(elsewhere));
    api.askForLogin();
    expect(await login).toEqual({ success: true });
    expect(api.logins).toEqual([{ username: 'anna', password: 'once', rememberMe: true }]);
  });

  test.each<[string, (waiting: Awaited<ReturnType<typeof waitForApproval>>) => void, string]>([
    ['declined', ({ answer }) => answer(ThirdPartyLoginFinishedContent.of({ errorKey: 'NO' })), 'NO'],
    ['given up', ({ service }) => service.abortLogin(), 'ABORTED'],
    ['out of reach', () => server.current.report({ online: false, errorMessage: 'lost' }), 'SERVER_ERROR'],
  ])('it ends when it is %s', async (_, happens, error) => {
    const waiting = await waitForApproval();
    happens(waiting);
    expect(await waiting.login).toEqual({ success: false, error });
    expect(server.current.closed).toBe(true);
    expect(api.connections).toHaveLength(1);
  });
});

test('tells when the connection fails and when it works again', () => {
  const service = startAtLogin();
  const events: string[] = [];
  service.onConnectionFailed.on(() => events.push('failed'));
  service.onConnectionReEstablished.on(() => events.push('works'));
  const failure = { ...offline, errorMessage: 'unreachable' };
  api.onConnectionStatus.trigger(failure);
  api.onConnectionStatus.trigger({ ...failure });
  api.askForLogin();
  expect(events).toEqual(['failed', 'works']);
});
