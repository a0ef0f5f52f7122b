import type { CustomFieldDefinition } from '#api/messages/custom-fields';
import type { DaoUpdateRequest } from '#api/messages/data-access';
import type { AnyEntity, FormField } from '#ui/forms/contract/entity-screen';
import type { FormState, Validator } from '#ui/forms/contract/form-state';

const name = { field: 'name', labelDescriptionKey: 'customField.name.hint' };
const common = ['displayName', name, 'description', 'required', 'showInList'] as const;
const choices = { field: 'options', labelKey: 'customField.options' };

/** Lists of fields that a company adds to its entities; those for texts can offer values to choose from. */
export function customFieldsOf<Name extends string>(...names: readonly Name[]): FormField<AnyEntity, Name>[] {
  return names.map((field) => ({
    field,
    labelKey: `customField.${/(String|Date|Bool|Sound)/i.exec(field)?.[0].toLowerCase()}`,
    rowFields: field.includes('String') ? [...common, choices] : common,
  }));
}

type Definitions = Readonly<Record<string, readonly CustomFieldDefinition[] | undefined>>;

/**
 * What people enter is kept under the name of its field, so that no two may share one, not even with a former field. Some
 * signs would end the name where it is written in a path; a name that has them already may have values.
 */
export function namesCustomFields<Name extends string>(...names: readonly Name[]) {
  const isUsable: Validator<object> = (value, entity, path, stored) => {
    if (typeof value === 'string' && value !== stored && /['[\]]/.test(value)) return 'customField.nameSigns';
    const definitions = (entity as Definitions)[path.split('[')[0] ?? ''] ?? [];
    const isTaken = !!value && definitions.filter(({ name }) => name === value).length > 1;
    return isTaken ? 'customField.nameTaken' : undefined;
  };
  return {
    customValidatorByFieldName: Object.fromEntries(names.map((list) => [`${list}.name`, isUsable])) as {
      readonly [P in `${Name}.name`]: Validator<object>;
    },
    /** Those without a name are called by their label, except one for which there may be values already. */
    onBeforeUpdateSend({ updateData }: DaoUpdateRequest, form: Pick<FormState, 'field'>): void {
      for (const list of names) {
        const definitions = (updateData as unknown as Definitions)[list] ?? [];
        const origins = form.field(list).origins();
        const isNameless = ({ name }: CustomFieldDefinition) => !name?.trim();
        const known = definitions.findLastIndex((each, at) => isNameless(each) && origins[at] !== undefined);
        for (const [at, definition] of definitions.entries()) {
          if (!isNameless(definition) || at === known) continue;
          definition.name = nameFor(definition, new Set(definitions.map(({ name }) => name)));
        }
      }
    },
  };
}

function nameFor({ displayName }: CustomFieldDefinition, taken: ReadonlySet<string | undefined>): string {
  const label = displayName?.replace(/[^\p{L}\p{M}\p{N}_-]+/gu, ' ').trim() || 'field';
  let name = label;
  for (let count = 2; taken.has(name); count++) name = `${label} ${count}`;
  return name;
}
