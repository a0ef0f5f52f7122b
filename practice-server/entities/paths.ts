import {
  type AccessRight,
  DaoFetchRequest,
  DaoFetchResponse,
  DaoQueryRequest,
  DaoQueryResponse,
  DaoUpdateRequest,
} from '../../src/api/messages/data-access';
import type { Content } from '../../src/api/messages/envelope';
import { type Asker, type Exchange, type Handler, Refusal } from '../queries/exchange';
import { changedRows } from './changed-rows';
import { findRows, takePage } from './find';
import type { Entity, EntityStore } from './store';
import { updateEntities } from './update';

/** How one kind of entity is offered to clients. */
export interface EntityPath {
  readonly kind: string;
  readonly query: string;
  readonly update?: string;
  /** The form in which this path shows the stored entity; as it is stored, if absent. */
  view?(entity: Entity, store: EntityStore): Entity;
  /** Applies the filters of the kind's own request message. */
  matches?(entity: Entity, request: Content): boolean;
  /** What is wrong with the entity, by field path. */
  validate?(entity: Entity, store: EntityStore): Readonly<Record<string, string>> | undefined;
  create?: Readonly<Record<string, new () => Entity>>;
}

export const mayWrite = ({ login }: Asker) => login?.account.role === 'admin';

/** Answers queries, subscriptions, fetches and updates of one kind of entity. */
export function entityHandlers(store: EntityStore, path: EntityPath): [string, Handler][] {
  const read: Handler = (content, exchange) => {
    if (content instanceof DaoQueryRequest) return query(store, path, content, exchange);
    if (content instanceof DaoFetchRequest) return fetch(store, path, content);
    throw new Refusal('INVALID_QUERY', 'Ask with a query or a fetch.');
  };
  const write: Handler = (content, { asker }) => {
    if (!(content instanceof DaoUpdateRequest)) throw new Refusal('INVALID_QUERY', 'Ask with an update.');
    if (!mayWrite(asker)) throw new Refusal('ACCESS_DENIED', 'Only administrators may change this.');
    return updateEntities(store, path, content);
  };
  return path.update
    ? [
        [path.query, read],
        [path.update, write],
      ]
    : [[path.query, read]];
}

function query(
  store: EntityStore,
  path: EntityPath,
  request: DaoQueryRequest,
  exchange: Exchange,
): DaoQueryResponse {
  const select = () => {
    const { matches, view } = path;
    const entities = store
      .all(path.kind)
      .filter((entity) => !request.request || !matches || matches(entity, request.request));
    return findRows(view ? entities.map((entity) => view(entity, store)) : entities, request);
  };
  const respond = (rows: readonly Entity[], more: Partial<DaoQueryResponse>) =>
    Object.assign(
      DaoQueryResponse.of({
        queryTag: request.queryTag,
        fullCount: request.countFullList ? rows.length : 0,
        firstResult: request.firstResult,
        maxResults: request.maxResults,
        orderField: request.orderFields?.[0]?.name,
        orderDescending: request.orderFields?.[0]?.desc !== request.orderDesc,
        globalAccessRight: accessRight(path, exchange.asker),
        globalReadFieldList: request.fieldList,
        globalWriteFieldList: mayWrite(exchange.asker) ? request.fieldList : [],
        createAllowedEntityNames: mayWrite(exchange.asker) ? Object.keys(path.create ?? {}) : [],
      }),
      more,
    );

  const first = select();
  let held = takePage(first, request);
  if (exchange.subscribe) {
    exchange.onEnd(
      store.onChange(() => {
        const rows = select();
        const page = takePage(rows, request);
        const changed = changedRows(held, page);
        held = page;
        if (changed.length)
          exchange.answer(respond(rows, request.enableChangedUpdates ? { changed } : { full: page }));
      }),
    );
  }
  return respond(first, { full: held });
}

function accessRight({ update, create }: EntityPath, asker: Asker): AccessRight {
  if (!update || !mayWrite(asker)) return 'Read';
  return create ? 'ReadWriteDeleteCreate' : 'ReadWriteDelete';
}

function fetch(
  store: EntityStore,
  { kind, view }: EntityPath,
  { queryTag, ids }: DaoFetchRequest,
): DaoFetchResponse {
  const wanted = [...(ids?.keys() ?? [])];
  const found = wanted.map((id) => store.get(kind, id)).filter((entity) => entity !== undefined);
  return DaoFetchResponse.of({
    queryTag,
    updates: view ? found.map((entity) => view(entity, store)) : found,
    notFounds: wanted.filter((id) => !store.get(kind, id)),
  });
}
