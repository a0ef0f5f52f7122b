import { lastValueFrom, of, Subject } from 'rxjs';
import { describe, expect, it, vi } from 'vitest';
import { Company, Person } from '#api/messages/contacts';
import { GroupRoute } from '#api/messages/routes';
import { SearchRequest, type SearchResultCategory } from '../contract/search';
import { GlobalSearchServiceImpl } from './global-search-service';
import { createProvider, type ObservedSource } from './providers';
import { withoutRepetitions } from './repetitions';
import { dialoutPlace, movePlace, placesIn } from './result-ring';
import { routeSource } from './sources';

const source = (type: ObservedSource<number>['type'], more: Partial<ObservedSource<number>> = {}) => {
  const results = new Subject<{ result: number[] }>();
  const find = vi.fn(() => results);
  return {
    results,
    find,
    provider: createProvider({ type, title: () => type, id: (n) => n, find, ...more }),
  };
};

describe('a search request', () => {
  it('takes what can be read of 200 letters, and filters only for chosen kinds', () => {
    expect(new SearchRequest(undefined, `\u0007${'a'.repeat(250)}`).searchTerm).toHaveLength(199);
    const filters = [{ textFilter: 'Person' }] as const;
    expect(new SearchRequest(undefined, '', filters).searchFilters).toBeUndefined();
    expect(new SearchRequest([], '', filters).searchFilters).toBe(filters);
  });
});

describe('the search for everything', () => {
  it('asks whoever the user may ask, and gathers the answers in their order', () => {
    const contacts = source('Contact', { supportsWithPhoneNumberOnly: true });
    const rooms = source('ChatRoomPresence', { requiredRights: ['XmppSend'] });
    const forbidden = source('RouteBuddy', { requiredRights: ['AccessVoipFrontend'] });
    const service = new GlobalSearchServiceImpl(
      [contacts, rooms, forbidden].map(({ provider }) => provider as never),
      { hasRight: (right) => right === 'XmppSend' },
    );
    let found: readonly SearchResultCategory[] = [];
    const running = service.search(new SearchRequest(undefined, 'a'), 10, 5, (all) => {
      found = all;
    });
    expect(found.map(({ loading }) => loading)).toEqual([true, true]);
    rooms.results.next({ result: [7] });
    contacts.results.error('Too much');
    expect(found).toMatchObject([
      { typeName: 'Contact', failed: true, failure: 'Too much' },
      { typeName: 'ChatRoomPresence', result: [7], loading: false },
    ]);
    expect(contacts.find).toHaveBeenCalledWith(expect.objectContaining({ maxResults: 5 }));
    running.cancel();
    expect(rooms.results.observed).toBe(false);
    service.search(new SearchRequest(['Contact'], 'Tel.: 0221 4710'), 10, 5, () => {});
    const searchTerm = '0221 4710';
    expect(contacts.find).toHaveBeenLastCalledWith(expect.objectContaining({ searchTerm, maxResults: 10 }));
  });
});

it('a colleague whom several lists know is one result, with the line that is theirs alone', () => {
  const category = (typeName: string, result: readonly object[]) =>
    ({ typeName, result }) as unknown as SearchResultCategory;
  const found = withoutRepetitions([
    category('ContactList', [{ personId: 141 }]),
    category('Contact', [Person.of({ id: 141 }), Person.of({ id: 7 }), Company.of({ id: 141 })]),
    category('RouteBuddy', [
      { routeId: 1, personId: 141, routeType: 'PersonRoute' },
      { routeId: 2, personId: 9, routeType: 'PersonRoute' },
      { routeId: 3, personId: 9, routeType: 'PersonRoute' },
      { routeId: 4, personId: 0, routeType: 'GroupRoute' },
    ]),
  ]);
  expect(found.map(({ result }) => result.length)).toEqual([1, 2, 3]);
});

it('lines of the presence list stay first and in their order when the server finds them as well, before those of one person', async () => {
  const listed = [4, 1, 2].map((routeId) => ({
    routeBuddy: { routeId, routeType: routeId === 4 ? 'PersonRoute' : 'GroupRoute' },
  }));
  const stored = [1, 3].map((id) => GroupRoute.of({ id, displayInFrontend: true }));
  const found = routeSource(
    { observePresenceList: () => of({ routePresences: listed, haveMore: false }) } as never,
    { observeQuery: () => of({ full: stored, fullCount: 2 }) } as never,
    { get: () => undefined },
    (key) => key,
  ).find({ searchTerm: 'a', maxResults: 3, onlyWithPhoneNumbers: false });
  const { result } = await lastValueFrom(found);
  expect(result.map(({ routeId }) => routeId)).toEqual([1, 2, 3]);
});

describe('the arrow keys', () => {
  const categories = [
    { typeName: 'Contact', result: [1, 2], id: (n: number) => n },
    { typeName: 'RouteBuddy', result: [1], id: (n: number) => n },
  ] as unknown as SearchResultCategory[];
  const contact = (id: number | string) => ({ type: 'Contact' as const, id });
  const line = (id: number | string) => ({ type: 'RouteBuddy' as const, id });

  it.each([
    ['from nowhere to the first result', false, undefined, 1, contact(1)],
    ['over the end to calling a number', true, line(1), 1, dialoutPlace],
    ['over the end to the first name', false, line(1), 1, contact('none')],
    ['back over the start', true, dialoutPlace, -1, line(1)],
    ['several steps at once', false, contact(1), 3, line(1)],
    ['nowhere without a step', false, contact(1), 0, contact(1)],
  ])('lead %s', (_, isNumber, from, steps, to) => {
    expect(movePlace(placesIn(categories, isNumber ? [dialoutPlace] : []), from, steps)).toEqual(to);
  });
});
