import { EqualityHelper } from '#foundation/equality';
import { hasText } from '#foundation/equality/presence';
import {
  BooleanFieldType,
  CollectionFieldType,
  type FieldType,
  I18nFieldType,
  LookupFieldType,
} from '../contract/field-types';
import { elementTypeOf, inlineTypeOf } from '../contract/fields';

/** Blank texts, ids of nothing and empty lists all say the same: there is no value. */
export function isEmptyValue(value: unknown, type?: FieldType): boolean {
  if (value === undefined || value === null) return true;
  if (typeof value === 'string') return !hasText(value.trim());
  if (typeof value === 'number')
    return !!type && elementTypeOf(type) instanceof LookupFieldType && value <= 0;
  if (value instanceof Map || value instanceof Set) return value.size === 0;
  return Array.isArray(value) && value.length === 0;
}

export function isSameValue(a: unknown, b: unknown, type?: FieldType): boolean {
  if (isEmptyValue(a, type) || isEmptyValue(b, type)) return isEmptyValue(a, type) === isEmptyValue(b, type);
  const unordered = type instanceof CollectionFieldType && type.unordered;
  return unordered && Array.isArray(a) && Array.isArray(b)
    ? EqualityHelper.arrayEqualsUnordered(a, b)
    : EqualityHelper.equals(a, b);
}

/** The values that several entities have in one field, each once. */
export function distinctValues(values: readonly unknown[], type?: FieldType): readonly unknown[] {
  const isFlag = type instanceof BooleanFieldType && !type.nullAllowed;
  return values
    .map((value) => (isFlag ? !!value : isEmptyValue(value, type) ? undefined : value))
    .filter((value, at, all) => all.findIndex((other) => isSameValue(other, value, type)) === at);
}

/** What somebody has made of a list, or of a text in several languages, with what others have made of it meanwhile. */
export function mergeValues(
  type: FieldType | undefined,
  mine: unknown,
  before: unknown,
  now: unknown,
): unknown {
  if (type instanceof I18nFieldType) return mergeTexts(mine as Texts, before as Texts, now as Texts);
  const isList = type instanceof CollectionFieldType && type.unordered && !inlineTypeOf(type);
  return isList ? mergeLists(mine as List, before as List, now as List) : mine;
}

type List = readonly unknown[] | undefined;

function mergeLists(mine: List = [], before: List = [], now: List = []): List {
  const kept = mine.filter((value) => now.includes(value) || !before.includes(value));
  return [...kept, ...now.filter((value) => !before.includes(value) && !mine.includes(value))];
}

type Texts = ReadonlyMap<string, string> | undefined;

function mergeTexts(mine: Texts, before: Texts, now: Texts): Texts {
  const isMine = ([locale]: readonly [string, string]) => mine?.get(locale) !== before?.get(locale);
  return new Map([...[...(now ?? [])].filter((text) => !isMine(text)), ...[...(mine ?? [])].filter(isMine)]);
}
