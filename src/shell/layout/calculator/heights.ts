import type { AreaType, LayoutType } from '#ui/frame/contract/view-port';
import { FILL } from '../geometry/space';
import type { AppLayoutInput } from '../records';
import { determineSuitableSizesWithMaxWidth, shareRest } from './sizes';

export interface HeightRules {
  readonly availableWidth: number;
  readonly availableHeight: number;
  readonly layoutType: LayoutType;
  readonly area: AreaType;
  readonly titleBarHeight: (app: AppLayoutInput) => number;
}

/** What an app takes when it doesn't say. */
const defaultHeight = 100;

interface Stacked {
  readonly app: AppLayoutInput;
  readonly titleBar: number;
  /** Its possible heights, decorators included. */
  readonly steps: readonly number[];
  readonly stretchable: boolean;
  /** More than this it can't use. */
  readonly maxHeight: number;
  height: number;
}

/** Heights of apps that stand one above the other; nothing when they don't fit. */
export function determineHeightByAppId(
  apps: readonly AppLayoutInput[],
  rules: HeightRules,
): ReadonlyMap<string, number> | undefined {
  const stack = apps.map((app) => stacked(app, rules));
  let sum = stack.reduce((total, { titleBar, height }) => total + titleBar + height, 0);
  if (sum > rules.availableHeight) return undefined;

  const room = () => rules.availableHeight - sum;
  for (let last: Stacked | undefined; ; ) {
    const growth = smallestGrowth(stack, room(), last) ?? smallestGrowth(stack, room());
    if (!growth) break;
    last = growth.entry;
    last.height += growth.by;
    sum += growth.by;
  }

  stretch(stack, room());
  fillToTheEnd(stack);
  return new Map(stack.map(({ app, height }) => [app.id, height]));
}

const wantedHeights = (app: AppLayoutInput, { availableWidth, layoutType }: HeightRules) =>
  determineSuitableSizesWithMaxWidth(app.preferences.sizes, availableWidth, layoutType)
    .map(({ height }) => height)
    .filter((height) => height !== undefined);

export function smallestHeight(app: AppLayoutInput, rules: HeightRules): number {
  const heights = wantedHeights(app, rules);
  return heights.length ? Math.min(...heights) : defaultHeight;
}

function stacked(app: AppLayoutInput, rules: HeightRules): Stacked {
  const { layoutType } = rules;
  const minimized = app.userMinimized || app.preferences.minimized === true;
  const decorators =
    (app.decoratorVisibleTop ? (app.decoratorHeightTop[layoutType] ?? 0) : 0) +
    (app.decoratorVisibleBottom ? Math.max(0, app.decoratorHeightBottom[layoutType] ?? 0) : 0);
  return {
    app,
    titleBar: rules.titleBarHeight(app),
    steps: minimized ? [] : wantedHeights(app, rules).map((height) => height + decorators),
    stretchable: !minimized && (app.preferences.stretchable === true || rules.area === 'Center'),
    maxHeight: (app.preferences.maxHeight ?? FILL) + decorators,
    height: minimized ? 0 : smallestHeight(app, rules) + decorators,
  };
}

/** Equal shares for those that stretch; what one of them can't use goes to the others. */
function stretch(stack: readonly Stacked[], room: number): void {
  const stretchable = stack.filter(({ stretchable, height, maxHeight }) => stretchable && height < maxHeight);
  if (room <= 0 || !stretchable.length) return;
  const shares = shareRest(room, stretchable.length);
  const modest = stretchable.filter(
    ({ height, maxHeight }, index) => height + (shares[index] ?? 0) > maxHeight,
  );
  if (!modest.length) {
    for (const [index, entry] of stretchable.entries()) entry.height += shares[index] ?? 0;
    return;
  }
  let rest = room;
  for (const entry of modest) {
    rest -= entry.maxHeight - entry.height;
    entry.height = entry.maxHeight;
  }
  stretch(stack, rest);
}

interface Growth {
  readonly entry: Stacked;
  readonly by: number;
}

/** The app that needs least to reach its next height; `except` lets apps take turns. */
function smallestGrowth(stack: readonly Stacked[], room: number, except?: Stacked): Growth | undefined {
  let smallest: Growth | undefined;
  for (const entry of stack) {
    if (entry === except) continue;
    const larger = entry.steps.filter((height) => height > entry.height);
    const by = Math.min(...larger) - entry.height;
    if (by < room && by < (smallest?.by ?? Number.POSITIVE_INFINITY)) smallest = { entry, by };
  }
  return smallest;
}

/** The last app reaches to the end of its area, whatever rounding left over. */
function fillToTheEnd(stack: readonly Stacked[]): void {
  for (const entry of stack.toReversed()) {
    if (entry.height > 0) {
      entry.height = FILL;
      return;
    }
    if (entry.titleBar > 0) return;
  }
}
