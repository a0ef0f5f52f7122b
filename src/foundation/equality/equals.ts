/** How two elements of a collection are compared. */
export type Rule<T> = (a: T, b: T) => boolean;
type Maybe<T> = T | null | undefined;

/** A class that compares its own objects, as every message of the server does. */
export interface Comparable {
  equals(other: unknown): boolean;
}

export function isEqualsClass(value: unknown): value is Comparable {
  return typeof (value as Maybe<Comparable>)?.equals === 'function';
}

/** Deep equality. The values must be trees: one that contains itself never ends. */
export function equals(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (a === undefined || a === null || b === undefined || b === null) return (a ?? b ?? null) === null;
  if (typeof a !== 'object' || typeof b !== 'object') return Number.isNaN(a) && Number.isNaN(b);
  const kind = kindOf(a);
  if (kind !== kindOf(b)) return false;
  switch (kind) {
    case 'array':
      return arrayEquals(a as unknown[], b as unknown[]);
    case 'set':
      return setEquals(a as Set<unknown>, b as Set<unknown>);
    case 'map':
      return mapEquals(a as Map<unknown, unknown>, b as Map<unknown, unknown>);
    case 'date':
      return equals((a as Date).getTime(), (b as Date).getTime());
    case 'own':
      return (a as Comparable).equals(b);
    case 'rectangle':
      return rectangleEquals(a as DOMRectReadOnly, b as DOMRectReadOnly);
    default:
      return recordEquals(a as Fields, b as Fields);
  }
}

export type Kind = 'array' | 'set' | 'map' | 'date' | 'own' | 'rectangle' | 'record';
type Fields = Record<string, unknown>;

export function kindOf(value: object): Kind {
  if (Array.isArray(value)) return 'array';
  if (value instanceof Set) return 'set';
  if (value instanceof Map) return 'map';
  if (value instanceof Date) return 'date';
  if (isEqualsClass(value)) return 'own';
  // Its fields are getters, so it would look like an empty record.
  if (typeof DOMRectReadOnly !== 'undefined' && value instanceof DOMRectReadOnly) return 'rectangle';
  return 'record';
}

function rectangleEquals(a: DOMRectReadOnly, b: DOMRectReadOnly): boolean {
  return a.x === b.x && a.y === b.y && a.width === b.width && a.height === b.height;
}

function recordEquals(a: Fields, b: Fields): boolean {
  const matches = (name: string) => isIgnored(a[name]) || equals(a[name], b[name]);
  const missing = (name: string) => isIgnored(b[name]) || !isIgnored(a[name]) || equals(a[name], b[name]);
  return Object.keys(a).every(matches) && Object.keys(b).every(missing);
}

const isIgnored = (value: unknown) => value === undefined || typeof value === 'function';

const identical: Rule<unknown> = (a, b) => a === b;

export function apiEquals(a: Maybe<Comparable>, b: Maybe<Comparable>): boolean {
  if (a === b) return true;
  return a && b ? a.equals(b) : !a && !b;
}

/** Decides what needs no look inside; absent and empty collections differ. */
function byPresence(a: unknown, b: unknown): boolean | undefined {
  if (a === b) return true;
  return a && b ? undefined : !a && !b;
}

const ordered =
  <T>(rule: Rule<T>) =>
  (a: Maybe<readonly T[]>, b: Maybe<readonly T[]>): boolean =>
    byPresence(a, b) ?? (a!.length === b!.length && a!.every((value, i) => rule(value, b![i] as T)));

export const arrayEquals = ordered<unknown>(equals);
export const apiArrayEquals = ordered<Maybe<Comparable>>(apiEquals);
/** Also for objects that are replaced when they change, however many there are. */
export const primitiveArrayEquals = ordered(identical);

/** Each element needs a partner of its own. */
function matchOneToOne<T>(a: readonly T[], b: readonly T[], rule: Rule<T>): boolean {
  const rest = [...b];
  for (const value of a) {
    const index = rest.findIndex((other) => rule(value, other));
    if (index < 0) return false;
    rest.splice(index, 1);
  }
  return true;
}

/** Without an order, a missing list says the same as an empty one. */
const unordered =
  <T>(rule: Rule<T>) =>
  (a: Maybe<readonly T[]>, b: Maybe<readonly T[]>): boolean =>
    (a?.length ?? 0) === (b?.length ?? 0) && matchOneToOne(a ?? [], b ?? [], rule);

export const arrayEqualsUnordered = unordered<unknown>(equals);
export const apiArrayEqualsUnordered = unordered<Maybe<Comparable>>(apiEquals);
export const primitiveArrayEqualsUnordered = unordered(identical);

const without = <T>(a: ReadonlySet<T>, b: ReadonlySet<T>) => [...a].filter((value) => !b.has(value));

const sets =
  <T>(rule: Rule<T>) =>
  (a: Maybe<ReadonlySet<T>>, b: Maybe<ReadonlySet<T>>): boolean =>
    byPresence(a, b) ?? (a!.size === b!.size && matchOneToOne(without(a!, b!), without(b!, a!), rule));

export const setEquals = sets<unknown>(equals);
export const apiSetEquals = sets<Maybe<Comparable>>(apiEquals);
export const primitiveSetEquals = sets(identical);

const maps =
  <T>(rule: Rule<T>) =>
  <K>(a: Maybe<ReadonlyMap<K, T>>, b: Maybe<ReadonlyMap<K, T>>): boolean =>
    byPresence(a, b) ??
    (a!.size === b!.size && [...a!].every(([key, value]) => b!.has(key) && rule(value, b!.get(key) as T)));

export const mapEquals = maps<unknown>(equals);
export const apiMapEquals = maps<Maybe<Comparable>>(apiEquals);
export const primitiveMapEquals = maps(identical);
export const arrayMapEquals = maps<Maybe<readonly unknown[]>>(arrayEquals);

type WithId = Maybe<{ readonly id?: unknown }>;

/** The same object of the server, whatever else has changed about it. */
export function equalsById(a: WithId, b: WithId): boolean {
  return byPresence(a, b) ?? equals(a!.id, b!.id);
}

export function equalsByIds(a: Maybe<readonly WithId[]>, b: Maybe<readonly WithId[]>): boolean {
  if (!a || !b) return !a && !b;
  return Array.isArray(a) && Array.isArray(b) && ordered(equalsById)(a, b);
}

export function equalsTextInsensitive(a: Maybe<string>, b: Maybe<string>): boolean {
  return equals(a?.toLowerCase(), b?.toLowerCase());
}
