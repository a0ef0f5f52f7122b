import { environment } from '#foundation/contract/client';
import { DesktopShellFlags, MobileNativeHelper } from '#foundation/platform/shell';
import { asDownload } from '#ui/widgets/file-address';

/** Where the server offers this application to browsers. */
export const webPageUrl = (baseUrl: string, production = environment.production): string =>
  MobileNativeHelper.fixNativeUrls(baseUrl + (production ? 'frontend/browser/' : 'v2/frontend/index.html'));

/** A file of this application, or its page, as any browser can open it: the pages of the shells work only there. */
export function pageUrl(file: string, baseUrl = ''): URL {
  const inShell = DesktopShellFlags.desktopHost || MobileNativeHelper.mobileNative;
  return new URL(file, inShell ? webPageUrl(baseUrl) : location.origin + location.pathname);
}

/** Opens this application on a page of its own. */
export function openPage(query: Readonly<Record<string, string>>, baseUrl: string | undefined): void {
  const page = pageUrl('', baseUrl);
  page.search = String(new URLSearchParams(query));
  open(page, '_blank', 'noopener');
}

const hostOf = (url: string | undefined) => URL.parse(MobileNativeHelper.fixNativeUrls(url) ?? '')?.hostname;

/**
 * Whether something is at home where the user is logged in: at the connected server, or where these pages are from.
 * Servers lead from `http:` to `https:`, so that only the names of the hosts count.
 */
export function isOurs(url: string | undefined, baseUrl: string | undefined): boolean {
  const host = hostOf(url);
  return !!host && [hostOf(baseUrl), hostOf(location.href)].includes(host);
}

/** Where a link leads that anybody may have written: what a file of ours runs, it runs with all rights of its reader. */
export const linkOfOthers = (url: string, baseUrl: string | undefined): string =>
  isOurs(url, baseUrl) ? asDownload(url) : url;
