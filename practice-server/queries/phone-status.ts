/*
 * Answers three paths with the current state of the ids a client names, and then with every change
 * to them. Each content of the request adds ids to a set or takes some out; a listener on the
 * store compares changes with that set.
 */
import type { Message } from '#api/codec/message';
import {
  DevicePhoneStatusList,
  type DevicePhoneStatusUpdate,
  PersonPhoneStatusList,
  type PersonPhoneStatusUpdate,
  PhoneStatusSubscribeQueryContent,
  RoutePhoneStatusList,
  type RoutePhoneStatusUpdate,
} from '#api/messages/phone-status';
import type { Server } from '../server';
import type { Handler } from './exchange';
import { gather } from './gather';

/** The state of people, lines and devices, for as many ids as the client watches at the time. */
export function phoneStatus({ company, clock }: Server): [string, Handler][] {
  const path = <T extends Message>(kind: string, list: (updates: T[], now: number) => Message): Handler => {
    // Ids without a stored state are left out of the list.
    const find = (ids: Iterable<string | number>) =>
      list(
        [...ids].flatMap((id) => (company.get(kind, id) as T | undefined) ?? []),
        clock.now(),
      );
    return (content, exchange) => {
      // Runs for the first content only, so there is one listener per exchange and later contents
      // change the same set.
      const watched = exchange.remember(() => {
        const ids = new Set<string>();
        // Three ids that change in one go become one answer, with the state read when it is sent.
        const tell = gather<string>((changed) => exchange.answer(find(changed)));
        const stop = company.onChange.on((change) => {
          // Ids are compared as strings, so 7 and "7" are the same.
          const id = String(change.id);
          if (change.kind === kind && ids.has(id)) tell(id);
        });
        exchange.onEnd(stop);
        return ids;
      });
      const { subscribeIds, unsubscribeIds } =
        content instanceof PhoneStatusSubscribeQueryContent
          ? content
          : new PhoneStatusSubscribeQueryContent();
      const added = [...(subscribeIds?.keys() ?? [])];
      for (const id of added) watched.add(String(id));
      // Removal comes second: an id in both lists is answered once but not watched.
      for (const id of unsubscribeIds ?? []) watched.delete(String(id));
      // Only the ids named in this content, not all that are watched.
      return find(added);
    };
  };

  return [
    [
      '/chat/phonestatus',
      path<PersonPhoneStatusUpdate>('PersonPhoneStatus', (phoneStatusUpdates, now) =>
        PersonPhoneStatusList.of({ phoneStatusUpdates, now }),
      ),
    ],
    [
      '/call/routestatus',
      path<RoutePhoneStatusUpdate>('RoutePhoneStatus', (routePhoneStatusUpdates, now) =>
        RoutePhoneStatusList.of({ routePhoneStatusUpdates, now }),
      ),
    ],
    [
      '/call/devicestatus',
      path<DevicePhoneStatusUpdate>('DevicePhoneStatus', (devicePhoneStatusUpdates, now) =>
        DevicePhoneStatusList.of({ devicePhoneStatusUpdates, now }),
      ),
    ],
  ];
}
