import { fold, searchable } from '#foundation/search';
import type { Chapter } from './chapters';

/** What a search can find: the words that the page shows, in its language. */
export interface SearchableTexts {
  headline(id: string): string;
  contents(id: string): string;
}

/** The chapters with the sections that contain the term, or at least all of its words. */
export function searchChapters(
  chapters: readonly Chapter[],
  term: string,
  texts: SearchableTexts,
): readonly Chapter[] {
  const wanted = fold(term.trim());
  if (!wanted) return chapters;
  const found = withAll(chapters, [wanted], texts);
  return found.length ? found : withAll(chapters, wanted.split(/[\s-]+/), texts);
}

/** A chapter that is named like the search comes whole. */
function withAll(
  chapters: readonly Chapter[],
  words: readonly string[],
  { headline, contents }: SearchableTexts,
): readonly Chapter[] {
  const contains = (text: string) => {
    const searched = searchable(text);
    return words.every((word) => searched.includes(word));
  };
  return chapters.flatMap((chapter) => {
    if (contains(headline(chapter.id))) return [chapter];
    const subs = chapter.subs.filter(({ id }) => contains(`${headline(id)} ${contents(id)}`));
    return subs.length ? [{ ...chapter, subs }] : [];
  });
}
