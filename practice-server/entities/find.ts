import type { AdvancedQueryField, AdvancedQueryList, DaoQueryRequest } from '#api/messages/data-access';
import { fold, searchable } from '#foundation/search';
import type { Entity } from './store';
import { readValue } from './values';

/** The rows of a request in their order, before it takes its page of them. */
export function findRows(
  rows: readonly Entity[],
  request: DaoQueryRequest,
  sortValue: (row: Entity, name: string) => unknown = readValue,
): Entity[] {
  const { searchQuery, advancedQuery, orderFields, orderDesc } = request;
  const words = fold(searchQuery ?? '')
    .split(/\s+/)
    .filter(Boolean);
  const found = rows.filter(
    (row) =>
      (!words.length || matchesWords(row, words)) && (!advancedQuery || matchesTree(row, advancedQuery)),
  );
  for (const { name = '', desc } of [...(orderFields ?? [])].reverse()) {
    const sign = desc !== orderDesc ? -1 : 1;
    const values = new Map(found.map((row) => [row, sortValue(row, name)]));
    found.sort((a, b) => sign * compare(values.get(a), values.get(b)));
  }
  return found;
}

export function takePage(rows: readonly Entity[], { firstResult, maxResults }: DaoQueryRequest): Entity[] {
  return rows.slice(firstResult, maxResults > 0 ? firstResult + maxResults : undefined);
}

function matchesWords(row: Entity, words: readonly string[]): boolean {
  const text = searchable(textsOf(row).join('\n'));
  // Everybody in a company shares the end of the mail address.
  const withoutDomains = text.replaceAll(/@\S+/g, '');
  return words.every((word) => (word.includes('@') ? text : withoutDomains).includes(word));
}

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
  const positive = operator.replace(/Not|Insensitive/g, '');
  const result = {
    Equals: text === wanted,
    Contains: text!.includes(wanted!),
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

const texts = new Intl.Collator('de', { numeric: true });

function compare(a: unknown, b: unknown): number {
  if (typeof a === 'string' || typeof b === 'string') return texts.compare(String(a ?? ''), String(b ?? ''));
  return Number(a ?? 0) - Number(b ?? 0);
}
