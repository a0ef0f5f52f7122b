import { EntityDisplay } from '#api/messages/data-access';
import type { EntityId } from '#api/messages/envelope';
import { kindOf, referencesIn } from './references';
import type { Entity, EntityStore } from './store';
import { readValue } from './values';

/** Nothing for what has none of its own, such as a call. */
export function nameOf(entity: Entity, language = 'de'): string {
  const read = (path: string) => (readValue(entity, path) as string | undefined) ?? '';
  const { name_i18n: names } = entity as { name_i18n?: ReadonlyMap<string, string> };
  return (
    `${read('firstName')} ${read('lastName')}`.trim() ||
    read('name') ||
    names?.get(language) ||
    [...(names?.values() ?? [])].find((text) => text) ||
    read('loginName')
  );
}

export function displayOf(entity: Entity, language?: string): EntityDisplay {
  const fullDisplay = nameOf(entity, language) || `${entity.getClassName()} ${entity.id}`;
  return EntityDisplay.of({
    id: entity.id,
    type: entity.getClassName(),
    fullDisplay,
    shortDisplay: (readValue(entity, 'shortName') as string | undefined) || fullDisplay,
    mimeType: entity.getClassName() === 'SoundFile' ? 'audio/wav' : undefined,
  });
}

/** By what people and companies are sorted, and found as well. */
export function searchnameOf(contact: Entity): string {
  const names = ['lastName', 'firstName', 'name'].map((field) => readValue(contact, field));
  return names.filter(Boolean).join(' ');
}

/** People stand by their last names, also as users. */
export function sortNameOf(entity: Entity, store: EntityStore): string {
  const person = 'loginName' in entity && store.get('Contact', readValue(entity, 'personId') as EntityId);
  return searchnameOf(person || entity) || nameOf(entity);
}

/** What the path of another entity's name stands for in an order, such as `company.name`; or the entity's own name. */
export function namedValue(entity: unknown, path: string, store: EntityStore): unknown {
  const [subject = '', ...rest] = path.split('.');
  const own = readValue(entity as Entity, path);
  if (own !== undefined || !rest.length) return own ?? displayOf(entity as Entity).fullDisplay;
  const other = store.get(kindOf(subject), readValue(entity as Entity, `${subject}Id`) as EntityId);
  return other && namedValue(other, rest.join('.'), store);
}

/** How everything is shown that these records refer to. */
export function displaysIn(
  records: readonly object[],
  store: EntityStore,
  language?: string,
): EntityDisplay[] {
  return [...new Set(entitiesIn(records, store))].map((entity) => displayIn(store, entity, language));
}

/** What these records refer to. */
export const entitiesIn = (records: unknown, store: EntityStore): readonly Entity[] =>
  referencesIn(records).flatMap(({ kind, ids }) => ids.flatMap((id) => store.get(kind, id) ?? []));

/** Users are known by the name of the person. */
export function displayIn(store: EntityStore, entity: Entity, language?: string): EntityDisplay {
  const person = 'loginName' in entity && store.get('Contact', readValue(entity, 'personId') as EntityId);
  const display = displayOf(entity, language);
  if (person) display.fullDisplay = displayOf(person).fullDisplay;
  return display;
}
