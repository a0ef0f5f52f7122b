/** A place that was read. */
export interface DocuHistoryItem {
  readonly file: string;
  /** Where it was left. */
  readonly latestScrollPosition?: number;
  /** The chapter to which a link led. */
  readonly chapterElId?: string;
}

export interface DocuHistory {
  /** The last one is where the reader is. */
  readonly back: readonly DocuHistoryItem[];
  readonly forward: readonly DocuHistoryItem[];
}

export const emptyHistory: DocuHistory = { back: [], forward: [] };

export const canGoBackInHistory = ({ back }: DocuHistory) => back.length > 1;
export const canGoForwardInHistory = ({ forward }: DocuHistory) => forward.length > 0;

export const addToHistory = ({ back }: DocuHistory, item: DocuHistoryItem): DocuHistory => ({
  back: [...back, item],
  forward: [],
});

/** So that the way back leads to what was being read, not to where it had begun. */
export function leavePlace({ back, forward }: DocuHistory, place: DocuHistoryItem): DocuHistory {
  const earlier = back.at(-1)?.file === place.file ? back.slice(0, -1) : back;
  return { back: [...earlier, place], forward };
}

export function moveInHistory({ back, forward }: DocuHistory, goesBack: boolean): DocuHistory {
  const moved = (goesBack ? back : forward).at(-1);
  if (!moved) return { back, forward };
  return goesBack
    ? { back: back.slice(0, -1), forward: [...forward, moved] }
    : { back: [...back, moved], forward: forward.slice(0, -1) };
}
