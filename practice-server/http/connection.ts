/*
 * Leads a client from its login to a session and out again. logIn checks who it is and sets two
 * cookies, one for the login and one for the device. initialise finds the login by its cookie and
 * opens a client session, whose uuid the client gets back. Guests may skip the login. logOut ends
 * the login, whereas destroy ends one session and leaves the login alone.
 */
import { passwordRules } from '../company/accounts';
import type { Login } from '../company/logins';
import type { Server } from '../server';
import { json, readBody, readCookie } from './answers';

const serverApiVersion = '2.4.0';

/** What the server says when a client introduces itself: a new session, or that somebody has to log in first. */
export function initialise(server: Server, request: Request): Response {
  const query = new URL(request.url).searchParams;
  const login = findLogin(server, request.headers.get('cookie'));
  const installation = query.get('uuid') ?? undefined;
  // Ends the earlier sessions of this installation. It has to come before the new session opens,
  // which carries the same id and would otherwise be ended too.
  if (installation && query.get('destroyOthers') === 'true') {
    server.clients.end((client) => client.installation === installation);
  }

  const common = {
    serverApiVersion,
    transports: server.faults.transports,
    clientDeprecated: false,
    features,
  };
  // For an anonymous client or a guest the missing login is no obstacle. The mere presence of
  // guestData is enough, even if it is empty.
  const mayBeAnonymous = query.get('anonymous') === 'true' || query.has('guestData');
  if (!login && !mayBeAnonymous) return json({ ...common, loginRequired: true });

  // A missing number reads as 0 and an unreadable one as NaN; both become undefined, so neither
  // sets a value. Of a locale such as 'de-DE' the first two letters remain.
  const { uuid } = server.clients.open({
    login,
    invitation: query.get('guestData') ?? undefined,
    installation,
    clientInfo: query.get('client') ?? undefined,
    language: query.get('locale')?.slice(0, 2),
    maximum: Number(query.get('serverMaxSequenceNumber')) || undefined,
    cutAfter: Number(query.get('webSocketFakeDisconnectAfterMsecs')) || undefined,
  });
  // A guest gets the uuid but nothing about a user, as there is no login to describe.
  return json({ ...common, uuid, loginRequired: false, ...(login && describe(server, login)) });
}

/** Names of what this server has switched on. */
const features: readonly string[] = [
  'AddParticipantToConference',
  'AddressBookActionClientService',
  'AutoconfigDeviceApp',
  'CallHistoryCallsWithPersonIds',
  'CallHistoryResolvedContactIds',
  'CallWhenOnline',
  'ChangeLogApp',
  'ClearBuddies',
  'DeviceApp',
  'EmbeddedApp',
  'redesign2025',
  'redesignIcons',
  'nativeApi',
  'masterDataExtended',
  'localContactList',
  'NamedTimelineFilter',
  'tasksAssociatedApp',
  'FaxTimelineEntryService',
  'chatVotes',
  'chatTodoItems',
  'convertLargeMessageToFile',
  'LiveCallStatsApp',
  'RoomConference',
  'RouteApp',
  'UserAppKeyApp',
  'UserAuthenticatedDeviceApp',
  'VcardScannerClientService',
];

/**
 * What a client learns of its login. While the second factor is missing, the fields of the user
 * are left out, so the client knows which methods it can use but not yet a name.
 */
function describe({ logins }: Server, login: Login) {
  const { account, original, remember: rememberMe, secondFactorMissing: mfaRequired } = login;
  // Where somebody acts for another user, the second factors are those of the person who really
  // logged in, not of the account acted for.
  const { secondFactors } = original ?? account;
  return {
    mfaRequired,
    mfaTrustDevice: logins.isTrusted(login),
    mfaAuthMethods: secondFactors,
    userMfaEnabled: secondFactors.length > 0,
    rememberMe,
    ...(!mfaRequired && { ...account.user, originalUserName: original?.user.userName }),
  };
}

export async function logIn(server: Server, request: Request): Promise<Response> {
  const field = await readBody(request);
  const query = new URL(request.url).searchParams;
  // A refusal set among the faults takes the place of the login: the credentials are not looked at
  // and no login comes about.
  const result =
    server.faults.refuseLogin ??
    server.logins.login({
      user: field('user'),
      password: field('password'),
      originalUser: field('originalUser'),
      resetId: field('resetId'),
      resetOtherDevices: field('resetOtherDevices') === 'true',
      remember: field('rememberme') === 'true',
      client: query.get('client') ?? undefined,
      device: readCookie(request.headers.get('cookie'), deviceCookie(server)),
    });
  // The login gives back either a Login or the name of an error as a string. An error still goes
  // out with status 200, so a client has to look at success. The password rules come along just
  // where they were broken.
  if (typeof result === 'string') {
    return json({ success: false, error: result, ...(result === 'PASSWORD_RULES' && { passwordRules }) });
  }
  const answer = json({
    success: true,
    mfaRequired: result.secondFactorMissing,
    mfaTrustDevice: server.logins.isTrusted(result),
    remememberMe: result.remember,
  });
  // The cookies are set even while the second factor is missing. Without them initialise could not
  // find this login and would ask for a new one, rather than for the factor.
  setLoginCookies(server, answer, result, query);
  return answer;
}

const year = 365 * 24 * 3600;

export function setLoginCookies(
  server: Server,
  answer: Response,
  login: Login,
  wishes: URLSearchParams,
): void {
  // Takes strict or none from the request in any case of letters, and Lax for everything else. The
  // pattern covers the whole value, so no further attributes can slip into the header. The
  // spelling of the request stays, hence the lower case below.
  const sameSite = /^(strict|none)$/i.exec(wishes.get('sameSite') ?? '')?.[0] ?? 'Lax';
  const partitioned = wishes.get('partitioned') === 'true';
  // Browsers take both kinds only from secure pages, which localhost counts as.
  const secure = partitioned || sameSite.toLowerCase() === 'none' ? '; Secure' : '';
  const attributes = `; Path=/; HttpOnly; SameSite=${sameSite}${secure}${partitioned ? '; Partitioned' : ''}`;
  const lasting = `; Max-Age=${year}`;
  // Appended and not set, because the second Set-Cookie would replace the first. Without a Max-Age
  // the browser drops the login cookie at the end of its own session.
  answer.headers.append(
    'Set-Cookie',
    `${loginCookie(server)}=${login.key}${attributes}${login.remember ? lasting : ''}`,
  );
  // Lasts a year whether or not the login is remembered, since it is what the next login
  // recognises the device by.
  answer.headers.append('Set-Cookie', `${deviceCookie(server)}=${login.device}${attributes}${lasting}`);
}

// Cookies know no ports, and several servers may run side by side on one machine.
const loginCookie = ({ port }: Server) => `login-${port}`;
const deviceCookie = ({ port }: Server) => `device-${port}`;

export function findLogin(server: Server, cookies: string | null | undefined): Login | undefined {
  return server.logins.find(readCookie(cookies, loginCookie(server)));
}

export function logOut(server: Server, request: Request): Response {
  const login = findLogin(server, request.headers.get('cookie'));
  const removeDevice = new URL(request.url).searchParams.get('removeDevice') === 'true';
  // Whoever has no login gets the same successful answer. The device cookie stays in the browser
  // in either case; removeDevice tells the logins whether to forget the device.
  if (login) server.logins.logout(login, removeDevice);
  const answer = json({ success: true });
  // Name and path must match those the cookie was set with, or the browser would keep the old one.
  answer.headers.append('Set-Cookie', `${loginCookie(server)}=; Path=/; Max-Age=0`);
  return answer;
}

export function destroy(server: Server, uuid: string): Response {
  // A uuid without a session is passed over, so a client may ask for this twice and gets the same
  // answer.
  server.clients.find(uuid)?.session.end();
  return json({ success: true });
}
