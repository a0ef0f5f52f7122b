import { expect, it } from 'vitest';
import { deepMerge, ObjectFieldHelper } from './contract/helpers';

const date = new Date(5);

it.each<[string, unknown, unknown, unknown]>([
  ['nothing', undefined, { a: 1 }, { a: 1 }],
  ['other fields', { b: { d: 2 }, e: 3 }, { a: 1, b: { c: 1 } }, { a: 1, b: { c: 1, d: 2 }, e: 3 }],
  ['a shorter list', [{ a: 1 }, {}], [{ b: 1 }, { b: 2 }, { b: 3 }], [{ a: 1, b: 1 }, { b: 2 }]],
  ['a text instead of a list', 'text', [1, 2], []],
  ['fields for a map', { x: { a: 1 } }, new Map([['x', { b: 2 }]]), new Map([['x', { a: 1, b: 2 }]])],
  ['a list for a set', [{ a: 1 }, 2], new Set([0, { b: 1 }]), new Set([{ a: 1, b: 1 }, 2])],
  ['a date', { since: date }, { since: new Date(1) }, { since: date }],
  ['what the default reads itself', { x: 1 }, { fromJson: ({ x }: { x: number }) => x + 1 }, 2],
])('lays over a default value: %s', (_what, source, target, expected) => {
  expect(deepMerge(source, target)).toEqual(expected);
});

it('changes neither the default nor what all objects share', () => {
  class Filter {
    groups = { own: true };
  }
  const shared = new Filter();
  const stored =
    '{"groups":{"own":false},"__proto__":{"admin":true},"constructor":{"prototype":{"admin":true}}}';
  const merged = deepMerge(JSON.parse(stored), shared);
  expect(merged).toBeInstanceOf(Filter);
  expect([merged.groups, shared.groups]).toEqual([{ own: false }, { own: true }]);
  expect([(merged as object as { admin?: boolean }).admin, ({} as { admin?: boolean }).admin]).toEqual([
    undefined,
    undefined,
  ]);
});

it.each<[unknown, unknown, boolean]>([
  [undefined, ' ', false],
  [undefined, [], false],
  [undefined, [1], true],
  [new Set([1]), new Set(), true],
  ['a', 'b', false],
  [[1], [2], false],
  [undefined, 0, true],
])('%j and %j are different choices: %s', (x, y, expected) => {
  expect([ObjectFieldHelper.isDifferent(x, y), ObjectFieldHelper.isDifferent(y, x)]).toEqual([
    expected,
    expected,
  ]);
});

it('resets and compares all fields but some', () => {
  const excluded = new Set(['listDetailSettings']);
  const standard = { groups: [1], search: '' };
  const filter = { groups: [2], colors: ['red'], listDetailSettings: { page: 3 } };
  expect(ObjectFieldHelper.countDifferences(filter, standard, excluded)).toBe(1);
  ObjectFieldHelper.clear(filter, standard, excluded);
  expect(filter).toEqual({ ...standard, colors: undefined, listDetailSettings: { page: 3 } });
  expect(filter.groups).not.toBe(standard.groups);
});
