import { describe, expect, it } from 'vitest';
import { fetchAuthProviders } from './auth-providers';
import { performLogin } from './legacy/page-login';
import { postLogin } from './login';
import { defaultConnectionSettings } from './settings';
import { TestServer } from './testing';

/** A server that gives one answer and keeps what it was asked. */
function setUp(reply: string, status = 200) {
  const asked: [string, string][] = [];
  const { platform } = new TestServer();
  const answering: typeof platform = {
    ...platform,
    fetch: async (url, options) => {
      asked.push([String(url), String(options?.body ?? '')]);
      return new Response(reply, { status });
    },
  };
  return { asked, platform: answering };
}

describe('a login', () => {
  const login = (
    platform: ReturnType<typeof setUp>['platform'],
    credentials: Parameters<typeof postLogin>[3],
  ) =>
    postLogin(
      platform,
      'http://server.test/v2/api/',
      { ...defaultConnectionSettings, locale: 'de' },
      credentials,
    );

  it.each([
    [
      { username: 'anna', password: 'a&b', rememberMe: true },
      'user=anna&password=a%26b&rememberme=true&api=0.0.0',
    ],
    [
      { username: 'bert', originalUsername: 'anna', password: 'x', rememberMe: false },
      'user=bert&originalUser=anna&password=x&rememberme=false&api=0.0.0',
    ],
    [
      { passwordResetId: 'r1', password: 'new', resetOtherDevices: true },
      'password=new&resetId=r1&resetOtherDevices=true&api=0.0.0',
    ],
  ])('%j', async (credentials, body) => {
    const { asked, platform } = setUp('{"success":true}');
    expect(await login(platform, credentials)).toMatchObject({
      result: { success: true, mfaRequired: false },
    });
    expect(asked).toEqual([
      ['http://server.test/v2/api/auth?client=Package+version&api=0.0.0&locale=de', body],
    ]);
  });

  it.each([
    ['{"success":false,"error":"BLOCKED"}', 200, 'BLOCKED'],
    ['{"success":true,"error":"DOWN"}', 500, 'DOWN'],
    ['{}', 200, 'SERVER_ERROR'],
    ['<html>', 200, 'SERVER_ERROR'],
  ])('answered with %s (%i) fails with %s', async (reply, status, error) => {
    const { platform } = setUp(reply, status);
    expect(await login(platform, { username: 'anna', password: 'x' })).toMatchObject({
      result: { success: false, error },
    });
  });
});

describe('a login at the page’s own server', () => {
  it.each([
    [{}, 'no user or password'],
    [{ user: 'anna', password: 'x' }, 'no client information'],
  ])('needs more than %j', async (options, error) => {
    const { asked, platform } = setUp('{"success":true}');
    expect(await performLogin(options, platform)).toEqual({ success: false, error });
    expect(asked).toEqual([]);
  });

  it('needs no connection', async () => {
    const { asked, platform } = setUp('{"success":true,"mfaRequired":true}');
    const options = { user: 'anna', password: 'x', clientInfo: 'Page' };
    expect(await performLogin(options, platform)).toEqual({ success: true, mfaRequired: true });
    expect(asked).toEqual([['/v2/api/auth?client=Page', 'user=anna&password=x&rememberme=false']]);
  });
});

describe('outside providers', () => {
  const providers = [{ displayName: 'Example ID' }];

  it.each([
    [providers, 200, { success: true, providers }],
    [
      { providers, uuid: 'u', host: 'h', sls: true },
      200,
      { success: true, providers, uuid: 'u', host: 'h', supportsSmartphoneLogin: true },
    ],
    [{ error: 'NONE' }, 404, { success: false, providers: [], error: 'NONE' }],
    ['', 500, { success: false, providers: [], error: 'SERVER_ERROR' }],
  ])('%j (%i)', async (reply, status, expected) => {
    const { asked, platform } = setUp(JSON.stringify(reply), status);
    expect(await fetchAuthProviders({ uuid: 'a b' }, platform)).toEqual(expected);
    expect(asked).toEqual([['/v2/auth/providers?rel=true&v=2&uuid=a%20b', '']]);
  });
});
