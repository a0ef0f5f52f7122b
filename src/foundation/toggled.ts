/** The list with the item, or without it if it was there: for what a click folds, marks or chooses. */
export const toggled = <T>(items: readonly T[], item: T): readonly T[] =>
  items.includes(item) ? items.filter((other) => other !== item) : [...items, item];
