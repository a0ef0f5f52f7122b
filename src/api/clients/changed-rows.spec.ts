import { expect, test } from 'vitest';
import { applyChangedRows, type RowChange } from './changed-rows';

const put = (index: number, entity: string): RowChange<string> => ({ index, entity });
const remove = (index: number): RowChange<string> => ({ index });

test.each<[string, string, (RowChange<string> | undefined)[], (string | undefined)[]]>([
  ['a removed row', 'ABC', [remove(1)], ['A', 'C']],
  ['a removal behind a replacement goes first', 'ABC', [put(0, 'X'), remove(2)], ['X', 'B']],
  ['more changes than rows', 'A', [put(0, 'X'), put(1, 'Y'), put(2, 'Z')], ['X', 'Y', 'Z']],
  ['a row far behind the end', 'A', [put(3, 'X')], ['A', undefined, undefined, 'X']],
  ['no changes', 'AB', [], ['A', 'B']],
  ['the first rows of an empty list', '', [put(0, 'X'), put(1, 'Y')], ['X', 'Y']],
  ['a removal behind the end', 'AB', [remove(2)], ['A', 'B']],
  ['an absent change', 'AB', [undefined, put(1, 'X')], ['A', 'X']],
])('%s', (_, rows, changes, expected) => {
  expect(applyChangedRows([...rows], changes)).toEqual(expected);
});
