import type { Message } from '#api/codec/message';
import type { EntityId } from '#api/messages/envelope';
import { EventDispatcher } from '#foundation/contract/events';

/** Anything the company keeps: people, devices, routes … */
export type Entity = Message & { id?: EntityId };

/** Where something was stored, replaced or removed. */
export interface EntityChange {
  readonly kind: string;
  readonly id: EntityId;
}

/** All entities by their kind. Stored ones are never changed, only replaced. */
export class EntityStore {
  private readonly changed = new EventDispatcher<EntityChange>();
  readonly onChange = this.changed.expose();
  private readonly tables = new Map<string, Map<string, Entity>>();
  private lastId = 10_000;

  all(kind: string): Entity[] {
    return [...this.table(kind).values()];
  }

  kinds(): string[] {
    return [...this.tables.keys()];
  }

  get(kind: string, id: EntityId | undefined): Entity | undefined {
    return this.table(kind).get(String(id));
  }

  /** Keeps the entity, under a new id if it has none yet. */
  put(kind: string, entity: Entity): void {
    entity.id ||= ++this.lastId;
    this.table(kind).set(String(entity.id), entity);
    this.changed.trigger({ kind, id: entity.id });
  }

  remove(kind: string, id: EntityId): void {
    if (this.table(kind).delete(String(id))) this.changed.trigger({ kind, id });
  }

  private table(kind: string): Map<string, Entity> {
    const table = this.tables.get(kind) ?? new Map<string, Entity>();
    this.tables.set(kind, table);
    return table;
  }
}
