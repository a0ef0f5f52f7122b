import { expect, it } from 'vitest';
import { FieldTypes } from '../contract/field-types';
import { plainFields } from '../contract/fields';
import { arrange, tableColumns } from './columns';

it('leaves out what no row has, and flags that none has set', () => {
  const fields = plainFields([
    { name: 'banned', type: FieldTypes.BooleanNotNull },
    { name: 'comment', type: FieldTypes.StringNull() },
  ]);
  const texts = { getTranslation: String, getTranslationIfExists: String } as never;
  const shown = (...rows: readonly object[]) => {
    const columns = ['banned', 'comment'].map((field) => ({ field, hideIfEmpty: true }));
    return tableColumns(columns, fields, { texts }, undefined, rows).map(({ id }) => id);
  };
  expect(shown({ banned: false, comment: '' }, { banned: false })).toEqual([]);
  expect(shown({ banned: false }, { banned: true, comment: 'Left' })).toEqual(['banned', 'comment']);
});

it.each([
  ['as they are declared', 'abcd', '', 'abcd'],
  ['as somebody has moved them, whether or not there is room for all', 'abcd', 'dabc', 'dabc'],
  ['a new one behind its declared neighbour', 'abcd', 'cba', 'cdba'],
])('columns stand %s', (_, declared, arranged, expected) => {
  expect(arrange([...declared], [...arranged]).join('')).toBe(expected);
});
