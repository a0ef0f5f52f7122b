import { Message } from '../../src/api/codec/message';
import type { EntityId } from '../../src/api/messages/envelope';

/** Anything the company keeps: people, devices, routes … */
export type Entity = Message & { id?: EntityId };

/** All entities by their kind. Stored ones are never changed, only replaced. */
export class EntityStore {
  private readonly tables = new Map<string, Map<string, Entity>>();
  private readonly listeners = new Set<(kind: string, id: EntityId) => void>();
  private lastId = 10_000;

  all(kind: string): Entity[] {
    return [...this.table(kind).values()];
  }

  get(kind: string, id: EntityId | undefined): Entity | undefined {
    return this.table(kind).get(String(id));
  }

  /** Keeps the entity, under a new id if it has none yet. */
  put(kind: string, entity: Entity): Entity {
    entity.id ||= ++this.lastId;
    this.table(kind).set(String(entity.id), entity);
    this.tell(kind, entity.id);
    return entity;
  }

  remove(kind: string, id: EntityId): boolean {
    const removed = this.table(kind).delete(String(id));
    if (removed) this.tell(kind, id);
    return removed;
  }

  onChange(listener: (kind: string, id: EntityId) => void): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  private table(kind: string): Map<string, Entity> {
    const table = this.tables.get(kind) ?? new Map<string, Entity>();
    this.tables.set(kind, table);
    return table;
  }

  private tell(kind: string, id: EntityId): void {
    for (const listener of this.listeners) listener(kind, id);
  }
}
