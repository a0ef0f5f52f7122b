/** The rows that are worth drawing: those in view with some to spare, and the room that the others take. */
export interface VisibleRows {
  readonly start: number;
  readonly end: number;
  readonly before: number;
  readonly after: number;
}

/** Scrolling by a few rows draws nothing anew. */
const step = 5;
/** Shorter lists are drawn as a whole. */
const drawnAtOnce = 100;
const spare = 8;

export function visibleRows(
  count: number,
  rowHeight: number,
  scrollTop: number,
  height: number,
): VisibleRows {
  if (count <= drawnAtOnce) return { start: 0, end: count, before: 0, after: 0 };
  const first = Math.floor(scrollTop / rowHeight) - spare;
  const start = Math.min(Math.max(0, first - (first % step)), Math.max(0, count - 1));
  const end = Math.min(count, start + Math.ceil(height / rowHeight) + 2 * spare + step);
  return { start, end, before: start * rowHeight, after: (count - end) * rowHeight };
}
