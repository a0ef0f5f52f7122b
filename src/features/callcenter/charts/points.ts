import { hourMs } from '../model/time-window';
import type { HistoryTimeframe } from '../model/user-config';
import type { Figures } from '../statistics/figures';

/** A slice of time with its value; there is none for what is still to come. */
export interface Point {
  readonly start: number;
  readonly end: number;
  readonly value?: number;
}

/** Lays values over the time that they are of. */
export function calcDataLabels(
  figures: Figures,
  slices: readonly number[],
  timeframe: HistoryTimeframe,
  now: number,
): readonly Point[] {
  const { sliceMs, fromStartDateTime: from, toStartDateTimeConsidered: to } = figures;
  const begin = figures.fromStartDateTimeConsidered;
  if (!slices.length || !(sliceMs > 0)) return [];
  // The server's slices begin at full ones, and the first may have begun before anything was counted.
  const first = Math.floor(from / sliceMs) * sliceMs;
  const counted = slices.map((value, at): Point => {
    const start = first + at * sliceMs;
    return { start: Math.max(start, begin), end: start + sliceMs, value: start < now ? value : undefined };
  });
  if (timeframe === 'Values')
    return counted.slice(firstWithCalls(figures)).filter(({ start }) => start < now);

  const all: Point[] = [...counted];
  for (let start = begin; start < first; start += sliceMs) {
    all.push({ start, end: Math.min(start + sliceMs, first), value: 0 });
  }
  for (let start = first + slices.length * sliceMs; start < to; start += sliceMs) {
    all.push({ start, end: start + sliceMs, value: start < now ? 0 : undefined });
  }
  all.sort((a, b) => a.start - b.start);
  if (timeframe === 'Full') return all;
  const earliest = now - (timeframe === 'Last1H' ? 1 : 2) * hourMs;
  return all.filter(({ start }) => start >= earliest && start < now);
}

/** A value holds until its slice ends, which a line has to be told. */
export function withEnd(points: readonly Point[]): readonly Point[] {
  const last = points.findLastIndex(({ value }) => value !== undefined);
  const { end, value } = points[last] ?? {};
  return end === undefined ? points : points.toSpliced(last + 1, 1, { start: end, end, value });
}

/** Nobody wants to look at the night. */
function firstWithCalls({ countSlices = [] }: Figures): number {
  const found = countSlices.findIndex((count) => count > 0);
  return Math.max(0, found);
}
