import type { CustomFieldDefinitions } from '#api/messages/custom-fields';
import type { AccessRight } from '#api/messages/data-access';
import type { EntityId } from '#api/messages/envelope';
import { EqualityHelper } from '#foundation/contract/equality';
import type { IEvent } from '#foundation/contract/events';
import { IdGenerator } from '#foundation/contract/formats';
import type { EntitySelection, ListSelectMode } from '#ui/frame/contract/type-registry';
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
  readonly searchTerm?: string;

  readonly selectedIds?: readonly EntityId[];
  /** Rows are added to the selection one by one. */
  readonly multiselect?: boolean;
  readonly formMode?: FormStateMode;
  /** The class of the new entity; with a selected id, it begins as a copy of that one. */
  readonly createEntityName?: string;
  /** Tells a new entity from the one that was made before it, whatever else they have in common. */
  readonly newId?: number;
}

/** The settings as they stand among those of an app. */
export interface SettingsSignal {
  (): ListDetailSettings;
  update(change: (present: ListDetailSettings) => ListDetailSettings): void;
}

const formModes: Readonly<Record<ListSelectMode, FormStateMode>> = {
  View: 'View',
  Create: 'Create',
  CreateCopy: 'Create',
  Edit: 'Modify',
  Delete: 'Delete',
};

export const ListDetailSettings = {
  list: (pageSize = 30): ListDetailSettings => ({ listDetailMode: 'List', currentPage: 1, pageSize }),
  /** To choose from. */
  lookup: (createEntityName?: string): ListDetailSettings => ({
    listDetailMode: 'Lookup',
    currentPage: 1,
    pageSize: 5,
    createEntityName,
  }),
  details: (selectedIds: readonly EntityId[], formMode: FormStateMode = 'View'): ListDetailSettings => ({
    ...ListDetailSettings.list(),
    listDetailMode: 'Detail',
    selectedIds,
    formMode,
    newId: formMode === 'Create' ? IdGenerator.createId() : undefined,
  }),
  create: (createEntityName: string): ListDetailSettings => ({
    ...ListDetailSettings.details([], 'Create'),
    createEntityName,
  }),
  /** Whether both show the same, on whatever page, in whatever order, and whatever is searched for. */
  similar: (a: ListDetailSettings, b: ListDetailSettings): boolean =>
    a.listDetailMode === b.listDetailMode &&
    a.createEntityName === b.createEntityName &&
    EqualityHelper.equals(a.selectedIds, b.selectedIds),
  detailsFromSelection: ({
    selectedIds,
    selectMode,
    createEntityName,
  }: ListSelectionEvent): ListDetailSettings => ({
    ...ListDetailSettings.details(selectedIds, formModes[selectMode]),
    createEntityName,
  }),
};

export interface ListSelectionEvent extends EntitySelection {
  readonly createEntityName?: string;
}

/** What a list can show, wherever its rows come from. */
export interface ListResult<Row extends object = object> {
  readonly list: readonly Row[];
  /** Counted from 0, within the whole list. */
  readonly firstResult: number;
  readonly totalResults: number;
  readonly security: FieldSecurity;
  /** In which the server has sorted; nothing when it was left to the server. */
  readonly orderField?: string;
  readonly orderDescending?: boolean;
  /** What the company adds to the entity; without an id, what it may add to a new one. */
  customFieldsOf?(id: EntityId | undefined): readonly CustomFieldDefinitions[];
}

/** What the user may do with the entities of an answer. */
export interface FieldSecurity {
  readonly globalAccessRights: AccessRight;
  getAccessRightsFor(id: EntityId | undefined): AccessRight;
  /** The lists of fields that may be read, and those that may be written; nothing restricts where nothing is said. */
  getFieldListsFor(id: EntityId | undefined): readonly string[] | undefined;
  getWriteFieldListsFor(id: EntityId | undefined): readonly string[] | undefined;
  readonly createEntityNames: readonly string[];
}

/** An entity can be changed by whom its whole kind and itself are open to. */
export const mayDo = (
  right: 'Write' | 'Delete',
  security: Pick<FieldSecurity, 'globalAccessRights' | 'getAccessRightsFor'>,
  id: EntityId | undefined,
): boolean => security.globalAccessRights.includes(right) && security.getAccessRightsFor(id).includes(right);

/** The part of a list that is asked for. */
export interface ListQuery
  extends Pick<ListDetailSettings, 'currentPage' | 'pageSize' | 'orderFieldName' | 'orderFieldDescending'> {
  readonly searchTerm: string;
}

/** An app from which fields let the user choose. */
export interface LookupApp {
  readonly onChoose: IEvent<readonly EntityId[]>;
  /** What the keys have reached, or the only one that was found. */
  reached(): EntityId | undefined;
  onlyFound(): EntityId | undefined;
}
