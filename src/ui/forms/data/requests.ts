import type { CustomFieldDefinitions } from '#api/messages/custom-fields';
import {
  DaoQueryRequest,
  type DaoQueryResponse,
  DaoUpdateRequest,
  OrderField,
} from '#api/messages/data-access';
import type { Content, EntityId } from '#api/messages/envelope';
import { wordsForServer } from '#foundation/search';
import type { FieldDescriptionList } from '../contract/fields';
import type { FormChanges } from '../contract/form-state';
import type { FieldSecurity, ListQuery, ListResult } from '../contract/list-details';

/** The server's lists of fields for tables are named so; all others are for forms. */
const isForTables = (list: string) => list.startsWith('ApiList');

function fieldLists(described: readonly FieldDescriptionList[], forTable: boolean): string[] {
  const descriptions = described.flatMap(({ byField }) => [...byField.values()]);
  const all = [...new Set(descriptions.flatMap((description) => description.fieldLists))];
  const fitting = all.filter((list) => isForTables(list) === forTable);
  return fitting.length ? fitting : all;
}

const withRights = {
  queryWriteFieldLists: true,
  queryAccessRights: true,
  queryEntityDisplays: true,
  queryCustomFieldDefinitions: true,
};

/** One page of a list. */
export function listRequest(
  fields: FieldDescriptionList,
  query: ListQuery,
  request?: Content,
): DaoQueryRequest {
  const { currentPage, pageSize, orderFieldName, orderFieldDescending: desc = false, searchTerm } = query;
  return DaoQueryRequest.of({
    ...withRights,
    request,
    fieldList: fieldLists([fields], true),
    searchQuery: wordsForServer(searchTerm).trim().slice(0, 1000) || undefined,
    firstResult: (currentPage - 1) * pageSize,
    maxResults: pageSize,
    countFullList: true,
    orderFields: orderFieldName?.split(',').map((name) => OrderField.of({ name, desc })),
  });
}

/** The entities of a form. Without an id, the answer still tells what a new one may hold. */
export function detailsRequest(
  described: readonly FieldDescriptionList[],
  ids: readonly EntityId[],
  request?: Content,
): DaoQueryRequest {
  const wanted = ids.length ? [...ids] : [0];
  return DaoQueryRequest.of({ ...withRights, request, fieldList: fieldLists(described, false), ids: wanted });
}

export function toListResult<Row extends object>(answer: DaoQueryResponse): ListResult<Row> {
  const list = (answer.full ?? []) as unknown as readonly Row[];
  return {
    list,
    firstResult: answer.firstResult,
    totalResults: Math.max(answer.fullCount, list.length),
    security: securityOf(answer),
    orderField: answer.orderField,
    orderDescending: answer.orderDescending,
    customFieldsOf: (id) => customFieldsOf(answer, id),
  };
}

/** The server names entities by text here, whatever their own ids are. */
const of = <T>(map: ReadonlyMap<string, T> | undefined, id: EntityId | undefined) =>
  id === undefined ? undefined : map?.get(String(id));

function customFieldsOf(
  { customFieldDefinitions: all, entityIdToCustomFieldDefinitions: byId }: DaoQueryResponse,
  id: EntityId | undefined,
): readonly CustomFieldDefinitions[] {
  // A new entity stands there as 0.
  const names = of(byId, id ?? 0) ?? [...(all?.keys() ?? [])];
  return names.flatMap((name) => all?.get(name ?? '') ?? []);
}

function securityOf(answer: DaoQueryResponse): FieldSecurity {
  const globalAccessRights = answer.globalAccessRight ?? 'None';
  /** What holds for all, and what comes on top for one. */
  const join = (all?: readonly string[], own?: readonly string[]) => (own ? [...(all ?? []), ...own] : all);
  return {
    globalAccessRights,
    getAccessRightsFor: (id) => of(answer.acessRights, id) ?? globalAccessRights,
    getFieldListsFor: (id) => join(answer.globalReadFieldList, of(answer.readFieldLists, id)),
    getWriteFieldListsFor: (id) => join(answer.globalWriteFieldList, of(answer.writeFieldLists, id)),
    createEntityNames: answer.createAllowedEntityNames ?? [],
  };
}

export function updateRequest<T>(changes: FormChanges<T>, ids: readonly EntityId[]): DaoUpdateRequest {
  return DaoUpdateRequest.of({ requestType: 'Update', ids: [...ids], ...asMessage(changes) });
}

export function createRequest<T>(
  changes: FormChanges<T>,
  createEntityName: string,
  templateEntityId: EntityId | undefined,
): DaoUpdateRequest {
  return DaoUpdateRequest.of({
    requestType: 'Create',
    createEntityName,
    templateEntityId,
    ...asMessage(changes),
  });
}

const asMessage = <T>({ updateData, ...changes }: FormChanges<T>) => ({
  ...changes,
  updateData: updateData as DaoUpdateRequest['updateData'],
});

export const deleteRequest = (ids: readonly EntityId[]): DaoUpdateRequest =>
  DaoUpdateRequest.of({ requestType: 'Delete', ids: [...ids] });
