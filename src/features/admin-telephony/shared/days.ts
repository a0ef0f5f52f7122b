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
