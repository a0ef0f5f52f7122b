/** The tabs in the order in which they were visited, with the present one among them. */
export interface TabHistory {
  readonly ids: readonly string[];
  readonly index: number;
}

export const emptyHistory: TabHistory = { ids: [], index: -1 };

/** Whoever goes elsewhere after going back leaves the old way forward behind. */
export function visitTab(history: TabHistory, id: string): TabHistory {
  const { ids, index } = history;
  if (ids[index] === id) return history;
  return { ids: [...ids.slice(0, index + 1), id], index: index + 1 };
}

/** Forgets closed tabs, and visits that would then follow on themselves. */
export function forgetClosedTabs({ ids, index }: TabHistory, open: ReadonlySet<string>): TabHistory {
  const kept: string[] = [];
  let current = index;
  for (const [at, id] of ids.entries()) {
    if (open.has(id) && kept.at(-1) !== id) kept.push(id);
    else if (at <= index) current -= 1;
  }
  return { ids: kept, index: current };
}
