import type { Insets, Space } from '#ui/frame/contract/view-port';

/** As a width or height: up to the opposite window edge, less the distances given. */
export const FILL = Number.MAX_VALUE;

/** The names that a horizontal and a vertical calculation use for the same things. */
const horizontal = {
  size: 'width',
  start: 'left',
  end: 'right',
  marginStart: 'marginLeft',
  marginEnd: 'marginRight',
  paddingStart: 'paddingLeft',
  paddingEnd: 'paddingRight',
} as const;

const vertical = {
  size: 'height',
  start: 'top',
  end: 'bottom',
  marginStart: 'marginTop',
  marginEnd: 'marginBottom',
  paddingStart: 'paddingTop',
  paddingEnd: 'paddingBottom',
} as const;

type Axis = typeof horizontal | typeof vertical;

const numbers = [
  'width',
  'height',
  'left',
  'top',
  'right',
  'bottom',
  'zIndex',
  'marginLeft',
  'marginTop',
  'marginRight',
  'marginBottom',
  'paddingLeft',
  'paddingTop',
  'paddingRight',
  'paddingBottom',
  'minHeight',
  'maxHeight',
] as const satisfies readonly (keyof Space)[];

type Draft = { -readonly [K in keyof Space]: Space[K] };

/** Makes a box of whole pixels; what is no finite number counts as not given. */
export function makeSpace(fields: Space): Space {
  const space: Draft = {};
  for (const name of numbers) {
    const value = fields[name];
    if (value !== undefined && Number.isFinite(value)) space[name] = Math.round(value);
  }
  if (fields.position) space.position = fields.position;
  if (fields.overflowY) space.overflowY = fields.overflowY;
  return space;
}

/** Boxes that cover the same place; how they are positioned or scroll is not compared. */
export function spacesEqual(a: Space | undefined, b: Space | undefined): boolean {
  return a === b || (!!a && !!b && numbers.every((name) => a[name] === b[name]));
}

const startOf = (space: Space, axis: Axis) => space[axis.start] ?? space[axis.marginStart];
const endOf = (space: Space, axis: Axis) => space[axis.end] ?? space[axis.marginEnd];

function calcSize(space: Space, axis: Axis, windowSize: number): number | undefined {
  const size = space[axis.size];
  const start = startOf(space, axis);
  const end = endOf(space, axis);
  if (size === FILL) return Math.max(0, windowSize - (start ?? 0) - (end ?? 0));
  if (size !== undefined) return size;
  return start === undefined || end === undefined ? undefined : Math.max(0, windowSize - start - end);
}

function first(space: Space, axis: Axis, windowSize: number): number | undefined {
  const start = startOf(space, axis);
  if (start !== undefined) return start;
  const size = space[axis.size];
  const end = endOf(space, axis);
  if (size === undefined || end === undefined) return undefined;
  return size === FILL ? 0 : windowSize - end - size;
}

/** The width that the box covers, or nothing when its fields don't tell. */
export const calcWidth = (space: Space, windowWidth: number) => calcSize(space, horizontal, windowWidth);
const calcHeight = (space: Space, windowHeight: number) => calcSize(space, vertical, windowHeight);

export const firstX = (space: Space, windowWidth: number) => first(space, horizontal, windowWidth);
const firstY = (space: Space, windowHeight: number) => first(space, vertical, windowHeight);

/** The first pixel behind the box. */
export function firstXRightOf(space: Space, windowWidth: number): number {
  return (firstX(space, windowWidth) ?? 0) + (calcWidth(space, windowWidth) ?? 0);
}

export function firstYBelow(space: Space, windowHeight: number): number {
  return (firstY(space, windowHeight) ?? 0) + (calcHeight(space, windowHeight) ?? 0);
}

/** How far the box's left edge lies from the window's right edge. */
export function firstLeftFromRight(space: Space, windowWidth: number): number {
  return windowWidth - (firstX(space, windowWidth) ?? 0);
}

type ResolvedSpace = Space & Required<Pick<Space, 'left' | 'top' | 'right' | 'bottom'>>;

/** The box with every edge and size worked out; the same object when it was so already. */
export function intoCalculatedSpace(space: Space, windowWidth: number, windowHeight: number): ResolvedSpace {
  const resolve = (axis: Axis, windowSize: number) => {
    const size = calcSize(space, axis, windowSize);
    const start = first(space, axis, windowSize) ?? 0;
    return { size, start, end: endOf(space, axis) ?? windowSize - (start + (size ?? 0)) };
  };
  const x = resolve(horizontal, windowWidth);
  const y = resolve(vertical, windowHeight);
  const resolved = makeSpace({
    ...space,
    width: x.size,
    height: y.size,
    left: x.start,
    top: y.start,
    right: x.end,
    bottom: y.end,
  });
  return (spacesEqual(space, resolved) ? space : resolved) as ResolvedSpace;
}

/** What both boxes cover; everything but the place comes from the first. */
export function intersect(
  space: Space,
  other: Space | undefined,
  windowWidth: number,
  windowHeight: number,
): Space {
  if (!other) return space;
  const a = intoCalculatedSpace(space, windowWidth, windowHeight);
  const b = intoCalculatedSpace(other, windowWidth, windowHeight);
  const left = Math.max(a.left, b.left);
  const top = Math.max(a.top, b.top);
  const right = Math.max(a.right, b.right);
  const bottom = Math.max(a.bottom, b.bottom);
  return makeSpace({
    ...space,
    left,
    top,
    right,
    bottom,
    width: windowWidth - left - right,
    height: windowHeight - top - bottom,
  });
}

/** The box without its paddings. */
export const inner = (space: Space): Space => shrink(space, {}, true);

/** The box drawn in by these insets; it keeps its paddings. */
export const inset = (space: Space, insets: Partial<Insets> | undefined): Space =>
  shrink(space, insets ?? {}, false);

export const innerInset = (space: Space, insets: Partial<Insets> | undefined): Space =>
  shrink(space, insets ?? {}, true);

function shrink(space: Space, insets: Partial<Insets>, withPaddings: boolean): Space {
  const by = (axis: Axis) => {
    const padding = (side: 'paddingStart' | 'paddingEnd') => (withPaddings ? (space[axis[side]] ?? 0) : 0);
    return {
      start: (insets[axis.start] ?? 0) + padding('paddingStart'),
      end: (insets[axis.end] ?? 0) + padding('paddingEnd'),
    };
  };
  const x = by(horizontal);
  const y = by(vertical);
  if (!x.start && !x.end && !y.start && !y.end) return space;

  const result: Draft = { ...space };
  shrinkAxis(result, space, horizontal, x, withPaddings);
  shrinkAxis(result, space, vertical, y, withPaddings);
  result.minHeight = less(space.minHeight, y.start + y.end);
  result.maxHeight = less(space.maxHeight, y.start + y.end);
  return makeSpace(result);
}

function shrinkAxis(
  result: Draft,
  space: Space,
  axis: Axis,
  by: { readonly start: number; readonly end: number },
  dropOuter: boolean,
): void {
  // A filling box has no edge of its own where nothing holds it back, so it gets the window's.
  const edge = (distance: number | undefined, inwards: number) =>
    distance === undefined && space[axis.size] === FILL && inwards > 0 ? 0 : distance;
  const start = edge(dropOuter ? startOf(space, axis) : space[axis.start], by.start);
  const end = edge(dropOuter ? endOf(space, axis) : space[axis.end], by.end);
  result[axis.start] = start === undefined ? undefined : start + by.start;
  result[axis.end] = end === undefined ? undefined : end + by.end;
  result[axis.size] = less(space[axis.size], by.start + by.end);
  if (!dropOuter) return;
  for (const name of [axis.marginStart, axis.marginEnd, axis.paddingStart, axis.paddingEnd]) {
    result[name] = undefined;
  }
}

function less(size: number | undefined, by: number): number | undefined {
  return size === undefined || size === FILL ? size : size - by;
}

/** How far insets that start at the window's edges reach into the box, seen from the box's edges. */
export function getRelativeInsetsFromAbsolute(
  space: Space,
  insets: Partial<Insets> | undefined,
  windowWidth: number,
  windowHeight: number,
): Insets | undefined {
  if (!insets) return undefined;
  const box = intoCalculatedSpace(space, windowWidth, windowHeight);
  const reach = (side: keyof Insets) => Math.max(0, (insets[side] ?? 0) - box[side]);
  return { left: reach('left'), top: reach('top'), right: reach('right'), bottom: reach('bottom') };
}

const unsuitable = 'Space definition not suitable to determine width.';

export function determineAvailableWidth(space: Space, windowWidth: number): number {
  const width = calcWidth(space, windowWidth);
  if (width === undefined) throw new Error(unsuitable);
  return width;
}

export function determineAvailableInnerWidth(space: Space, windowWidth: number): number {
  return (
    determineAvailableWidth(space, windowWidth) -
    Math.max(0, space.paddingLeft ?? 0) -
    Math.max(0, space.paddingRight ?? 0)
  );
}

export function determineAvailableInnerHeight(space: Space, windowHeight: number): number | undefined {
  const height = calcHeight(space, windowHeight);
  if (height === undefined) return undefined;
  return height - Math.max(0, space.paddingTop ?? 0) - Math.max(0, space.paddingBottom ?? 0);
}
