import { type NumberContext, PhonenumberHelper } from '#foundation/contract/phone-numbers';
import { wordsOf } from '#foundation/search';

export interface Searchable {
  /** In searchable letters. */
  readonly text: string;
  /** Normalized. */
  readonly numbers: readonly string[];
}

/** All words have to be there; whoever looks for a number finds it however either of the two is written. */
export function matcherOf(text: string, context: NumberContext): (contact: Searchable) => boolean {
  const words = wordsOf(text);
  const number = /^\+?[\d\s()/.-]*\d[\d\s()/.-]*$/.test(text.trim())
    ? PhonenumberHelper.normalizeNumber(text, context)
    : undefined;
  return (contact) =>
    words.every((word) => contact.text.includes(word)) ||
    (!!number && contact.numbers.some((one) => one.includes(number)));
}

export const normalizedNumbers = (numbers: readonly string[], context: NumberContext): readonly string[] =>
  numbers.flatMap((number) => PhonenumberHelper.normalizeNumber(number, context) ?? []);
