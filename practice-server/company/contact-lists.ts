import type { Location } from '#api/messages/organisation';
import type { ChatBuddyListType, RouteBuddyListType, Settings, User } from '#api/messages/users';
import type { EntityStore } from '../entities/store';
import { gather } from '../queries/gather';
import type { Server } from '../server';
import { locationId } from './ids';

/** Where somebody, or a line, stands in the contact list of a user who wants this kind of list. */
export function placeIn(
  company: EntityStore,
  list: ChatBuddyListType | RouteBuddyListType = 'CompanyByGroups',
  group: string,
  isOwnGroup: boolean,
): { readonly visible: boolean; readonly groups: string[] } {
  const visible = list !== 'OnlyBuddies' && (list !== 'Groups' || isOwnGroup);
  // The company has but one.
  const location = list.endsWith('Location') && (company.get('Location', locationId) as Location | undefined);
  const place = location ? location.name : group;
  return { visible, groups: place ? [place] : [] };
}

/** Everybody has the contact list that they want, without those who don't want to be in it. */
export function followContactLists({ chat, company }: Server): void {
  const read = () => new Map((company.all('User') as User[]).map((user) => [user.personId, user.settings]));
  let settings = read();
  chat.placeOf = (owner, other) => {
    const isOwnGroup = owner.department === other.department;
    const wanted = settings.get(owner.personId)?.chatBuddyListType;
    const findable = settings.get(other.personId)?.chatBuddyListVisibilityType;
    const isFound = findable !== 'OnlyBuddies' && (findable !== 'Groups' || isOwnGroup);
    const place = placeIn(company, wanted, other.department, isOwnGroup);
    return { ...place, visible: place.visible && isFound };
  };
  const choiceOf = ({ chatBuddyListType, chatBuddyListVisibilityType }: Partial<Settings> = {}) =>
    `${chatBuddyListType} ${chatBuddyListVisibilityType}`;
  const follow = gather<string>(() => {
    const before = settings;
    settings = read();
    const changed = [...settings].flatMap(([personId, now]) =>
      before.has(personId) && choiceOf(before.get(personId)) !== choiceOf(now) ? personId : [],
    );
    if (changed.length) chat.arrangeContacts(new Set(changed));
  });
  company.onChange.on(({ kind }) => {
    if (kind === 'User') follow(kind);
  });
}
