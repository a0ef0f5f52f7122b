const calls = ['tel:', 'callto:', 'sip:'];
const harmless = ['http:', 'https:', 'mailto:', ...calls];

/** Where macOS lets its users decide what an application may do. */
const systemSettings =
  /^x-apple\.systempreferences:com\.apple\.preference\.(notifications|security\?Privacy_\w+)$/;

const schemeOf = (url: string) => URL.parse(url)?.protocol ?? '';

/** Chats and pages carry addresses from anybody, and some kinds of them start programs. */
export function mayLeave(url: string, ownScheme: string): boolean {
  return systemSettings.test(url) || [...harmless, `${ownScheme}:`].includes(schemeOf(url));
}

/** A number to call, or a place in the application. */
export function isOwnLink(url: string, ownScheme: string): boolean {
  return [...calls, `${ownScheme}:`].includes(schemeOf(url));
}
