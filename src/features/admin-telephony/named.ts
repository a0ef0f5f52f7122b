import type { Validator } from '#ui/forms/contract/form-state';
import { readPath } from '#ui/forms/state/paths';

const beside = (entity: unknown, path: string, field: string) =>
  readPath(entity, path.replace(/[^.]+$/, field));

/** What belongs to a person is found by their name; anything else needs one of its own. */
const isNameless = (entity: unknown, path: string) =>
  !beside(entity, path, 'personId') && !String(beside(entity, path, 'name') ?? '').trim();

/** Where the name was missing before, the rest can be changed all the same. */
export const needsName: Validator = (_, entity, path, stored) =>
  isNameless(entity, path) && (stored || !beside(entity, path, 'id')) ? 'entity.nameMissing' : undefined;

/** For whoever takes away the person by whom an entity was found. */
export const needsPerson: Validator = (_, entity, path, stored) =>
  isNameless(entity, path) && stored && beside(entity, path, 'id') ? 'entity.nameMissing' : undefined;
