import type { RouteBuddyListClientService } from '#api/clients/functions';
import { RouteBuddyListUpdateRequest } from '#api/messages/user-lists';
import type { ChatService } from '#features/chat/contract/chat';
import { getLogger } from '#foundation/contract/logging';
import type { PresenceService } from '../contract/presence';
import type { PresenceEntry } from './presence-rows';

const log = getLogger('PresenceGroups');

type Favourites = Pick<PresenceService, 'onFavorite'>;

export interface GroupActions {
  readonly chat: Pick<ChatService, 'updateChatBuddy'>;
  readonly routeBuddies: Pick<RouteBuddyListClientService, 'update'>;
  readonly userId: number;
  /** For those who are left without a group. */
  readonly others: string;
}

/** Puts persons and lines into other groups; `change` gets the groups that an entry is in. */
async function changeGroups(
  entries: readonly PresenceEntry[],
  change: (groups: readonly string[]) => string[],
  { chat, routeBuddies, userId, others }: GroupActions,
): Promise<void> {
  await Promise.all(
    entries.map((entry) => {
      const groups = change(entry.groups);
      const newGroups = groups.length ? groups : [others];
      if (!('routeId' in entry)) return chat.updateChatBuddy(entry.jid ?? '', undefined, newGroups);
      const { routeId } = entry;
      return routeBuddies.update(
        RouteBuddyListUpdateRequest.of({ userId, routeId, updateGroups: true, newGroups }),
      );
    }),
  );
}

const without = (groups: readonly string[], name: string) => groups.filter((group) => group !== name);

export const moveToGroup = (entry: PresenceEntry, from: string, to: string, actions: GroupActions) =>
  changeGroups([entry], (groups) => [...new Set([...without(groups, from), to])], actions);

export const addToGroup = (members: readonly PresenceEntry[], name: string, actions: GroupActions) =>
  changeGroups(members, (groups) => [...new Set([...groups, name])], actions);

export const deleteGroup = (members: readonly PresenceEntry[], name: string, actions: GroupActions) =>
  changeGroups(members, (groups) => without(groups, name), actions);

/** A favourite stays one, in its place. */
export async function renameGroup(
  members: readonly PresenceEntry[],
  name: string,
  newName: string,
  { onFavorite }: Favourites,
  actions: GroupActions,
): Promise<void> {
  await changeGroups(members, (groups) => [...new Set([...without(groups, name), newName])], actions);
  const favourites = onFavorite.value ?? [];
  if (!favourites.includes(name)) return;
  await onFavorite.set([...new Set(favourites.map((one) => (one === name ? newName : one)))]);
}

/** The latest favourite stands first. */
export function markAsFav({ onFavorite }: Favourites, name: string, favourite: boolean): void {
  const before = onFavorite.value ?? [];
  if (!name || before.includes(name) === favourite) return;
  const after = favourite ? [name, ...before] : without(before, name);
  onFavorite.set(after).catch((error: unknown) => log.reason('Update favorites', error)());
}
