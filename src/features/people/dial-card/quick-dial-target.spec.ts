import { expect, it } from 'vitest';
import { QuickDialKeySetting } from '#api/messages/users';
import { type QuickDialSubject, quickDialTargetOf } from './quick-dial-target';

const existing = [
  { routeId: 82 },
  { contactId: 101 },
  { contactId: 102, contactNumberType: 'personAddress.mobile1' },
  { targetNumber: '+49 221 4710-143' },
].map((key) => QuickDialKeySetting.of(key));
const context = { countryCode: '49', cityCode: '221' };

it.each<[string, QuickDialSubject, object | undefined]>([
  ['a line', { routeId: 83, number: '200' }, { routeId: 83 }],
  ['a line that has a key', { routeId: 82 }, undefined],
  ['a person', { personId: 102, number: '143' }, { contactId: 102 }],
  ['a person who has a key', { personId: 101, number: '143' }, undefined],
  ['a person without a number', { personId: 102 }, undefined],
  [
    'one number of that person',
    { personId: 101, chosen: { contactNumberType: 'personAddress.phone1' } },
    { contactId: 101, contactNumberType: 'personAddress.phone1' },
  ],
  ['a number', { number: '0711 123' }, { targetNumber: '0711 123' }],
  ['a number that has a key, written otherwise', { number: '+492214710143' }, undefined],
])('a new quick dial key calls %s', (_, subject, expected) => {
  expect(quickDialTargetOf(subject, existing, context)).toEqual(expected);
});
