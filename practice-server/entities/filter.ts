import type { Content } from '#api/messages/envelope';
import type { Entity } from './store';

/** `teamIds` of a filter means the `teamsIds` of an entity. */
const subjectOf = (field: string) => field.replace(/s?Ids?$/, '');
const isUnset = (value: unknown) =>
  !value || value === 'All' || value === 'Both' || (Array.isArray(value) && !value.length);

/** Most filters name fields of the entity with the values that they are to have; what it lacks restricts nothing. */
export function matchesFields(entity: Entity | object, request: Content | object): boolean {
  const values = new Map(Object.entries(entity).map(([name, value]) => [subjectOf(name), [value].flat()]));
  return Object.entries(request).every(([name, wanted]) => {
    const present = values.get(subjectOf(name));
    return isUnset(wanted) || !present || [wanted].flat().some((value) => present.includes(value));
  });
}
