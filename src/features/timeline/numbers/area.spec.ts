import { expect, it } from 'vitest';
import table from '#assets/base/general/numbers/numberToArea.json';
import { type AreaTable, findArea } from './area-resolver';

const small: AreaTable = {
  '+49': { de: 'Deutschland' },
  '+4930': ['Berlin'],
  '+493': ['Osten'],
  '+4915': ['Mobilfunk'],
};

it.each([
  ['+49 (0) 30 123456', 'de', { country: 'Deutschland', areas: ['Berlin', 'Osten'] }],
  ['+49 (0) 30 (0)5', 'de', { country: 'Deutschland', areas: ['Berlin', 'Osten'] }],
  ['+49 151 2345678', 'en', { country: undefined, areas: ['Cellular network'] }],
  ['030 123456', 'de', undefined],
  ['+48 22 1234', 'de', undefined],
] as const)('%s in %s', (number, language, area) => {
  expect(findArea(small, number, language)).toEqual(area);
});

it('knows the places that people call most', () => {
  const areas = table as unknown as AreaTable;
  expect(findArea(areas, '+49 231 55010', 'de')).toEqual({ country: 'Deutschland', areas: ['Dortmund'] });
  expect(findArea(areas, '+43 1 51510', 'en')).toMatchObject({ country: 'Austria' });
});
