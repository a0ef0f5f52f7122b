import type { AnyEntity, FormField } from '../contract/entity-screen';
import { inlineTypeOf } from '../contract/fields';
import type { FormState } from '../contract/form-state';

type Spec = FormField<AnyEntity>;

/** What is shown of each object in a list; all that is described, unless the screen names less. */
export function rowSpecs({ field, rowFields }: Pick<Spec, 'field' | 'rowFields'>, form: FormState) {
  const { type } = form.field(field);
  const described = (type && inlineTypeOf(type)?.included.fieldDescriptions) ?? [];
  const fields = rowFields ?? described.filter(({ unique }) => !unique).map(({ fieldName }) => fieldName);
  return fields.map((inner): Spec => (typeof inner === 'string' ? { field: inner } : inner));
}

/** The fields of every row, under their paths in the form. */
export function fieldsInRows(spec: Pick<Spec, 'field' | 'rowFields'>, form: FormState): readonly Spec[][] {
  const specs = rowSpecs(spec, form);
  const rows = form.field<readonly object[]>(spec.field).value() ?? [];
  return rows.map((_, i) =>
    specs.map((inner) => ({ ...inner, field: `${spec.field}[${i}].${inner.field}` })),
  );
}
