import {
  type DaoUpdateRequest,
  DaoUpdateResponse,
  FieldErrors,
  UpdateError,
  UpdateErrors,
} from '../../src/api/messages/data-access';
import type { EntityPath } from './paths';
import type { Entity, EntityStore } from './store';
import { readValue, writeValue } from './values';

/** Changes all of the request's entities, or none when one of them would not be valid. */
export function updateEntities(
  store: EntityStore,
  path: EntityPath,
  request: DaoUpdateRequest,
): DaoUpdateResponse {
  const { requestType, validateOnly, ids = [], createEntityName = '' } = request;
  if (requestType === 'Delete') {
    if (!validateOnly) for (const id of ids) store.remove(path.kind, id);
    return DaoUpdateResponse.of({ success: true, ids });
  }

  const drafts: Entity[] = [];
  if (requestType === 'Create') {
    const type = path.create?.[createEntityName];
    if (!type) return failure(`There is no ${createEntityName} to create here.`);
    drafts.push(store.get(path.kind, request.templateEntityId)?.deepCopy() ?? new type());
    drafts[0]!.id = undefined;
  } else {
    for (const id of ids) {
      const entity = store.get(path.kind, id);
      if (!entity) return failure(`${path.kind} ${id} does not exist.`);
      drafts.push(entity.deepCopy());
    }
  }

  const fieldErrors = new Map<string, FieldErrors>();
  for (const draft of drafts) {
    applyFields(draft, request);
    const wrong = Object.entries(path.validate?.(draft, store) ?? {});
    if (wrong.length)
      fieldErrors.set(String(draft.id ?? 0), FieldErrors.of({ fieldErrors: new Map(wrong.map(toErrors)) }));
  }
  if (fieldErrors.size) return DaoUpdateResponse.of({ fieldErrors });
  if (!validateOnly) for (const draft of drafts) store.put(path.kind, draft);
  return DaoUpdateResponse.of({ success: true, ids: drafts.flatMap(({ id }) => id ?? []) });
}

function applyFields(draft: Entity, { updateData, updateFields = [], fieldHints }: DaoUpdateRequest): void {
  for (const path of updateFields) {
    const value = updateData && readValue(updateData, path);
    const hint = fieldHints?.get(path);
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

const errors = (message: string) => UpdateErrors.of({ errors: [UpdateError.of({ message })] });
const toErrors = ([path, message]: [string, string]): [string, UpdateErrors] => [path, errors(message)];
const failure = (message: string) => DaoUpdateResponse.of({ globalErrors: errors(message) });
