import type { PreferredSize } from '#ui/frame/contract/app-type';
import type { LayoutType } from '#ui/frame/contract/view-port';

/** The sizes meant for this layout that are no wider than allowed, or else the narrowest one. */
export function determineSuitableSizesWithMaxWidth(
  sizes: readonly PreferredSize[] | undefined,
  maxWidth: number,
  layoutType: LayoutType,
): readonly PreferredSize[] {
  return suitable(
    sizes,
    layoutType,
    ({ width }) => width,
    (width) => width !== undefined && width <= maxWidth,
  );
}

/** The same for heights, where an app without a wish always fits; `extraHeight` is needed beside the app. */
export function determineSuitableSizesWithMaxHeight(
  sizes: readonly PreferredSize[] | undefined,
  maxHeight: number,
  layoutType: LayoutType,
  extraHeight = 0,
): readonly PreferredSize[] {
  return suitable(
    sizes,
    layoutType,
    ({ height }) => height,
    (height) => height === undefined || height + extraHeight <= maxHeight,
  );
}

function suitable(
  sizes: readonly PreferredSize[] = [],
  layoutType: LayoutType,
  lengthOf: (size: PreferredSize) => number | undefined,
  fits: (length: number | undefined) => boolean,
): readonly PreferredSize[] {
  const offered = sizes.filter(({ on }) => !on || on.includes(layoutType));
  if (offered.length < 2) return offered;
  const fitting = offered.filter((size) => fits(lengthOf(size)));
  if (fitting.length) return fitting;
  const length = (size: PreferredSize) => lengthOf(size) ?? Number.POSITIVE_INFINITY;
  return [offered.reduce((smallest, size) => (length(size) < length(smallest) ? size : smallest))];
}

/** Shares a rest of whole pixels among `count` takers; the first ones get the larger pieces. */
export function shareRest(rest: number, count: number): readonly number[] {
  const larger = Math.ceil(rest / count);
  const smaller = Math.floor(rest / count);
  const withLarger = larger === smaller ? count : Math.floor(rest / larger);
  return Array.from({ length: count }, (_, index) => (index < withLarger ? larger : smaller));
}
