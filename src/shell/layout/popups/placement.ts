import type { PopupPlacementDirection, PopupSide, PreferredSize } from '#ui/frame/contract/app-type';
import type { Box, Space } from '#ui/frame/contract/view-port';
import type { LayoutParameters } from '../parameters';
import type { AppLayoutInput, ViewPort } from '../records';
import {
  type Bounds,
  boxesOverlap,
  boxOutOfWindow,
  type PopupBox,
  preserveLeftBoundaries,
  preserveTopBoundaries,
} from './boxes';

type Side = 'above' | 'below' | 'left' | 'right';

/** On which side of its anchor a popup stands, and where it lines up with it. */
interface Direction {
  readonly side: Side;
  readonly align: 'start' | 'center' | 'end';
  /** A strip of the anchor may be covered. */
  readonly overlap?: boolean;
}

const beside = {
  BottomLeftAligned: { side: 'below', align: 'start' },
  BottomRightAligned: { side: 'below', align: 'end' },
  Bottom: { side: 'below', align: 'center' },
  RightBelow: { side: 'right', align: 'start' },
  LeftBelow: { side: 'left', align: 'start' },
  RightCenter: { side: 'right', align: 'center' },
  Top: { side: 'above', align: 'center' },
  TopRightAligned: { side: 'above', align: 'end' },
  TopLeftAligned: { side: 'above', align: 'start' },
  LeftCenter: { side: 'left', align: 'center' },
  RightAbove: { side: 'right', align: 'end' },
  LeftAbove: { side: 'left', align: 'end' },
} as const satisfies Record<PopupSide, Direction>;

/** Tried in this order when an app has no wish: first whatever covers nothing. */
const defaultDirections: readonly PopupPlacementDirection[] = [
  'BottomLeftAligned',
  'BottomRightAligned',
  'TopLeftAligned',
  'TopRightAligned',
  'RightBelow',
  'LeftBelow',
  'BottomLeftAlignedOverlap',
  'BottomRightAlignedOverlap',
  'TopLeftAlignedOverlap',
  'TopRightAlignedOverlap',
  'RightBelowOverlap',
  'LeftBelowOverlap',
];

export interface PopupContext {
  readonly popup: AppLayoutInput;
  readonly titleBarHeight: number;
  readonly parameters: LayoutParameters;
  readonly viewPort: ViewPort;
  readonly area: Space;
}

interface Checks {
  readonly windowOnly: boolean;
  readonly skipCheck?: boolean;
}

/** What title bar and frame add to an app. */
export const frameHeight = ({
  parameters,
  titleBarHeight,
}: Pick<PopupContext, 'parameters' | 'titleBarHeight'>): number =>
  titleBarHeight + parameters.popupTopBorderWidth + parameters.popupBottomBorderWidth;

/** The size wished for, or else the one measured, with title bar and frame. */
function getAppSizeWithTitlebar(
  at: Omit<PopupContext, 'viewPort' | 'area'>,
  size: PreferredSize,
): PreferredSize {
  const { popup, parameters } = at;
  const finite = (value: number | undefined) => (Number.isFinite(value) ? value : undefined);
  const width = finite(size.width) ?? popup.calculatedWidth;
  const height = finite(size.height) ?? popup.calculatedHeight;
  const { popupLeftBorderWidth, popupRightBorderWidth } = parameters;
  return {
    width: width === undefined ? undefined : width + popupLeftBorderWidth + popupRightBorderWidth,
    height: height === undefined ? undefined : height + frameHeight(at),
  };
}

function place(
  at: PopupContext,
  name: PopupPlacementDirection,
  size: PreferredSize,
  checks: Checks,
): PopupBox | undefined {
  const anchor = at.popup.popupAlignBox;
  if (name === 'Centered' || name === 'CenteredAppArea') return centered(at, name, size);
  if (!anchor) return checks.skipCheck ? centered(at, 'Centered', size) : undefined;
  const overlap = name.endsWith('Overlap');
  const direction: Direction = beside[(overlap ? name.slice(0, -'Overlap'.length) : name) as PopupSide];
  if (!direction) return undefined;

  const { width, height } = getAppSizeWithTitlebar(at, size);
  const bounds: Bounds = { ...at, mayLeave: false };
  const wanted = beforeClamping(at.parameters, direction, anchor, { width, height });
  const box = {
    left: preserveLeftBoundaries(bounds, width, wanted.left),
    top: preserveTopBoundaries(bounds, height, wanted.top),
    width,
    height,
  };
  if (checks.skipCheck) return box;
  const kept = overlap ? keptFree(direction.side, anchor) : anchor;
  const free = !boxesOverlap(box, kept) && !boxOutOfWindow(checks.windowOnly, box, at.viewPort, at.area);
  return free ? box : undefined;
}

function beforeClamping(
  parameters: LayoutParameters,
  { side, align }: Direction,
  anchor: Box,
  { width = 0, height = 0 }: PreferredSize,
): { left: number; top: number } {
  const { width: anchorWidth = 0, height: anchorHeight = 0 } = anchor;
  const along = (start: number, length: number, size: number) =>
    align === 'start' ? start : align === 'end' ? start + length - size : start + (length - size) / 2;
  switch (side) {
    case 'below':
      return {
        left: along(anchor.left, anchorWidth, width),
        top: anchor.top + anchorHeight + parameters.popupAlignMarginTop,
      };
    case 'above':
      return {
        left: along(anchor.left, anchorWidth, width),
        top: anchor.top - height - parameters.popupAlignMarginBottom,
      };
    case 'left':
      return {
        left: anchor.left - width - parameters.popupAlignMarginRight,
        top: along(anchor.top, anchorHeight, height),
      };
    case 'right':
      return {
        left: anchor.left + anchorWidth + parameters.popupAlignMarginLeft,
        top: along(anchor.top, anchorHeight, height),
      };
  }
}

/** The part of the anchor that an overlapping popup on this side must leave visible. */
function keptFree(side: Side, anchor: Box): Box {
  const { width = 0, height = 0 } = anchor;
  const coveredHeight = Math.floor(0.3 * height);
  switch (side) {
    case 'above':
      return { ...anchor, top: anchor.top + coveredHeight, height: height - coveredHeight };
    case 'below':
      return { ...anchor, height: height - coveredHeight };
    case 'left': {
      const covered = Math.floor(0.3 * width);
      return { ...anchor, left: anchor.left + covered, width: width - covered };
    }
    case 'right':
      // A row's name stands at its left, so most of its right may be covered.
      return { ...anchor, width: width - Math.floor(0.7 * width) };
  }
}

/** In the middle of the window, or of what lies below its bars, as far as calls beside it leave room there. */
function centered(at: PopupContext, name: 'Centered' | 'CenteredAppArea', wish: PreferredSize): PopupBox {
  const { parameters, popup, viewPort } = at;
  const bars =
    name === 'Centered'
      ? parameters.windowBarHeight
      : parameters.windowBarHeight + parameters.topBarHeight + parameters.tabBarHeight;
  const offset = viewPort.portrait === undefined ? bars : 0;
  const availableHeight =
    viewPort.windowHeight - parameters.popupTopBorderWidth - parameters.popupBottomBorderWidth - offset;
  const availableWidth =
    viewPort.windowWidth - parameters.popupLeftBorderWidth - parameters.popupRightBorderWidth;
  const size = getAppSizeWithTitlebar(at, wish);
  const width = Math.min(availableWidth, size.width ?? 10);
  const height = Math.min(availableHeight, size.height ?? 10);
  const { maxHeight = 0 } = popup.preferences;
  return {
    left: preserveLeftBoundaries({ ...at, mayLeave: false }, width, Math.max(0, availableWidth - width) / 2),
    top: Math.max(0, availableHeight - height) / 2 + offset,
    width,
    height,
    maxHeight: maxHeight > 0 ? Math.min(availableHeight, maxHeight) : availableHeight,
  };
}

/** The first place that fits whole, or else the one that shows most of the title bar. */
export function calculatePopupPlacement(
  at: PopupContext,
  sizes: readonly PreferredSize[],
  force: boolean,
): PopupBox | undefined {
  const wishes = at.popup.preferences.preferPopupPlacement;
  const candidates: PopupBox[] = [];
  for (const name of wishes?.length ? wishes : defaultDirections) {
    for (const size of sizes) {
      const box = place(at, name, size, { windowOnly: true });
      if (!box) continue;
      if (!boxOutOfWindow(false, box, at.viewPort, at.area)) return asWished(box, size);
      candidates.push(asWished(box, size));
    }
  }
  if (candidates.length) return mostVisible(at, candidates);
  const [size = {}] = sizes;
  const forced = force && place(at, 'BottomLeftAlignedOverlap', size, { windowOnly: true, skipCheck: true });
  return forced ? asWished(forced, size) : undefined;
}

/** Measured lengths served to find the place; the popup stays free to grow. */
function asWished(box: PopupBox, size: PreferredSize): PopupBox {
  return {
    ...box,
    width: size.width === undefined ? undefined : box.width,
    height: size.height === undefined ? undefined : box.height,
  };
}

function mostVisible(
  { titleBarHeight, viewPort }: PopupContext,
  candidates: readonly PopupBox[],
): PopupBox | undefined {
  const visible = (start: number, length: number | undefined, windowLength: number) =>
    length === undefined || start + length > windowLength ? windowLength - start : length;
  const rate = (box: Box) => {
    const width = visible(box.left, box.width, viewPort.windowWidth);
    return (
      width * (titleBarHeight > 0 ? titleBarHeight : visible(box.top, box.height, viewPort.windowHeight))
    );
  };
  let best = candidates[0];
  let bestRate = 0;
  for (const box of candidates) {
    const rated = rate(box);
    if (rated <= bestRate) continue;
    best = box;
    bestRate = rated;
  }
  return best;
}

/** A popup that would nearly fill a small window anyway takes all of it. */
export function isSmallFullscreenPopup(
  small: boolean,
  at: Omit<PopupContext, 'viewPort' | 'area'>,
  availableWidth: number,
  availableHeight: number,
): boolean {
  if (!small) return false;
  const { popup, parameters } = at;
  if (popup.preferences.forcePopupFullscreen) return true;
  const { calculatedWidth = 0, calculatedHeight = 0 } = popup;
  const margins = parameters.popupSmallFullscreenMargins;
  if (
    calculatedWidth > 0 &&
    (calculatedWidth >= availableWidth - margins || calculatedHeight >= availableHeight - margins)
  ) {
    return true;
  }
  return (popup.preferences.sizes ?? []).some((size) => {
    const { width = 0, height = 0 } = getAppSizeWithTitlebar(at, size);
    return width > availableWidth || height > availableHeight;
  });
}
