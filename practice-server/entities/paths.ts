import {
  DaoFetchRequest,
  DaoFetchResponse,
  DaoQueryRequest,
  DaoQueryResponse,
  DaoUpdateRequest,
} from '#api/messages/data-access';
import type { DeviceRequest } from '#api/messages/device-administration';
import type { UserRight } from '#api/messages/roles';
import type { RouteRequest } from '#api/messages/route-administration';
import { UserRequest } from '#api/messages/user-administration';
import { administers } from '../company/accounts';
import { type Asker, type Exchange, type Handler, Refusal } from '../queries/exchange';
import { gather } from '../queries/gather';
import { changedRows } from './changed-rows';
import { displayIn, displaysIn, entitiesIn, namedValue, sortNameOf } from './displays';
import { matchesFields } from './filter';
import { findRows, type Meaning, takePage } from './find';
import { createdNames, type EntityKind, type View, wrap } from './kinds';
import { isPart } from './references';
import type { Entity, EntityStore } from './store';
import { updateEntities } from './update';
import { readValue } from './values';

/** Clients have words of their own for it. */
const notEnoughRights = 'Not enough rights';

/** Administrators may do everything, and others what their roles allow. */
const may = ({ login }: Asker, rights: readonly UserRight[] = []) =>
  login?.account.role === 'admin' || rights.some((right) => login?.account.user.userRights?.includes(right));

const mayCreate = (asker: Asker, { createdWith, managedWith = {} }: EntityKind, name = '') =>
  may(asker, createdWith ?? [managedWith[name] ?? 'Administrator']);

/** This one, or any at all. */
function mayChange(asker: Asker, kind: EntityKind, entity?: Entity): boolean {
  const { changedWith, managedWith = {} } = kind;
  if (!entity) return may(asker, changedWith ?? Object.values(managedWith));
  const rights = changedWith ?? [managedWith[entity.getClassName()] ?? 'Administrator'];
  return may(asker, rights) && !kind.isReadOnly?.(entity, asker);
}

/** Answers queries, subscriptions, fetches and updates of one kind of entity, in each of its forms. */
export function entityHandlers(store: EntityStore, kind: EntityKind): [string, Handler][] {
  const read =
    (view?: View): Handler =>
    (content, exchange) => {
      const { ids = [], request } = content instanceof DaoQueryRequest ? content : {};
      const isOwn = request instanceof UserRequest && request.filterForOwnUser;
      const user = exchange.asker.login?.account.user;
      const isOneself = kind.name === 'User' && ids.length > 0 && ids.every((id) => id === user?.userId);
      if (kind.administered && !isOwn && !isOneself && !(user && administers(user)))
        throw new Refusal('ACCESS_DENIED', notEnoughRights);
      if (content instanceof DaoQueryRequest) {
        return query(store, kind, isOwn ? undefined : view, content, exchange);
      }
      if (content instanceof DaoFetchRequest) return fetch(store, kind, view, content, exchange);
      throw new Refusal('INVALID_QUERY', 'Ask with a query or a fetch.');
    };
  const write =
    (view?: View): Handler =>
    (content, { asker }) => {
      if (!(content instanceof DaoUpdateRequest)) throw new Refusal('INVALID_QUERY', 'Ask with an update.');
      const isAllowed =
        content.requestType === 'Create'
          ? mayCreate(asker, kind, content.createEntityName)
          : (content.ids ?? []).every((id) => mayChange(asker, kind, store.get(kind.name, id)));
      if (!isAllowed) throw new Refusal('ACCESS_DENIED', notEnoughRights);
      const isBare = kind.main === view && view && !(content.updateData instanceof view.type);
      return updateEntities(store, kind, isBare ? undefined : view, content, asker);
    };

  return [
    [`${kind.path}/query`, read(kind.main)],
    [`${kind.path}/update`, write(kind.main)],
    [`${kind.path}/rowQuery`, read(kind.row)],
    [`${kind.path}/details/query`, read(kind.details)],
    [`${kind.path}/details/update`, write(kind.details)],
  ];
}

function query(
  store: EntityStore,
  kind: EntityKind,
  view: View | undefined,
  request: DaoQueryRequest,
  exchange: Exchange,
): DaoQueryResponse {
  const ids = request.ids?.length ? new Set(request.ids.map(String)) : undefined;
  const matches = kind.matches ?? matchesFields;
  const { asker } = exchange;
  const { language } = asker;
  const created = createdNames(kind).filter((name) => mayCreate(asker, kind, name));
  const changes = mayChange(asker, kind);
  const writable = changes || created.length > 0;
  const entityOf = (row: Entity) => (view ? (readValue(row, view.field) as Entity) : row);
  const meaning: Meaning = {
    namesIn: (row) =>
      entitiesIn(row, store).map((entity) => displayIn(store, entity, language).fullDisplay ?? ''),
    sortValue: (row, field) =>
      readValue(row, kind.orders?.[field] ?? field) ?? namedValue(entityOf(row), field, store),
    // Parts stand as in their whole.
    usualOrder: isPart(kind.name) ? undefined : (row) => sortNameOf(entityOf(row), store),
  };
  const select = () => {
    const entities = store.all(kind.name).filter((entity) => {
      const fits = !request.request || matches(entity, request.request, store, asker);
      return fits && (!ids || ids.has(String(entity.id)));
    });
    return findRows(
      entities.map((entity) => wrap(entity, view, store, { mayChange: writable, language })),
      request,
      meaning,
    );
  };
  const isReadOnly = (entity: Entity) => !mayChange(asker, kind, entity);
  const nameOf = (row: Entity) => {
    const display = displayIn(store, entityOf(row), language);
    if (!isReadOnly(entityOf(row))) display.rights = 'ReadWriteDelete';
    return display;
  };
  const respond = (rows: readonly Entity[], shown: Partial<DaoQueryResponse>) => {
    const page = takePage(rows, request);
    const [order] = request.orderFields ?? [];
    return DaoQueryResponse.of({
      queryTag: request.queryTag,
      fullCount: request.countFullList ? rows.length : 0,
      firstResult: request.firstResult,
      maxResults: request.maxResults,
      orderField: order?.name,
      orderDescending: order ? order.desc !== request.orderDesc : request.orderDesc,
      globalAccessRight: `Read${changes ? 'WriteDelete' : ''}${created.length ? 'Create' : ''}`,
      acessRights:
        request.queryAccessRights && changes
          ? new Map(rows.map(entityOf).filter(isReadOnly).map(onlyRead))
          : undefined,
      globalReadFieldList: request.fieldList,
      globalWriteFieldList: writable ? request.fieldList : [],
      createAllowedEntityNames: created,
      referenced: request.queryEntityDisplays
        ? [...displaysIn(page, store, language), ...page.map(nameOf)]
        : undefined,
      ...(request.queryCustomFieldDefinitions && additionsTo(rows.map(entityOf), kind, store)),
      ...shown,
    });
  };

  const first = select();
  let held = takePage(first, request);
  let count = first.length;
  if (exchange.subscribe) {
    const follow = gather(() => {
      const rows = select();
      const page = takePage(rows, request);
      const changed = changedRows(held, page);
      const isCounted = request.countFullList && rows.length !== count;
      held = page;
      count = rows.length;
      if (changed.length || isCounted)
        exchange.answer(respond(rows, request.enableChangedUpdates ? { changed } : { full: page }));
    });
    exchange.onEnd(
      store.onChange.on((change) => !isOtherState(change.kind, kind, request) && follow(change)),
    );
  }
  return respond(first, { full: held });
}

/** Who is on the phone changes all day, and only lines and devices are looked for by it, now and then. */
function isOtherState(changed: string, { name }: EntityKind, { request }: DaoQueryRequest): boolean {
  if (!changed.endsWith('PhoneStatus')) return false;
  const { routeStatus, deviceStatus } = (request ?? {}) as RouteRequest & DeviceRequest;
  return changed !== `${name}PhoneStatus` || !(routeStatus?.length || deviceStatus?.length);
}

const onlyRead = ({ id }: Entity) => [String(id), 'Read'] as const;

function additionsTo(
  entities: readonly Entity[],
  kind: EntityKind,
  store: EntityStore,
): Partial<DaoQueryResponse> {
  const found = entities.flatMap((entity) => {
    const additions = kind.additions?.(entity, store);
    return additions ? [{ id: String(entity.id), name: additions[0], additions }] : [];
  });
  return {
    customFieldDefinitions: new Map(found.map(({ additions }) => additions)),
    entityIdToCustomFieldDefinitions: new Map(found.map(({ id, name }) => [id, [name]])),
  };
}

function fetch(
  store: EntityStore,
  kind: EntityKind,
  view: View | undefined,
  { queryTag, ids }: DaoFetchRequest,
  { asker }: Exchange,
): DaoFetchResponse {
  const { name } = kind;
  const viewer = { mayChange: mayChange(asker, kind), language: asker.language };
  const wanted = [...(ids?.keys() ?? [])];
  const found = wanted.flatMap((id) => store.get(name, id) ?? []);
  return DaoFetchResponse.of({
    queryTag,
    updates: found.map((entity) => wrap(entity, view, store, viewer)),
    notFounds: wanted.filter((id) => !store.get(name, id)),
  });
}
