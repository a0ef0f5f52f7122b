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

/** A part of the address that something has in common with the connected server, or with these pages. */
function shares(part: 'origin' | 'hostname', url: string | undefined, baseUrl: string | undefined): boolean {
  const partOf = (one: string | undefined) => URL.parse(MobileNativeHelper.fixNativeUrls(one) ?? '')?.[part];
  const own = partOf(url);
  // All addresses of unknown kinds have the same origin.
  return !!own && own !== 'null' && [partOf(baseUrl), partOf(location.href)].includes(own);
}

/** Whether something is at home where the user is logged in; another service on the same machine is not. */
export const isOurs = (url: string | undefined, baseUrl: string | undefined): boolean =>
  shares('origin', url, baseUrl);

/**
 * Where a link leads that anybody may have written: what a file of ours runs, it runs with all rights of its reader.
 * Servers lead from `http:` to `https:`, so the name of the host is enough here.
 */
export const linkOfOthers = (url: string, baseUrl: string | undefined): string =>
  shares('hostname', url, baseUrl) ? asDownload(url) : url;
