import type { ThirdPartyProvider } from '../contract/login';
import { fieldsOf, request } from './http';
import { systemPlatform, type TransportPlatform } from './platform';

export interface AuthProviders {
  readonly success: boolean;
  readonly providers: readonly ThirdPartyProvider[];
  readonly uuid?: string;
  readonly host?: string;
  readonly supportsSmartphoneLogin?: boolean;
  readonly error?: string;
}

export interface AuthProviderOptions {
  readonly url?: string;
  readonly uuid?: string;
  readonly timeoutMsecs?: number;
}

/** Who else can vouch for a user, as this server sees it. */
export async function fetchAuthProviders(
  { url = '/v2/auth/providers?rel=true&v=2', uuid, timeoutMsecs = 20_000 }: AuthProviderOptions = {},
  platform: TransportPlatform = systemPlatform,
): Promise<AuthProviders> {
  const address = uuid ? `${url}&uuid=${encodeURIComponent(uuid)}` : url;
  const { success, reply } = await request(platform, address, { timeoutMsecs });
  if (success && Array.isArray(reply)) return { success, providers: reply };
  const fields = fieldsOf(reply) as Partial<AuthProviders> & { readonly sls?: boolean };
  if (!success) return { success, providers: [], error: fields.error ?? 'SERVER_ERROR' };
  const { providers = [], host, sls } = fields;
  return { success, providers, uuid: fields.uuid, host, supportsSmartphoneLogin: sls };
}
