import type { Space } from '#ui/frame/contract/view-port';
import {
  determineAvailableInnerHeight,
  determineAvailableInnerWidth,
  FILL,
  intoCalculatedSpace,
  makeSpace,
} from '../geometry/space';
import type {
  AppLayoutInput,
  AppLayoutOutput,
  DecoratorLayoutOutput,
  TitleBarLayoutOutput,
} from '../records';
import { type AreaWithApps, appOutput } from './area-apps';
import { determineHeightByAppId, type HeightRules, smallestHeight } from './heights';

export interface PlacedApps {
  readonly appOutput: readonly AppLayoutOutput[];
  readonly titleBarOutput: readonly TitleBarLayoutOutput[];
  readonly decoratorOutput: readonly DecoratorLayoutOutput[];
}

/** Of the height that an app asks for. */
const leastShare = 3 / 4;

/** Places apps one above the other, each below its title bar and between its decorators. */
export function calculateStack(
  at: AreaWithApps,
  margin: number,
  titleBarHeight: (app: AppLayoutInput) => number,
): PlacedApps {
  const { windowWidth, windowHeight } = at.input.viewPort;
  const rules: HeightRules = {
    availableWidth: determineAvailableInnerWidth(at.space, windowWidth) - 2 * margin,
    availableHeight: determineAvailableInnerHeight(at.space, windowHeight) ?? windowHeight,
    layoutType: at.layoutType,
    area: at.area,
    titleBarHeight,
  };
  const heights = fittingHeights(at.apps, rules);

  const box = intoCalculatedSpace(at.space, windowWidth, windowHeight);
  const column: Space = {
    position: 'fixed',
    left: box.left + (box.paddingLeft ?? 0) + margin,
    width: rules.availableWidth,
    zIndex: box.zIndex,
  };
  const placed = {
    appOutput: [] as AppLayoutOutput[],
    titleBarOutput: [] as TitleBarLayoutOutput[],
    decoratorOutput: [] as DecoratorLayoutOutput[],
  };
  let top = box.top;
  for (const [index, app] of at.apps.entries()) {
    const titleBar = titleBarHeight(app);
    if (titleBar > 0) {
      const space = makeSpace({ ...column, top, height: titleBar });
      placed.titleBarOutput.push({ selectedAppId: app.id, appIds: [app.id], area: at.area, space });
      top += titleBar;
    }
    const height = heights.get(app.id) ?? 0;
    if (height <= 0) {
      placed.appOutput.push(appOutput(at, app, index, { noRoom: !canOpen(app, at.apps, rules) }));
      continue;
    }
    const whole = height === FILL ? { bottom: box.bottom } : { height };
    placeWithDecorators(at, app, index, { ...column, top, ...whole }, placed);
    top += height === FILL ? windowHeight : height;
  }
  return placed;
}

const saysNo = ({ preferences }: AppLayoutInput) => preferences.minimized === false;

/** Whoever chooses an app makes all others fold up but those that say no. */
function canOpen(app: AppLayoutInput, apps: readonly AppLayoutInput[], rules: HeightRules): boolean {
  const tried = apps.map((one) => ({ ...one, userMinimized: one !== app && !saysNo(one) }));
  return !apps.some(saysNo) || !!determineHeightByAppId(tried, rules);
}

/** When not all apps fit, those that nobody used for the longest time fold up to their title bars, unless they say no. */
function fittingHeights(apps: readonly AppLayoutInput[], rules: HeightRules): ReadonlyMap<string, number> {
  const byAge = apps.toSorted(
    (a, b) => Number(saysNo(a)) - Number(saysNo(b)) || a.lastFocusTimeMs - b.lastFocusTimeMs,
  );
  const folded = new Set<AppLayoutInput>();
  for (const oldest of [undefined, ...byAge.slice(0, -1)]) {
    if (oldest) folded.add(oldest);
    const tried = apps.map((app) => (folded.has(app) ? { ...app, userMinimized: true } : app));
    const heights = determineHeightByAppId(tried, rules);
    if (heights) return heights;
  }
  const last = byAge.at(-1);
  if (!last) return new Map();
  // It can do with a little less than it asks for, so that the names of the others stay in sight.
  const rest = apps.reduce((room, app) => room - rules.titleBarHeight(app), rules.availableHeight);
  return new Map([[last.id, rest >= leastShare * smallestHeight(last, rules) ? rest : FILL]]);
}

function placeWithDecorators(
  at: AreaWithApps,
  app: AppLayoutInput,
  index: number,
  whole: Space,
  placed: { appOutput: AppLayoutOutput[]; decoratorOutput: DecoratorLayoutOutput[] },
): void {
  const above = app.decoratorVisibleTop ? (app.decoratorHeightTop[at.layoutType] ?? 0) : 0;
  const below = app.decoratorVisibleBottom ? (app.decoratorHeightBottom[at.layoutType] ?? 0) : 0;
  const { top = 0, bottom, height } = whole;
  const zIndex = (whole.zIndex ?? 0) + 1;
  const decorator = (isTop: boolean, space: Space) =>
    placed.decoratorOutput.push({
      appId: app.id,
      top: isTop,
      space: makeSpace(space),
      forced: false,
      areaType: at.area,
    });
  if (above > 0) decorator(true, { ...whole, bottom: undefined, height: above, zIndex });
  if (below > 0) {
    const edge = height === undefined ? { bottom, top: undefined } : { top: top + height - below };
    decorator(false, { ...whole, ...edge, height: below, zIndex });
  }
  const space = makeSpace({
    ...whole,
    top: top + above,
    bottom: bottom === undefined ? undefined : bottom + below,
    height: height === undefined ? undefined : height - above - below,
    overflowY: app.preferences.disableScroll ? 'hidden' : 'auto',
  });
  placed.appOutput.push(
    appOutput(at, app, index, { space, decoratorHeightTop: above, decoratorHeightBottom: below }),
  );
}
