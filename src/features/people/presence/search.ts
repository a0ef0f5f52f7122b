import type { Data } from '#api/contract/messages';
import type { ContactListItem } from '#api/messages/presence';
import { EqualityHelper } from '#foundation/contract/equality';
import { createSearchMatchers, filterList, remembered } from '#foundation/contract/helpers';
import {
  type PersonPresence,
  type PresenceContactList,
  type PresenceList,
  type PresenceOnlineFilter,
  type PresenceSearch,
  phoneNumbersOf,
  type RouteOnlineFilter,
  type RoutePresence,
} from '../contract/presence';

const { primitiveArrayEquals } = EqualityHelper;

const onlineByChat = ({ chatStatus }: PersonPresence) =>
  !!chatStatus && chatStatus !== 'Offline' && chatStatus !== 'Unknown';
const onlineByPhone = ({ simplePhoneStatus }: PersonPresence) =>
  simplePhoneStatus !== 'Offline' && simplePhoneStatus !== 'Unknown';
const wrote = (person: PersonPresence) => person.numberOfUnreadMessages > 0;

const personFilters: Record<PresenceOnlineFilter, (person: PersonPresence) => boolean> = {
  All: () => true,
  Online: (person) => onlineByChat(person) || onlineByPhone(person) || wrote(person),
  ChatOnline: (person) => onlineByChat(person) || wrote(person),
  UnreadMessages: wrote,
};

const statusOf = ({ phoneStatus }: RoutePresence) => phoneStatus?.routeStatus ?? 'Offline';

const routeFilters: Record<RouteOnlineFilter, (route: RoutePresence) => boolean> = {
  All: () => true,
  Online: (route) => !['Offline', 'Dnd'].includes(statusOf(route)),
  OnlineDnd: (route) => statusOf(route) !== 'Offline',
};

const hasNumber = ({ vcard }: PersonPresence) =>
  [vcard?.personAddress, vcard?.companyAddress].some((address) => phoneNumbersOf(address).length);

/** Numbers are most of what is known of people, and no name is found in them. */
const searchedByName = {
  names: remembered((person: PersonPresence) => person.names()),
  all: remembered((person: PersonPresence) => person.searchFieldValues()),
};
const searchedByNumber = {
  names: remembered((person: PersonPresence) => person.namesAndNumbers()),
  all: remembered((person: PersonPresence) => person.searchFieldValuesWithPhone()),
};

const textsOfRoute = remembered((route: RoutePresence) => route.searchFieldValues());

/** Fewer letters than this stand in nearly every address and company. */
const fewLetters = 3;

/** Who is called so comes before those who only work there or have such an address. */
function findPersons(persons: readonly PersonPresence[], term: string, maxCount = Number.POSITIVE_INFINITY) {
  if (!term.trim()) return { filteredList: persons.slice(0, maxCount), haveMore: persons.length > maxCount };
  const matchers = createSearchMatchers(term);
  const isLong = term.trim().length >= fewLetters;
  const texts = /[\d+*#]/.test(term) ? searchedByNumber : searchedByName;
  const rankOf = (person: PersonPresence) => {
    const fits = (searched: readonly string[]) => matchers.findIndex((matches) => matches(searched));
    const byName = fits(texts.names(person));
    if (byName >= 0 || !isLong) return byName;
    const byRest = fits(texts.all(person));
    return byRest < 0 ? byRest : matchers.length + byRest;
  };
  const found = persons
    .map((person) => ({ person, rank: rankOf(person) }))
    .filter(({ rank }) => rank >= 0)
    .sort((a, b) => a.rank - b.rank)
    .map(({ person }) => person);
  return { filteredList: found.slice(0, maxCount), haveMore: found.length > maxCount };
}

export interface Searched {
  readonly list: PresenceContactList;
  personOf(contact: Data<ContactListItem>): PersonPresence | undefined;
  routeOf(routeId: number): RoutePresence | undefined;
  readonly ownDeviceIds: ReadonlySet<number>;
  readonly recentMessagesLoading: boolean;
}

/** Who searches for a name wants to find everybody of that name, whether they are there or not. */
export function searchPresences(searched: Searched, search: PresenceSearch): PresenceList {
  const { searchTerm: term = '', groupFilter, maxResults } = search;
  const { list, ownDeviceIds } = searched;
  const personFilter = personFilters[(!term && search.onlineFilter) || 'All'];
  const contacts = search.withoutPersons ? [] : list.contacts;
  const persons = contacts
    .filter(({ visible, pendingIn }) => visible || pendingIn)
    .flatMap((contact) => searched.personOf(contact) ?? [])
    .filter(
      (person) =>
        personFilter(person) &&
        (!search.withPhoneNumberOnly || hasNumber(person)) &&
        (!groupFilter || person.isInGroup(groupFilter)),
    );

  const routeFilter = routeFilters[(!term && search.routeOnlineFilter) || 'All'];
  const isOwn = ({ phoneStatus }: RoutePresence) =>
    !!phoneStatus?.routeDeviceStatuses?.some(({ deviceId }) => ownDeviceIds.has(deviceId));
  const chosen = search.routeFilter === 'Own' ? isOwn : (route: RoutePresence) => !!route.routeBuddy?.visible;
  const entries = search.routeFilter === 'None' ? [] : list.routes;
  const routes = entries
    .flatMap(({ routeId }) => searched.routeOf(routeId) ?? [])
    .filter((route) => routeFilter(route) && chosen(route));

  const foundPersons = findPersons(persons, term, maxResults);
  const foundRoutes = filterList(routes, term, [textsOfRoute], maxResults);
  const used = new Set(
    [...foundPersons.filteredList, ...foundRoutes.filteredList].flatMap(({ groups }) => groups),
  );
  return {
    presences: foundPersons.filteredList,
    routePresences: foundRoutes.filteredList,
    groups: list.groups.filter(({ name }) => used.has(name)),
    otherGroups: list.groups,
    haveMore: foundPersons.haveMore || foundRoutes.haveMore,
    recentMessagesLoading: searched.recentMessagesLoading,
  };
}

/** Presences are replaced when they change, so looking at the objects is enough, however many there are. */
export const isSameResult = (a: PresenceList, b: PresenceList): boolean =>
  a.haveMore === b.haveMore &&
  a.recentMessagesLoading === b.recentMessagesLoading &&
  primitiveArrayEquals(a.presences, b.presences) &&
  primitiveArrayEquals(a.routePresences, b.routePresences) &&
  primitiveArrayEquals(
    a.groups.map(({ name }) => name),
    b.groups.map(({ name }) => name),
  );
