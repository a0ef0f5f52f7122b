interface Row {
  readonly key: string;
}

/**
 * The rows of a list at which somebody aims. What is said in them is always the latest, and those that have gone stay. What
 * grows at its end takes in new ones there and above, where scrolling makes up for them; at its start, only older ones.
 */
export function keepRows<T extends Row>(
  before: readonly T[],
  now: readonly T[],
  growsAt: 'start' | 'end',
): readonly T[] {
  const known = new Set(before.map(({ key }) => key));
  const current = new Map<string, T>();
  /** By the known row that they follow. */
  const added = new Map<string | undefined, T[]>();
  let last: string | undefined;
  for (const row of now) {
    if (known.has(row.key)) {
      last = row.key;
      current.set(row.key, row);
    } else if (added.has(last)) added.get(last)!.push(row);
    else added.set(last, [row]);
  }
  // Another list altogether.
  if (last === undefined) return now;
  const follow = (key?: string) => (growsAt === 'end' || key === last ? (added.get(key) ?? []) : []);
  return [...follow(), ...before.flatMap((row) => [current.get(row.key) ?? row, ...follow(row.key)])];
}
