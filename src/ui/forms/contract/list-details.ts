import type { EntityId } from '../../../api/messages/envelope';
import type { EntitySelection } from '../../shell/contract/type-registry';
import type { FormStateMode } from './form-state';

export type ListDetailMode = 'List' | 'Lookup' | 'Detail';

/** What an app shows of its entities; stored with the app, and there again after a restart. */
export interface ListDetailSettings {
  readonly listDetailMode: ListDetailMode;
  /** Counted from 1. */
  readonly currentPage: number;
  readonly pageSize: number;
  readonly orderFieldName?: string;
  readonly orderFieldDescending?: boolean;

  readonly selectedIds?: readonly EntityId[];
  readonly formMode?: FormStateMode;
  /** The class of the new entity; with a selected id, it begins as a copy of that one. */
  readonly createEntityName?: string;
}

const formModes: Readonly<Record<EntitySelection['selectMode'], FormStateMode>> = {
  View: 'View',
  Create: 'Create',
  CreateCopy: 'Create',
  Edit: 'Modify',
  Delete: 'Delete',
};

export const ListDetailSettings = {
  list: (pageSize = 30): ListDetailSettings => ({ listDetailMode: 'List', currentPage: 1, pageSize }),
  /** To choose from. */
  lookup: (pageSize = 5): ListDetailSettings => ({ listDetailMode: 'Lookup', currentPage: 1, pageSize }),
  details: (selectedIds: readonly EntityId[], formMode: FormStateMode = 'View'): ListDetailSettings => ({
    ...ListDetailSettings.list(),
    listDetailMode: 'Detail',
    selectedIds,
    formMode,
  }),
  create: (createEntityName: string): ListDetailSettings => ({
    ...ListDetailSettings.details([], 'Create'),
    createEntityName,
  }),
  detailsFromSelection: ({
    selectedIds,
    selectMode,
    createEntityName,
  }: ListSelection): ListDetailSettings => ({
    ...ListDetailSettings.details(selectedIds, formModes[selectMode]),
    createEntityName,
  }),
};

export interface ListSelection extends EntitySelection {
  readonly createEntityName?: string;
}
