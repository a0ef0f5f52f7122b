type Matcher = (texts: readonly string[]) => boolean;

const longestTerm = 1000;

/** What people type for letters that are more than one with an accent. */
const plainLetters: Readonly<Record<string, string>> = {
  æ: 'ae',
  đ: 'd',
  ı: 'i',
  ł: 'l',
  ø: 'o',
  œ: 'oe',
  ß: 'ss',
};

const withoutAccents = (text: string) =>
  text
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .toLowerCase()
    .replace(/[æđıłøœß]/g, (letter) => plainLetters[letter] ?? letter);

const withoutE = (plain: string) => plain.replace(/([aou])e/g, '$1');

/** Letters as people compare them: neither case nor accents count, and "ue" is as good as "ü". */
export const fold = (text: string) => withoutE(withoutAccents(text));
/** What a folded term is looked for in: also "einrichtung" stands in "Büroeinrichtung". Most texts have one form. */
export function searchable(text: string): string {
  const plain = withoutAccents(text);
  const folded = withoutE(plain);
  return folded === plain ? plain : `${folded}\n${plain}`;
}
export const wordsOf = (text: string) => fold(text).match(/[\p{L}\p{N}+*#@]+/gu) ?? [];

/** Each letter that is typed looks at the same objects again; what it needs of them is kept for as long as they live. */
export function remembered<Key extends object, Value>(read: (key: Key) => Value): (key: Key) => Value {
  const known = new WeakMap<Key, Value>();
  return (key) => {
    const value = known.get(key) ?? read(key);
    known.set(key, value);
    return value;
  };
}

// One text for each object: thousands of them are looked through with every letter.
const searchableOf = remembered((texts: readonly string[]) => texts.map(searchable).join('\n'));
const beginningsOf = remembered((texts: readonly string[]) => ` ${texts.flatMap(wordsOf).join(' ')}`);

/** For servers that take a sign for a part of the word: nobody is called "Berg," or, where they are written apart, "Karl-Heinz". */
export const wordsForServer = (text: string) => text.replaceAll(/,|(?<=\p{L})-(?=\p{L})/gu, ' ');

/** In the order in which they are tried: the beginnings of words count first, so that "an be" means Anna Berg. */
export function createSearchMatchers(term: string): readonly Matcher[] {
  const words = wordsOf(term.slice(0, longestTerm));
  if (!words.length) return [() => true];
  const anywhere: Matcher = (texts) => {
    const text = searchableOf(texts);
    return words.every((word) => text.includes(word));
  };
  const atBeginnings: Matcher = (texts) => {
    const text = beginningsOf(texts);
    return words.every((word) => text.includes(` ${word}`));
  };
  return [atBeginnings, anywhere];
}

/** What of a list fits the term, and whether that was more than asked for. */
export function filterList<T>(
  items: readonly T[] | undefined,
  term: string,
  accessors: readonly ((item: T) => readonly string[])[],
  maxCount = Number.POSITIVE_INFINITY,
): { readonly filteredList: readonly T[]; readonly haveMore: boolean } {
  const matchers = createSearchMatchers(term);
  const fits = (item: T) => {
    const texts = accessors.map((accessor) => accessor(item));
    return matchers.some((matches) => texts.some(matches));
  };
  const found = [...new Set(items)].filter((item) => !term || fits(item));
  return { filteredList: found.slice(0, maxCount), haveMore: found.length > maxCount };
}
