import type { Space } from '#ui/frame/contract/view-port';
import {
  determineAvailableInnerWidth,
  getRelativeInsetsFromAbsolute,
  inset,
  intoCalculatedSpace,
} from '../geometry/space';
import type { AppLayoutInput } from '../records';
import type { AreaWithApps } from './area-apps';
import { determineSuitableSizesWithMaxWidth } from './sizes';

/** Two apps side by side are of use when each has this much. */
const minColumnWidth = 380;

interface Column {
  readonly app: AppLayoutInput;
  readonly space: Space;
}

/** One app at a time, but a list together with the details that it opened where there is room for both. */
export function centerColumns(at: AreaWithApps, leadingApp: AppLayoutInput | undefined): readonly Column[] {
  const app = leadingApp ?? at.apps[0];
  if (!app) return [];
  const pair = at.layoutType === 'Large' ? pairOf(app, at) : undefined;
  const { windowHeight, windowWidth } = at.input.viewPort;
  const available = determineAvailableInnerWidth(at.space, windowWidth);
  if (!pair || available < 2 * minColumnWidth) return [{ app, space: besideInsets(app, at) }];

  const [owner, associate] = pair;
  const half = Math.floor(available / 2);
  const wanted = determineSuitableSizesWithMaxWidth(associate.preferences.sizes, half, at.layoutType)[0]
    ?.width;
  const width = Math.min(half, Math.max(minColumnWidth, wanted ?? Math.round(available * 0.4)));
  const box = intoCalculatedSpace(at.space, windowWidth, windowHeight);
  return [
    { app: owner, space: { ...box, width: (box.width ?? 0) - width, right: box.right + width } },
    { app: associate, space: { ...box, width, left: box.left + (box.width ?? 0) - width } },
  ];
}

/** Clear of rounded corners and notches at the sides, unless the app takes care of them. */
function besideInsets({ preferences }: AppLayoutInput, { input, space }: AreaWithApps): Space {
  const { safeAreaInsets, windowHeight, windowWidth } = input.viewPort;
  if (preferences.useSafeAreaRightLeft || !safeAreaInsets) return space;
  const { left, right } = safeAreaInsets;
  return inset(space, getRelativeInsetsFromAbsolute(space, { left, right }, windowWidth, windowHeight));
}

/** The app with its owner, or else with what was last used of all that it opened. */
function pairOf(
  app: AppLayoutInput,
  { apps, input }: AreaWithApps,
): readonly [AppLayoutInput, AppLayoutInput] | undefined {
  const owner = input.getApp(app.associateOf);
  if (owner && apps.includes(owner)) return [owner, app];
  const opened = input.getAssociatesOfId(app.id).filter((associate) => apps.includes(associate));
  const last = opened.toSorted((a, b) => b.lastFocusTimeMs - a.lastFocusTimeMs)[0];
  return last && [app, last];
}
