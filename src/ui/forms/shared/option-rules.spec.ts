import { expect, it } from 'vitest';
import { selectionRules } from './option-rules';

it.each([
  ['single', [1], 2, [2]],
  ['single', [2], 2, [0]],
  ['multiple', [2], 0, [0, 2]],
  ['multiple', [0, 2], 2, [0]],
  ['multipleWithAll', [0], 1, [1]],
  ['multipleWithAll', [1], 1, [0]],
  ['multipleWithAll', [1, 2], 0, [0]],
] as const)('%s: with %o selected, a click on %i selects %o', (rule, selected, clicked, expected) => {
  expect(selectionRules[rule](selected, clicked)).toEqual(expected);
});
