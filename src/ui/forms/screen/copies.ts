import { type Injector, runInInjectionContext } from '@angular/core';
import { CopyHelper } from '#foundation/copy';
import type { EntityScreen } from '../contract/entity-screen';
import type { FieldType } from '../contract/field-types';
import { inlineTypeOf } from '../contract/fields';
import { type FormContent, FormState } from '../contract/form-state';
import { customFormGroups } from '../state/custom-fields';
import { isFieldShown } from './entity-field.component';

type Described = Pick<EntityScreen, 'copied' | 'form'>;

/**
 * A new entity with what people could see and change of the template in the same form. Nobody would notice the rest:
 * with the chat address of a colleague, a new one would get that colleague's messages.
 */
export function copyInto(
  created: object,
  template: FormContent,
  { copied = {}, form: groups }: Described,
  injector: Injector,
): object {
  const before = newForm(template);
  const shown = runInInjectionContext(injector, () =>
    groups.filter(({ visible }) => visible?.(before) ?? true),
  );
  const specs = [...shown, ...customFormGroups(template.fields)]
    .flatMap(({ fields }) => fields)
    .flatMap((field) => (typeof field === 'string' ? { field } : 'field' in field ? field : []));
  const offered = specs.filter(
    (spec) =>
      isFieldShown(spec, before) &&
      !spec.password &&
      !spec.disabled?.(before) &&
      !before.field(spec.field).disabled(),
  );
  const paths = new Set([...offered.map(({ field }) => field), ...Object.keys(copied)]);
  const copy = newForm({ ...template, objects: [created] });
  for (const path of paths) {
    const { type, value } = before.field(path);
    if (type && (copied[path] ?? true)) copy.field(path).set(withoutIds(value(), type));
  }
  return copy.current();
}

/** What belongs to the template itself, and is kept in lists of their own. */
export function listsIn(
  template: FormContent,
  { form: groups }: Pick<EntityScreen, 'form'>,
  injector: Injector,
): readonly string[] {
  const form = new FormState(template);
  const shown = runInInjectionContext(injector, () =>
    groups.filter(({ visible }) => visible?.(form) ?? true),
  );
  return shown
    .flatMap(({ fields }) => fields)
    .flatMap((field) =>
      typeof field === 'object' && 'list' in field && !field.hideCreate ? field.list.entityName : [],
    );
}

function newForm(content: FormContent): FormState {
  const form = new FormState(content);
  form.setMode('Create');
  return form;
}

/** The rows of a list are made anew as well, each with what can be seen of it. */
function withoutIds(value: unknown, type: FieldType): unknown {
  const inner = inlineTypeOf(type)?.included.fieldDescriptions.filter(({ unique }) => !unique);
  if (!inner || !Array.isArray(value)) return CopyHelper.deepCopy(value);
  return value.flatMap((row) => {
    const shown = inner.map(({ valuePath, type }) => [valuePath, withoutIds(row?.[valuePath], type)]);
    return row ? Object.assign(new row.constructor(), Object.fromEntries(shown)) : [];
  });
}
