import { CopyHelper } from './copy';
import { equals } from './equality/equals';

/** With these, a stored text could change what all objects have in common. */
const forbidden = new Set(['__proto__', 'constructor', 'prototype']);

type Fields = Record<string, unknown>;

const fieldsOf = (value: object) => Object.entries(value).filter(([name]) => !forbidden.has(name));
const isObject = (value: unknown): value is Fields => typeof value === 'object' && value !== null;

/**
 * Lays stored JSON over a default value, which tells the types and fills what is missing. The default itself stays as it
 * is, so that it can be shared.
 */
export function deepMerge<T>(source: unknown, target: T): T {
  return merge(source, target) as T;
}

function merge(source: unknown, target: unknown): unknown {
  if (source === undefined || source === null) return target;
  if (target === undefined || target === null) return source;
  if (target instanceof Map) {
    const entries = isObject(source) ? fieldsOf(source) : [];
    return new Map(entries.map(([name, value]) => [name, merge(value, target.get(name))]));
  }
  if (target instanceof Set) {
    const defaults = [...target];
    return new Set(Array.isArray(source) ? source.map((item) => merge(item, defaults.pop())) : []);
  }
  if (Array.isArray(source) || Array.isArray(target)) {
    const defaults = Array.isArray(target) ? target : [];
    return Array.isArray(source) ? source.map((item, index) => merge(item, defaults[index])) : [];
  }
  if (!isObject(source) || !isObject(target) || source instanceof Date) return source;
  if (typeof target.fromJson === 'function') return target.fromJson(source);
  const result = Object.assign(Object.create(Object.getPrototypeOf(target)), target) as Fields;
  for (const [name, value] of fieldsOf(source)) result[name] = merge(value, target[name]);
  return result;
}

/** Makes the fields like those of the source, each with a value of its own. */
function clear(target: object | undefined, source: object, excluded: ReadonlySet<string>): void {
  if (!target) return;
  for (const name of fieldNames(target, source, excluded)) {
    (target as Fields)[name] = CopyHelper.deepCopy((source as Fields)[name]);
  }
}

function countDifferences(
  a: object | undefined,
  b: object | undefined,
  excluded: Iterable<string> = [],
): number {
  if (!a || !b) return a === b ? 0 : 1;
  const names = fieldNames(a, b, new Set(excluded));
  return names.filter((name) => isDifferent((a as Fields)[name], (b as Fields)[name])).length;
}

/** A choice counts when only one side has made it, whatever it is. */
function isDifferent(x: unknown, y: unknown): boolean {
  if (equals(x, y) || (isBlank(x) && isBlank(y))) return false;
  return isEmpty(x) !== isEmpty(y);
}

const fieldNames = (a: object, b: object, excluded: ReadonlySet<string>) =>
  [...new Set([...Object.keys(a), ...Object.keys(b)])].filter((name) => !excluded.has(name));

const isAbsent = (value: unknown) => value === undefined || value === null;
const isBlank = (value: unknown) => isAbsent(value) || (typeof value === 'string' && !value.trim());

function isEmpty(value: unknown): boolean {
  if (Array.isArray(value)) return !value.length;
  if (value instanceof Map || value instanceof Set) return !value.size;
  return isAbsent(value);
}

/** Compares and resets settings objects, such as the filters of lists. */
export const ObjectFieldHelper = { clear, countDifferences, isDifferent };
