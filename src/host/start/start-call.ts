/** The call that somebody asks for with "target:" and "source:" among the start arguments. */
export function findStartCall(args: readonly string[]): { target: string; source?: string } | undefined {
  const target = numberBehind('target:', args);
  return target ? { target, source: numberBehind('source:', args) } : undefined;
}

function numberBehind(prefix: string, args: readonly string[]): string | undefined {
  const argument = args.find((text) => text.startsWith(prefix));
  return argument?.slice(prefix.length).replace('tel:', '').replace(/\s/g, '') || undefined;
}
