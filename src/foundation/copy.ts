type Copier<T> = (value: T) => T;
type Absent = null | undefined;

/** A class that copies its own objects, as every message of the server does. */
interface Copyable {
  deepCopy(): unknown;
}

const isCopyable = (value: object): value is Copyable =>
  typeof (value as Partial<Copyable>).deepCopy === 'function';

/** Functions and what belongs to the platform, such as files, are shared. */
function deepCopy<T>(value: T, copier?: Copier<NonNullable<T>>): T {
  if (value === undefined || value === null) return value;
  if (copier) return copier(value);
  return typeof value === 'object' ? (copyObject(value) as T) : value;
}

function copyObject(value: object): unknown {
  if (isCopyable(value)) return value.deepCopy();
  if (Array.isArray(value)) return value.map((item) => deepCopy(item));
  if (value instanceof Date) return new Date(value);
  if (value instanceof Set) return new Set(Array.from(value, (item) => deepCopy(item)));
  if (value instanceof Map) return deepCopyMap(value);
  if (value instanceof Uint8Array) return value.slice();
  if (Object.prototype.toString.call(value) !== '[object Object]') return value;
  const copy = Object.create(Object.getPrototypeOf(value)) as Record<string, unknown>;
  for (const [name, field] of Object.entries(value)) copy[name] = deepCopy(field);
  return copy;
}

/** Without a copier, each element is copied by its kind. */
function deepCopyArray<T>(list: readonly T[], copier?: Copier<NonNullable<T>>): T[];
function deepCopyArray<T>(list: readonly T[] | Absent, copier?: Copier<NonNullable<T>>): T[] | undefined;
function deepCopyArray<T>(list: readonly T[] | Absent, copier?: Copier<NonNullable<T>>): T[] | undefined {
  return list?.map((item) => deepCopy(item, copier));
}

function deepCopyMap<K, T>(map: ReadonlyMap<K, T>, copier?: Copier<NonNullable<T>>): Map<K, T>;
function deepCopyMap<K, T>(
  map: ReadonlyMap<K, T> | Absent,
  copier?: Copier<NonNullable<T>>,
): Map<K, T> | undefined;
function deepCopyMap<K, T>(
  map: ReadonlyMap<K, T> | Absent,
  copier?: Copier<NonNullable<T>>,
): Map<K, T> | undefined {
  return map ? new Map(Array.from(map, ([key, value]) => [key, deepCopy(value, copier)])) : undefined;
}

/** Copies in which nothing is shared; the keys of maps and the elements of the primitive forms stay as they are. */
export const CopyHelper = {
  deepCopy,
  deepCopyArray,
  deepCopyMap,
  deepCopyApiArray: deepCopyArray,
  deepCopyApiMap: deepCopyMap,

  deepCopyPrimitiveArray: <T>(list: readonly T[] | Absent): T[] | undefined => list?.slice(),

  deepCopyPrimitiveMap: <K, T>(map: ReadonlyMap<K, T> | Absent): Map<K, T> | undefined =>
    map ? new Map(map) : undefined,

  /** The copy function of a list, for the description of a service. */
  arrayCopier:
    <T>(copier: Copier<NonNullable<T>>) =>
    (list: readonly T[]): T[] =>
      deepCopyArray(list, copier),
};
