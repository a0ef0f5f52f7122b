import type { EntityId } from '#api/messages/envelope';
import type { RowAction } from '../contract/entity-screen';
import { type FieldSecurity, type ListSelectionEvent, mayDo } from '../contract/list-details';

/** What the user may do with an entity without looking at it first. */
export function rowActions(
  entity: { readonly id?: EntityId; getClassName?(): string },
  security: Pick<FieldSecurity, 'globalAccessRights' | 'getAccessRightsFor'>,
  createNames: readonly string[],
  open: (selection: ListSelectionEvent) => void,
  isDeletable: (id: EntityId) => boolean = () => true,
): readonly RowAction[] {
  const { id } = entity;
  if (id === undefined) return [];
  const createEntityName = entity.getClassName?.() ?? '';
  const offered = [
    {
      may: mayDo('Write', security, id),
      labelKey: 'generic.edit',
      iconCssClass: 'icon-edit',
      selectMode: 'Edit',
    },
    {
      may: createNames.includes(createEntityName),
      labelKey: 'generic.duplicate',
      iconCssClass: 'icon-copy',
      selectMode: 'CreateCopy',
    },
    {
      may: mayDo('Delete', security, id) && isDeletable(id),
      labelKey: 'generic.delete',
      iconCssClass: 'icon-delete',
      selectMode: 'Delete',
    },
  ] as const;
  return offered
    .filter(({ may }) => may)
    .map(({ labelKey, iconCssClass, selectMode }) => ({
      labelKey,
      iconCssClass,
      click: () =>
        open({
          selectedIds: [id],
          selectMode,
          createEntityName: selectMode === 'CreateCopy' ? createEntityName : undefined,
        }),
    }));
}
