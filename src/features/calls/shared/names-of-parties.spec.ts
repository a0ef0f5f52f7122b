import { expect, it } from 'vitest';
import { createParty } from '../contract/call-model';
import { partyPresenter } from './names-of-parties';

const texts = { getTranslation: (_: string, [name]: readonly string[] = []) => `Gast ${name}` };
const lena = { displayName: 'Lena Hartmann' };

it.each([
  ['a name of their own choice', lena, 'Gast Lena Hartmann'],
  ['no name', { displayName: 'Guest' }, 'Gast'],
  ['a number, as callers from outside', { ...lena, externalNumber: '0231 55010' }, 'Lena Hartmann'],
  ['an account', { ...lena, personIds: [120] }, 'Lena Hartmann'],
  ['a place in the company, such as the voice mail', { ...lena, internal: true }, 'Lena Hartmann'],
  ['the name of the user', { ...lena, me: true }, 'Lena Hartmann'],
])('whoever comes with %s', (_, fields, expected) => {
  expect(partyPresenter(texts, false)(createParty(fields)).displayName).toBe(expected);
});

it('a guest sees names, and no numbers', () => {
  const party = createParty({ ...lena, internal: true, internalNumber: '120', externalNumber: '0231 55010' });
  const { displayName, internalNumber, externalNumber } = partyPresenter(texts, true)(party);
  expect([displayName, internalNumber, externalNumber]).toEqual(['Lena Hartmann', undefined, undefined]);
});
