/*
 * Plays logins with a missing second factor against a real Server object: once with a code, once
 * with the approval of another device. Both tests send requests through the helpers of logIn and
 * look at the contents that come back and at the state of login and session.
 */
import { expect, it } from 'vitest';
import { sampleCode } from '../company/accounts';
import { Server } from '../server';
import { logIn } from './testing';

const code = (solution: string) => ({ t: 'MfaAuthenticationQueryContent', solution, trustDevice: true });

// The wrong code comes first and is answered with a content, not an error, and the same session
// can try again.
it('ends the session when the second factor is right, once the client has heard it', async () => {
  const server = new Server({ port: 0 });
  const { login, session, ask, acknowledge } = logIn(server, 'clara');
  expect(await ask('/mfa/auth', code('1'))).toMatchObject([
    { t: 'MfaAuthenticationInvalidCodeResponseContent' },
  ]);
  expect(await ask('/mfa/auth', code(sampleCode), true)).toMatchObject([
    { t: 'MfaAuthenticationSetTrustedDeviceContent', trustedDevice: true },
    { t: 'MfaAuthenticationResponseContentComplete' },
  ]);
  // The login is already complete here, but the session must outlive the answer until the client
  // acknowledges it.
  expect([login.secondFactorMissing, session.ended]).toEqual([false, false]);
  acknowledge();
  expect(session.ended).toBe(true);
});

it('lets one device approve another, but none approve itself', async () => {
  const server = new Server({ port: 0 });
  const desktop = logIn(server, 'clara', { vouchedFor: true });
  const subscription = { t: 'MfaNotificationSubscribeQueryContent' };
  expect(await desktop.ask('/mfa/notification/subscribe', subscription, true)).toMatchObject([
    { fullList: true, mfaEnabled: true, newNotifications: [] },
  ]);

  // This second login is news for the desktop's subscription, which is why heard() has something
  // without another request.
  const laptop = logIn(server, 'clara', { client: 'Laptop' });
  const [{ newNotifications }] = desktop.heard() as [
    { newNotifications: [{ uuid: string; userAgent: string }] },
  ];
  expect(newNotifications).toMatchObject([{ userAgent: 'Laptop' }]);
  const approval = { t: 'MfaNotificationResolveQueryContent', uuid: newNotifications[0].uuid, accept: true };

  // The laptop knows the right uuid and is still refused, as its own login lacks the second
  // factor.
  expect(await laptop.ask('/mfa/notification/resolve', approval)).toEqual(['NOT_LOGGED_IN']);
  expect(await desktop.ask('/mfa/notification/resolve', approval)).toMatchObject([
    { resolvedNotifications: [{ state: 'Accepted' }] },
    { succcess: true },
  ]);
  expect(laptop.login.secondFactorMissing).toBe(false);
});
