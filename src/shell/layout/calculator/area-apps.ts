import type { LayoutType, Space } from '#ui/frame/contract/view-port';
import {
  determineAvailableInnerHeight,
  determineAvailableInnerWidth,
  FILL,
  intoCalculatedSpace,
  makeSpace,
} from '../geometry/space';
import type { AppLayoutInput, AppLayoutOutput, LayoutInput } from '../records';
import { determineSuitableSizesWithMaxHeight, determineSuitableSizesWithMaxWidth, shareRest } from './sizes';

/** An area whose apps are to be placed. */
export interface AreaWithApps {
  readonly input: LayoutInput;
  readonly layoutType: LayoutType;
  readonly area: AppLayoutOutput['area'];
  readonly space: Space;
  readonly apps: readonly AppLayoutInput[];
  readonly fullScreenAppId: string | undefined;
}

/** Fills in what does not depend on the kind of area. */
export function appOutput(
  { area, fullScreenAppId }: Pick<AreaWithApps, 'area' | 'fullScreenAppId'>,
  app: AppLayoutInput,
  tabIndex: number,
  fields: Partial<AppLayoutOutput>,
): AppLayoutOutput {
  return {
    id: app.id,
    area,
    tabIndex,
    fullScreen: app.id === fullScreenAppId,
    ...fields,
  };
}

/** Side by side; the last one keeps to the right edge, and what doesn't fit is not shown. */
export function calculateAppsTopbar(
  at: AreaWithApps,
  columnWidths: readonly (number | undefined)[],
): AppLayoutOutput[] {
  const { windowWidth, windowHeight } = at.input.viewPort;
  const height = determineAvailableInnerHeight(at.space, windowHeight) ?? 0;
  const availableWidth = determineAvailableInnerWidth(at.space, windowWidth);
  const widths = topBarWidths(at, height, availableWidth, columnWidths);

  const box = intoCalculatedSpace(at.space, windowWidth, windowHeight);
  const wide = at.layoutType !== 'Small' && at.layoutType !== 'Print';
  let x = box.left + (box.paddingLeft ?? 0);
  return at.apps.map((app, index) => {
    const width = widths[index];
    if (width === undefined) return appOutput(at, app, index, {});
    const atEnd = wide && at.apps.length > 1 && index === at.apps.length - 1;
    const space = makeSpace({
      position: 'fixed',
      overflowY: 'hidden',
      ...(atEnd ? { right: box.right + (box.paddingRight ?? 0) } : { left: x }),
      top: box.top,
      width,
      height: box.height,
      zIndex: (box.zIndex ?? 0) + at.apps.length - index,
    });
    x += width;
    return appOutput(at, app, index, { space });
  });
}

function topBarWidths(
  { apps, layoutType }: AreaWithApps,
  availableHeight: number,
  availableWidth: number,
  columnWidths: readonly (number | undefined)[],
): readonly (number | undefined)[] {
  const sizes = apps.map(({ preferences }) =>
    determineSuitableSizesWithMaxHeight(preferences.sizes, availableHeight, layoutType).map(
      ({ width = FILL }) => width,
    ),
  );
  const widths: (number | undefined)[] = [];
  let used = 0;
  for (const [index, offered] of sizes.entries()) {
    const wanted = columnWidths[index] || (offered.length ? Math.min(...offered) : FILL);
    const room = used < availableWidth;
    if (room) used += wanted;
    widths.push(room && used <= availableWidth ? wanted : undefined);
  }
  used = widths.reduce<number>((sum, width) => sum + (width ?? 0), 0);

  for (;;) {
    let best: { index: number; by: number } | undefined;
    for (const [index, width] of widths.entries()) {
      if (width === undefined) continue;
      for (const offered of sizes[index] ?? []) {
        const by = offered - width;
        if (by > 0 && used + by < availableWidth && by < (best?.by ?? FILL)) best = { index, by };
      }
    }
    if (!best) break;
    widths[best.index] = (widths[best.index] ?? 0) + best.by;
    used += best.by;
  }

  const stretchable = [...widths.keys()].filter(
    (index) => widths[index] !== undefined && apps[index]?.preferences.stretchable,
  );
  if (used < availableWidth && stretchable.length) {
    for (const [turn, share] of shareRest(availableWidth - used, stretchable.length).entries()) {
      const index = stretchable[turn] ?? 0;
      widths[index] = (widths[index] ?? 0) + share;
    }
  }
  return widths;
}

/** Notices such as a ringing call: one below the other from the top, each across the whole width. */
export function calculateAppsPopupImportant(at: AreaWithApps): AppLayoutOutput[] {
  const { windowWidth, windowHeight } = at.input.viewPort;
  const box = intoCalculatedSpace(at.space, windowWidth, windowHeight);
  const boxHeight = box.height ?? windowHeight;
  let top = box.top;
  return at.apps.map((app, index) => {
    const { maxHeight = 0, sizes } = app.preferences;
    const limit = maxHeight > 0 ? Math.min(boxHeight, maxHeight) : boxHeight;
    const size = determineSuitableSizesWithMaxWidth(sizes, box.width ?? windowWidth, at.layoutType).find(
      ({ height }) => height === undefined || height <= limit,
    );
    const height = size ? size.height : boxHeight;
    const space = makeSpace({
      position: 'fixed',
      left: box.left,
      right: box.right,
      top,
      height,
      maxHeight: maxHeight > 0 ? maxHeight : undefined,
      zIndex: (box.zIndex ?? 0) + index + 1,
    });
    top += height ?? 0;
    return appOutput(at, app, index, { space });
  });
}

/** The navigation fills its area; two of them would cover each other, so neither is shown. */
export function calculateAppsNavigation(at: AreaWithApps): AppLayoutOutput[] {
  const [app, ...others] = at.apps;
  if (!app || others.length) return [];
  const { left: insetLeft = 0, right: insetRight = 0 } = at.input.viewPort.safeAreaInsets ?? {};
  const { space } = at;
  const edge = (distance: number | undefined, insetAtEdge: number) =>
    Math.max(0, (distance ?? 0) > 0 ? (distance ?? 0) : insetAtEdge);
  return [
    appOutput(at, app, 0, {
      space: makeSpace({
        position: 'fixed',
        width: determineAvailableInnerWidth(space, at.input.viewPort.windowWidth),
        height: space.height,
        top: space.top,
        bottom: space.bottom,
        left: edge(space.left, insetLeft),
        right: edge(space.right, insetRight),
        zIndex: (space.zIndex ?? 0) + 1,
      }),
    }),
  ];
}
