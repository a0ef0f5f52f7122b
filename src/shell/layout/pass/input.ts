import type { StickyDecorator } from '#ui/frame/contract/layout';
import type { AreaType } from '#ui/frame/contract/view-port';
import type { AppRefImpl } from '../apps/app-ref';
import { getZoomedLayoutParameters } from '../parameters';
import { type AppLayoutInput, LayoutInput } from '../records';
import type { AppEntry } from '../state/entries';
import type { LayoutState } from '../state/layout-state';

/** Reads all wishes as signals, so that whatever the layout depends on makes a new one by itself. */
export function layoutInput(state: LayoutState): LayoutInput {
  const viewPort = state.viewPort();
  const apps = state.store.apps().flatMap((entry) => {
    const ref = state.getAppRef(entry.id);
    return ref ? [appInput(ref, entry)] : [];
  });
  const areas = state.areas().map(({ definition }) => ({
    id: definition.id,
    areaType: definition.areaType,
    titleBars: !!definition.titleBar,
  }));
  const parameters = getZoomedLayoutParameters(state.parameters(), viewPort.zoomPercentage);
  const heightIn = (area: AreaType, height: number) => (state.getArea(area) ? height : 0);
  return new LayoutInput(areas, apps, viewPort, {
    ...parameters,
    windowBarHeight: heightIn('WindowBar', parameters.windowBarHeight),
    topBarHeight: heightIn('TopBar', parameters.topBarHeight),
    tabBarHeight: heightIn('TabBar', parameters.tabBarHeight),
  });
}

function appInput(ref: AppRefImpl, entry: AppEntry): AppLayoutInput {
  let preferences = ref.layoutingPreferences();
  if (ref.hideSidebars()) preferences = { ...preferences, hideSidebars: true };
  if (ref.fullScreen()) preferences = { ...preferences, fullScreenOn: ['Small', 'Medium', 'Large'] };
  const [top, bottom] = [ref.stickyTop(), ref.stickyBottom()];
  return {
    id: entry.id,
    areaType: entry.area,
    preferences,
    associateOf: entry.associateOf,
    standaloneAssociate: entry.standaloneAssociate,
    userMinimized: entry.userMinimized,
    layoutingImportance: ref.layoutingImportance(),
    lastFocusTimeMs: entry.lastFocusTimeMs,
    titleBar: !!ref.titleInfo(),
    decoratorHeightTop: top?.stickyHeightByLayoutType() ?? {},
    decoratorHeightBottom: bottom?.stickyHeightByLayoutType() ?? {},
    decoratorVisibleTop: isVisible(top),
    decoratorVisibleBottom: isVisible(bottom),
    draggedTo: entry.popupBox,
  };
}

const isVisible = (decorator: StickyDecorator | undefined) =>
  !!decorator && (decorator.wantsToBeVisible?.() ?? true);
