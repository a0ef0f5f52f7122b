import { getLogger } from '#foundation/contract/logging';
import type { AreaType, LayoutType, Space } from '#ui/frame/contract/view-port';
import { innerInset, makeSpace } from '../geometry/space';
import { type LayoutParameters } from '../parameters';
import { placePopups } from '../popups/popups';
import {
  type AppLayoutInput,
  type AreaLayoutOutput,
  type LayoutInput,
  LayoutOutput,
  type ViewPort,
} from '../records';
import {
  type AreaWithApps,
  calculateAppsNavigation,
  calculateAppsPopupImportant,
  calculateAppsTopbar,
} from './area-apps';
import { areaOrder, calculateArea } from './areas';
import { centerColumns } from './center';
import { determineRelevantAppInputByAreaType } from './participants';
import { calculateSidebarMargins } from './sidebar';
import { calculateStack, type PlacedApps } from './stacks';

const log = getLogger('LayoutCalculator');

/** Below these widths a window has no room for two side bars, and then for none. */
const mediumWidth = 700;
const largeWidth = 1100;

function determineLayoutType(viewPort: ViewPort, parameters: LayoutParameters): LayoutType {
  if (viewPort.print) return 'Print';
  if (parameters.forceSmallUi || viewPort.windowWidth < mediumWidth) return 'Small';
  return viewPort.windowWidth < largeWidth ? 'Medium' : 'Large';
}

/** Decides where everything in the window stands, popups excepted. */
export function calculateLayout(input: LayoutInput): LayoutOutput {
  const { parameters, viewPort } = input;
  const layoutType = determineLayoutType(viewPort, parameters);
  const leadingApp = lastFocused(input.appInput.filter((app) => standsInCenter(app, layoutType)));
  const fullScreenAppId = leadingApp?.preferences.fullScreenOn?.includes(layoutType)
    ? leadingApp.id
    : undefined;
  const apps = determineRelevantAppInputByAreaType(input, {
    layoutType,
    leadingApp,
    order: (a, b) => b.layoutingImportance - a.layoutingImportance,
  });

  const areas = calculateAreas(input, layoutType, apps, {
    fullScreen: fullScreenAppId !== undefined,
    hideSidebars: leadingApp?.preferences.hideSidebars === true || fullScreenAppId !== undefined,
  });

  const placed = [...areas].flatMap(([area, { space }]) => {
    const inArea = apps.get(area) ?? [];
    if (!space || !inArea.length || area === 'Popup') return [];
    return [placeApps({ input, layoutType, area, space, apps: inArea, fullScreenAppId }, leadingApp)];
  });
  const whole = makeSpace({ left: 0, top: 0, width: viewPort.windowWidth, height: viewPort.windowHeight });
  const safeAreaSpace = innerInset(whole, viewPort.safeAreaInsets);
  return new LayoutOutput({
    areaOutput: [...areas.values()],
    appOutput: placed.flatMap(({ appOutput }) => appOutput),
    titleBarOutput: placed.flatMap(({ titleBarOutput }) => titleBarOutput),
    decoratorOutput: placed.flatMap(({ decoratorOutput }) => decoratorOutput),
    layoutType,
    fullScreenAppId,
    safeAreaSpace,
    interactionSafeSpace: aboveKeyboard(safeAreaSpace, viewPort),
  });
}

/** Adds the popups to a finished layout; only this is done again when their anchors move. */
export function calculatePopups(input: LayoutInput, output: LayoutOutput): LayoutOutput {
  const { result } = output;
  const apps = determineRelevantAppInputByAreaType(input, {
    layoutType: result.layoutType,
    leadingApp: undefined,
    order: (a, b) => a.lastFocusTimeMs - b.lastFocusTimeMs,
  });
  const placed = placePopups(input, output, apps.get('Popup') ?? []);
  return new LayoutOutput({
    ...result,
    appOutput: [...result.appOutput, ...placed.appOutput],
    titleBarOutput: [...result.titleBarOutput, ...placed.titleBarOutput],
    decoratorOutput: [],
  });
}

interface AreaFlags {
  readonly fullScreen: boolean;
  readonly hideSidebars: boolean;
}

function calculateAreas(
  input: LayoutInput,
  layoutType: LayoutType,
  apps: ReadonlyMap<AreaType, readonly AppLayoutInput[]>,
  { hideSidebars, ...flags }: AreaFlags,
): ReadonlyMap<AreaType, AreaLayoutOutput> {
  const { parameters, viewPort } = input;
  const results = new Map<AreaType, AreaLayoutOutput>();
  for (const type of areaOrder(parameters)) {
    const area = input.areaInput.find(({ areaType }) => areaType === type);
    if (!area) continue;
    const besideCenter = type === 'LeftBar' || type === 'RightBar' || type === 'TabBar';
    const inArea = hideSidebars && besideCenter ? [] : (apps.get(type) ?? []);
    if (type === 'TabBar' && flags.fullScreen) continue;
    const result = calculateArea(area, inArea, { parameters, viewPort, layoutType, results, ...flags });
    if (!result) continue;
    const tabIds = type === 'TabBar' ? (apps.get('Center') ?? []).map(({ id }) => id) : result.tabIds;
    results.set(type, { ...result, tabIds });
  }
  return results;
}

function placeApps(at: AreaWithApps, leadingApp: AppLayoutInput | undefined): PlacedApps {
  const only = (appOutput: PlacedApps['appOutput']) => ({
    appOutput,
    titleBarOutput: [],
    decoratorOutput: [],
  });
  const titleBarHeight = at.input.titleBarHeightIn(at.area);
  switch (at.area) {
    case 'TopBar':
      return only(calculateAppsTopbar(at, at.input.parameters.topBarColumns));
    case 'PopupImportant':
      return only(calculateAppsPopupImportant(at));
    case 'Navigation':
      if (at.apps.length > 1) {
        log.w(`More than one navigation app registered: ${at.apps.map(({ id }) => id).join(', ')}`)();
      }
      return only(calculateAppsNavigation(at));
    case 'Center': {
      const columns = centerColumns(at, leadingApp);
      const titleBar = at.input.parameters.splitScreenTitlebar && columns.length > 1 ? titleBarHeight : 0;
      const placed = columns.map(({ app, space }) =>
        calculateStack({ ...at, space, apps: [app] }, 0, () =>
          app.titleBar && !app.preferences.bringsTitle ? titleBar : 0,
        ),
      );
      return {
        appOutput: placed.flatMap(({ appOutput }, tabIndex) =>
          appOutput.map((app) => ({ ...app, tabIndex })),
        ),
        titleBarOutput: placed.flatMap(({ titleBarOutput }) => titleBarOutput),
        decoratorOutput: placed.flatMap(({ decoratorOutput }) => decoratorOutput),
      };
    }
    default: {
      const width = at.space.width ?? at.input.viewPort.windowWidth;
      const margin = calculateSidebarMargins(at.input.parameters, width);
      return calculateStack(at, margin, (app) => (app.titleBar ? titleBarHeight : 0));
    }
  }
}

function standsInCenter({ areaType, preferences }: AppLayoutInput, layoutType: LayoutType): boolean {
  if (preferences.layoutOn && !preferences.layoutOn.includes(layoutType)) return false;
  const sideBar = areaType === 'LeftBar' || areaType === 'RightBar';
  return areaType === 'Center' || (sideBar && (layoutType === 'Small' || layoutType === 'Print'));
}

function lastFocused(apps: readonly AppLayoutInput[]): AppLayoutInput | undefined {
  return apps.reduce<AppLayoutInput | undefined>(
    (last, app) => (!last || app.lastFocusTimeMs > last.lastFocusTimeMs ? app : last),
    undefined,
  );
}

/** An on-screen keyboard that is part of the insets has been taken off already. */
function aboveKeyboard(
  space: Space,
  { keyboardHeight, keyboardPartOfInsets, keyboardVisible }: ViewPort,
): Space {
  return keyboardVisible && !keyboardPartOfInsets ? innerInset(space, { bottom: keyboardHeight }) : space;
}
