import { expect, it } from 'vitest';
import { type CallConditions, TimelineFilter } from '../filter/timeline-filter';
import { fixPersonalDirection, personalDirectionOptions } from './call-condition-options';
import { dayBefore, dayOf, endOfDay, withCentury } from './days';

it.each<[CallConditions, CallConditions['personalDirection']]>([
  [{ personalDirection: 'All', personId: 7, groupIds: [1] }, 'Mine'],
  [{ personalDirection: 'Company', groupIds: [1] }, 'Groups'],
  [{ personalDirection: 'All', companyId: 31 }, 'Company'],
  [{ personalDirection: 'ToMe', personId: 7 }, 'ToMe'],
  [{ personalDirection: 'All' }, 'All'],
])('with %j, the calls of %s are meant', (conditions, personalDirection) => {
  expect(fixPersonalDirection(new TimelineFilter(conditions)).personalDirection).toBe(personalDirection);
});

it('offers nobody the calls of all while somebody is looked for', () => {
  const offered = (conditions: CallConditions) =>
    personalDirectionOptions(() => true, new TimelineFilter(conditions)).map(({ value }) => value);
  expect(offered({ personId: 7 })).toEqual(['Mine', 'ToMe', 'FromMe']);
  expect(offered({ companyId: 31 })).toEqual(['Company', 'Groups', 'Mine', 'ToMe', 'FromMe']);
});

it.each(['2026-12-24', '2026-12-31', '2026-10-25'])(
  'ends %s with that day, and not with the next one',
  (day) => {
    expect(dayBefore(endOfDay(day))).toBe(day);
  },
);

it('takes no day whose year is still being typed', () => {
  expect(['', '0002-12-24', '0202-12-24', '2026-12-24'].map((text) => dayOf(text)?.getFullYear())).toEqual([
    undefined,
    undefined,
    undefined,
    2026,
  ]);
  expect(dayOf(withCentury('0026-12-24'))).toEqual(dayOf('2026-12-24'));
});
