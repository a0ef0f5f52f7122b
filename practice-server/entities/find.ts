/*
 * Finds, sorts and pages the rows of a query in memory. findRows first drops what fails the
 * conditions or the search text, then sorts what is left; takePage cuts the page afterwards, so
 * the whole result is sorted before any of it is left out. Both conditions and sorting rely on
 * compare, so they agree on what is less or greater.
 */
import type { AdvancedQueryField, AdvancedQueryList, DaoQueryRequest } from '#api/messages/data-access';
import { fold, searchable } from '#foundation/search';
import { normalize } from '../calls/directory';
import type { Entity } from './store';
import { readValue } from './values';

/** What a row says beside its own texts and values. */
export interface Meaning {
  /** The names of others that it refers to. */
  namesIn?(row: Entity): readonly string[];
  /**
   * Replaces `readValue` for every field of an order, so it has to answer for ordinary fields too.
   */
  sortValue?(row: Entity, field: string): unknown;
  /** By what rows stand where nobody has chosen an order. */
  usualOrder?(row: Entity): string;
}

/** The rows of a request in their order, before it takes its page of them. */
export function findRows(
  rows: readonly Entity[],
  request: DaoQueryRequest,
  { namesIn = () => [], sortValue = readValue, usualOrder }: Meaning = {},
): Entity[] {
  const { searchQuery = '', advancedQuery, orderFields, orderDesc } = request;
  const fits = matcherOf(searchQuery);
  /** Found only by the name of somebody whom they have to do with. */
  const related = new Set<Entity>();
  // `filter` makes a new array, so the sorting below leaves the caller's rows in their order.
  const found = rows.filter((row) => {
    if (advancedQuery && !matchesTree(row, advancedQuery)) return false;
    if (!fits || fits(textsOf(row))) return true;
    // Own texts are joined with the names, as words may be spread over both: in `berg night` one
    // is a person's name, the other the team's.
    const isRelated = fits([...textsOf(row), ...namesIn(row)]);
    if (isRelated) related.add(row);
    return isRelated;
  });
  const sortBy = (read: (row: Entity) => unknown, sign = 1) => {
    const values = new Map(found.map((row) => [row, read(row)]));
    found.sort((a, b) => sign * compare(values.get(a), values.get(b)));
  };
  if (!orderFields?.length) {
    if (usualOrder) sortBy(usualOrder);
    // Sorting is stable, so this second pass puts related rows last and keeps the usual order
    // within both groups.
    sortBy((row) => Number(related.has(row)));
  }
  // The least important field sorts first and the first one last, so that it prevails. `orderDesc`
  // turns every field round: where both flags are true, the order is ascending.
  for (const { name = '', desc } of [...(orderFields ?? [])].reverse())
    sortBy((row) => sortValue(row, name), desc !== orderDesc ? -1 : 1);
  return found;
}

export function takePage(rows: readonly Entity[], { firstResult, maxResults }: DaoQueryRequest): Entity[] {
  // Without a positive `maxResults` the page runs to the end; 1 and 1 give `slice(1, 2)`, the
  // second row alone.
  return rows.slice(firstResult, maxResults > 0 ? firstResult + maxResults : undefined);
}

/** Every word stands somewhere, or it is a number that can be written in many ways. */
function matcherOf(searched: string): ((texts: readonly string[]) => boolean) | undefined {
  const words = fold(searched)
    .split(/[\s,;]+/)
    .filter(Boolean);
  // A blank search has no matcher, and findRows then lets every row through.
  if (!words.length) return undefined;
  const number = /^\+?[\d\s()/-]{4,}$/.test(searched.trim()) ? withoutZero(searched) : '';
  return (texts) => {
    const text = searchable(texts.join('\n'));
    // Everybody in a company shares the end of the mail address.
    const withoutDomains = text.replaceAll(/@\S+/g, '');
    const hasWords = words.every((word) => (word.includes('@') ? text : withoutDomains).includes(word));
    // An empty number is contained in every text, so it must not count.
    return hasWords || (!!number && texts.some((one) => withoutZero(one).includes(number)));
  };
}

const withoutZero = (number: string) => normalize(number).replace(/^0/, '');

/**
 * Gathers strings at any depth; numbers and booleans are not searched. Maps are converted first,
 * since `Object.values` finds nothing in them. The value must not contain itself.
 */
const textsOf = (value: unknown): string[] =>
  typeof value === 'string'
    ? [value]
    : typeof value === 'object' && value !== null
      ? Object.values(value instanceof Map ? Object.fromEntries(value) : value).flatMap(textsOf)
      : [];

function matchesTree(row: Entity, { and, queryLists, queries }: AdvancedQueryList): boolean {
  const results = [
    ...(queryLists ?? []).map((list) => matchesTree(row, list)),
    ...(queries ?? []).map((condition) => matchesCondition(row, condition)),
  ];
  // An empty list restricts nothing, even where `and` is false and `some` would reject every row.
  return results.length === 0 || (and ? results.every(Boolean) : results.some(Boolean));
}

function matchesCondition(
  row: Entity,
  { fieldPath = '', operator = 'Equals', value }: AdvancedQueryField,
): boolean {
  const actual = readValue(row, fieldPath);
  const texts = [String(actual ?? ''), String(value ?? '')] as const;
  const [text, wanted] = operator.includes('nsensitive') ? texts.map((one) => one.toLowerCase()) : texts;
  const order = compare(actual, value);
  // `NotStartsWith` is looked up as `StartsWith` and its result is turned round at the end.
  const positive = operator.replace(/Not|Insensitive/g, '');
  const result = {
    Equals: text === wanted,
    Contains: (Array.isArray(actual) ? actual.map(String) : text!).includes(wanted!),
    StartsWith: text!.startsWith(wanted!),
    Less: order < 0,
    LessEqual: order <= 0,
    LesserOrNull: actual === undefined || order < 0,
    Greater: order > 0,
    GreaterEqual: order >= 0,
    GreaterOrNull: actual === undefined || order > 0,
  }[positive];
  return operator.includes('Not') ? !result : result === true;
}

/**
 * Digits count as numbers, so `Team 2` stands before `Team 10`. The `texts` inside the matching
 * functions are others.
 */
const texts = new Intl.Collator('de', { numeric: true });

const isText = (value: unknown) => typeof value === 'string' || Array.isArray(value);

function compare(a: unknown, b: unknown): number {
  // One text or list is enough to compare both as text; a missing value then counts as empty, and
  // otherwise as 0.
  if (isText(a) || isText(b)) return texts.compare(String(a ?? ''), String(b ?? ''));
  return Number(a ?? 0) - Number(b ?? 0);
}
