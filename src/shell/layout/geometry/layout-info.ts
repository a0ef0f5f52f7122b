import type { AppLayoutInfo, AreaType, Insets, Space } from '#ui/frame/contract/view-port';
import {
  getRelativeInsetsFromAbsolute,
  inner,
  inset,
  intersect,
  intoCalculatedSpace,
  spacesEqual,
} from './space';

export interface WindowBounds {
  readonly windowWidth: number;
  readonly windowHeight: number;
  readonly safeAreaInsets?: Insets;
  /** What can be touched, and is not covered by a keyboard. */
  readonly interactionSafeSpace: Space;
}

type Given = Partial<
  Pick<
    AppLayoutInfo,
    | 'stickyTopHeight'
    | 'stickyBottomHeight'
    | 'fullScreen'
    | 'noRoom'
    | 'scrollbarDefaultThin'
    | 'scrollbarDefaultWidth'
  >
>;

/** Without a space, the app or area is not shown. */
export function createAppLayoutInfo(
  layoutSpace: Space | undefined,
  bounds: WindowBounds,
  area?: AreaType,
  given: Given = {},
): AppLayoutInfo {
  const info = {
    area,
    visible: !!layoutSpace,
    minimized: !layoutSpace,
    popup: area === 'Popup',
    fullScreen: false,
    stickyTopHeight: 0,
    stickyBottomHeight: 0,
    scrollbarDefaultThin: false,
    ...given,
  };
  if (!layoutSpace) return info;
  const { windowWidth, windowHeight } = bounds;
  const content = inner(layoutSpace);
  const safeAreaInsets = getRelativeInsetsFromAbsolute(
    content,
    bounds.safeAreaInsets,
    windowWidth,
    windowHeight,
  );
  const safeAreaSpace = inset(content, safeAreaInsets);
  return {
    ...info,
    layoutSpace,
    calculatedSpace: intoCalculatedSpace(layoutSpace, windowWidth, windowHeight),
    safeAreaInsets,
    safeAreaSpace,
    interactionSafeSpace: intersect(safeAreaSpace, bounds.interactionSafeSpace, windowWidth, windowHeight),
  };
}

export function layoutInfosEqual(a: AppLayoutInfo, b: AppLayoutInfo): boolean {
  const spaces = ['layoutSpace', 'calculatedSpace', 'safeAreaSpace', 'interactionSafeSpace'] as const;
  return (
    a === b ||
    (a.area === b.area &&
      a.stickyTopHeight === b.stickyTopHeight &&
      a.stickyBottomHeight === b.stickyBottomHeight &&
      a.fullScreen === b.fullScreen &&
      a.noRoom === b.noRoom &&
      spaces.every((name) => spacesEqual(a[name], b[name])))
  );
}
