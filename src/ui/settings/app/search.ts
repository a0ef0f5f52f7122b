import type { Chapter } from './chapters';

/** What a search can find: the words that the page shows, in its language. */
export interface SearchableTexts {
  headline(id: string): string;
  contents(id: string): string;
}

/** The chapters with the sections that contain the term; a chapter that is named like it comes whole. */
export function searchChapters(
  chapters: readonly Chapter[],
  term: string,
  { headline, contents }: SearchableTexts,
): readonly Chapter[] {
  const wanted = term.trim().toLocaleLowerCase();
  const contains = (text: string) => text.toLocaleLowerCase().includes(wanted);
  if (!wanted) return chapters;
  return chapters.flatMap((chapter) => {
    if (contains(headline(chapter.id))) return [chapter];
    const sections = chapter.sections.filter(({ id }) => contains(headline(id)) || contains(contents(id)));
    return sections.length ? [{ ...chapter, sections }] : [];
  });
}
