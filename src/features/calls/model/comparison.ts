import { EqualityHelper } from '#foundation/contract/equality';

const { equals } = EqualityHelper;

/** Equal means the same in every respect; similar, that nobody would see a difference. */
export interface Comparison<T = unknown> {
  equals(a: T | undefined, b: T | undefined): boolean;
  similar(a: T | undefined, b: T | undefined): boolean;
}

const always = () => true;

export const ignored: Comparison = { equals: always, similar: always };
/** Counts for equality alone. */
export const loose: Comparison = { equals, similar: always };
export const sameInstance: Comparison = { equals: Object.is, similar: equals };
export const within = (msecs: number): Comparison<number> => ({
  equals,
  similar: (a = 0, b = 0) => Math.abs(a - b) < msecs,
});

/** Compares records by value, save for the fields that follow a rule of their own. */
export function compareFields<T extends object>(
  rules: {
    readonly [K in keyof T]?: Comparison<NonNullable<T[K]>> | Comparison;
  },
): Comparison<T> {
  const compare = (way: keyof Comparison) => (a: T | undefined, b: T | undefined) => {
    if (a === b || !a || !b) return a === b;
    const names = new Set([...Object.keys(a), ...Object.keys(b)]) as Set<keyof T>;
    return [...names].every((name) => {
      const rule = rules[name] as Comparison | undefined;
      return rule ? rule[way](a[name], b[name]) : equals(a[name], b[name]);
    });
  };
  return { equals: compare('equals'), similar: compare('similar') };
}

export function compareLists<T>(item: Comparison<T>): Comparison<readonly T[]> {
  const compare =
    (way: keyof Comparison) =>
    (a: readonly T[] = [], b: readonly T[] = []) =>
      a === b || (a.length === b.length && a.every((value, i) => item[way](value, b[i])));
  return { equals: compare('equals'), similar: compare('similar') };
}
