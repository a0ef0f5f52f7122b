/** In the order of the week. */
export const dayTypes = [
  'dayTypeMo',
  'dayTypeTu',
  'dayTypeWe',
  'dayTypeTh',
  'dayTypeFr',
  'dayTypeSa',
  'dayTypeSu',
  'dayTypeHoliday',
] as const;

type Day = (typeof dayTypes)[number];

export const daysOf = (when: Readonly<Partial<Record<Day, boolean>>>): readonly Day[] =>
  dayTypes.filter((day) => when[day]);
