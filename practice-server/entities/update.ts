import {
  type DaoUpdateRequest,
  DaoUpdateResponse,
  FieldErrors,
  UpdateError,
  UpdateErrors,
} from '#api/messages/data-access';
import type { EntityId } from '#api/messages/envelope';
import { dayOfMoment } from '#foundation/format/days';
import type { Asker } from '../queries/exchange';
import { displayIn, displayOf, nameOf, searchnameOf } from './displays';
import { createEntity, type EntityKind, type View, wrap } from './kinds';
import { dependentsOf, forgetReferences } from './references';
import type { Entity, EntityStore } from './store';
import { fromTemplate } from './template';
import { readValue, writeValue } from './values';
import { wordsIn } from './words';

/** Changes all of the request's entities, or none when one of them would not be valid. */
export function updateEntities(
  store: EntityStore,
  kind: EntityKind,
  view: View | undefined,
  request: DaoUpdateRequest,
  asker: Asker,
): DaoUpdateResponse {
  const { requestType, validateOnly, ids = [], createEntityName = '' } = request;
  const say = wordsIn(asker.language);
  if (requestType === 'Delete') {
    // What has no name tells what has been, and needs nothing any more.
    const dependents = dependentsOf(store, kind.name, ids).filter((entity) => nameOf(entity));
    if (dependents.length)
      return DaoUpdateResponse.of({
        globalErrors: errors(say('Das wird noch gebraucht.', 'This is still in use.')),
        dependendData: dependents.map((entity) => displayIn(store, entity, asker.language)),
      });
    if (!validateOnly) {
      for (const id of ids) store.remove(kind.name, id);
      forgetReferences(store, kind.name, ids);
    }
    return DaoUpdateResponse.of({ success: true, ids });
  }

  const drafts: Entity[] = [];
  if (requestType === 'Create') {
    const template = store.get(kind.name, request.templateEntityId);
    const draft = template ? fromTemplate(template) : createEntity(kind, createEntityName);
    if (!draft) return failure(`There is no ${createEntityName} to create here.`);
    drafts.push(draft);
  } else {
    for (const id of ids) {
      const entity = store.get(kind.name, id);
      if (!entity) return failure(`${kind.name} ${id} does not exist.`);
      drafts.push(entity.deepCopy());
    }
  }

  const forms: Entity[] = [];
  const fieldErrors = new Map<string, FieldErrors>();
  for (const draft of drafts) {
    const form = wrap(draft, view, store);
    applyFields(form, view, request);
    forms.push(form);
    kind.complete?.(draft, store, asker);
    const wrong = Object.entries({
      ...duplicateIn(kind, view, draft, store, say('Das gibt es schon.', 'There is one already.')),
      ...kind.validate?.(draft, store, asker),
    });
    if (wrong.length)
      fieldErrors.set(String(draft.id ?? 0), FieldErrors.of({ fieldErrors: new Map(wrong.map(toErrors)) }));
  }
  if (fieldErrors.size) return DaoUpdateResponse.of({ fieldErrors });
  if (!validateOnly) {
    for (const draft of drafts) {
      // A line or a device without a name is known by that of its owner.
      const owner = 'sortName' in draft && store.get('Contact', readValue(draft, 'personId') as EntityId);
      if (owner && !readValue(draft, 'name')) writeValue(draft, 'name', displayOf(owner).fullDisplay);
      if ('searchname' in draft) writeValue(draft, 'searchname', searchnameOf(draft));
      store.put(kind.name, draft);
    }
    for (const form of forms) view?.save?.(form, store);
  }
  return DaoUpdateResponse.of({ success: true, ids: drafts.flatMap(({ id }) => id ?? []) });
}

/** Says at the field that people can change to what others have already. */
function duplicateIn(
  { name, uniqueBy = [] }: EntityKind,
  view: View | undefined,
  draft: Entity,
  store: EntityStore,
  message: string,
) {
  // What is a day for people can be several moments.
  const partOf = (value: unknown) => (value instanceof Date ? dayOfMoment(value).toDateString() : value);
  const keyOf = (entity: Entity) => JSON.stringify(uniqueBy.map((field) => partOf(readValue(entity, field))));
  const others = store.all(name).filter(({ id }) => id !== draft.id);
  const last = uniqueBy.at(-1);
  // Several may do without it.
  const isTaken = last && readValue(draft, last) && others.some((other) => keyOf(other) === keyOf(draft));
  const field = [view?.field, last].filter(Boolean).join('.');
  return isTaken ? { [field]: message } : {};
}

function applyFields(
  draft: Entity,
  view: View | undefined,
  { updateData, updateFields = [], fieldHints }: DaoUpdateRequest,
): void {
  for (const name of updateFields) {
    // Those of a wrapped entity may go by the names that they have there.
    const isOuter = !view || (name.split(/[.[]/)[0] ?? '') in draft;
    const path = isOuter ? name : `${view.field}.${name}`;
    const value = updateData && readValue(updateData, path);
    addMissing(draft, updateData, path);
    const hint = fieldHints?.get(name);
    const present = (readValue(draft, path) ?? []) as unknown[];
    const given = (value ?? []) as unknown[];
    if (hint?.extendCollection) writeValue(draft, path, [...new Set([...present, ...given])]);
    else if (hint?.removeFromCollection)
      writeValue(
        draft,
        path,
        present.filter((item) => !given.includes(item)),
      );
    else writeValue(draft, path, value);
  }
}

/** A new entity has no address yet, for example, when its first line is written. */
function addMissing(draft: Entity, given: object | undefined, path: string): void {
  const [, outer] = /^(.+)(?:\.[^.]+|\['.*'\])$/.exec(path) ?? [];
  const inner = outer && !readValue(draft, outer) && given && readValue(given, outer);
  if (!inner) return;
  addMissing(draft, given, outer);
  writeValue(draft, outer, new (inner.constructor as new () => object)());
}

const errors = (message: string) => UpdateErrors.of({ errors: [UpdateError.of({ message })] });
const toErrors = ([path, message]: [string, string]): [string, UpdateErrors] => [path, errors(message)];
const failure = (message: string) => DaoUpdateResponse.of({ globalErrors: errors(message) });
