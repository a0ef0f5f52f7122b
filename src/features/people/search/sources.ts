import { catchError, combineLatest, map, of, startWith } from 'rxjs';
import type { ContactClientService, RouteClientService } from '#api/clients/entities';
import type { Data } from '#api/contract/messages';
import { ContactRequest } from '#api/messages/contact-requests';
import type { Contact } from '#api/messages/contacts';
import { DaoQueryRequest } from '#api/messages/data-access';
import type { ContactListItem } from '#api/messages/presence';
import { GroupRoute, PersonRoute, Route } from '#api/messages/routes';
import { RouteBuddyListEntry } from '#api/messages/user-lists';
import type { ChatRoomPresence, RoomService } from '#features/chat/contract/rooms';
import { filterList } from '#foundation/contract/helpers';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';
import { fold, searchable, wordsForServer } from '#foundation/search';
import type { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { flattenEntries, type NavigationEntry, type NavigationService } from '#ui/frame/contract/navigation';
import type { PresenceService } from '../contract/presence';
import { numbersOfContact } from '../shared/contact-numbers';
import { detailOf } from '../shared/find-people';
import type { ObservedSource } from './providers';
import { observeRedials, type RedialEntry } from './redials';

const timeoutMsecs = 60_000;

type Texts = (key: string) => string;

/** The chat rooms. */
export const roomSource = (rooms: RoomService, say: Texts): ObservedSource<ChatRoomPresence> => ({
  type: 'ChatRoomPresence',
  title: () => say('app.rooms'),
  id: ({ jid }) => jid,
  requiredRights: ['AccessChatRooms', 'XmppSend'],
  find: ({ searchTerm, maxResults }) =>
    rooms
      .observePresenceList(timeoutMsecs, searchTerm, maxResults)
      .pipe(map(({ presences, haveMore }) => ({ result: presences, hasMore: haveMore }))),
});

/** With what tells people of the same name apart. */
export type FoundBuddy = Data<ContactListItem> & { readonly detail?: string };

/** Those whom the user has in the presence list. */
export const buddySource = (presence: PresenceService, say: Texts): ObservedSource<FoundBuddy> => ({
  type: 'ContactList',
  title: () => say('app.presence.category.buddies'),
  id: ({ jid }) => jid,
  supportsWithPhoneNumberOnly: true,
  find: ({ searchTerm, maxResults, onlyWithPhoneNumbers: withPhoneNumberOnly }) =>
    presence
      .observePresenceList(timeoutMsecs, {
        searchTerm,
        maxResults,
        withPhoneNumberOnly,
        routeFilter: 'None',
      })
      .pipe(
        map(({ presences, haveMore }) => ({
          result: presences.flatMap((person) =>
            person.contact ? { ...person.contact, detail: detailOf(person) } : [],
          ),
          hasMore: haveMore,
        })),
      ),
});

/** The people and companies of the server's address books. */
export const contactSource = (
  contacts: Pick<ContactClientService, 'observeQuery'>,
  say: Texts,
): ObservedSource<Contact> => ({
  type: 'Contact',
  title: () => say('entity.Contact'),
  id: ({ id }) => id,
  supportsWithPhoneNumberOnly: true,
  find: ({ searchTerm, maxResults, searchFilters, onlyWithPhoneNumbers }) => {
    const request = ContactRequest.of({ mode: searchFilters?.[0]?.textFilter ?? 'Both' });
    const query = DaoQueryRequest.of({
      request,
      searchQuery: wordsForServer(searchTerm),
      maxResults,
      fieldList: ['ApiList'],
      countFullList: true,
      queryEntityDisplays: true,
    });
    return contacts.observeQuery(query).pipe(
      map(({ full = [], fullCount }) => ({
        result: full.filter(
          (contact) => !onlyWithPhoneNumbers || numbersOfContact(contact).length,
        ) as Contact[],
        hasMore: fullCount > full.length,
        fullCount,
        searchFilters,
      })),
    );
  },
});

/**
 * All lines: first those of the presence list, which the server's answer does not repeat. Those of one person alone come
 * last, as the person is found as well.
 */
export const routeSource = (
  presence: PresenceService,
  routes: Pick<RouteClientService, 'observeQuery'>,
  displays: Pick<EntityDisplayService, 'get'>,
  say: Texts,
): ObservedSource<Data<RouteBuddyListEntry>> => ({
  type: 'RouteBuddy',
  title: () => say('app.route.list'),
  id: ({ routeId }) => routeId,
  supportsWithPhoneNumberOnly: true,
  find: ({ searchTerm, maxResults }) => {
    const query = DaoQueryRequest.of({
      searchQuery: searchTerm,
      maxResults,
      fieldList: ['ApiList'],
      countFullList: true,
      queryEntityDisplays: true,
    });
    const listed = presence.observePresenceList(timeoutMsecs, { searchTerm, withoutPersons: true }).pipe(
      map(({ routePresences }) => ({
        entries: routePresences.flatMap(({ routeBuddy }) => routeBuddy ?? []),
        haveMore: routePresences.length > maxResults,
      })),
      startWith({ entries: [], haveMore: false }),
    );
    const stored = routes.observeQuery(query).pipe(
      map(({ full = [], fullCount }) => ({
        entries: full.flatMap((route) =>
          route instanceof Route && route.displayInFrontend ? entryOf(route, displays) : [],
        ),
        haveMore: fullCount > maxResults,
      })),
      // Those of the presence list are known all the same.
      catchError(() => of({ entries: [], haveMore: false })),
    );
    return combineLatest([listed, stored]).pipe(
      map(([known, others]) => {
        const entries = [...known.entries, ...others.entries];
        const first = new Map(entries.toReversed().map((entry) => [entry.routeId, entry]));
        const found = entries.filter((entry) => first.get(entry.routeId) === entry);
        const isPersonal = ({ routeType }: Data<RouteBuddyListEntry>) => Number(routeType === 'PersonRoute');
        return {
          result: found.toSorted((a, b) => isPersonal(a) - isPersonal(b)).slice(0, maxResults),
          hasMore: known.haveMore || others.haveMore,
        };
      }),
    );
  },
});

function entryOf(route: Route, displays: Pick<EntityDisplayService, 'get'>): RouteBuddyListEntry {
  const display = displays.get('Route', route.id);
  return RouteBuddyListEntry.of({
    routeId: route.id,
    personId: route instanceof PersonRoute ? route.personId : 0,
    displayName: display?.shortDisplay || display?.fullDisplay || route.name || String(route.id),
    fullDisplay: display?.fullDisplay,
    preferredIdentity: route.preferredIdentity,
    numbers: route.destinations,
    internalNumber: route.internalNumber,
    routeType:
      route instanceof PersonRoute
        ? 'PersonRoute'
        : route instanceof GroupRoute
          ? 'GroupRoute'
          : 'OutgoingRoute',
    groupRouteType: route instanceof GroupRoute ? route.routeType : undefined,
    visible: false,
  });
}

/** Numbers that the user has called. */
export const redialSource = (
  calls: Parameters<typeof observeRedials>[0],
  say: Texts,
): ObservedSource<RedialEntry> => ({
  type: 'Redial',
  title: () => say('app.globalsearch.redial'),
  id: ({ number }) => number,
  supportsWithPhoneNumberOnly: true,
  find: ({ searchTerm, maxResults }) =>
    observeRedials(calls).pipe(
      map((redials) => {
        const texts = ({ displayValue, number }: RedialEntry) => [
          displayValue,
          number,
          PhonenumberHelper.getOnlyDigits(number),
        ];
        const found = filterList(redials, searchTerm, [texts], maxResults);
        return { result: found.filteredList, hasMore: found.haveMore };
      }),
    ),
});

/** What the menu leads to. */
export const navigationSource = (
  navigation: Pick<NavigationService, 'tree'>,
  say: Texts,
): ObservedSource<NavigationEntry> => ({
  type: 'NavigationApp',
  title: () => say('app.navigation'),
  id: ({ id }) => id,
  find: ({ searchTerm, maxResults }) => {
    const term = fold(searchTerm.trim());
    const fits = ({ translationKey, subEntries }: NavigationEntry) =>
      !subEntries && searchable(say(translationKey)).includes(term);
    const found = term
      ? flattenEntries(navigation.tree())
          .map(({ entry }) => entry)
          .filter(fits)
      : [];
    return of({ result: found.slice(0, maxResults), hasMore: found.length > maxResults });
  },
});
