import { type Comparable, equals, kindOf } from './equals';
import { isDefined } from './presence';

type Maybe<T> = T | null | undefined;
type AnyMap = ReadonlyMap<unknown, unknown>;

/** Names the places where two values differ, such as `devices[2].name`; made for log lines. */
export function logEquals(a: unknown, b: unknown, logValues = false): string[] {
  const entries: string[] = [];
  logEqualsWithPath(a, b, entries, logValues);
  return entries;
}

/** Appends the differences found below `path`. */
export function logEqualsWithPath(
  a: unknown,
  b: unknown,
  entries: string[],
  logValues: boolean,
  path = '',
): void {
  if (a === b || (!isDefined(a) && !isDefined(b)) || (Number.isNaN(a) && Number.isNaN(b))) return;
  const place = !isDefined(a) || !isDefined(b) ? path || '.' : path;
  const kind = commonKind(a, b);
  if (kind === 'array') {
    logArrayEqualsWithPath(a as unknown[], b as unknown[], entries, logValues, path);
  } else if (kind === 'map') {
    logMapEqualsWithPath(a as AnyMap, b as AnyMap, entries, logValues, path);
  } else if (kind === 'record') {
    logFields(a as object, b as object, entries, logValues, path);
  } else if (kind === 'own') {
    if (!(a as Comparable).equals(b)) logFields(a as object, b as object, entries, logValues, `${path}~`);
  } else if (!kind || !equals(a, b)) {
    entries.push(place + logValuesToJson(logValues, a, b));
  }
}

function commonKind(a: unknown, b: unknown) {
  if (typeof a !== 'object' || typeof b !== 'object' || !a || !b) return undefined;
  const kind = kindOf(a);
  return kind === kindOf(b) ? kind : undefined;
}

function logFields(a: object, b: object, entries: string[], logValues: boolean, path: string): void {
  const left = a as Record<string, unknown>;
  const right = b as Record<string, unknown>;
  for (const name of new Set([...Object.keys(a), ...Object.keys(b)])) {
    logEqualsWithPath(left[name], right[name], entries, logValues, path ? `${path}.${name}` : name);
  }
}

export function logArrayEqualsWithPath(
  a: Maybe<readonly unknown[]>,
  b: Maybe<readonly unknown[]>,
  entries: string[],
  logValues: boolean,
  path: string,
): void {
  if (a?.length !== b?.length) entries.push(path + logValuesToJson(logValues, a, b));
  else a?.forEach((value, i) => void logEqualsWithPath(value, b?.[i], entries, logValues, `${path}[${i}]`));
}

export function logSetEqualsWithPath(
  a: Maybe<ReadonlySet<unknown>>,
  b: Maybe<ReadonlySet<unknown>>,
  entries: string[],
  logValues: boolean,
  path: string,
): void {
  if (!equals(a, b)) entries.push(path + logValuesToJson(logValues, a, b));
}

export function logMapEqualsWithPath(
  a: Maybe<AnyMap>,
  b: Maybe<AnyMap>,
  entries: string[],
  logValues: boolean,
  path: string,
): void {
  if (a?.size !== b?.size) {
    entries.push(path + logValuesToJson(logValues, a, b));
    return;
  }
  for (const [key, value] of a ?? []) {
    const place = `${path}:${JSON.stringify(key)}`;
    if (!b?.has(key)) {
      entries.push(place + logValuesToJson(logValues, a, b));
      return;
    }
    logEqualsWithPath(value, b.get(key), entries, logValues, place);
  }
}

/** What follows the path in an entry. */
export function logValuesToJson(logValues: boolean, a: unknown, b: unknown): string {
  return logValues ? ` ${toJson(a)} -> ${toJson(b)}` : '';
}

/** JSON writes collections as empty objects and fails on big integers. */
function toJson(value: unknown): string {
  const replace = (_key: string, part: unknown) => {
    if (part instanceof Map || part instanceof Set) return [...part];
    return typeof part === 'bigint' ? String(part) : part;
  };
  return JSON.stringify(value, replace) ?? 'undefined';
}
