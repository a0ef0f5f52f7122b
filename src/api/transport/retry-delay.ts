const longest = 15_000;

/** Spread from the first attempt on: after a server's restart every desktop comes back at once. */
export function retryDelay(attempt: number, random: () => number): number {
  if (attempt === 0) return random() * 300;
  return Math.min(longest, 1000 * 2 ** attempt) * (0.5 + random() / 2);
}
