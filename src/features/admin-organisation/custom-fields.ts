import type { AnyEntity, FormField } from '#ui/forms/contract/entity-screen';

const common = ['displayName', 'name', 'description', 'required', 'showInList'] as const;
const choices = { field: 'options', labelKey: 'customField.options' };

/** Lists of fields that a company adds to its entities; those for texts can offer values to choose from. */
export function customFieldsOf<Name extends string>(...names: readonly Name[]): FormField<AnyEntity, Name>[] {
  return names.map((field) => ({
    field,
    labelKey: `customField.${/(String|Date|Bool|Sound)/i.exec(field)?.[0].toLowerCase()}`,
    rowFields: field.includes('String') ? [...common, choices] : common,
  }));
}
