import { defer, EMPTY, NEVER, Subject } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { LoggedInUser } from '#api/contract/connection';
import { DaoQueryResponse } from '#api/messages/data-access';
import { PersonPhoneStatusUpdate } from '#api/messages/phone-status';
import {
  ContactListItem,
  PresencePresenceStatus,
  PresenceUpdate,
  VcardAddress,
  VcardPerson,
} from '#api/messages/presence';
import { RouteRow } from '#api/messages/route-administration';
import { GroupRoute } from '#api/messages/routes';
import { RouteBuddyListEntry } from '#api/messages/user-lists';
import {
  DataEventDispatcher,
  EventDispatcher,
  readingPaceMsecs,
  SettableDataEventDispatcher,
} from '#foundation/contract/events';
import { pendingGroup } from '../contract/groups';
import type { PersonPresence, PresenceList } from '../contract/presence';
import type { Vcard } from '../contract/vcards';
import { PresenceServiceImpl, type PresenceSources } from './presence-service';

const contact = (name: string, fields: Partial<ContactListItem> = {}) =>
  ContactListItem.of({ jid: `${name}@orvane.example`, name, ...fields });
const presence = (name: string, status: Partial<PresencePresenceStatus>) =>
  PresenceUpdate.of({ chatId: `${name}@orvane.example`, name, status: PresencePresenceStatus.of(status) });
const phone = (id: number, fields: Partial<PersonPhoneStatusUpdate> = {}) =>
  PersonPhoneStatusUpdate.of({ id, timestamp: 1, online: true, ...fields });

function setUp({ userChatId = 'lena@orvane.example' } = {}) {
  const chat = {
    onContactList: new DataEventDispatcher<ContactListItem[]>(),
    onPresenceUpdate: new EventDispatcher<PresenceUpdate[]>(),
    onPhoneStatusUpdate: new EventDispatcher<PersonPhoneStatusUpdate>(),
    onTypingIndication: new EventDispatcher(),
    onUnreadMessagesChange: new EventDispatcher<string>(),
    onRecentMessages: new DataEventDispatcher(),
    getPresences: async () => [presence('david', { online: true })],
    getPhoneStatuses: async () => [phone(104, { chatId: 'david@orvane.example', talking: true })],
    getNumberOfUnreadMessages: async () => 2,
    isChatRoom: (jid: string) => jid.includes('@rooms.'),
  };
  const statuses = new Map<number, Subject<PersonPhoneStatusUpdate>>();
  const followed = { observeStatus: () => NEVER };
  const onVcardUpdate = new EventDispatcher<Vcard>();
  const routeRows = { query: vi.fn(async () => DaoQueryResponse.of({ full: [] })) };
  const lines = new DataEventDispatcher<RouteBuddyListEntry[]>();
  const favourites = new SettableDataEventDispatcher<readonly string[]>(undefined, true, []);
  const service = new PresenceServiceImpl({
    chat,
    routeBuddies: { onList: lines, onPhoneStatusUpdate: new EventDispatcher() },
    vcards: { onVcardUpdate, getVcardCached: () => undefined, observeVcard: () => EMPTY },
    phones: {
      persons: {
        observeStatus: (id: number) =>
          defer(() => {
            const status = new Subject<PersonPhoneStatusUpdate>();
            statuses.set(id, status);
            return status;
          }),
      },
      routes: followed,
      devices: followed,
    },
    displays: { get: () => undefined, onUpdateByType: () => () => {} },
    routeRows,
    devices: routeRows,
    login: { user: new DataEventDispatcher<LoggedInUser>({ userId: 1, userPersonId: 103, userChatId }) },
    favourites,
    ownDeviceIds: () => new Set([7]),
    sortByLastName: () => false,
    serverNow: () => Date.now() - 60_000,
  } as unknown as PresenceSources);
  const search = (wanted: Parameters<typeof service.observePresenceList>[1]) => {
    let found: PresenceList | undefined;
    service.observePresenceList(0, wanted).subscribe((list) => {
      found = list;
    });
    return () => found;
  };
  return { service, chat, lines, favourites, routeRows, statuses, onVcardUpdate, search };
}

const names = (list: PresenceList | undefined) => list?.presences.map(({ displayName }) => displayName);

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());
const soon = () => vi.advanceTimersByTimeAsync(20);

describe('the contact list', () => {
  it('has favourites first, then requests, then groups by name, and the rest last', async () => {
    const { service, chat, lines, favourites } = setUp();
    lines.trigger([]);
    chat.onContactList.trigger([
      contact('anna', { groups: ['alpha'] }),
      contact('bert', { groups: ['Beta'] }),
      contact('clara'),
      // Another client has written what its user read.
      contact('dora', { groups: ['Weitere'] }),
      contact('david', { visible: false, pendingIn: true }),
    ]);
    const groups = () => service.onPresenceContactList.value?.groups.map(({ name }) => name);
    expect(groups()).toEqual([pendingGroup, 'alpha', 'Beta', 'Others']);
    await favourites.set(['Beta']);
    expect(groups()).toEqual(['Beta', pendingGroup, 'alpha', 'Others']);
  });

  it('shows the lines to somebody who has no chat', async () => {
    const { lines, search } = setUp({ userChatId: '' });
    lines.trigger([RouteBuddyListEntry.of({ routeId: 82, displayName: 'Störungsannahme' })]);
    const list = search({ routeFilter: 'All' });
    await soon();
    expect(list()?.routePresences.map(({ displayName }) => displayName)).toEqual(['Störungsannahme']);
  });

  it('leaves nothing behind of somebody or a line that was removed', async () => {
    const { service, chat, lines } = setUp();
    lines.trigger([RouteBuddyListEntry.of({ routeId: 82, visible: true })]);
    chat.onContactList.trigger([contact('anna', { groups: ['Sales'] }), contact('bert')]);
    lines.trigger([]);
    chat.onContactList.trigger([contact('bert')]);
    expect(service.getPersonPresenceCached('anna@orvane.example')?.contact).toBeUndefined();
    expect(service.getPersonPresenceCached('bert@orvane.example')?.contact).toBeDefined();
    expect(service.getRoutePresenceCached(82)?.routeBuddy).toBeUndefined();
  });
});

describe('a search', () => {
  it.each([
    [{}, ['anna', 'bert', 'clara']],
    [{ onlineFilter: 'ChatOnline' }, ['anna']],
    [{ onlineFilter: 'Online' }, ['anna', 'bert']],
    [{ onlineFilter: 'Online', searchTerm: 'clara' }, ['clara']],
    [{ groupFilter: 'Sales', searchTerm: 'a' }, ['anna']],
    [{ withPhoneNumberOnly: true }, ['clara']],
    [{ searchTerm: '4710141' }, ['clara']],
    [{ searchTerm: 'clar' }, ['clara', 'anna']],
    [{ searchTerm: 'or' }, []],
    [{ searchTerm: 'orvane' }, ['anna', 'bert', 'clara']],
  ] as const)('for %o finds %o', async (wanted, found) => {
    const { chat, lines, onVcardUpdate, search } = setUp();
    lines.trigger([]);
    chat.onContactList.trigger([
      contact('anna', { groups: ['Sales'] }),
      contact('bert', { personId: 102 }),
      contact('clara'),
    ]);
    chat.onPresenceUpdate.trigger([presence('anna', { online: true }), presence('clara', { online: false })]);
    chat.onPhoneStatusUpdate.trigger(phone(102));
    const personAddress = VcardAddress.of({ phone1: '+49 221 4710-141' });
    onVcardUpdate.trigger(VcardPerson.of({ jid: 'clara@orvane.example', personAddress }));
    onVcardUpdate.trigger(VcardPerson.of({ jid: 'anna@orvane.example', companyName: 'Clarity' }));
    const list = search(wanted);
    await soon();
    expect(names(list())).toEqual(found);
  });

  it('for the beginnings of both names finds these before whoever has the letters somewhere', async () => {
    const { chat, lines, search } = setUp();
    lines.trigger([]);
    chat.onContactList.trigger([
      contact('adrian', { name: 'Adrian Gruber' }),
      contact('anna', { name: 'Anna Berg' }),
    ]);
    const list = search({ searchTerm: 'an be' });
    await soon();
    expect(names(list())).toEqual(['Anna Berg', 'Adrian Gruber']);
  });

  it('keeps whoever has not changed, so that only one row is drawn anew', async () => {
    const { chat, lines, search } = setUp();
    lines.trigger([]);
    chat.onContactList.trigger([contact('anna'), contact('bert')]);
    const list = search({});
    await soon();
    const before = list()!.presences;
    chat.onPresenceUpdate.trigger([presence('bert', { online: true, status: 'Away' })]);
    await soon();
    // In a company of thousands, somebody changes all the time.
    expect(list()!.presences).toBe(before);
    await vi.advanceTimersByTimeAsync(readingPaceMsecs);
    const after = list()!.presences;
    expect(after[0]).toBe(before[0]);
    expect(after[1]?.chatStatus).toBe('Away');
  });
});

describe('a person', () => {
  it('is told once for all changes of one turn, by address or by id', async () => {
    const { service, chat } = setUp();
    const heard: PersonPresence[] = [];
    service.observePersonPresence('Anna@orvane.example/phone', 101, 0).subscribe((one) => heard.push(one));
    chat.onPresenceUpdate.trigger([presence('anna', { online: true })]);
    chat.onPhoneStatusUpdate.trigger(phone(101, { chatId: 'anna@orvane.example', talking: true }));
    chat.onUnreadMessagesChange.trigger('anna@orvane.example');
    await soon();
    expect(heard.at(-1)).toMatchObject({
      personId: 101,
      chatStatus: 'Online',
      simplePhoneStatus: 'Talking',
      numberOfUnreadMessages: 2,
    });
    expect(heard.length).toBeLessThanOrEqual(2);
  });

  it('is known from before the window opened', async () => {
    const { service } = setUp();
    await soon();
    expect(service.getPersonPresenceCached('david@orvane.example')).toMatchObject({
      chatStatus: 'Online',
      simplePhoneStatus: 'Talking',
    });
  });

  it('outside the list is followed for as long as somebody looks', async () => {
    const { service, statuses } = setUp();
    const watching = service.observePersonPresence(undefined, 555, 0).subscribe();
    await soon();
    statuses.get(555)!.next(phone(555, { dnd: true }));
    expect(service.getPersonPresenceCached(undefined, 555)?.simplePhoneStatus).toBe('Dnd');
    // The server may be slow at any time.
    statuses.get(555)!.error('No phone status');
    await vi.advanceTimersByTimeAsync(30_000);
    expect(statuses.get(555)?.observed).toBe(true);
    watching.unsubscribe();
    await soon();
    expect(statuses.get(555)?.observed).toBe(false);
  });

  it("wraps a call up until the server's clock says that it is over", async () => {
    const { service, chat } = setUp();
    const now = Date.now() - 60_000;
    chat.onPhoneStatusUpdate.trigger(phone(101, { busyUntil: now + 5000 }));
    chat.onPhoneStatusUpdate.trigger(phone(102, { busyUntil: now - 5000 }));
    const states = () =>
      [101, 102].map((id) => service.getPersonPresenceCached(undefined, id)?.simplePhoneStatus);
    expect(states()).toEqual(['BusyReworking', 'Online']);
    await vi.advanceTimersByTimeAsync(5000);
    expect(states()).toEqual(['Online', 'Online']);
  });

  it('is no room', async () => {
    const { service } = setUp();
    await expect(service.getPersonPresence('nordlicht@rooms.orvane.example')).rejects.toThrow('no data');
  });
});

describe('a line', () => {
  it('needs a time limit where one answer is wanted', async () => {
    const { service } = setUp();
    await expect(service.getRoutePresence(0, 82)).rejects.toThrow('you have to specify a timeout');
    const waiting = expect(service.getRoutePresence(2000, 82)).rejects.toThrow('line 82');
    await vi.advanceTimersByTimeAsync(2001);
    await waiting;
  });

  it('gets its name in one request with others, and again later when that fails', async () => {
    const { service, lines, routeRows } = setUp();
    lines.trigger([]);
    routeRows.query.mockRejectedValueOnce('offline');
    const route = GroupRoute.of({ id: 82, name: 'Störungsannahme' });
    routeRows.query.mockResolvedValueOnce(DaoQueryResponse.of({ full: [RouteRow.of({ route })] }));
    const heard: string[] = [];
    service.observeRoutePresence(0, 82).subscribe(({ displayName }) => heard.push(displayName));
    service.observeRoutePresence(0, 83).subscribe();
    await vi.advanceTimersByTimeAsync(110);
    expect(routeRows.query).toHaveBeenLastCalledWith(expect.objectContaining({ ids: [82, 83] }));
    await vi.advanceTimersByTimeAsync(300);
    expect(routeRows.query).toHaveBeenCalledOnce();
    await vi.advanceTimersByTimeAsync(150);
    expect(heard).toEqual(['Störungsannahme']);
  });
});
