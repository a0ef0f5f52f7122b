import type { Data } from '#api/contract/messages';
import type { ContactListItem } from '#api/messages/presence';
import type { RouteBuddyListEntry } from '#api/messages/user-lists';
import type { PresenceContactList, PresenceGroup } from '../contract/presence';

/** For whoever is in no group, and for those who ask to become a contact; named in the user's language. */
export interface SpecialGroups {
  readonly others: string;
  readonly pending: string;
}

/** The favourites first, then those who wait for an answer, then by name; the rest comes last. */
function compareGroups(favourites: readonly string[], { others, pending }: SpecialGroups) {
  const rank = (name: string) => {
    const place = [pending, undefined, others].indexOf(name);
    return (favourites.includes(name) ? 0 : 3) + (place < 0 ? 1 : place);
  };
  return (a: string, b: string): number => rank(a) - rank(b) || a.localeCompare(b);
}

const byText = (a = '', b = '') => (a < b ? -1 : Number(a > b));

/** Everybody whom the list shows, each in at least one group. */
export function buildContactList(
  contacts: readonly Data<ContactListItem>[],
  routes: readonly Data<RouteBuddyListEntry>[],
  favourites: readonly string[],
  special: SpecialGroups,
): PresenceContactList {
  const inGroup = <T extends { readonly groups?: readonly string[] }>(entry: T, group: string): T =>
    entry.groups?.length ? entry : { ...entry, groups: [group] };
  const grouped = contacts.map((contact) => {
    if (contact.visible) return inGroup(contact, special.others);
    return contact.pendingIn ? { ...contact, groups: [special.pending] } : contact;
  });
  const lines = routes.map((route) => (route.visible ? inGroup(route, special.others) : route));
  const names = new Set([...grouped, ...lines].flatMap(({ groups }) => groups ?? []));
  const groups: PresenceGroup[] = [...names]
    .sort(compareGroups(favourites, special))
    .map((name) => ({ name }));
  return {
    contacts: grouped.sort((a, b) => byText(a.name, b.name)),
    routes: lines.sort((a, b) => byText(a.displayName, b.displayName)),
    groups,
  };
}
