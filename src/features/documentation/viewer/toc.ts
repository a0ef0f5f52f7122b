/** A chapter in the table of contents; one without a title holds the place of a level that the topic leaves out. */
export interface TocEntry {
  readonly id: number;
  readonly title?: string;
  readonly elementId?: string;
  readonly level: number;
  readonly subChapters: readonly TocEntry[];
}

export interface ShownHeading {
  /** 1 to 6, as in `h1`. */
  readonly depth: number;
  readonly elementId: string;
  readonly title?: string;
}

type OpenEntry = TocEntry & { readonly subChapters: OpenEntry[] };

const deepest = 4;

export function generateHeaderContents(headings: readonly ShownHeading[]): readonly TocEntry[] {
  const toc: OpenEntry[] = [];
  /** The latest entry of each level, from the outermost on. */
  const current: (OpenEntry | undefined)[] = [];
  let ids = 0;
  const create = (level: number, heading?: ShownHeading): OpenEntry => ({
    id: ids++,
    title: heading?.title,
    elementId: heading?.elementId,
    level,
    subChapters: [],
  });
  const insert = (entry: OpenEntry) => {
    current.length = entry.level;
    if (entry.level === 0) toc.push(entry);
    else {
      if (!current[entry.level - 1]) insert(create(entry.level - 1));
      current[entry.level - 1]!.subChapters.push(entry);
    }
    current[entry.level] = entry;
  };
  for (const heading of headings) {
    if (heading.depth <= deepest) insert(create(heading.depth - 1, heading));
  }
  return toc;
}

/** All entries in reading order. */
export const flattenToc = (toc: readonly TocEntry[]): readonly TocEntry[] =>
  toc.flatMap((entry) => [entry, ...flattenToc(entry.subChapters)]);

/** Where chapters begin, in pixels from the top. */
export type ChapterPositions = ReadonlyMap<number, TocEntry>;

const lookAhead = 30;

export function determineChapterPositions(
  toc: readonly TocEntry[],
  offsetOf: (elementId: string) => number | undefined,
): ChapterPositions {
  return new Map(
    flattenToc(toc).flatMap((entry) => {
      const offset = entry.elementId ? offsetOf(entry.elementId) : undefined;
      return offset === undefined ? [] : [[Math.max(0, offset - lookAhead), entry] as const];
    }),
  );
}

/** The chapter that is being read; nothing above the first one. */
export function chapterAt(
  positions: ChapterPositions,
  scrollTop: number,
  atEnd: boolean,
): TocEntry | undefined {
  const all = [...positions];
  if (atEnd) return all.at(-1)?.[1];
  return all.find(
    ([top], i) => top <= scrollTop && (all[i + 1]?.[0] ?? Number.POSITIVE_INFINITY) > scrollTop,
  )?.[1];
}
