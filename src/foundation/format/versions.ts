import { isDefined } from '../equality/presence';

/** -1, 0 or 1, part by part; a suffix makes a version higher, and 1.0 is lower than 1.0.0. */
export function compareVersions(a: string | undefined, b: string | undefined): -1 | 0 | 1 {
  const [left, right] = [parts(a), parts(b)];
  for (let i = 0; i < Math.max(left.length, right.length); i++) {
    const order = comparePart(left[i] ?? '', right[i] ?? '');
    if (order !== 0) return order;
  }
  return compare(left.length, right.length);
}

const parts = (version = '') => version.split(/[.+-]/);

const isNumber = (part: string) => /^\d+$/.test(part);

const comparePart = (a: string, b: string) =>
  isNumber(a) && isNumber(b) ? compare(Number(a), Number(b)) : compare(a, b);

const compare = <T extends string | number>(a: T, b: T) => (a < b ? -1 : a > b ? 1 : 0);

type Maybe<T> = T | null | undefined;

/** No answer when a version is missing, which counts as "no". */
export const SemVerHelper = {
  compareVersions,
  isGreaterThan: (a: Maybe<string>, b: Maybe<string>) =>
    isDefined(a) && isDefined(b) ? compareVersions(a, b) > 0 : undefined,
  isGreaterOrEqual: (a: Maybe<string>, b: Maybe<string>) =>
    isDefined(a) && isDefined(b) ? compareVersions(a, b) >= 0 : undefined,
};
