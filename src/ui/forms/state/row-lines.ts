/** A row of a list while it is edited, or what is left of one that was taken out. */
export interface RowLine {
  /** Its number among the rows, or the one that it would get back. */
  readonly at: number;
  /** Its number before all changes; a new row had none. */
  readonly origin?: number;
  readonly isGone?: boolean;
}

/** The present rows, by where each one stood, and between them those of the former `count` that are gone. */
export function rowLines(origins: readonly (number | undefined)[], count: number): readonly RowLine[] {
  const lines = origins.map((origin, at): RowLine => ({ at, origin }));
  for (let origin = 0; origin < count; origin++) {
    if (origins.includes(origin)) continue;
    const before = lines.findLastIndex((line) => line.origin !== undefined && line.origin < origin);
    const at = lines.slice(0, before + 1).filter(({ isGone }) => !isGone).length;
    lines.splice(before + 1, 0, { at, origin, isGone: true });
  }
  return lines;
}
