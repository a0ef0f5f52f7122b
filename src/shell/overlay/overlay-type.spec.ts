import { expect, it } from 'vitest';
import {
  delayUntilConnectionLostOverlayMsecs,
  determineOverlayType,
  type OverlayDecision,
  type WindowSituation,
} from './overlay-type';

const now = 1_000_000_000;
const long = delayUntilConnectionLostOverlayMsecs;

const online = { online: true, suspended: false, mfaRequired: false, loggedIn: true };
const offline = { ...online, online: false, loggedIn: false };
const asleep = { ...offline, suspended: true };
const broken = { ...offline, errorMessage: 'The server could not be reached' };

/** Everything is fine, apart from what a case changes. */
const fine: WindowSituation = {
  window: 'Tq',
  phoneShell: false,
  translationLoaded: true,
  embeddedWithoutRight: false,
  loggedOut: false,
  loginRequired: false,
  connectionWasOnline: true,
  status: online,
  now,
};
const first = { connectionWasOnline: false } as const;
const nothing = { status: undefined, translationLoaded: false, embeddedWithoutRight: true } as const;

type Shown = OverlayDecision['overlay'] | 'None, pending';

it.each<[string, Partial<WindowSituation>, Shown]>([
  ['works', {}, 'None'],
  ['holds the connection, whatever happens', { window: 'Api', ...nothing }, 'None'],
  ['is shown by another page without the right to it', nothing, 'NoEmbeddedRights'],
  ['has no texts yet', { translationLoaded: false, loginRequired: true }, 'Loading'],
  ['was logged out', { loggedOut: true }, 'Loading'],
  [
    'was logged out in a browser',
    { window: 'Browser', loggedOut: true, loginRequired: true },
    'LoginRequired',
  ],
  [
    'was logged out and has no login of its own',
    {
      window: 'Presence',
      loggedOut: true,
      loginRequired: true,
      status: { ...offline, lastOnlineDateTime: now - 1 },
    },
    'LoginPending',
  ],
  ['is being logged out', { window: 'Browser', status: { ...offline, logoutPending: true } }, 'Loading'],
  [
    'is being logged out without a server',
    { window: 'Browser', loginRequired: true, status: { ...broken, logoutPending: true } },
    'LogoutPending',
  ],
  [
    'asks for a login while the last logout waits for its server',
    { window: 'Login', ...first, status: { ...broken, logoutPending: true } },
    'LoginRequired',
  ],

  ['sleeps in a pocket', { phoneShell: true, status: asleep }, 'None, pending'],
  ['sleeps on a desk', { status: asleep }, 'None'],

  ['just lost its line', { status: { ...offline, lastOnlineDateTime: now - long + 1 } }, 'None, pending'],
  ['lost it a while ago', { status: { ...broken, lastOnlineDateTime: now - long } }, 'ConnectionLost'],
  [
    'was just woken',
    { status: { ...offline, lastOnlineDateTime: 1, lastSleepWakeDateTime: now - 1 } },
    'None, pending',
  ],
  ['lost it nobody knows when', { status: offline }, 'ConnectionLost'],
  ['lost even the status', { status: undefined }, 'ConnectionLost'],

  ['starts', { ...first, status: undefined }, 'Loading'],
  ['starts and is still connecting', { ...first, status: offline }, 'Loading'],
  ['starts, and nobody is logged in', { ...first, status: offline, loginRequired: true }, 'LoginPending'],
  ['starts without a server', { ...first, status: broken }, 'LoginPending'],
  [
    'asks for the login',
    { ...first, window: 'Login', status: offline, loginRequired: true },
    'LoginRequired',
  ],
  ['starts in a browser without a server', { ...first, window: 'Browser', status: broken }, 'LoginRequired'],

  ['lacks the second factor', { status: { ...online, mfaRequired: true } }, 'LoginRequired'],
  ['loses its line meanwhile', { status: { ...broken, mfaRequired: true } }, 'LoginRequired'],
  ['has logged somebody in', { window: 'Login' }, 'LoginSuccessful'],
])('a window that %s', (_, changes, expected) => {
  const { overlay, pendingDowngrade } = determineOverlayType({ ...fine, ...changes });
  expect(pendingDowngrade ? `${overlay}, pending` : overlay).toBe(expected);
});
