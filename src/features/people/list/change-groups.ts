import type { ChatService } from '#features/chat/contract/chat';
import { storedGroups } from '../contract/groups';
import type { PresenceService } from '../contract/presence';
import type { UpdateRouteBuddy } from '../update-route-buddy';
import type { PresenceEntry } from './presence-rows';

type Favourites = Pick<PresenceService, 'onFavorite'>;

export interface GroupActions {
  readonly chat: Pick<ChatService, 'updateChatBuddy'>;
  readonly updateRouteBuddy: UpdateRouteBuddy;
}

/** Puts persons and lines into other groups; `change` gets the groups that an entry is in. */
async function changeGroups(
  entries: readonly PresenceEntry[],
  change: (groups: readonly string[]) => readonly string[],
  { chat, updateRouteBuddy }: GroupActions,
): Promise<void> {
  await Promise.all(
    entries.map((entry) => {
      const newGroups = storedGroups(change(entry.groups));
      return 'routeId' in entry
        ? updateRouteBuddy({ routeId: entry.routeId, updateGroups: true, newGroups })
        : chat.updateChatBuddy(entry.jid ?? '', undefined, newGroups);
    }),
  );
}

const without = (groups: readonly string[], name: string) => groups.filter((group) => group !== name);

export const moveToGroup = (entry: PresenceEntry, from: string, to: string, actions: GroupActions) =>
  changeGroups([entry], (groups) => [...without(groups, from), to], actions);

export const addToGroup = (members: readonly PresenceEntry[], name: string, actions: GroupActions) =>
  changeGroups(members, (groups) => [...groups, name], actions);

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
  await changeGroups(members, (groups) => [...without(groups, name), newName], actions);
  await onFavorite.update((favourites) => [
    ...new Set(favourites.map((one) => (one === name ? newName : one))),
  ]);
}

/** The latest favourite stands first. */
export const markAsFav = (
  { onFavorite }: Favourites,
  name: string,
  favourite: boolean,
): Promise<readonly string[]> =>
  onFavorite.update((favourites) => [...(favourite ? [name] : []), ...without(favourites, name)]);
