import { getLogger } from '#foundation/contract/logging';
import type { AppBridge } from '../bridge/app-bridge';

/** How a visit to a provider's page ended. */
export type ProviderPageEnd = 'loggedIn' | 'refused' | 'closed';

const log = getLogger('NativeThirdPartyLoginService');

/** Has the shell show the login page of an outside provider, as pages in phones can't watch other pages. */
export class NativeThirdPartyLoginService {
  private pending?: (end: ProviderPageEnd) => void;

  constructor(private readonly app: Pick<AppBridge, 'openThirdPartyLoginWindow' | 'thirdPartyLoginResult'>) {
    app.thirdPartyLoginResult.on(({ success, aborted }) => {
      const { pending } = this;
      this.pending = undefined;
      if (!pending) log.w(`Got third party login result ${success}, but no login callback registered`)();
      else log.i(`Got third party login result ${success}`)();
      pending?.(success ? 'loggedIn' : aborted ? 'closed' : 'refused');
    });
  }

  /** A new login takes the place of one that still waits. */
  async openPage(loginUrl: string): Promise<ProviderPageEnd> {
    this.pending?.('closed');
    const { promise, resolve } = Promise.withResolvers<ProviderPageEnd>();
    this.pending = resolve;
    await this.app.openThirdPartyLoginWindow(loginUrl);
    return promise;
  }
}
