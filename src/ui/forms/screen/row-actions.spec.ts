import { expect, it, vi } from 'vitest';
import { NumberList } from '#api/messages/numbers';
import { rowActions } from './row-actions';

it('a row offers what its rights allow', () => {
  const open = vi.fn();
  type Rights = 'Read' | 'ReadWrite' | 'ReadWriteDelete';
  const security = (rights: Rights) =>
    ({ globalAccessRights: 'ReadWriteDelete', getAccessRightsFor: () => rights }) as const;
  const actions = (rights: Rights, ...createNames: readonly string[]) =>
    rowActions(NumberList.of({ id: 7 }), security(rights), createNames, open);
  const keys = (offered: ReturnType<typeof actions>) => offered.map(({ labelKey }) => labelKey);
  expect(keys(actions('Read'))).toEqual([]);
  expect(keys(actions('ReadWriteDelete'))).toEqual(['generic.edit', 'generic.delete']);

  const kept = rowActions(NumberList.of({ id: 7 }), security('ReadWriteDelete'), [], open, (id) => id !== 7);
  expect(keys(kept)).toEqual(['generic.edit']);

  const [, copy] = actions('ReadWrite', 'NumberList');
  copy?.click();
  const selection = { selectedIds: [7], selectMode: 'CreateCopy', createEntityName: 'NumberList' };
  expect(open).toHaveBeenCalledExactlyOnceWith(selection);
});
