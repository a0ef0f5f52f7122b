import { flattenEntries, type NavigationEntry } from '#ui/frame/contract/navigation';

/** Up to here, a look finds everything. */
const overseeable = 15;

export interface MenuRow {
  readonly entry: NavigationEntry;
  readonly depth: number;
  /** Where the row stands; an entry can be seen in several places. */
  readonly part: 'own' | 'pinned' | 'mostClicked' | 'tree' | 'found';
}

export interface MenuContents {
  /** There is so much that a filter helps. */
  readonly long: boolean;
  readonly rows: readonly MenuRow[];
}

export interface MenuArrangement {
  /** Stand first, whatever else there is. */
  readonly own: readonly NavigationEntry[];
  readonly pinned: readonly string[];
  readonly mostClicked: readonly string[];
  readonly closed: ReadonlySet<string>;
}

/** What the menu shows; `matches` is absent while nobody filters. */
export function menuContents(
  tree: readonly NavigationEntry[],
  { own, pinned, mostClicked, closed }: MenuArrangement,
  matches?: (entry: NavigationEntry) => boolean,
): MenuContents {
  const all = flattenEntries(tree).map(({ entry }) => entry);
  const long = all.length > overseeable;
  if (long && matches) {
    const found = (part: MenuRow['part'], entries: readonly NavigationEntry[]) =>
      entries
        .filter((entry) => !entry.subEntries && matches(entry))
        .map((entry) => ({ entry, depth: 0, part }));
    return { long, rows: [...found('own', own), ...found('found', all)] };
  }

  const group = (id: string, ids: readonly string[]): readonly NavigationEntry[] => {
    const subEntries = ids.flatMap((wanted) => all.filter((entry) => entry.id === wanted));
    return subEntries.length ? [{ id, translationKey: id, subEntries }] : [];
  };
  const rowsOf = (part: MenuRow['part'], entries: readonly NavigationEntry[]) =>
    flattenEntries(entries, ({ id }) => closed.has(id)).map((row) => ({ ...row, part }));
  return {
    long,
    rows: [
      ...rowsOf('own', own),
      ...rowsOf('pinned', group('navigation.pinned', pinned)),
      ...rowsOf('mostClicked', long ? group('navigation.mostClicked', mostClicked) : []),
      ...rowsOf('tree', tree),
    ],
  };
}

/** Each heading with what stands below it, so that it stays together; what has no heading stands alone. */
export function inGroups(rows: readonly MenuRow[]): readonly (readonly MenuRow[])[] {
  const groups: MenuRow[][] = [];
  for (const row of rows) {
    if (row.depth) groups.at(-1)?.push(row);
    else groups.push([row]);
  }
  return groups;
}
