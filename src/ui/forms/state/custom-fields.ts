import {
  type CustomFieldDefinition,
  type CustomFieldDefinitions,
  CustomStringFieldDefinition,
} from '#api/messages/custom-fields';
import type { Column, FormField } from '../contract/entity-screen';
import { type FieldType, FieldTypes, MapFieldType } from '../contract/field-types';
import { type FieldDescription, FieldDescriptionList } from '../contract/fields';

type Holder = 'customStringFields' | 'customBoolFields' | 'customDateFields';

/** The fields that hold what the company has added, by the kind of its values. */
const holders = new Map<Holder, (nullAllowed: boolean) => FieldType>([
  [
    'customStringFields',
    (nullAllowed) => (nullAllowed ? FieldTypes.StringNull() : FieldTypes.StringNotNull()),
  ],
  ['customBoolFields', () => FieldTypes.BooleanNotNull],
  ['customDateFields', (nullAllowed) => (nullAllowed ? FieldTypes.DateTimeNull : FieldTypes.DateTimeNotNull)],
]);

/** Each value in there is a field of its own, also to the server. */
export const holdsCustomFields = ({ fieldName, type }: FieldDescription): boolean =>
  type instanceof MapFieldType && holders.has(fieldName.split('.').at(-1) as Holder);

const place = ({ columnIndex, orderInt }: CustomFieldDefinition) => columnIndex * 1e6 + orderInt;

/** Makes fields of their own out of the additions that all shown entities have; `added` lists them for each. */
export function withCustomFields(
  fields: FieldDescriptionList,
  added: readonly (readonly CustomFieldDefinitions[])[],
): FieldDescriptionList {
  const descriptions = [...fields.byField.values()].flatMap((holder) => {
    const kind = holder.fieldName.split('.').at(-1) as Holder;
    const typeFor = holders.get(kind);
    if (!typeFor) return [];
    const [first, ...others] = added.map(
      (sets) => new Map(sets.flatMap((set) => set[kind] ?? []).map((custom) => [custom.name, custom])),
    );
    return [...(first?.values() ?? [])]
      .filter(({ name }) => others.every((other) => other.has(name)))
      .filter(({ accessRights }) => accessRights !== 'None')
      .sort((a, b) => place(a) - place(b))
      .map((custom): FieldDescription => {
        const path = `${holder.fieldName}[${custom.name}]`;
        return { ...holder, fieldName: path, valuePath: path, type: typeFor(!custom.required), custom };
      });
  });
  if (!descriptions.length) return fields;
  return new FieldDescriptionList(
    fields.entityClass,
    [...fields.fieldDescriptions, ...descriptions],
    fields.orderFields,
  );
}

/** What the company wants to see in lists stands before what has to be left out first. */
export function withCustomColumns<Row extends object>(
  columns: readonly (string | Column<Row>)[],
  { fieldDescriptions }: FieldDescriptionList,
): readonly (string | Column<Row>)[] {
  const added = fieldDescriptions
    .filter(({ custom }) => custom?.showInList)
    .map(({ fieldName: field }) => ({ field, orderField: false, onlyInTable: true }) as const);
  const less = columns.findIndex((column) => typeof column !== 'string' && column.onlyInTable);
  return columns.toSpliced(less < 0 ? columns.length : less, 0, ...added);
}

export interface CustomFormGroup {
  /** In the company's own words. */
  readonly title: string;
  readonly fields: readonly FormField<object>[];
}

/** How they stand in a form, which can't know them. */
export function customFormGroups({ fieldDescriptions }: FieldDescriptionList): readonly CustomFormGroup[] {
  const added = fieldDescriptions.filter(({ custom }) => custom);
  const titles = new Set(added.map(({ custom }) => custom?.grouping ?? ''));
  return [...titles].map((title) => ({
    title,
    fields: added.filter(({ custom }) => (custom?.grouping ?? '') === title).map(toFormField),
  }));
}

function toFormField({ custom, fieldName: field }: FieldDescription): FormField<object> {
  const disabled = () => custom?.accessRights === 'Read';
  if (!(custom instanceof CustomStringFieldDefinition)) return { field, disabled };
  const { ftl, html, multiline, optionsDisplayValues: labels, optionsList, password } = custom;
  const options = optionsList?.map((value, i) => ({ value, label: labels?.[i] || value }));
  if (options?.length) return { field, disabled, options: () => options };
  return { field, disabled, multiline, password, inputs: { monospaced: ftl || html } };
}
