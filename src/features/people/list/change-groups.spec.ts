import { describe, expect, it, vi } from 'vitest';
import { createTestStore } from '#features/settings/shared/testing';
import { deleteGroup, type GroupActions, moveToGroup, renameGroup } from './change-groups';
import type { PresenceEntry } from './presence-rows';

const person = (...groups: string[]) => ({ jid: 'david@orvane.example', groups }) as unknown as PresenceEntry;

function setUp() {
  const updateChatBuddy = vi.fn(async () => {});
  const actions = { chat: { updateChatBuddy } } as unknown as GroupActions;
  return { actions, groups: () => updateChatBuddy.mock.lastCall?.at(2) };
}

describe('groups of the presence list', () => {
  it.each([
    ['leaves the one it comes from', ['Sales', 'Friends'], ['Friends', 'Support']],
    ['joins a group once', ['Sales', 'Support'], ['Support']],
    ['keeps those that it was not dragged from', ['Friends'], ['Friends', 'Support']],
    ['is none of the others any more', ['Others'], ['Support']],
  ])('an entry that is moved %s', async (_name, before, after) => {
    const { actions, groups } = setUp();
    await moveToGroup(person(...before), 'Sales', 'Support', actions);
    expect(groups()).toEqual(after);
  });

  it('nobody is lost with the only group', async () => {
    const { actions, groups } = setUp();
    await deleteGroup([person('Sales')], 'Sales', actions);
    expect(groups()).toEqual(['Others']);
  });

  it('a favourite stays one under its new name', async () => {
    const { actions, groups } = setUp();
    const { store } = createTestStore({ favourites: ['A', 'Sales', 'B'] });
    const onFavorite = store.dataEvent<readonly string[]>({
      key: 'favourites',
      storeLocation: 'Local',
      defaultValue: [],
    });
    await renameGroup([person('Sales')], 'Sales', 'Team', { onFavorite }, actions);
    expect(groups()).toEqual(['Team']);
    expect(onFavorite.value).toEqual(['A', 'Team', 'B']);
  });
});
