import { expect, it, vi } from 'vitest';
import { NumberList } from '#api/messages/numbers';
import { rowActions } from './row-actions';

it('a row offers what its rights allow', () => {
  const open = vi.fn();
  const actions = (rights: 'Read' | 'ReadWrite' | 'ReadWriteDelete', ...createNames: readonly string[]) => {
    const security = { globalAccessRights: 'ReadWriteDelete', getAccessRightsFor: () => rights } as const;
    return rowActions(NumberList.of({ id: 7 }), security, createNames, open);
  };
  const keys = (offered: ReturnType<typeof actions>) => offered.map(({ labelKey }) => labelKey);
  expect(keys(actions('Read'))).toEqual([]);
  expect(keys(actions('ReadWriteDelete'))).toEqual(['generic.edit', 'generic.delete']);

  const [, copy] = actions('ReadWrite', 'NumberList');
  copy?.click();
  const selection = { selectedIds: [7], selectMode: 'CreateCopy', createEntityName: 'NumberList' };
  expect(open).toHaveBeenCalledExactlyOnceWith(selection);
});
