import { isDefined } from './equality/presence';

type Absent = null | undefined;
type OneOrMany<T> = T | readonly T[] | Absent;
interface WithId {
  readonly id?: unknown;
}

const nothing: readonly never[] = Object.freeze([]);
const isList = (value: unknown): value is readonly unknown[] => Array.isArray(value);

function asArray<T>(value: OneOrMany<T>): readonly T[] {
  if (value === undefined || value === null) return nothing;
  return isList(value) ? (value as readonly T[]) : [value as T];
}

function map<T, R>(value: OneOrMany<T>, change: ((item: T) => R) | Absent): R | R[] | undefined {
  if (value === undefined || value === null || !change) return undefined;
  return isList(value) ? (value as readonly T[]).map((item) => change(item)) : change(value as T);
}

function mapToArray<T, R>(value: OneOrMany<T>, change: (item: T) => R): (R | undefined)[] {
  const mapped = map(value, change);
  return isList(mapped) ? (mapped as R[]) : [mapped as R | undefined];
}

/** An index beyond the end appends, one before the start puts in front. */
function insert<T, A extends T[] | Absent>(array: A, items: T | readonly T[], index: number): A {
  array?.splice(Math.max(index, 0), 0, ...asArray(items));
  return array;
}

function move<T>(array: T[], index: number, delta: number): T[] {
  const target = Math.min(Math.max(index + delta, 0), array.length - 1);
  if (index >= 0 && index < array.length && target !== index) {
    array.splice(target, 0, ...array.splice(index, 1));
  }
  return array;
}

/** Changes `target` itself; what both hold stays the object it was unless `replaceExisting` is set. */
function mergeById<T extends WithId | Absent>(
  target: T[] | Absent,
  items: OneOrMany<T>,
  removeMissing = false,
  replaceExisting = false,
): void {
  if (!target || items === undefined || items === null) return;
  if (!isList(items)) {
    // One item says nothing about the others, so nothing is removed; callers then mean "replace".
    mergeById(target, [items as T], false, removeMissing || replaceExisting);
    return;
  }
  const incoming = items as readonly T[];
  if (!incoming.length) return;
  const known = new Set(target.map((item) => item?.id));
  if (replaceExisting) {
    target.forEach((item, i) => {
      const same = isDefined(item?.id) && incoming.find((other) => other?.id === item.id);
      if (same) target[i] = same;
    });
  }
  target.push(...incoming.filter((item) => !known.has(item?.id)));
  if (removeMissing) keepIf(target, (item) => incoming.some((other) => other?.id === item?.id));
}

function removeById<T extends WithId | Absent>(target: T[] | Absent, items: OneOrMany<T>): void {
  const ids = new Set(asArray<T>(items).map((item) => item?.id));
  if (target) keepIf(target, (item) => !ids.has(item?.id));
}

function keepIf<T>(array: T[], keep: (item: T) => boolean): void {
  const kept = array.filter(keep);
  array.splice(0, array.length, ...kept);
}

function* reverseIterate<T>(array: readonly T[] | Absent): Generator<T, void> {
  for (let i = (array?.length ?? 0) - 1; i >= 0; i--) yield array?.[i] as T;
}

/** Lists that may be single values or absent, and lists that are changed in place. */
export const ArrayHelper = {
  /** For reading only: all absent values share one empty list. */
  asArray,
  asIterable: asArray,
  map,
  mapToArray,
  insert,
  move,
  mergeById,
  removeById,
  reverseIterate,

  copy: <T>(value: OneOrMany<T>): T[] | undefined => (isList(value) ? ([...value] as T[]) : undefined),

  clear(array: unknown[] | Absent): void {
    if (array) array.length = 0;
  },

  idArrayContains<T>(ids: readonly T[] | Absent, id: T | Absent): boolean {
    if (!ids) return !isDefined(id);
    return isDefined(id) && ids.includes(id);
  },
};

interface Referenced {
  readonly type: unknown;
  readonly id: unknown;
}

/** One record for each object: the later one, at the place of the earlier. */
export function mergeReferenced<T extends Referenced>(first?: readonly T[], second?: readonly T[]) {
  if (!first?.length) return second;
  if (!second?.length) return first;
  return [
    ...new Map([...first, ...second].map((record) => [`${record.type}_${record.id}`, record])).values(),
  ];
}
