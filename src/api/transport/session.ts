import { IdGenerator } from '#foundation/format/ids';
import { compareVersions } from '#foundation/format/versions';
import {
  type ConnectionSettings,
  type ConnectionStatusReport,
  type TransportMethod,
  userFields,
} from '../contract/connection';
import { fieldsOf, type HttpAnswer, type Params, request, withParams } from './http';
import type { TransportPlatform } from './platform';

const destroyTimeoutMsecs = 5000;

/** This installation, as the server tells its clients apart. */
export interface ClientIdentity {
  readonly clientUuid?: string;
  /** Ends the other sessions of this installation. */
  readonly destroyOthers?: boolean;
}

/** What every request that may set the login cookie says about the client. */
export const clientParams = (settings: ConnectionSettings): Params => ({
  client: settings.clientInfo,
  hostName: settings.hostName,
  api: settings.apiVersion,
  locale: settings.locale,
  timezone: settings.timezone,
  sameSite: settings.loginCookieSameSite,
  partitioned: settings.loginCookiePartitioned,
});

/** Asks for a new session. */
export function requestSession(
  platform: TransportPlatform,
  baseUrl: string,
  settings: ConnectionSettings,
  client: ClientIdentity,
  timeoutMsecs: number,
): Promise<HttpAnswer> {
  const params: Params = {
    ...clientParams(settings),
    uuid: client.clientUuid,
    destroyOthers: client.destroyOthers || undefined,
    anonymous: settings.allowAnonymous || undefined,
    guestData: settings.guestData,
    guestDataSig: settings.guestDataSig,
    webSocketFakeDisconnectAfterMsecs: positive(settings.webSocketFakeDisconnectAfterMsecs),
    serverMaxSequenceNumber: positive(settings.serverMaxSequenceNumber),
    id: IdGenerator.createUuid(),
  };
  return request(platform, withParams(`${baseUrl}init`, params), { timeoutMsecs });
}

export async function destroySession(
  platform: TransportPlatform,
  baseUrl: string,
  uuid: string,
): Promise<boolean> {
  const address = `${baseUrl}destroy/${encodeURIComponent(uuid)}/`;
  const answer = await request(platform, address, { timeoutMsecs: destroyTimeoutMsecs, keepalive: true });
  return answer.success;
}

const positive = (value = -1) => (value > 0 ? value : undefined);

const accountFields = [
  'uuid',
  'serverApiVersion',
  'clientDeprecated',
  'features',
  'mfaRequired',
  'mfaTrustDevice',
  'mfaEmailWarning',
  'mfaAuthMethods',
  'userMfaEnabled',
  'rememberMe',
  ...userFields,
] as const satisfies (keyof ConnectionStatusReport)[];

/** What the server tells about the session and its user; the rest of the status is the connection's own. */
export type Account = Partial<Pick<ConnectionStatusReport, (typeof accountFields)[number]>>;

export const isServerTooOld = (
  { serverApiVersion }: Pick<Account, 'serverApiVersion'>,
  { minServerApiVersion }: Pick<ConnectionSettings, 'minServerApiVersion'>,
): boolean => !!serverApiVersion && compareVersions(serverApiVersion, minServerApiVersion) < 0;

export type SessionOffer =
  | { readonly kind: 'session'; readonly account: Account; readonly transports: readonly TransportMethod[] }
  | { readonly kind: 'loginRequired'; readonly account: Account; readonly userName?: string }
  /** Only an update of the server helps. */
  | { readonly kind: 'serverTooOld'; readonly account: Account; readonly message: string }
  | { readonly kind: 'failed'; readonly message: string; readonly error?: unknown };

/** Judges the server's answer to an initialisation. */
export function readSessionOffer(answer: HttpAnswer, settings: ConnectionSettings): SessionOffer {
  try {
    return judge(answer, settings);
  } catch (error) {
    return { kind: 'failed', message: 'The server’s answer makes no sense', error };
  }
}

function judge(answer: HttpAnswer, settings: ConnectionSettings): SessionOffer {
  const reply = fieldsOf(answer.reply);
  if (!answer.success) {
    const reason = reply.msg ?? reply.error ?? answer.error ?? `status ${answer.status}`;
    return { kind: 'failed', message: `The server could not be reached: ${reason}`, error: answer.error };
  }
  const account = pick(reply);
  const { uuid, userName, serverApiVersion, mfaRequired } = account;
  const { enforceUserName, minServerApiVersion } = settings;
  if (isServerTooOld(account, settings)) {
    return {
      kind: 'serverTooOld',
      account: { serverApiVersion },
      message: `The server's API version ${serverApiVersion} is lower than ${minServerApiVersion}`,
    };
  }
  if (reply.loginRequired === true && !mfaRequired) {
    return { kind: 'loginRequired', account, userName: userName ?? enforceUserName };
  }
  if (!uuid) return { kind: 'failed', message: 'The server opened no session' };
  const wrongUser = enforceUserName && userName !== enforceUserName;
  if (!mfaRequired && (userName ? wrongUser : !settings.allowAnonymous)) {
    return { kind: 'loginRequired', account, userName: enforceUserName };
  }
  return chooseTransports(reply.transports, account, settings);
}

function chooseTransports(offered: unknown, account: Account, settings: ConnectionSettings): SessionOffer {
  const { protobufMinimumServerVersion: minimum, transportMethods = ['websocketprotobuf', 'websocket'] } =
    settings;
  const binary = minimum && compareVersions(account.serverApiVersion, minimum) >= 0;
  const usable = transportMethods.filter((name) => binary || !name.endsWith('protobuf'));
  const server: readonly unknown[] = Array.isArray(offered) ? offered : [];
  const transports = usable.filter((name) => server.includes(name));
  if (transports.length) return { kind: 'session', account, transports };
  return {
    kind: 'failed',
    message:
      `Transports [${transportMethods}] not supported, server supported transports are [${server}] ` +
      `client supported transport are [${usable}]`,
  };
}

const pick = (reply: Readonly<Record<string, unknown>>): Account =>
  Object.fromEntries(
    accountFields.filter((name) => reply[name] !== undefined).map((name) => [name, reply[name]]),
  );
