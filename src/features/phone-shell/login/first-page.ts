import type { IDataEvent } from '#foundation/contract/events';
import { DataEventDispatcher } from '#foundation/contract/events';
import { appBridge } from '../bridge/bridges';
import { NativeThirdPartyLoginService, type ProviderPageEnd } from './third-party-login';

// What the login page needs of a phone; it loads only there.

let providerLogin: NativeThirdPartyLoginService | undefined;

export function openProviderInShell(url: string): Promise<ProviderPageEnd> {
  providerLogin ??= new NativeThirdPartyLoginService(appBridge());
  return providerLogin.openPage(url);
}

/** The server that a company has set for all its phones. */
export function configuredServer(): IDataEvent<string | undefined> {
  const address = new DataEventDispatcher<string | undefined>();
  appBridge().onManagedDeployConfigLoaded.on(({ defaultBaseUrl }) =>
    address.triggerIfChanged(defaultBaseUrl),
  );
  return address;
}
