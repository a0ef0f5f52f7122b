import { fold, searchable, wordsOf } from '#foundation/search';
import type { Chapter } from './chapters';

/** What a search can find: the words that the page shows, in its language. */
export interface SearchableTexts {
  /** The headline, and what people call it who know it from elsewhere. */
  names(id: string): string;
  contents(id: string): string;
}

/** Shorter words stand in others by chance. */
const minPartLength = 4;

/** The chapters with the sections that contain the term, or at least all of its words, or are named like a part of it. */
export function searchChapters(
  chapters: readonly Chapter[],
  term: string,
  { names, contents }: SearchableTexts,
): readonly Chapter[] {
  const wanted = fold(term.trim());
  if (!wanted) return chapters;
  const containsAll = (words: readonly string[]) => (text: string) => {
    const searched = searchable(text);
    return words.every((word) => searched.includes(word));
  };
  const isPart = (text: string) =>
    wordsOf(text).some((word) => word.length >= minPartLength && wanted.includes(word));
  const everything = (id: string) => `${names(id)} ${contents(id)}`;

  const found = fitting(chapters, containsAll([wanted]), names, everything);
  if (found.length) return found;
  const withWords = fitting(chapters, containsAll(wanted.split(/[\s-]+/)), names, everything);
  return withWords.length ? withWords : fitting(chapters, isPart, names, names);
}

/** A chapter that is named like the search comes whole. */
function fitting(
  chapters: readonly Chapter[],
  fits: (text: string) => boolean,
  ofChapter: (id: string) => string,
  ofSection: (id: string) => string,
): readonly Chapter[] {
  return chapters.flatMap((chapter) => {
    if (fits(ofChapter(chapter.id))) return [chapter];
    const subs = chapter.subs.filter(({ id }) => fits(ofSection(id)));
    return subs.length ? [{ ...chapter, subs }] : [];
  });
}
