import type { Box, Space } from '#ui/frame/contract/view-port';
import { firstXRightOf, firstYBelow } from '../geometry/space';
import type { LayoutParameters } from '../parameters';
import type { ViewPort } from '../records';

const or = (value: number | undefined, fallback: number) =>
  value !== undefined && Number.isFinite(value) ? value : fallback;

/** Where a popup goes, frame and title bar included. */
export interface PopupBox extends Box {
  readonly maxHeight?: number;
}

/** Boxes that only touch do not overlap; one without a size goes on for ever. */
export function boxesOverlap(a: Box | undefined, b: Box | undefined): boolean {
  if (!a || !b) return false;
  const meets = (startA: number, lengthA: number | undefined, startB: number, lengthB: number | undefined) =>
    or(startA, 0) < or(startB, 0) + or(lengthB, Number.POSITIVE_INFINITY) &&
    or(startB, 0) < or(startA, 0) + or(lengthA, Number.POSITIVE_INFINITY);
  return meets(a.left, a.width, b.left, b.width) && meets(a.top, a.height, b.top, b.height);
}

/** With `windowOnly` it is enough that the box is no larger than the window. */
export function boxOutOfWindow(
  windowOnly: boolean,
  box: Box | undefined,
  { windowWidth, windowHeight }: ViewPort,
  area: Space,
): boolean {
  if (!box) return true;
  const { width = 0, height = 0 } = box;
  if (width > windowWidth || height > windowHeight) return true;
  if (windowOnly) return false;
  return (
    box.left < (area.left ?? 0) ||
    box.top < (area.top ?? 0) ||
    box.left + width > firstXRightOf(area, windowWidth) ||
    box.top + height > firstYBelow(area, windowHeight)
  );
}

/** What a popup may do at the edges of its area. */
export interface Bounds {
  readonly parameters: LayoutParameters;
  readonly viewPort: ViewPort;
  readonly area: Space;
  /** A part of the popup may leave the area, as when the user drags it. */
  readonly mayLeave: boolean;
  readonly mayLeaveLeft?: boolean;
}

/** Stands in for a size that is not known yet. */
const unknownSize = 10;

export function preserveLeftBoundaries(at: Bounds, width: number | undefined, x: number): number {
  const { popupWindowLeftMargin, popupWindowRightMargin } = at.parameters;
  const end = firstXRightOf(at.area, at.viewPort.windowWidth);
  const start = at.area.left ?? 0;
  const size = or(width, unknownSize);
  const largest = at.mayLeave ? end - popupWindowRightMargin : end - size;
  const smallest = at.mayLeave && at.mayLeaveLeft ? start - size + popupWindowLeftMargin : start;
  return Math.max(smallest, Math.min(Math.max(largest, smallest), x));
}

export function preserveTopBoundaries(at: Bounds, height: number | undefined, y: number): number {
  const { popupWindowBottomMargin, topBarHeight, windowBarHeight } = at.parameters;
  const end = firstYBelow(at.area, at.viewPort.windowHeight);
  const start = at.area.top ?? 0;
  const largest = Math.max(
    start,
    at.mayLeave ? end - popupWindowBottomMargin : end - or(height, unknownSize),
  );
  const smallest = at.viewPort.desktopHost ? Math.max(start, topBarHeight + windowBarHeight - 7) : start;
  return y < smallest ? smallest : Math.min(largest, y);
}
