import { systemPlatform } from '../platform';
import type { ScriptPage } from './jsonp-requester';
import type { PageLoginOptions, PageLoginResult } from './page-login';

/**
 * Offers the page's scripts what they find under the library's global names: a login without a connection at `OrvaneApi`,
 * and the older requesters at `Orvane`. These load when somebody first asks for them, and are there once `Orvane.ready`
 * resolves.
 */
export function offerGlobals(target: object = globalThis): void {
  const requesters: { ready?: Promise<unknown> } = {};
  const load = async () => {
    const { installRequesters } = await import('./requesters');
    installRequesters(
      systemPlatform,
      (globalThis as unknown as { document: ScriptPage }).document,
      requesters,
    );
  };
  Object.defineProperty(target, 'Orvane', {
    get() {
      requesters.ready ??= load();
      return requesters;
    },
  });
  const performLogin = async (options: PageLoginOptions, done: (result: PageLoginResult) => void) => {
    const login = await import('./page-login');
    done(await login.performLogin(options));
  };
  Object.assign(target, { OrvaneApi: { performLogin } });
}
