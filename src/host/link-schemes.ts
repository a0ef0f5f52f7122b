const calls = ['tel:', 'callto:', 'sip:'];
const harmless = ['http:', 'https:', 'mailto:', ...calls];

const schemeOf = (url: string) => URL.parse(url)?.protocol ?? '';

/** Chats and pages carry addresses from anybody, and some kinds of them start programs. */
export function mayLeave(url: string, ownScheme: string): boolean {
  return [...harmless, `${ownScheme}:`].includes(schemeOf(url));
}

/** A number to call, or a place in the application. */
export function isOwnLink(url: string, ownScheme: string): boolean {
  return [...calls, `${ownScheme}:`].includes(schemeOf(url));
}
