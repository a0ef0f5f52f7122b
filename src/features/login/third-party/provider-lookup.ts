import { signal } from '@angular/core';
import type { ThirdPartyLoginService, ThirdPartyProviders } from '#api/contract/login';
import { getLogger } from '#foundation/contract/logging';

/** Typing only looks up the address that stood still for so long. */
const restMsecs = 750;

const log = getLogger('ProviderLookup');

interface Lookup {
  readonly domain: string;
  readonly skipCache: boolean;
}

/** Asks the typed server which outside providers it accepts logins from. */
export class ProviderLookup {
  readonly found = signal<(ThirdPartyProviders & { readonly domain: string }) | undefined>(undefined);
  readonly resolvingThirdParty = signal(false);

  private current: Lookup | undefined;
  private timer?: ReturnType<typeof setTimeout>;

  constructor(private readonly service: ThirdPartyLoginService | null) {}

  /** `force` asks again although the same address is already being looked up. */
  start(domain: string | undefined, skipCache: boolean, force: boolean, waitMsecs = restMsecs): void {
    const { current, service } = this;
    if (current?.domain === domain && !force) return;
    this.stop();
    // Nobody may log in at a server that is no longer the one shown.
    if (this.found()?.domain !== domain) this.found.set(undefined);
    if (!service || !domain) return;
    const lookup = { domain, skipCache: skipCache || !!current?.skipCache };
    this.current = lookup;
    this.resolvingThirdParty.set(true);
    this.timer = setTimeout(() => this.run(service, lookup), waitMsecs);
  }

  stop(): void {
    clearTimeout(this.timer);
    this.current = undefined;
    this.resolvingThirdParty.set(false);
  }

  private async run(service: ThirdPartyLoginService, lookup: Lookup): Promise<void> {
    const { domain, skipCache } = lookup;
    log.i(`Getting the providers of ${domain}`)();
    const answer = await service.fetchAvailableProviders(domain, skipCache).catch((error: unknown) => {
      log.reason(`No providers of ${domain}`, error)();
      return { providers: [], supportsSmartphoneLogin: false };
    });
    if (this.current !== lookup) return;
    this.found.set({ ...answer, domain });
    this.stop();
  }
}
