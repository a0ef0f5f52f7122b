import type { Signal } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { ApiClientService } from '../../../api/contract/api-client';
import type { DaoQueryRequest, DaoQueryResponse } from '../../../api/messages/data-access';
import type { EntityId } from '../../../api/messages/envelope';
import { CopyHelper } from '../../../foundation/copy';
import type { EntityScreen } from '../contract/entity-screen';
import { InlineFieldType } from '../contract/field-types';
import type { FieldDescriptionList } from '../contract/fields';
import type { FormSource } from '../data/form-controller';
import type { ListSource } from '../data/list-controller';
import { detailsRequest, listRequest, toListResult } from '../data/requests';

type Row = Record<string, unknown> & { id?: EntityId };

/** Rows and forms may wrap the entity itself, with what else belongs to it. */
function wrappedField({ entityClass, fieldDescriptions }: FieldDescriptionList, entityName: string) {
  if (entityClass?.className === entityName) return undefined;
  const isEntity = ({ type }: { readonly type: unknown }) =>
    type instanceof InlineFieldType && type.type?.className === entityName;
  return fieldDescriptions.find(isEntity)?.fieldName;
}

export function entityOf(fields: FieldDescriptionList, entityName: string): (row: object) => Row {
  const field = wrappedField(fields, entityName);
  return (row) => ((field && (row as Row)[field]) || row) as Row;
}

export function listSource(
  { entityName, fields, request, service }: EntityScreen,
  filter: Signal<object>,
  api: ApiClientService,
): ListSource<object> {
  const client = new service(api);
  const entity = entityOf(fields, entityName);
  return {
    getRowId: (row) => entity(row).id,
    observe: (query) =>
      observe(api, () => client.observeQuery(listRequest(fields, query, request?.(filter())))),
  };
}

export function formSource(
  screen: EntityScreen,
  filter: Signal<object>,
  api: ApiClientService,
): FormSource<object> {
  const { beforeUpdate, details, entityName, newEntity, request, validators } = screen;
  const fields = details?.fields ?? screen.fields;
  const client = new (details?.service ?? screen.service)(api);
  const entity = entityOf(fields, entityName);
  const create = (className: string) => newEntity?.(className, filter()) ?? new fields.entityClass!();
  const query = (ids: readonly EntityId[]): DaoQueryRequest =>
    detailsRequest(fields, ids, request?.(filter()));
  return {
    validators,
    beforeUpdate,
    getId: (object) => entity(object).id,
    fieldsOf: (object) => details?.fieldsOf?.(object) ?? fields,
    newEntity: create,
    copyOf(template) {
      const copy = CopyHelper.deepCopy(template);
      entity(copy).id = (entity(create(entityName)) as Row).id;
      return copy;
    },
    observe: (ids) => observe(api, () => client.observeQuery(query(ids))),
    update: client.update?.bind(client),
  };
}

function observe(api: ApiClientService, source: () => Observable<DaoQueryResponse>) {
  return api.permanentSubscription(source).pipe(map((answer) => toListResult<object>(answer)));
}
