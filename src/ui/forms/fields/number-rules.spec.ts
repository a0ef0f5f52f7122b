import { expect, it } from 'vitest';
import { type NumberRules, parseNumber } from './number-rules';

it.each<[string, NumberRules, number]>([
  ['0:01.5', { factor: 1, duration: 'seconds' }, 2],
  ['0:01.5', { factor: 1, duration: 'milliseconds' }, 1500],
  ['16.1', { factor: 1000 }, 16_100],
  ['16.1', { factor: 1, fractionDigits: 1 }, 16.1],
])('"%s" with %o is kept as %d', (text, rules, value) => {
  expect(parseNumber(text, rules)).toBe(value);
});
