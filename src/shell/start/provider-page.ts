import { openProviderWindow } from '#features/login/third-party/provider-window';
import type { ProviderPageEnd } from '#features/login/third-party/third-party-login';
import { LogHelper } from '#foundation/contract/logging';
import { MobileNativeHelper } from '#foundation/platform/shell';
import type { OpenIdRejectionReason, WindowManagementService } from '#host/contract/windows';

const closed: OpenIdRejectionReason = 'WindowClosed';

/** Where a provider's own login page is shown: the desktop host watches its window for us. */
export function openProviderPage(
  host: WindowManagementService | null,
): (url: string) => Promise<ProviderPageEnd> {
  if (MobileNativeHelper.mobileNative) {
    return async (url) => (await import('#features/phone-shell/login/first-page')).openProviderInShell(url);
  }
  if (!host) return openProviderWindow;
  return (url) =>
    host.openThirdPartyLogin(url).then(
      () => 'loggedIn',
      (reason) => (LogHelper.logStringify(reason)?.includes(closed) ? 'closed' : 'refused'),
    );
}
