import { expect, it } from 'vitest';
import { Person } from '#api/messages/contacts';
import {
  CustomBoolFieldDefinition,
  CustomFieldDefinitions,
  CustomStringFieldDefinition,
} from '#api/messages/custom-fields';
import { FieldTypes } from '../contract/field-types';
import { describeFields } from '../contract/fields';
import { customFormGroups, withCustomColumns, withCustomFields } from './custom-fields';
import { FormState } from './form-state';

const text = FieldTypes.StringNull();
const described = describeFields(
  Person,
  {},
  {
    customStringFields: FieldTypes.Map(text, text),
    customBoolFields: FieldTypes.Map(text, FieldTypes.BooleanNull),
  },
);

const rights = 'ReadWrite';
const definitions = CustomFieldDefinitions.of({
  customStringFields: [
    CustomStringFieldDefinition.of({
      name: 'shoe.size [EU]',
      displayName: 'Shoe size',
      required: true,
      orderInt: 2,
      grouping: 'Clothes',
      accessRights: rights,
    }),
    CustomStringFieldDefinition.of({
      name: 'badge',
      orderInt: 1,
      accessRights: rights,
      optionsList: ['red', 'blue'],
      optionsDisplayValues: ['Red'],
    }),
    CustomStringFieldDefinition.of({ name: 'salary', accessRights: 'None' }),
  ],
  customBoolFields: [CustomBoolFieldDefinition.of({ name: 'parks', accessRights: 'Read' })],
});
const fields = withCustomFields(described, [[definitions]]);

it('fields of the company stand in the form like all others', () => {
  const shown = customFormGroups(fields).flatMap((group) =>
    group.fields.map(({ disabled, field, options }) => [
      group.title,
      field,
      disabled?.(undefined as never),
      options?.(undefined as never).map(({ label }) => label),
    ]),
  );
  expect(shown).toEqual([
    ['', 'customStringFields[badge]', false, ['Red', 'blue']],
    ['', 'customBoolFields[parks]', true, undefined],
    ['Clothes', 'customStringFields[shoe.size [EU]]', false, undefined],
  ]);
});

it('they are checked by themselves and saved with their neighbours', () => {
  const person = Person.of({ customStringFields: new Map([['badge', 'red']]) });
  const allowedReadFields = new Set(['customStringFields']);
  const form = new FormState<Person>({ fields, objects: [person], editAllowed: true, allowedReadFields });
  form.setMode('Modify');
  const size = form.field('customStringFields[shoe.size [EU]]');
  form.show({ path: size.path });
  expect([size.visible(), form.check(), size.errors()]).toEqual([true, false, { required: true }]);
  size.set('43');
  expect(form.check()).toBe(true);
  const { updateData, updateFields } = form.changes();
  expect(updateFields).toEqual(["customStringFields['shoe.size [EU]']"]);
  expect([...(updateData.customStringFields ?? [])]).toEqual([
    ['badge', 'red'],
    ['shoe.size [EU]', '43'],
  ]);
});

it('several entities keep what was not changed for all', () => {
  const people = ['38', '43'].map((size) =>
    Person.of({
      customStringFields: new Map([
        ['badge', 'red'],
        ['shoe.size [EU]', size],
      ]),
    }),
  );
  const form = new FormState<Person>({ fields, objects: people, editAllowed: true });
  form.setMode('Modify');
  const [badge, size] = [
    form.field('customStringFields[badge]'),
    form.field('customStringFields[shoe.size [EU]]'),
  ];
  expect([badge.value(), badge.alternatives(), size.value(), size.alternatives()]).toEqual([
    'red',
    [],
    undefined,
    ['38', '43'],
  ]);
  badge.set('blue');
  expect(size.alternatives()).toEqual(['38', '43']);
  expect(form.changes().updateFields).toEqual(["customStringFields['badge']"]);
  form.adopt();
  expect(people.map((_, i) => form.objects()[i]?.customStringFields?.get('badge'))).toEqual(['blue', 'blue']);
  expect(size.alternatives()).toEqual(['38', '43']);
});

it('several entities show what they all have', () => {
  const set = (...names: readonly string[]) => [
    CustomFieldDefinitions.of({
      customStringFields: names.map((name) => CustomStringFieldDefinition.of({ name })),
    }),
  ];
  const { fieldDescriptions } = withCustomFields(described, [
    set('badge', 'locker'),
    set('parking', 'badge'),
  ]);
  expect(fieldDescriptions.flatMap(({ custom }) => custom?.name ?? [])).toEqual(['badge']);
});

it('lists show those that the company wants to see there, before what they leave out first', () => {
  const customStringFields = ['badge', 'size'].map((name) =>
    CustomStringFieldDefinition.of({ name, accessRights: rights, showInList: name === 'badge' }),
  );
  const added = withCustomFields(described, [[CustomFieldDefinitions.of({ customStringFields })]]);
  const columns = withCustomColumns(['name', { field: 'comment', onlyInTable: true }], added);
  expect(columns.map((column) => (typeof column === 'string' ? column : column.field))).toEqual([
    'name',
    'customStringFields[badge]',
    'comment',
  ]);
});
