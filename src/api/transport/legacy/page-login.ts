import { request, withParams } from '../http';
import { readLoginReply } from '../login';
import { systemPlatform, type TransportPlatform } from '../platform';

export interface PageLoginOptions {
  readonly user?: string;
  readonly password?: string;
  readonly clientInfo?: string;
  readonly hostName?: string;
  readonly rememberMe?: boolean;
  readonly timeoutMsecs?: number;
}

export type PageLoginResult =
  | { readonly success: true; readonly mfaRequired: boolean }
  | { readonly success: false; readonly error: string };

/** Logs in at the server that the page came from, without a connection. */
export async function performLogin(
  { user, password, clientInfo, hostName, rememberMe, timeoutMsecs = 20_000 }: PageLoginOptions,
  platform: TransportPlatform = systemPlatform,
): Promise<PageLoginResult> {
  if (!user?.trim() || !password?.trim()) return { success: false, error: 'no user or password' };
  if (!clientInfo?.trim()) return { success: false, error: 'no client information' };
  const answer = await request(platform, withParams('/v2/api/auth', { client: clientInfo, hostName }), {
    method: 'POST',
    form: { user, password, rememberme: rememberMe === true },
    timeoutMsecs,
  });
  const { success, mfaRequired, error } = readLoginReply(answer).result;
  return success
    ? { success, mfaRequired: mfaRequired === true }
    : { success, error: error ?? 'SERVER_ERROR' };
}
