const mentioned = new Set<string>();

/** For what this machine can't do: says so once, and the host goes on without it. */
export function unavailable(what: string): void {
  if (mentioned.has(what)) return;
  mentioned.add(what);
  console.warn(`[electron stand-in] ${what}: not available here, left out`);
}
