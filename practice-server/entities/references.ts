import type { EntityId } from '#api/messages/envelope';
import { kindIn } from './displays';
import type { EntityStore } from './store';

/** Nothing goes on referring to what was deleted. */
export function forgetReferences(store: EntityStore, kind: string, deleted: readonly EntityId[]): void {
  const ids = new Set(deleted.map(String));
  const isGone = (id: unknown) => ids.has(String(id));
  const fieldsOf = (value: object) => Object.entries(value) as [string, unknown][];
  const refers = (value: unknown): boolean =>
    typeof value === 'object' &&
    value !== null &&
    fieldsOf(value).some(([name, content]) =>
      kindIn(name) === kind ? [content].flat().some(isGone) : refers(content),
    );
  const forget = (value: unknown): void => {
    if (typeof value !== 'object' || value === null) return;
    for (const [name, content] of fieldsOf(value)) {
      if (kindIn(name) !== kind) forget(content);
      else if (Array.isArray(content)) Object.assign(value, { [name]: content.filter((id) => !isGone(id)) });
      else if (isGone(content)) Object.assign(value, { [name]: 0 });
    }
  };
  for (const name of store.kinds()) {
    for (const entity of store.all(name).filter(refers)) {
      const copy = entity.deepCopy();
      forget(copy);
      store.put(name, copy);
    }
  }
}
