// @vitest-environment node
import { expect, it } from 'vitest';
import { hasValueLabel, sumOnTop } from './value-labels';

it.each([
  ['bars', true, [0, 2, 3, null], [1, 2]],
  ['a line with two peaks', false, [1, 4, 2, 2, 5, 3, null, null], [1, 4, 5]],
  ['a line that stays low', false, [0, 0, 0], []],
])('labels the values of %s', (_, isBar, values, expected) => {
  expect([...values.keys()].filter((at) => hasValueLabel(values, at, isBar))).toEqual(expected);
});

it('writes the sum of a bar on its highest part', () => {
  expect([25, 3, 0, null].map((_, part, parts) => sumOnTop(parts, part))).toEqual([
    undefined,
    28,
    undefined,
    undefined,
  ]);
  expect(sumOnTop([0, null], 0)).toBeUndefined();
});
