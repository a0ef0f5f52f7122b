const harmless = ['http:', 'https:', 'mailto:', 'tel:', 'callto:', 'sip:'];

/** Chats and pages carry addresses from anybody, and some kinds of them start programs. */
export function mayLeave(url: string, ownScheme?: string): boolean {
  if (!URL.canParse(url)) return false;
  const { protocol } = new URL(url);
  return harmless.includes(protocol) || protocol === `${ownScheme?.toLowerCase()}:`;
}
