import { expect, it } from 'vitest';
import { rowLines } from './row-lines';

it.each([
  [[0, 1], 2, '0 1'],
  [[1, undefined], 3, '-0 1 -2 new'],
  [[], 2, '-0 -1'],
  [[2, 0], 3, '2 0 -1'],
] as const)('rows that stood at %j, of %i, can be put back where they belong', (origins, count, shown) => {
  const lines = rowLines(origins, count);
  expect(lines.map(({ isGone, origin = 'new' }) => `${isGone ? '-' : ''}${origin}`).join(' ')).toBe(shown);
  const present = lines.filter(({ isGone }) => !isGone);
  for (const [i, { at, isGone }] of lines.entries())
    if (isGone) expect(at).toBe(present.filter((line) => lines.indexOf(line) < i).length);
});
