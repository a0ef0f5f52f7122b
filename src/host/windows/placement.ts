import { getLogger } from '#foundation/contract/logging';

export interface Bounds {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

export type Size = Pick<Bounds, 'width' | 'height'>;

export interface Display {
  readonly bounds: Bounds;
  /** Without task bars and panels. */
  readonly workArea: Bounds;
}

/** The main one first. */
export type Displays = readonly [Display, ...Display[]];

export type WindowPosition =
  'Centered' | 'FullScreen' | 'TopRight' | 'TopLeft' | 'TopCentered' | 'BottomRight' | 'BottomLeft';

export type WindowScreen = 'Primary' | 'Secondary';

const log = getLogger('Placement');

/** Whoever closes a notification with one press too many closes no window below it. */
const titleBarHeight = 40;

const usualSize: Size = { width: 800, height: 600 };

/** Where a window of this size stands on its screen; never larger than what the screen leaves free. */
export function placeWindow(
  position: WindowPosition,
  screen: WindowScreen,
  size: Size,
  displays: Displays,
): Bounds {
  const [primary, secondary = primary] = displays;
  const { workArea } = screen === 'Primary' ? primary : secondary;
  if (position === 'FullScreen') return workArea;

  const width = Math.min(size.width, workArea.width);
  const height = Math.min(size.height, workArea.height);
  const right = workArea.x + workArea.width - width;
  const bottom = workArea.y + workArea.height - height;
  const top = Math.min(workArea.y + titleBarHeight, bottom);
  const middle = Math.round((workArea.x + right) / 2);
  const corner = {
    Centered: [middle, Math.round((workArea.y + bottom) / 2)],
    TopCentered: [middle, top],
    TopLeft: [workArea.x, top],
    TopRight: [right, top],
    BottomLeft: [workArea.x, bottom],
    BottomRight: [right, bottom],
  } as const;
  const [x, y] = corner[position];
  return { x, y, width, height };
}

/** The screen with the most room, from which sizes are worked out. */
export function getDisplay(displays: Displays): Display {
  return displays.reduce((widest, display) =>
    display.workArea.width > widest.workArea.width ? display : widest,
  );
}

/** The Windows task bar covers what is below. */
export function getMaxWindowHeight(displays: Displays, platform = process.platform): number {
  const height = getDisplay(displays).bounds.height - (platform === 'win32' ? 40 : 0);
  return Math.max(0, height);
}

export function getDefaultLoginWindowWidth(displays: Displays): number {
  const { workArea, bounds } = getDisplay(displays);
  return Math.min(900, workArea.width || bounds.width || 900);
}

export function getWindowDefaultDimensions(
  position: WindowPosition,
  screen: WindowScreen,
  size: Partial<Size>,
  displays: Displays,
): Size {
  const { width, height } = placeWindow(position, screen, { ...usualSize, ...size }, displays);
  return { width: width || usualSize.width, height: height || usualSize.height };
}

/** Keeps so many pixels of a window on a screen, as it could not be caught again outside. */
export function fixWindowBounds(bounds: Bounds, margin: number, displays: Displays): Bounds {
  const { width, height } = bounds;
  const topLeft = nearestDisplay(bounds, displays).bounds;
  const x = Math.max(bounds.x, topLeft.x - width + margin);
  const y = Math.max(bounds.y, topLeft.y - height + margin);
  const bottomRight = nearestDisplay({ x: x + width, y: y + height }, displays).bounds;
  return {
    x: Math.min(x, bottomRight.x + bottomRight.width - margin),
    y: Math.min(y, bottomRight.y + bottomRight.height - margin),
    width,
    height,
  };
}

/** At least this much of a window stays on a screen. */
const reachable = 100;

/** One that is lower than that may stand at the edge. */
export const keepReachable = (bounds: Bounds, displays: Displays): Bounds =>
  fixWindowBounds(bounds, Math.min(reachable, bounds.height), displays);

/** Half of a title bar's height: there one takes hold of a window. */
const gripHeight = 16;

/** Whoever can't take hold of a window in the middle, maybe as its screen is gone, gets all of it on the nearest one. */
export function bringWithinReach(bounds: Bounds, displays: Displays): Bounds {
  const grip = { x: bounds.x + bounds.width / 2, y: bounds.y + gripHeight };
  const { workArea } = nearestDisplay(grip, displays);
  if (!distance(workArea, grip)) return bounds;
  const width = Math.min(bounds.width, workArea.width);
  const height = Math.min(bounds.height, workArea.height);
  const x = Math.min(Math.max(bounds.x, workArea.x), workArea.x + workArea.width - width);
  const y = Math.min(Math.max(bounds.y, workArea.y), workArea.y + workArea.height - height);
  return { x, y, width, height };
}

/** One number out of a record that somebody else may have written or damaged. */
export function fixBounds(
  bounds: Readonly<Record<string, unknown>>,
  field: keyof Bounds,
  defaultVal: number,
): number {
  const value = bounds[field];
  const number = typeof value === 'string' ? Number.parseFloat(value) : value;
  if (typeof number === 'number' && Number.isFinite(number)) return number;
  log.w(`Falling back to default value for field ${field}: ${value}`)();
  return defaultVal;
}

type Point = Pick<Bounds, 'x' | 'y'>;

export function nearestDisplay(point: Point, displays: Displays): Display {
  return displays.reduce((nearest, display) =>
    distance(display.bounds, point) < distance(nearest.bounds, point) ? display : nearest,
  );
}

function distance({ x, y, width, height }: Bounds, point: Point): number {
  return Math.hypot(
    Math.max(x - point.x, 0, point.x - x - width),
    Math.max(y - point.y, 0, point.y - y - height),
  );
}
