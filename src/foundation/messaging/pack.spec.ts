import { expect, test } from 'vitest';
import { pack, unpack } from './pack';

class Person {
  name = 'Anna';
}
const loop: Record<string, unknown> = {};
loop.self = loop;

test.each([
  ['text, numbers and lists', { a: ['ä', -1.5, true, null, { b: [] }] }, true],
  ['a field without value, which may mean "clear this"', { a: undefined }, false],
  ['arguments that were left out', [1, undefined], false],
  ['nothing', undefined, false],
  ['numbers that JSON does not know', [Number.NaN, Number.POSITIVE_INFINITY], false],
  ['maps, dates and bytes', [new Map([[1, 2]]), new Date(0), new Uint8Array([1])], false],
  ['objects of a class', new Person(), false],
  ['a loop', loop, false],
])('%s arrive as they were sent', (_, value, asText) => {
  const packed = structuredClone(pack(value));
  expect(typeof packed === 'string').toBe(asText);
  expect(unpack(packed)).toEqual(structuredClone(value));
  if (value && !asText) expect(packed).toStrictEqual([structuredClone(value)]);
});
