import { lastValueFrom, toArray } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { DaoQueryResponse } from '#api/contract/entities';
import { ResolvedPhoneNumber } from '#api/messages/active-calls';
import { PersonRoute, RouteNumberContext } from '#api/messages/routes';
import { VoipSettingsInfoResponse } from '#api/messages/telephony-settings';
import { RouteBuddyListEntry } from '#api/messages/user-lists';
import { Settings, User } from '#api/messages/users';
import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import { PhoneNumberServiceImpl } from './phone-number-service';

const lineWith = (activeRouteId: number) =>
  VoipSettingsInfoResponse.of({
    activeRouteId,
    activeRouteNumberContext: RouteNumberContext.of({ countryCode: '49' }),
  });

const localContacts = new Map([
  [
    '+4943155501',
    {
      entry: { firstName: 'Emil', lastName: 'Lindqvist', address: { phone1: '0431 / 555-01' } },
      addressbookName: 'Kunden',
    },
  ],
]);

function setUp() {
  const answers = new EventDispatcher<{ content: unknown }>();
  const telephony = new DataEventDispatcher(lineWith(1));
  const user = new DataEventDispatcher<User>();
  const resolve = vi.fn(async () =>
    ResolvedPhoneNumber.of({ numberType: 'External', displayName: 'Großmann' }),
  );
  const contactList = {
    routes: [RouteBuddyListEntry.of({ routeId: 7, displayName: 'Zentrale', internalNumber: '100' })],
    contacts: [{ jid: 'jonas@orvane.example', personId: 2 }],
  };
  const service = new PhoneNumberServiceImpl({
    client: { api: { onQueryContentFromServer: answers }, resolve },
    people: {
      onPresenceContactList: new DataEventDispatcher(contactList),
      getPersonPresenceCached: () => ({ internalNumber: '141', displayName: 'Jonas Keller', personId: 2 }),
    },
    displays: { get: (_: string, id: number) => ({ fullDisplay: `Leitung ${id}` }) },
    telephony,
    user,
    texts: { getTranslation: (key: string) => key },
    localOwners: { findByNumber: async (number: string) => localContacts.get(number) },
    nameOfSpecial: () => 'Sprachnachrichten',
  } as never);
  const learn = () =>
    answers.trigger({
      content: DaoQueryResponse.of({
        full: [
          PersonRoute.of({ id: 9, personId: 5, internalNumber: '155', preferredIdentity: '0221 4710155' }),
        ],
      }),
    });
  return { learn, resolve, service, telephony, user };
}

it.each([
  ['100', { source: 'Presence', displayName: 'Zentrale', routeId: 7 }],
  ['141', { source: 'Presence', displayName: 'Jonas Keller', personId: 2 }],
  ['155', { source: 'KnownRoutes', displayName: 'Leitung 9', personId: 5 }],
  ['0431 55501', { source: 'LocalAddress', displayName: 'Emil Lindqvist', displayNumber: '+49 431 555-01' }],
  ['112', { source: 'Emergency', numberType: 'Emergency' }],
  ['listen7', { numberType: 'Special', displayName: 'Sprachnachrichten' }],
])('knows %s without asking the server', async (number, expected) => {
  const { learn, resolve, service } = setUp();
  learn();
  expect(await service.resolve(number)).toMatchObject(expected);
  expect(resolve).not.toHaveBeenCalled();
});

it('names people of local address books as the user sorts them', async () => {
  const { service, user } = setUp();
  user.trigger(User.of({ settings: Settings.of({ sortRoutesByLastName: true }) }));
  expect(await service.resolve('0431 55501')).toMatchObject({ displayName: 'Lindqvist, Emil' });
});

it('asks the server once for a number, however it is written, until the line changes', async () => {
  const { resolve, service, telephony } = setUp();
  await Promise.all([service.resolve('0231 55010'), service.resolve('023155010')]);
  expect(await service.resolve('0231 550 10')).toMatchObject({ source: 'Server', displayName: 'Großmann' });
  expect(resolve).toHaveBeenCalledTimes(1);
  telephony.trigger(lineWith(2));
  await service.resolve('023155010');
  expect(resolve).toHaveBeenCalledTimes(2);
});

it('asks again after a failure, and says at once what it can', async () => {
  const { resolve, service } = setUp();
  resolve.mockRejectedValueOnce(new Error('Disconnect'));
  expect(await service.resolve('0231 55010')).toMatchObject({ numberType: 'Invalid' });
  const told = await lastValueFrom(service.resolveObserve('0231 55010').pipe(toArray()));
  expect(told.map(({ source }) => source)).toEqual(['Normalize', 'Server']);
  expect(await service.resolve('Jonas?')).toBeUndefined();
});

it.each([
  ['+49 231 55010', true],
  ['23155010', true],
  [' 23155010', false],
  ['100', false],
  ['12', false],
  ['112', false],
  ['0231 55010', false],
  ['0221 4710155', true],
])('%s leads outside: %s', async (number, isPublic) => {
  const { learn, service } = setUp();
  learn();
  expect(await service.isPublicNumber(number)).toBe(isPublic);
});
