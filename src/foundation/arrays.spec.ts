import { describe, expect, it } from 'vitest';
import { ArrayHelper, mergeReferenced } from './arrays';
import { IdHelper } from './ids';

describe('changes in place', () => {
  it.each([
    [0, 5, 'bca'],
    [2, -1, 'acb'],
    [0, -1, 'abc'],
    [1, 0, 'abc'],
    [3, -1, 'abc'],
    [2, -9, 'cab'],
  ])('moves the element %i by %i: %s', (index, delta, expected) => {
    expect(ArrayHelper.move([...'abc'], index, delta).join('')).toBe(expected);
  });

  it.each<[number, string | string[], string]>([
    [9, ['x', 'y'], 'abxy'],
    [-3, 'x', 'xab'],
    [1, ['x', 'y'], 'axyb'],
  ])('inserts at %i %j: %s', (index, items, expected) => {
    expect(ArrayHelper.insert([...'ab'], items, index).join('')).toBe(expected);
  });

  const item = (id: number, from: string) => ({ id, from });

  it.each([
    ['adds', [item(2, 'new'), item(4, 'new')], false, false, '1old 2old 4new'],
    ['removes', [item(2, 'new'), item(4, 'new')], true, false, '2old 4new'],
    ['replaces', [item(2, 'new'), item(4, 'new')], false, true, '1old 2new 4new'],
    ['takes nothing from an empty list', [], true, true, '1old 2old'],
    ['keeps what a single item does not name', item(2, 'new'), false, false, '1old 2old'],
    ['replaces by a single item', item(2, 'new'), false, true, '1old 2new'],
    ['replaces by a single item when removal is asked for', item(2, 'new'), true, false, '1old 2new'],
  ])('merges by id: %s', (_case, items, removeMissing, replaceExisting, expected) => {
    const target = [item(1, 'old'), item(2, 'old')];
    ArrayHelper.mergeById(target, items, removeMissing, replaceExisting);
    expect(target.map(({ id, from }) => id + from).join(' ')).toBe(expected);
  });

  it('removes by id', () => {
    const target = [item(1, 'a'), item(2, 'b'), item(1, 'c')];
    ArrayHelper.removeById(target, { id: 1, from: '' });
    expect(target).toEqual([item(2, 'b')]);
  });
});

it('merges references to one object into the later record at the earlier place', () => {
  const record = (type: string, id: number, name: string) => ({ type, id, name });
  const first = [record('user', 1, 'old'), record('team', 1, 'team')];
  expect(mergeReferenced(first, [record('user', 1, 'new'), record('user', 2, 'other')])).toEqual([
    record('user', 1, 'new'),
    record('team', 1, 'team'),
    record('user', 2, 'other'),
  ]);
});

it.each<[unknown, boolean, number]>([
  ['  ', false, -1],
  ['0', true, -1],
  ['12abc', true, 12],
  ['abc', true, -1],
  [-5, false, 0],
  [7, true, 7],
  [Number.POSITIVE_INFINITY, false, 0],
  [null, false, -1],
])('%j as an id: valid %j, number %j', (id, valid, number) => {
  expect([IdHelper.valid(id), IdHelper.asNumber(id)]).toEqual([valid, number]);
});
