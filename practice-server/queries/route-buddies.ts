/*
 * Keeps for each user a list of telephone lines, answers queries for it and takes changes to
 * single entries. A list is made at its first use from the group lines of the company and is held
 * in memory from then on. An update by the user and a new list type in their settings both end in
 * one dispatcher, which carries the new entry to the open subscriptions of that user. The state of
 * the phones is not part of the entries; it is read from the company and sent as a message of its
 * own.
 */
import { RoutePhoneStatusList, type RoutePhoneStatusUpdate } from '#api/messages/phone-status';
import { GroupRoute, PersonRoute } from '#api/messages/routes';
import {
  RouteBuddyListEntry,
  RouteBuddyListRequest,
  RouteBuddyListResponse,
  RouteBuddyListUpdateRequest,
  RouteBuddyListUpdateResponse,
} from '#api/messages/user-lists';
import type { User } from '#api/messages/users';
import { EventDispatcher } from '#foundation/contract/events';
import { placeIn } from '../company/contact-lists';
import { groupId } from '../company/ids';
import type { Server } from '../server';
import { type Handler, Refusal, requireLogin } from './exchange';
import { gather } from './gather';

/** The lines that everybody keeps beside their contacts; at first those of the teams. */
export function routeBuddies({ company, clock }: Server): [string, Handler][] {
  // By user id, then by route id. The inner Map keeps the order of insertion, which is also the
  // order of the entries in the answer.
  const lists = new Map<number, Map<number, RouteBuddyListEntry>>();
  const changed = new EventDispatcher<{ userId: number; entry: RouteBuddyListEntry }>();
  const listOf = (userId: number) => {
    const lines = company.all('Route').filter((route) => route instanceof GroupRoute);
    const list = lists.get(userId) ?? new Map(lines.map((line) => [line.id, entryOf(line)]));
    lists.set(userId, list);
    return list;
  };
  /** Everybody has the list that they want. */
  const arrange = (user: User) => {
    // Without a list there is nothing to arrange yet. Replacing the value of an existing key is
    // fine during the loop, as a Map does not visit that key again.
    for (const [id, entry] of lists.get(user.id) ?? []) {
      // Nobody but the user has put it there.
      if (entry.routeType === 'PersonRoute') continue;
      const isOwnGroup = !!user.groupsIds?.includes(groupId(department));
      const place = placeIn(company, user.settings?.routeBuddyListType, department, isOwnGroup);
      const arranged = RouteBuddyListEntry.of({ ...entry, ...place });
      lists.get(user.id)!.set(id, arranged);
      if (!arranged.equals(entry)) changed.trigger({ userId: user.id, entry: arranged });
    }
  };
  const wanted = new Map<number, string | undefined>();
  company.onChange.on(({ kind, id }) => {
    const user = kind === 'User' && (company.get(kind, id) as User | undefined);
    if (!user) return;
    const list = user.settings?.routeBuddyListType;
    // Until a change of the user has been seen, the type counts as 'CompanyByGroups'. A first
    // change with this type therefore arranges nothing, a second one with another type does, and a
    // third one with that same type does nothing again.
    if (wanted.has(user.id) ? wanted.get(user.id) !== list : list !== 'CompanyByGroups') arrange(user);
    wanted.set(user.id, list);
  });

  const read: Handler = (request, exchange) => {
    if (!(request instanceof RouteBuddyListRequest)) throw new Refusal('INVALID_QUERY', 'Ask for the list.');
    const userId = requireLogin(exchange.asker).account.user.userId ?? 0;
    const respond = (added: RouteBuddyListEntry[], reset: boolean) =>
      RouteBuddyListResponse.of({ userId, added, reset, version: String(clock.now()) });
    const statuses = (ids: Iterable<number>) =>
      RoutePhoneStatusList.of({
        now: clock.now(),
        routePhoneStatusUpdates: [...ids].flatMap(
          (id) => (company.get('RoutePhoneStatus', id) as RoutePhoneStatusUpdate | undefined) ?? [],
        ),
      });

    const list = listOf(userId);
    if (exchange.subscribe) {
      exchange.onEnd(
        changed.on(({ userId: owner, entry }) => {
          // One dispatcher serves all users, so the entries of others are passed over here.
          if (owner !== userId) return;
          exchange.answer(respond([entry], false));
          if (request.subscribeForPresence) exchange.answer(statuses([entry.routeId]));
        }),
      );
      const tell = gather<number>((ids) => exchange.answer(statuses(ids)));
      // This is the same Map that an update writes to, so a line that is added later is watched as
      // well.
      const stop = company.onChange.on(({ kind, id }) => {
        if (kind === 'RoutePhoneStatus' && list.has(Number(id))) tell(Number(id));
      });
      exchange.onEnd(stop);
    }
    // The whole list goes out with reset set, while the entries that are pushed later come one at
    // a time without it.
    return [
      respond([...list.values()], true),
      ...(request.subscribeForPresence ? [statuses([...list.keys()])] : []),
    ];
  };

  const write: Handler = (request, { asker }) => {
    if (!(request instanceof RouteBuddyListUpdateRequest))
      throw new Refusal('INVALID_QUERY', 'Name the line.');
    const userId = requireLogin(asker).account.user.userId ?? 0;
    // A new value counts only together with its update flag; without the flag the old value stays,
    // whatever the new one says.
    const { routeId, updateDisplayName, newDisplayName, updateGroups, newGroups, updateVisible, newVisible } =
      request;
    const route = company.get('Route', routeId);
    if (!(route instanceof GroupRoute || route instanceof PersonRoute))
      throw new Refusal('NOT_FOUND', 'There is no such line.');
    const list = listOf(userId);
    const before = list.get(routeId);
    const entry = RouteBuddyListEntry.of({
      ...(before ?? entryOf(route)),
      ...(updateDisplayName && { displayName: newDisplayName }),
      ...(updateGroups && { groups: newGroups }),
      ...(updateVisible && { visible: newVisible }),
    });
    // A line that was not in the list before gives 'Ok' even when no flag is set, because the list
    // has grown by it.
    const result = before && entry.equals(before) ? 'Unchanged' : 'Ok';
    list.set(routeId, entry);
    if (result === 'Ok') changed.trigger({ userId, entry });
    return RouteBuddyListUpdateResponse.of({ result, userId, routeId });
  };

  return [
    ['/access/routeBuddy/query', read],
    ['/access/routeBuddy/update', write],
  ];
}

/** Whose calls the teams take. */
const department = 'Kundendienst';

const entryOf = (route: GroupRoute | PersonRoute) =>
  RouteBuddyListEntry.of({
    routeId: route.id,
    displayName: route.name,
    fullDisplay: route.name,
    internalNumber: route.internalNumber,
    numbers: route.destinations,
    ...(route instanceof PersonRoute
      ? { routeType: 'PersonRoute', personId: route.personId }
      : { routeType: 'GroupRoute', groupRouteType: route.routeType, groups: [department] }),
  });
