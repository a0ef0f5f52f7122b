/** Chat addresses: `account@domain`, behind which a device or the nickname in a room can stand after a "/". */

export const getBareJid = (jid = ''): string => jid.split('/', 1)[0]!;

export const getBareJidLowerCase = (jid?: string): string => getBareJid(jid).trim().toLowerCase();

/** The nickname, if the address is that of a room's member. */
export function getRessource(jid = ''): string {
  const slash = jid.indexOf('/');
  return slash < 0 ? '' : jid.slice(slash + 1);
}

export const bareJidEquals = (a?: string, b?: string): boolean =>
  !!a && getBareJidLowerCase(a) === getBareJidLowerCase(b);

export const getAccount = (jid?: string): string => getBareJid(jid).split('@', 1)[0]!;

export const getDomain = (jid?: string): string => getBareJid(jid).split('@')[1] ?? '';

export const domainEquals = (a?: string, b?: string): boolean =>
  !!getDomain(a) && getDomain(a).toLowerCase() === getDomain(b).toLowerCase();

const bareJid = /^[^\s@/"&'<>:]+@[a-z\d](?:[a-z\d.-]*[a-z\d])?$/i;

export const isValidBareJid = (text = ''): boolean => text.length <= 2048 && bareJid.test(text);
