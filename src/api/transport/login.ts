import type { ConnectionSettings, Credentials, LoginResult, PasswordRules } from '../contract/connection';
import { fieldsOf, type HttpAnswer, request, withParams } from './http';
import type { TransportPlatform } from './platform';
import { clientParams } from './session';

const loginTimeoutMsecs = 60_000;
const logoutTimeoutMsecs = 15_000;

/** Without a user to log in, a reset names the user. */
const isComplete = ({ password, username, passwordResetId }: Credentials) =>
  Boolean(password.trim() && (username?.trim() || passwordResetId));

/** What the server says to an attempt; the connection keeps a part of it for itself. */
export interface LoginReply {
  readonly result: LoginResult;
  readonly mfaTrustDevice?: boolean;
  /** Whether it was the server that refused. */
  readonly answered: boolean;
}

/** The password travels in the body only; a success leaves the login in a cookie. */
export async function postLogin(
  platform: TransportPlatform,
  baseUrl: string,
  settings: ConnectionSettings,
  credentials: Credentials,
): Promise<LoginReply> {
  if (!isComplete(credentials)) {
    return { result: { success: false, error: 'MISSING_OPTIONS' }, answered: false };
  }
  const answer = await request(platform, withParams(`${baseUrl}auth`, clientParams(settings)), {
    method: 'POST',
    form: {
      user: credentials.username,
      originalUser: credentials.originalUsername,
      password: credentials.password,
      resetId: credentials.passwordResetId,
      resetOtherDevices: credentials.resetOtherDevices,
      rememberme: credentials.rememberMe,
      api: settings.apiVersion,
    },
    timeoutMsecs: loginTimeoutMsecs,
  });
  return readLoginReply(answer);
}

/** Ends all sessions of this login; with `removeDevice` the server also forgets that it trusts this device. */
export const postLogout = (
  platform: TransportPlatform,
  baseUrl: string,
  params: { readonly removeDevice: boolean },
  obsolete?: AbortSignal,
): Promise<HttpAnswer> =>
  request(platform, withParams(`${baseUrl}logout`, params), {
    method: 'POST',
    timeoutMsecs: logoutTimeoutMsecs,
    keepalive: true,
    obsolete,
  });

/** Also when there is no such login. A server that restarts answers with errors, and still knows the login after it. */
export const isLoggedOut = ({ success, status }: HttpAnswer): boolean =>
  success || status === 401 || status === 403;

export function readLoginReply(answer: HttpAnswer): LoginReply {
  const reply = fieldsOf(answer.reply) as {
    success?: boolean;
    error?: string;
    mfaRequired?: boolean;
    mfaTrustDevice?: boolean;
    remememberMe?: boolean; // spelt so by the server
    passwordRules?: PasswordRules;
  };
  const { mfaRequired, mfaTrustDevice, remememberMe: rememberMe, passwordRules } = reply;
  const success = answer.success && reply.success === true;
  return {
    result: success
      ? { success, mfaRequired: mfaRequired === true, rememberMe: rememberMe === true }
      : { success, error: reply.error || 'SERVER_ERROR', passwordRules, mfaRequired, rememberMe },
    mfaTrustDevice,
    answered: answer.status > 0,
  };
}
