import { EqualityHelper } from '#foundation/contract/equality';
import type { PersonPresence, PresenceList, RoutePresence } from '../contract/presence';
import type { RecentsEntry } from '../contract/recents';
import { byName } from '../presence/groups';

/** Heights in rem. */
export interface RowHeights {
  readonly entry: number;
  readonly head: number;
}

/** As rows are drawn: fingers need more room than a mouse. */
export const rowHeights = (isForFingers: boolean): RowHeights => ({ entry: isForFingers ? 4 : 3, head: 2 });

export interface Row<Kind extends string> {
  readonly kind: Kind;
  readonly key: string;
  readonly height: number;
}

export interface GroupRow extends Row<'group'> {
  readonly name: string;
  readonly open: boolean;
  readonly favourite: boolean;
  readonly available: number;
  readonly total: number;
}

export interface PersonRow extends Row<'person'> {
  readonly person: PersonPresence;
}

export interface RouteRow extends Row<'route'> {
  readonly route: RoutePresence;
}

export interface RecentsHeadRow extends Row<'recents'> {
  readonly open: boolean;
}

export interface RecentRow extends Row<'recent'> {
  readonly entry: RecentsEntry;
}

const { equals, primitiveArrayEquals } = EqualityHelper;

export type PresenceRow = GroupRow | PersonRow | RouteRow | RecentsHeadRow | RecentRow;
export type PresenceEntry = PersonPresence | RoutePresence;

const isPerson = (entry: PresenceEntry): entry is PersonPresence => 'typingIndication' in entry;

/** By which entries are sorted, also those without a name. */
export function getDisplayName(entry: PresenceEntry): string {
  if (!isPerson(entry)) return entry.displayName || `route ${entry.routeId}`;
  return entry.displayName || entry.nickName || `person ${entry.personId}`;
}

/** The persons and lines of each group; whoever is in two groups stands in both. */
function presencesByGroup({ groups, presences, routePresences }: PresenceList) {
  const byGroup = new Map(groups.map(({ name }) => [name, [] as PresenceEntry[]]));
  for (const entry of [...presences, ...routePresences]) {
    for (const group of entry.groups) byGroup.get(group)?.push(entry);
  }
  return byGroup;
}

function sortedByName(entries: readonly PresenceEntry[]): PresenceEntry[] {
  const named = entries.map((entry) => ({ name: getDisplayName(entry), entry }));
  return named.sort((a, b) => byName(a.name, b.name)).map(({ entry }) => entry);
}

const isAvailable = (entry: PresenceEntry) =>
  isPerson(entry)
    ? entry.simplePhoneStatus === 'Online' ||
      (entry.simplePhoneStatus === 'Unknown' && entry.chatStatus === 'Online')
    : entry.phoneStatus?.routeStatus === 'Online';

export const personRow = (person: PersonPresence, section: string, height: number): PersonRow => ({
  kind: 'person',
  key: `${section}_p_${person.jid ?? person.personId}`,
  height,
  person,
});

const routeRow = (route: RoutePresence, section: string, height: number): RouteRow => ({
  kind: 'route',
  key: `${section}_r_${route.routeId}`,
  height,
  route,
});

/** Somebody for the guided tour, as the list may be empty. */
export const exampleRows = (name: string, person: PersonPresence, heights: RowHeights): PresenceRow[] => [
  {
    kind: 'group',
    key: 'example group',
    height: heights.head,
    name,
    open: true,
    favourite: false,
    available: 1,
    total: 1,
  },
  personRow(person, 'example', heights.entry),
];

const mostRecents = 5;

export function recentRows(
  entries: readonly RecentsEntry[],
  open: boolean,
  heights: RowHeights,
): PresenceRow[] {
  if (!entries.length) return [];
  const shown = open ? entries.slice(0, mostRecents) : [];
  return [
    { kind: 'recents', key: 'recents', height: heights.head, open },
    ...shown.map((entry) => recentRow(entry, heights)),
  ];
}

export const recentRow = (entry: RecentsEntry, heights: RowHeights): RecentRow => ({
  kind: 'recent',
  key: `recent_p_${entry.jid}`,
  height: heights.entry,
  entry,
});

export interface GroupState {
  readonly closed: readonly string[];
  readonly favourites: readonly string[];
}

/** How a group is drawn, whoever is in it. */
interface GroupLook {
  readonly open: boolean;
  readonly favourite: boolean;
  readonly heights: RowHeights;
}

interface Drawn {
  readonly look: GroupLook;
  readonly members: readonly PresenceEntry[];
  readonly rows: readonly PresenceRow[];
}

/** In a large company, somebody comes or goes at any moment: only the rows of their groups are made anew. */
export class GroupRows {
  private drawn = new Map<string, Drawn>();

  of(list: PresenceList, { closed, favourites }: GroupState, heights: RowHeights): readonly PresenceRow[] {
    const before = this.drawn;
    this.drawn = new Map();
    for (const [name, members] of presencesByGroup(list)) {
      const look = { open: !closed.includes(name), favourite: favourites.includes(name), heights };
      const known = before.get(name);
      const isSame = known && equals(known.look, look) && primitiveArrayEquals(known.members, members);
      this.drawn.set(name, isSame ? known : { look, members, rows: rowsOf(name, members, look) });
    }
    return [...this.drawn.values()].flatMap(({ rows }) => rows);
  }
}

function rowsOf(
  name: string,
  members: readonly PresenceEntry[],
  { open, favourite, heights }: GroupLook,
): PresenceRow[] {
  const head: GroupRow = {
    kind: 'group',
    key: `group ${name}`,
    height: heights.head,
    name,
    open,
    favourite,
    available: members.filter(isAvailable).length,
    total: members.length,
  };
  const entries = open ? sortedByName(members) : [];
  return [
    head,
    ...entries.map((entry) =>
      isPerson(entry) ? personRow(entry, name, heights.entry) : routeRow(entry, name, heights.entry),
    ),
  ];
}
