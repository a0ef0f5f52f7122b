import type { ConnectionSettings } from '#api/contract/connection';
import {
  type ThirdPartyLoginResult,
  ThirdPartyLoginService,
  type ThirdPartyProvider,
  type ThirdPartyProviders,
} from '#api/contract/login';
import { fetchAuthProviders } from '#api/transport/auth-providers';

/** How a visit to a provider's page ended; the server has set the login cookie by then. */
export type ProviderPageEnd = 'loggedIn' | 'refused' | 'closed';

/** Logs in on the page of an outside provider, in a window that the surroundings open. */
export class ThirdPartyLoginServiceImpl extends ThirdPartyLoginService {
  private readonly known = new Map<string, ThirdPartyProviders>();

  constructor(private readonly openPage: (url: string) => Promise<ProviderPageEnd>) {
    super();
  }

  async fetchAvailableProviders(domain: string, skipCache: boolean): Promise<ThirdPartyProviders> {
    const known = !skipCache && this.known.get(domain);
    if (known) return known;
    const url = new URL('v2/auth/providers?rel=true&v=2', domain).href;
    const { success, providers, supportsSmartphoneLogin, error } = await fetchAuthProviders({ url });
    if (!success) throw new Error(error);
    const found = { providers, supportsSmartphoneLogin: !!supportsSmartphoneLogin };
    this.known.set(domain, found);
    return found;
  }

  async login(
    domain: string,
    { loginCookieSameSite }: ConnectionSettings,
    { loginUrl }: ThirdPartyProvider,
  ): Promise<ThirdPartyLoginResult> {
    const url = loginUrl && new URL(loginUrl, domain);
    if (!url || !/^https?:$/.test(url.protocol)) return { success: false, error: 'SERVER_ERROR' };
    // The cookie is set in the provider's window and needed by ours, which may belong to another site.
    if (loginCookieSameSite) url.searchParams.set('sameSite', loginCookieSameSite);
    const end = await this.openPage(url.href);
    if (end === 'loggedIn') return { success: true };
    return { success: false, error: end === 'refused' ? 'INVALID_LOGIN' : undefined };
  }
}
