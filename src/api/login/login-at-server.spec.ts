import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import type { StorageService } from '#foundation/contract/storage';
import { sampleCode, samplePassword } from '#practice-server/company/accounts';
import { type Commands, createCommands } from '#practice-server/control/commands';
import { Server } from '#practice-server/server';
import { ApiClientServiceImpl } from '../client/api-client-service';
import { DeviceRowClientService } from '../clients/entities';
import { ThirdPartyLoginClientService } from '../clients/third-party-login';
import { isA } from '../contract/api-client';
import { QueryBuilder } from '../contract/envelope';
import { DaoQueryRequest, type DaoQueryResponse } from '../messages/data-access';
import {
  MfaAuthenticationInvalidCodeResponseContent,
  MfaAuthenticationQueryContent,
  MfaAuthenticationResponseContentComplete,
  ThirdPartyLoginAuthenticateDeviceQueryContent,
} from '../messages/login-flow';
import { ApiConnectionFactoryImpl } from '../transport/connection-factory';
import { systemPlatform, type TransportPlatform } from '../transport/platform';
import { defaultConnectionSettings } from '../transport/settings';
import { LoginServiceImpl } from './login-service';

let server: Server;
let control: Commands;
const windows: LoginServiceImpl[] = [];

beforeEach(async () => {
  server = await new Server({ port: 0 }).start();
  control = createCommands(server);
});

afterEach(async () => {
  for (const window of windows.splice(0)) window.destroy();
  await server.stop();
});

/** The part of a browser that a connection uses, with cookies of its own. */
function browser(): TransportPlatform {
  const jar = new Map<string, string>();
  const cookie = () => [...jar].map((pair) => pair.join('=')).join('; ');
  return {
    ...systemPlatform,
    fetch: async (input, init) => {
      const answer = await fetch(input, { ...init, headers: { ...init?.headers, cookie: cookie() } });
      for (const [name = '', value = ''] of answer.headers.getSetCookie().map((text) => text.split(/[=;]/))) {
        if (value) jar.set(name, value);
        else jar.delete(name);
      }
      return answer;
    },
    openSocket(url, protocol, handlers) {
      const socket = new WebSocket(url, protocol, { headers: { cookie: cookie() } });
      socket.on('open', () => handlers.opened());
      socket.on('message', (data) => handlers.received(String(data)));
      socket.on('close', (code, reason) => handlers.closed(code, String(reason)));
      socket.on('error', () => {});
      return socket;
    },
  };
}

const noStorage = {
  addStorageProperty() {},
  registerUpdate: () => () => {},
  setProperty() {},
} as unknown as StorageService;

function openWindow() {
  const settings = { ...defaultConnectionSettings, transportMethods: ['websocket'] as const };
  const connections = new ApiConnectionFactoryImpl(undefined, false, browser());
  const api = new ApiClientServiceImpl(connections, settings);
  const login = new LoginServiceImpl(api, {
    settings,
    storage: noStorage,
    baseUrlProperty: { name: 'baseUrl', storageType: 'Local' },
    defaultBaseUrl: server.url,
    ownConnection: connections,
  });
  windows.push(login);
  login.connect();
  return { api, login, status: api.onLoginChanged };
}

test('a wrong password, the right one, live data, a session that ends, and a logout', async () => {
  const { api, login, status } = openWindow();
  await status.awaitValue('NotLoggedIn');
  expect(await login.login('anna', 'wrong', false)).toMatchObject({
    error: 'INVALID_LOGIN',
    failedLogins: 1,
  });

  const lists: DaoQueryResponse[] = [];
  const devices = new DeviceRowClientService(api);
  api
    .permanentSubscription(() => devices.observeQuery(new DaoQueryRequest()))
    .subscribe((list) => lists.push(list));

  expect(await login.login('anna', samplePassword, false)).toMatchObject({ success: true });
  await vi.waitFor(() => expect(lists).toHaveLength(1), { timeout: 10_000 });
  expect(lists[0]!.full?.length).toBeGreaterThan(0);
  expect(login.user.value).toMatchObject({ userName: 'anna', userDisplayName: 'Anna Berg' });

  control.endSessions({});
  await vi.waitFor(() => expect(lists).toHaveLength(2), { timeout: 10_000 });
  expect(login.loggedIn).toBe(true);

  login.logout(false, 'All');
  await status.awaitValue('NotLoggedIn');
  expect(login.user.value).toBeUndefined();
}, 20_000);

test('a second factor, refused once', async () => {
  const { api, login, status } = openWindow();
  expect(await login.login('clara', samplePassword, false)).toMatchObject({
    success: true,
    mfaRequired: true,
  });
  await status.awaitValue('MfaRequired');
  const send = (solution: string) =>
    api.simplePromiseSingleResponse(
      isA(MfaAuthenticationResponseContentComplete, MfaAuthenticationInvalidCodeResponseContent),
      QueryBuilder.query('/mfa/auth', MfaAuthenticationQueryContent.of({ solution })),
    );
  expect(await send('000000')).toBeInstanceOf(MfaAuthenticationInvalidCodeResponseContent);
  expect(await send(sampleCode)).toBeInstanceOf(MfaAuthenticationResponseContentComplete);
  await status.awaitValue('Authenticated');
}, 20_000);

test('somebody else logs in instead of giving the second factor', async () => {
  const { login, status } = openWindow();
  await login.login('clara', samplePassword, false);
  await status.awaitValue('MfaRequired');
  expect(await login.login('anna', samplePassword, false)).toMatchObject({ success: true });
  await status.awaitValue('Authenticated');
  expect(login.user.value?.userName).toBe('anna');
}, 20_000);

test('another device lets this one in', async () => {
  const phone = openWindow();
  await phone.login.login('anna', samplePassword, false);
  await phone.status.awaitValue('Authenticated');

  const { login, status } = openWindow();
  const result = await login.loginWithOtherDevice(server.url, false, (code) => {
    const loginUuid = new URL(code).searchParams.get('loginUuid')!;
    const approval = ThirdPartyLoginAuthenticateDeviceQueryContent.of({ loginUuid });
    void new ThirdPartyLoginClientService(phone.api).authenticateDevice(approval);
  });
  expect(result).toMatchObject({ success: true });
  await status.awaitValue('Authenticated');
  expect(login.user.value?.userName).toBe('anna');
}, 20_000);
