/*
 * Turns contacts and routes into the sorted contact list, along with the groups that occur in
 * them. Group names are cleaned up per entry first, then gathered from all entries and ranked.
 */
import type { Data } from '#api/contract/messages';
import type { ContactListItem } from '#api/messages/presence';
import type { RouteBuddyListEntry } from '#api/messages/user-lists';
import { groupNameOf, othersGroup, pendingGroup } from '../contract/groups';
import type { PresenceContactList, PresenceGroup } from '../contract/presence';

/** "Hotline 2" comes before "Hotline 10". */
export const byName = new Intl.Collator(undefined, { numeric: true }).compare;

/** The favourites first, then those who wait for an answer, then by name; the rest comes last. */
function compareGroups(favourites: readonly string[]) {
  const rank = (name: string) => {
    // The `undefined` keeps the middle place for ordinary names, which are not found and so get 1.
    // As a favourite such a group ranks 1; otherwise pending ranks 3, ordinary 4 and the others 5.
    const place = [pendingGroup, undefined, othersGroup].indexOf(name);
    return (favourites.includes(name) ? 0 : 3) + (place < 0 ? 1 : place);
  };
  return (a: string, b: string): number => rank(a) - rank(b) || byName(a, b);
}

/** Everybody whom the list shows, each in at least one group. */
export function buildContactList(
  contacts: readonly Data<ContactListItem>[],
  routes: readonly Data<RouteBuddyListEntry>[],
  favourites: readonly string[],
): PresenceContactList {
  // Duplicates go after the names are mapped, since two raw names may become the same group.
  const inGroups = <T extends { readonly groups?: readonly string[] }>(entry: T): T => ({
    ...entry,
    groups: entry.groups?.length ? [...new Set(entry.groups.map(groupNameOf))] : [othersGroup],
  });
  const grouped = contacts.map((contact) => {
    if (contact.visible) return inGroups(contact);
    return contact.pendingIn ? { ...contact, groups: [pendingGroup] } : contact;
  });
  const lines = routes.map((route) => (route.visible ? inGroups(route) : route));
  const names = new Set([...grouped, ...lines].flatMap(({ groups }) => groups ?? []));
  const groups: PresenceGroup[] = [...names].sort(compareGroups(favourites)).map((name) => ({ name }));
  // Both arrays were made by `map`, so sorting them in place leaves the caller's order alone.
  return {
    contacts: grouped.sort((a, b) => byName(a.name ?? '', b.name ?? '')),
    routes: lines.sort((a, b) => byName(a.displayName ?? '', b.displayName ?? '')),
    groups,
  };
}
