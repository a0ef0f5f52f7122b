import { rem } from '#ui/widgets/media';

/** How many buttons a call has at most, with the one that leads to the others. */
export const mostTools = 8;
/** In a column, which has room for three of them beside each other. */
const mostRows = 3;
/**
 * In rem, for the style sheet as well: a line, as low as it gets where room is scarce, a large card without its tools, one
 * row of these, what says that something went wrong, and the gap between all of them.
 */
export const sizes = { line: 4.75, lowLine: 2.75, large: 11.5, tools: 3.75, notice: 7.75, gap: 0.5 };
/** For a large card, maybe with all of its buttons, beside so many lines; without a height, the column takes what it needs. */
export function hasRoomBeside(
  lines: number,
  hasTools: boolean,
  hasProblem: boolean,
  height = Infinity,
): boolean {
  const { lowLine, large, tools, notice, gap } = sizes;
  const buttons = hasTools ? mostRows * tools : 0;
  const needed = large + buttons + lines * (gap + lowLine) + (hasProblem ? gap + notice : 0);
  return height >= needed * rem();
}
