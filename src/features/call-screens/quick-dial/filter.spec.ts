import { expect, it } from 'vitest';
import { QuickDialKeySetting } from '#api/messages/users';
import { filterQuickDials, moveKey, type QuickDialFilter } from './filter';

const key = (displayName: string, fields: Partial<QuickDialKeySetting> = {}) =>
  QuickDialKeySetting.of({ displayName, ...fields });
const keys = [
  key('Reception', { targetNumber: '+49 (231) 1' }),
  key('Anna', { contactId: 3 }),
  key('Night', { forwardCallToTargetNumber: '99' }),
  key('Empty'),
];

it.each<[QuickDialFilter, string]>([
  [{}, 'Reception Anna Night Empty'],
  [{ kinds: ['DialContact'] }, 'Anna Empty'],
  [{ term: ' (231' }, 'Reception'],
  [{ term: 'N', kinds: ['DialTargetNumber', 'Forward'] }, 'Reception Night'],
])('%o finds %s', (filter, expected) => {
  expect(
    filterQuickDials(keys, filter)
      .map(({ displayName }) => displayName)
      .join(' '),
  ).toBe(expected);
});

it.each([
  ['abcd', 'abcd', 0, 2, 'bcad'],
  ['abcd', 'bd', 0, 1, 'acdb'],
  ['abcd', 'bd', 1, 0, 'adbc'],
  ['abcd', 'bd', 1, 1, 'abcd'],
])('in "%s", where "%s" is seen, moving %i to %i gives "%s"', (all, shown, from, to, expected) => {
  expect(moveKey([...all], [...shown], from, to).join('')).toBe(expected);
});
