/** What the program around this window changes in the way a server is reached. */
export interface NativeInfo {
  readonly desktopHost?: boolean;
  /** The iOS shell's own names for "http" and "https". */
  readonly customSchemes?: { readonly plain: string; readonly secure: string };
}

const ports: Readonly<Record<string, string>> = { http: ':8190', https: ':8191' };

const hostName = /^(?=.*[a-z\d.][a-z]{2}$)[a-z\d]+(?:(?:\.|-+)[a-z\d]+)*$/;
const hostNumbers = /^(?:\d{1,3}\.){3}\d{1,3}$/;
/** Compares the whole host: a public name that merely contains one of these must never be reached in the clear. */
const localHost = /^(?:localhost|127\.0\.0\.1|192\.168\.\d+\.\d+|10\.2\.0\.\d+)$/;
/** Names that never exist on the internet. */
const testHost = /\.test$/;

/**
 * The address that is used for what somebody typed, ending in "/", or nothing when it is refused.
 * Everything outside the local network is reached encrypted, whatever was typed.
 */
export function getValidUrl(text: string, native: NativeInfo = {}): string | undefined {
  const parts = /^(?:([^:]*):\/\/)?([^/?#:]*)(:\d+)?(?:[/?#]|$)/.exec(text.trim().toLowerCase());
  const [, scheme, host = '', port] = parts ?? [];
  if (!hostName.test(host) && !hostNumbers.test(host)) return undefined;

  const { plain, secure } = native.customSchemes ?? { plain: 'http', secure: 'https' };
  const isPlain = scheme === 'http' || scheme === plain;
  const isSecure = scheme === 'https' || scheme === secure;
  if (scheme !== undefined && !isPlain && !isSecure) return undefined;

  let url: string;
  if (testHost.test(host)) {
    const encrypted =
      port === ports.https || isSecure || (port !== ports.http && !isPlain && !!native.desktopHost);
    url = encrypted ? `${secure}://${host}${ports.https}/` : `${plain}://${host}${ports.http}/`;
  } else if (localHost.test(host)) {
    const used = scheme ?? (port === ports.https ? 'https' : 'http');
    url = `${used}://${host}${port ?? ports[used] ?? ''}/`;
  } else if (host.includes('.')) {
    url = `${secure}://${host}${port ?? ''}/`;
  } else {
    return undefined;
  }
  return URL.canParse(url) ? url : undefined;
}
