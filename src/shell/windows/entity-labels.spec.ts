import { globSync, readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { organisationApps } from '#features/admin-organisation/contract/apps';
import { telephonyApps } from '#features/admin-telephony/contract/apps';
import type { FormField, FormGroup } from '#ui/forms/contract/entity-screen';
import { EnumFieldType } from '#ui/forms/contract/field-types';
import { elementTypeOf, type FieldDescriptionList, inlineTypeOf } from '#ui/forms/contract/fields';

const texts = new Set(
  globSync('src/assets/i18n/de/*.json').flatMap((file) =>
    Object.keys(JSON.parse(readFileSync(file, 'utf8'))),
  ),
);

const isKnown = (key: string) => texts.has(key) || texts.has(`field.${key.slice(key.lastIndexOf('.') + 1)}`);

/** The keys of all that somebody can read about a field. */
function keysOf(
  spec: string | Pick<FormField<object>, 'field' | 'labelKey' | 'rowFields'>,
  fields: readonly FieldDescriptionList[],
): string[] {
  const { field, labelKey, rowFields } =
    typeof spec === 'string' ? ({ field: spec } as FormField<object>) : spec;
  // The fields of a subclass stand without the name under which the entity is wrapped.
  const paths = [field, field.slice(field.indexOf('.') + 1)];
  const [description] = paths.flatMap((path) => fields.flatMap((list) => list.find(path) ?? []));
  const type = description && elementTypeOf(description.type);
  const members =
    type instanceof EnumFieldType ? type.members.map((name) => type.enumMessageKeyPrefix + name) : [];
  const inline = type && inlineTypeOf(type);
  const inner = inline ? (rowFields ?? []).flatMap((row) => keysOf(row, [inline.included])) : [];
  return [labelKey ?? description?.labelKey ?? field, ...members, ...inner];
}

it.each([...organisationApps, ...telephonyApps].map((app) => [app.entityName, app] as const))(
  '%s has a text for all it shows',
  async (_, app) => {
    await app.load();
    const {
      actions = [],
      columns,
      createNames = [],
      createVariants = [],
      details,
      fields,
      filterFields = [],
      form,
      quickFilter,
    } = app.screen!;
    const described = [fields, ...(details ? [details.fields, ...(details.subclasses ?? [])] : [])];
    const inGroup = ({ fields, tabKey, titleKey }: FormGroup<object>) => [
      ...[tabKey, titleKey].filter((key) => key !== undefined),
      ...fields.flatMap((field) =>
        typeof field === 'string' || (typeof field === 'object' && 'field' in field)
          ? keysOf(field, described)
          : [],
      ),
    ];
    const titleKey =
      app.screen?.titleKey ?? `app.${app.entityName[0]?.toLowerCase()}${app.entityName.slice(1)}.list`;
    const keys = [
      titleKey,
      ...columns.flatMap((column) => keysOf(column, described)),
      ...filterFields.flatMap(({ labelKey, name, type }) => [
        labelKey ?? name,
        ...(type instanceof EnumFieldType
          ? type.members.map((member) => type.enumMessageKeyPrefix + member)
          : []),
      ]),
      ...(quickFilter?.options ?? []).flatMap(({ labelKey = '', titleKey }) =>
        [labelKey, titleKey ?? []].flat(),
      ),
      ...(createNames.length > 1 ? createNames.map((name) => `entity.${name}`) : []),
      ...createVariants.map(({ labelKey }) => labelKey),
      ...(typeof actions === 'function' ? [] : actions).flatMap(({ confirmKey, fields, labelKey }) => [
        labelKey,
        ...(confirmKey ? [confirmKey] : []),
        ...(fields ?? []).map((field) => field.labelKey ?? field.name),
      ]),
      ...form.flatMap(inGroup),
    ];
    expect([...new Set(keys)].filter((key) => !isKnown(key))).toEqual([]);
  },
);
