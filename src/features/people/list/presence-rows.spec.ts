import { expect, it } from 'vitest';
import { ContactListItem } from '#api/messages/presence';
import { PersonPresence, type PresenceList } from '../contract/presence';
import { GroupRows, type PresenceRow } from './presence-rows';

const person = (name: string, ...groups: string[]) =>
  new PersonPresence(`${name}@orvane.example`, undefined, ContactListItem.of({ name, groups }));

const listOf = (...presences: PersonPresence[]): PresenceList => ({
  groups: [{ name: 'Sales' }, { name: 'Support' }],
  presences,
  routePresences: [],
  otherGroups: [],
  haveMore: false,
  recentMessagesLoading: false,
});

const brief = (row: PresenceRow) =>
  row.kind === 'group' ? `${row.name} ${row.total}` : row.kind === 'person' && row.person.displayName;

it('news of somebody change the rows of their groups, and no others', () => {
  const rows = new GroupRows();
  const draw = (list: PresenceList, closed: string[] = []) =>
    rows.of(list, { closed, favourites: [] }, { entry: 3, head: 2 });
  const [zoe, ben, ada] = [
    person('Zoe', 'Sales'),
    person('Ben', 'Sales', 'Support'),
    person('Ada', 'Support'),
  ];
  const before = draw(listOf(zoe, ben, ada));
  expect(before.map(brief)).toEqual(['Sales 2', 'Ben', 'Zoe', 'Support 2', 'Ada', 'Ben']);

  const after = draw(listOf(person('Aaron', 'Sales'), ben, ada));
  expect(after.map(brief)).toEqual(['Sales 2', 'Aaron', 'Ben', 'Support 2', 'Ada', 'Ben']);
  expect(after.map((row, at) => row === before[at])).toEqual([false, false, false, true, true, true]);
  expect(draw(listOf(zoe, ben, ada), ['Support']).map(brief)).toEqual(['Sales 2', 'Ben', 'Zoe', 'Support 2']);
});
