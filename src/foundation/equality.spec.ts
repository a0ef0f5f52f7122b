import { describe, expect, it } from 'vitest';
import { EqualityHelper } from './equality';

class Device {
  constructor(
    readonly id: number,
    readonly name?: string,
  ) {}
  equals(other: unknown) {
    return other instanceof Device && other.id === this.id && other.name === this.name;
  }
}

const list = [1];

describe('deep equality', () => {
  it.each<[string, unknown, unknown, boolean]>([
    ['absent and null', undefined, null, true],
    ['null and an empty record', null, {}, false],
    ['two that are no numbers', Number.NaN, Number.NaN, true],
    ['a number and its text', 1, '1', false],
    ['two functions', () => 1, () => 1, false],
    ['a list and a record', [], {}, false],
    ['dates of one moment', new Date(5), new Date(5), true],
    ['a date and its number', new Date(5), 5, false],
    ['a null field and none', { a: null }, {}, true],
    ['none and a zero field', {}, { a: 0 }, false],
    ['fields with functions', { a: () => 1, b: 1 }, { a: () => 2, b: 1 }, true],
    ['a function and a value in a field', { a: () => 1 }, { a: 1 }, false],
    ['objects that compare themselves', [new Device(1, 'x')], [new Device(1, 'x')], true],
    ['such an object and a record like it', new Device(1), { id: 1 }, false],
    ['sets of equal records', new Set([{ a: 1 }, { a: 2 }]), new Set([{ a: 2 }, { a: 1 }]), true],
    [
      'sets where two match the same one',
      new Set([{ a: 1 }, { a: 1 }]),
      new Set([{ a: 1 }, { a: 2 }]),
      false,
    ],
    ['maps with equal values', new Map([[1, { a: 1 }]]), new Map([[1, { a: 1 }]]), true],
    ['maps with equal but other keys', new Map([[{}, 1]]), new Map([[{}, 1]]), false],
    ['a map with an absent value and one without the key', new Map([[1, null]]), new Map([[2, null]]), false],
  ])('%s: %j, %j', (_case, a, b, equal) => {
    expect([EqualityHelper.equals(a, b), EqualityHelper.equals(b, a)]).toEqual([equal, equal]);
  });
});

describe('lists', () => {
  const { arrayEquals, arrayEqualsUnordered, primitiveArrayEquals, equalsByIds } = EqualityHelper;
  it.each<[unknown[] | null | undefined, unknown[] | null | undefined, boolean, boolean]>([
    [undefined, null, true, true],
    [undefined, [], false, true],
    [list, list, true, true],
    [[1, 2], [2, 1], false, true],
    [[1, 1, 2], [1, 2, 2], false, false],
    [[1], [1, 2], false, false],
  ])('%j and %j: in order %j, in any order %j', (a, b, inOrder, inAnyOrder) => {
    expect([arrayEquals(a, b), primitiveArrayEquals(a, b), arrayEqualsUnordered(a, b)]).toEqual([
      inOrder,
      inOrder,
      inAnyOrder,
    ]);
  });

  it('compares objects of the server by their ids alone', () => {
    expect(equalsByIds([new Device(1, 'x')], [new Device(1, 'y')])).toBe(true);
    expect(equalsByIds([new Device(1)], [new Device(2)])).toBe(false);
    expect(equalsByIds([], new Set() as never)).toBe(false);
  });
});

describe('differences for the log', () => {
  it.each<[unknown, unknown, string[]]>([
    [{ a: [1] }, { a: [1] }, []],
    [{}, undefined, ['.']],
    [1, 2, ['']],
    [{ a: { b: 1 } }, { a: { b: 2 } }, ['a.b']],
    [{ devices: [1, 2, { name: 'x' }] }, { devices: [1, 2, { name: 'y' }] }, ['devices[2].name']],
    [{ devices: [1] }, { devices: [] }, ['devices']],
    [{ routes: new Map([[12, { label: 'x' }]]) }, { routes: new Map([[12, {}]]) }, ['routes:12.label']],
    [new Map([['x', 1]]), new Map([['y', 1]]), [':"x"']],
    [{ who: new Device(1, 'x') }, { who: new Device(1, 'y') }, ['who~.name']],
    [{ ids: new Set([1]) }, { ids: new Set([2]) }, ['ids']],
    [{ at: new Date(1) }, { at: new Date(2) }, ['at']],
  ])('%j against %j', (a, b, expected) => {
    expect(EqualityHelper.logEquals(a, b)).toEqual(expected);
  });

  it('shows the values when asked to', () => {
    expect(EqualityHelper.logEquals({ a: new Set([1n]) }, { a: null }, true)).toEqual(['a ["1"] -> null']);
  });
});

describe('presence', () => {
  it.each<[unknown, boolean]>([
    ['', false],
    [' ', true],
    [{ a: 5, b: new Date() }, false],
    [[[''], { a: 'x' }], true],
    [new Map([[1, '']]), false],
    [new Set([{ a: new Map([[1, 'x']]) }]), true],
  ])('%j has content: %j', (value, expected) => {
    expect(EqualityHelper.hasContent(value)).toBe(expected);
  });

  it('keeps what people can read of a search text', () => {
    expect(EqualityHelper.printable('\u202a+49 30\u202c\u0000 Zoë 👩‍💻')).toBe('+49 30 Zoë 👩‍💻');
  });

  it.each([
    ['data:image/png;base64,iVBO', true],
    ['data:,x', true],
    ['image/png;base64,iVBO', false],
    ['data:image/png', false],
  ])('%s is a data address: %j', (text, expected) => {
    expect(EqualityHelper.isValidDataURL(text)).toBe(expected);
  });
});
