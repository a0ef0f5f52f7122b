const local = new Set(['localhost', '127.0.0.1', '[::1]']);

/** Pages of this machine may use the server, on whatever port, and those of the desktop application; programs send no origin at all. */
export function isAllowedOrigin(origin: string | null | undefined): boolean {
  if (!origin) return true;
  const { protocol = '', hostname = '' } = URL.parse(origin) ?? {};
  return protocol === 'app:' || local.has(hostname) || hostname.endsWith('.localhost');
}

/** A name of somebody else's that was made to lead here would pass for the page's own server. */
export function isOwnHost(host: string | undefined): boolean {
  return URL.canParse(`http://${host}`) && local.has(new URL(`http://${host}`).hostname);
}
