/** The page that a relative address belongs to. */
export interface PageAddress {
  readonly origin: string;
  readonly pathname: string;
}

/** The address below which the server answers, always ending in `v2/api/`. */
export function ApiBaseUrlNormalizer(url: string | undefined, page: PageAddress | undefined): string {
  if (!url || !/[a-z\d.:/\\-]/i.test(url)) throw new Error(`No server address: '${url ?? ''}'`);
  const absolute = withSlash(/^[^:]+:\/\//.test(url) ? url : relativeTo(page, url));
  return absolute.endsWith('v2/api/') ? absolute : `${absolute}v2/api/`;
}

function relativeTo(page: PageAddress | undefined, url: string): string {
  if (!page) throw new Error(`Not a complete server address: '${url}'`);
  return page.origin + (url.startsWith('/') ? '' : page.pathname) + url;
}

const withSlash = (url: string) => (url.endsWith('/') ? url : `${url}/`);

/** The phone shells' own schemes end in "s" for the secure form, too. */
export const webSocketUrl = (url: string) =>
  url.replace(/^[^:]+/, (scheme) => (scheme.endsWith('s') ? 'wss' : 'ws'));
