import type { MessageClass } from '#api/codec/message';
import * as messages from '#api/messages/all';
import type { CustomFieldDefinitions } from '#api/messages/custom-fields';
import type { Content, EntityId } from '#api/messages/envelope';
import type { UserRight } from '#api/messages/roles';
import type { Asker } from '../queries/exchange';
import type { Entity, EntityStore } from './store';
import { readValue } from './values';

/** For whom an entity is shown. */
interface Viewer {
  readonly mayChange: boolean;
  readonly language?: string;
}

/** A form in which clients see an entity: wrapped in a message that adds what belongs to it. */
export interface View {
  readonly type: MessageClass;
  /** The field that holds the entity itself. */
  readonly field: string;
  add?(entity: Entity, store: EntityStore, viewer: Viewer): object;
  /** Keeps what was changed beside the entity itself. */
  save?(shown: Entity, store: EntityStore): void;
}

/** One kind of entity as clients reach it: `/query` and `/update`, `/details/…` and `/rowQuery` below its path. */
export interface EntityKind {
  readonly name: string;
  readonly path: string;
  /** At its own name, where that is not the bare entity; who asks for the own one gets it bare. */
  readonly main?: View;
  readonly row?: View;
  readonly details?: View;
  /** The classes that can be created, if there are several. */
  readonly members?: readonly string[];
  /** Applies the filters of the kind's own request message, where they say more than the values of fields. */
  matches?(entity: Entity, request: Content, store: EntityStore, asker: Asker): boolean;
  /** No two entities have the same in all of these fields. */
  readonly uniqueBy?: readonly string[];
  /** Fills in what follows from the fields that people write. */
  complete?(entity: Entity, store: EntityStore, asker: Asker): void;
  /** What is wrong with the entity, by field path. */
  validate?(entity: Entity, store: EntityStore, asker: Asker): Readonly<Record<string, string>> | undefined;
  /** The fields that the company adds to the entity, and a name for them. */
  additions?(entity: Entity, store: EntityStore): readonly [name: string, CustomFieldDefinitions] | undefined;
  /** Nobody needs them for their own work: only whoever administers something may look at them. */
  readonly administered?: boolean;
  /** The rights with which others than administrators change them, and make new ones. */
  readonly changedWith?: readonly UserRight[];
  readonly createdWith?: readonly UserRight[];
  /** For members that have a right of their own, which allows both. */
  readonly managedWith?: Readonly<Record<string, UserRight>>;
  /** Even those who change all others may only read this one. */
  isReadOnly?(entity: Entity, asker: Asker): boolean;
  /** The fields of a row that stand behind the client's own words for an order. */
  readonly orders?: Readonly<Record<string, string>>;
}

/** Changes to the entity inside the result are changes to the given one. */
export function wrap(
  entity: Entity,
  view: View | undefined,
  store: EntityStore,
  viewer: Viewer = { mayChange: true },
): Entity {
  if (!view) return entity;
  const shown: Entity = new view.type();
  const around = owners
    .filter(([field]) => field in shown)
    .map(([field, kind]) => [field, ownerOf(entity, field, kind, store)]);
  const id = Object.hasOwn(shown, 'serializedId') ? { serializedId: entity.id } : {};
  return Object.assign(
    shown,
    Object.fromEntries(around),
    id,
    { [view.field]: entity },
    view.add?.(entity, store, viewer),
  );
}

/** What most lists show beside the entity itself: the field and the kind of its content. */
const owners = [
  ['tenant', 'Tenant'],
  ['company', 'Contact'],
  ['person', 'Contact'],
  ['user', 'User'],
] as const;

/** Whatever belongs to somebody also belongs to the company of that person, and to its tenant. */
function ownerOf(entity: Entity, field: string, kind: string, store: EntityStore): Entity | undefined {
  const own = store.get(kind, readValue(entity, `${field}Id`) as EntityId);
  if (own || !['tenant', 'company'].includes(field)) return own;
  const nearer = [...owners, ['team', 'Team']]
    .filter(([name]) => name !== field)
    .map(([name = '', kindOfOwner = '']) =>
      store.get(kindOfOwner, readValue(entity, `${name}Id`) as EntityId),
    )
    .find((found) => found && found !== entity);
  return nearer && ownerOf(nearer, field, kind, store);
}

export const createdNames = ({ name, members = [name] }: EntityKind) => members;

export function createEntity(kind: EntityKind, name: string): Entity | undefined {
  const type = (messages as unknown as Record<string, new () => Entity>)[name];
  return type && createdNames(kind).includes(name) ? new type() : undefined;
}
