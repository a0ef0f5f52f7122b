import { expect, it } from 'vitest';
import { compareVersions } from './versions';

it.each([
  ['1.10', '1.9', 1],
  ['1.10', '1.9a', -1],
  ['1.0', '1.0.0', -1],
  ['2.4.65', '2.4.65', 0],
  ['1.2-beta', '1.2', 1],
  ['1.0-beta', '1.0-alpha', 1],
  [undefined, '0', -1],
  [undefined, '', 0],
])('%s against %s gives %i', (a, b, order) => {
  expect(compareVersions(a, b)).toBe(order);
  expect(compareVersions(b, a)).toBe(-order + 0);
});
