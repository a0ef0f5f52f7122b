import type { Data } from '#api/contract/messages';
import { type Contact, Person } from '#api/messages/contacts';
import type { ContactListItem } from '#api/messages/presence';
import type { RouteBuddyListEntry } from '#api/messages/user-lists';
import type { SearchObjectType, SearchResultCategory } from '../contract/search';

const personBehind: Partial<Record<SearchObjectType, (item: never) => number | undefined>> = {
  ContactList: ({ personId }: Data<ContactListItem>) => personId,
  Contact: (contact: Contact) => (contact instanceof Person ? contact.id : undefined),
  RouteBuddy: ({ personId, routeType }: Data<RouteBuddyListEntry>) =>
    routeType === 'PersonRoute' ? personId : undefined,
};

/** A colleague is one result, however many lists know them and the line that is theirs alone. */
export function withoutRepetitions(found: readonly SearchResultCategory[]): readonly SearchResultCategory[] {
  const shown = new Set<number>();
  return found.map((category) => {
    const idOf = (item: unknown) => personBehind[category.typeName]?.(item as never) ?? 0;
    const result = category.result.filter((item) => !shown.has(idOf(item)));
    for (const id of result.map(idOf)) if (id) shown.add(id);
    return { ...category, result };
  });
}
