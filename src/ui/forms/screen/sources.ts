import { Injector, inject, untracked } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { ApiClientService } from '#api/contract/api-client';
import { AdvancedQueryField, AdvancedQueryList, type DaoQueryResponse } from '#api/messages/data-access';
import type { Content } from '#api/messages/envelope';
import type { EntityScreen } from '../contract/entity-screen';
import type { FormSource } from '../data/form-controller';
import type { ListSource } from '../data/list-controller';
import { detailsRequest, listRequest, toListResult } from '../data/requests';
import { isEmptyValue } from '../state/values';
import { copyInto } from './copies';
import { EntityClasses } from './entity-classes';
import type { EntityScreenContext } from './screen-context';

/** Some answers tell more where several entities are chosen. */
const withMultiselect = (content: Content | undefined, multiselect: boolean) =>
  typeof content === 'object' && 'multiselect' in content ? Object.assign(content, { multiselect }) : content;

/** What the user has chosen of all that the server's own filter leaves out. */
function conditions({ filterFields = [] }: EntityScreen, filter: object): AdvancedQueryList | undefined {
  const queries = filterFields.flatMap(({ name, operator, type }) => {
    const value = (filter as Readonly<Record<string, string | number>>)[name];
    return operator && !isEmptyValue(value, type)
      ? AdvancedQueryField.of({ fieldPath: name, operator, value })
      : [];
  });
  return queries.length ? AdvancedQueryList.of({ and: true, queries }) : undefined;
}

export function listSource(
  screen: EntityScreen,
  { api, filter, settings }: EntityScreenContext,
): ListSource<object> {
  const { entityName, fields, idOf, request, service } = screen;
  const client = new service(api);
  const classes = new EntityClasses({ entityName, fields });
  return {
    getRowId: idOf ?? ((row) => classes.entityIn(row).id),
    observe: (query) =>
      observe(api, () => {
        const content = withMultiselect(request?.(filter(), false), !!untracked(settings).multiselect);
        const advancedQuery = conditions(screen, filter());
        return client.observeQuery(Object.assign(listRequest(fields, query, content), { advancedQuery }));
      }),
  };
}

export const formClasses = ({ details, entityName, fields }: EntityScreen) =>
  new EntityClasses({ entityName, fields, ...details });

export function formSource(
  screen: EntityScreen,
  { api, app, filter, isDeletable }: EntityScreenContext,
): FormSource<object> {
  const { onBeforeUpdateSend, details, idOf, newInstance, request, customValidatorByFieldName, refusals } =
    screen;
  // What is opened or has just been made is shown, whether or not the list would leave it out.
  const lasting = () => ({ ...filter(), ...startOfFilter(screen) });
  const described = [details?.fields ?? screen.fields, ...(details?.subclasses ?? [])];
  const client = new (details?.service ?? screen.service)(api);
  const classes = formClasses(screen);
  const injector = inject(Injector);
  const create = (className: string) => {
    const { createName } = untracked(app.appSettings);
    const created = newInstance?.(className, filter(), createName) ?? classes.create(className);
    const entity = classes.entityIn(created);
    if (createName && 'name' in entity) entity.name = createName;
    return created;
  };
  return {
    customValidatorByFieldName,
    refusals,
    isDeletable,
    onBeforeUpdateSend,
    getId: idOf ?? ((object) => classes.entityIn(object).id),
    fieldsOf: (...objects) => classes.fieldsOf(...objects),
    newInstance: create,
    copyOf(template) {
      const className = classes.entityIn(template.objects[0]!).getClassName?.() ?? '';
      return copyInto(create(className), template, screen, injector);
    },
    observe: (ids) =>
      observe(api, () => {
        const content = withMultiselect(request?.(lasting(), true), ids.length > 1);
        return client.observeQuery(detailsRequest(described, ids, content));
      }),
    update:
      client.update &&
      ((update) => {
        update.request ??= request?.(filter(), true);
        return client.update!(update);
      }),
  };
}

/** How everything begins that the user can change in the filter. */
function startOfFilter({ filter, filterFields = [], quickFilter }: EntityScreen): object {
  const names = [...filterFields.map(({ name }) => name), quickFilter?.name ?? ''];
  const start = filter as Readonly<Record<string, unknown>> | undefined;
  return Object.fromEntries(names.map((name) => [name, start?.[name]]));
}

function observe(api: ApiClientService, source: () => Observable<DaoQueryResponse>) {
  return api.permanentSubscription(source).pipe(map((answer) => toListResult<object>(answer)));
}
