/** The call that somebody asks for with "target:" and "source:" among the start arguments. */
export function findStartCall(args: readonly string[]): { target: string; source?: string } | undefined {
  const target = numberBehind('target:', args);
  return target ? { target, source: numberBehind('source:', args) } : undefined;
}

/** The number in a link of the kinds that other programs use for calls. */
export function parseNumberFromTelLink(link: string): string | undefined {
  // Behind a semicolon stand parameters, such as the area in which the number holds.
  const [, rest] = /^(?:tel|callto|sip):\/{0,2}([^;]+)/.exec(link.trim().toLowerCase()) ?? [];
  const address = rest?.replace(/^([^/]*)\/$/, '$1');
  return decode(address)?.replace('(0)', '').replace('+ ', '+');
}

/** Nothing for what no program would write so. */
function decode(text = ''): string | undefined {
  try {
    return decodeURIComponent(text) || undefined;
  } catch {
    return undefined;
  }
}

function numberBehind(prefix: string, args: readonly string[]): string | undefined {
  const argument = args.find((text) => text.startsWith(prefix));
  return argument?.slice(prefix.length).replace('tel:', '').replace(/\s/g, '') || undefined;
}
