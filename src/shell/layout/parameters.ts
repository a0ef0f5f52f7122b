import type { AreaType } from '#ui/frame/contract/view-port';

/** The constants of a window's layout, in pixels unless the name says otherwise. */
export interface LayoutParameters {
  readonly windowBarHeight: number;
  readonly topBarHeight: number;
  /** Above the apps in the middle, for what would lie over them. */
  readonly freeAtTop: number;
  readonly tabBarHeight: number;
  readonly titleBarHeight: number;
  /** Widths of the first apps in the top bar, where they don't follow from the apps. */
  readonly topBarColumns: readonly number[];
  readonly quickBarWidth: number;
  readonly bottomBarHeight: number;

  readonly forceSmallUi: boolean;
  readonly navigationAreaBelowTopbar: boolean;
  /** The top bar starts right of the quick bar instead of spanning over it. */
  readonly topBarRightOfQuickbar: boolean;
  readonly splitScreenTitlebar: boolean;
  readonly thinScrollbarAreaTypes: ReadonlySet<AreaType>;

  readonly sidebarWidthPercent: number;
  readonly sidebarWidthFactor: number;
  readonly sidebarMinWidth: number;
  readonly sidebarMarginMin: number;
  readonly sidebarMarginMax: number;
  readonly sidebarMarginSteps: number;
  readonly sidebarWidthMinimumMargin: number;

  /** Between a popup and what it opens beside. */
  readonly popupAlignMarginLeft: number;
  readonly popupAlignMarginTop: number;
  readonly popupAlignMarginRight: number;
  readonly popupAlignMarginBottom: number;
  readonly popupLeftBorderWidth: number;
  readonly popupTopBorderWidth: number;
  readonly popupRightBorderWidth: number;
  readonly popupBottomBorderWidth: number;
  /** What popups keep free at the window's edges, unless they fill it. */
  readonly popupEdgeDistance: number;
  /** How much of a dragged popup stays inside. */
  readonly popupWindowLeftMargin: number;
  readonly popupWindowRightMargin: number;
  readonly popupWindowBottomMargin: number;
  readonly popupSmallFullscreenMargins: number;

  readonly reduceSafeAreaTop: number;
  readonly reduceSafeAreaBottom: number;
}

export const defaultLayoutParameters: LayoutParameters = {
  windowBarHeight: 32,
  topBarHeight: 56,
  freeAtTop: 0,
  tabBarHeight: 44,
  titleBarHeight: 48,
  topBarColumns: [],
  quickBarWidth: 0,
  bottomBarHeight: 64,

  forceSmallUi: false,
  navigationAreaBelowTopbar: true,
  topBarRightOfQuickbar: false,
  splitScreenTitlebar: true,
  thinScrollbarAreaTypes: new Set<AreaType>(['LeftBar', 'RightBar', 'Navigation', 'Popup']),

  sidebarWidthPercent: 24,
  sidebarWidthFactor: 1,
  sidebarMinWidth: 280,
  sidebarMarginMin: 0,
  sidebarMarginMax: 0,
  sidebarMarginSteps: 1,
  sidebarWidthMinimumMargin: 280,

  popupAlignMarginLeft: 4,
  popupAlignMarginTop: 4,
  popupAlignMarginRight: 4,
  popupAlignMarginBottom: 4,
  popupLeftBorderWidth: 0,
  popupTopBorderWidth: 0,
  popupRightBorderWidth: 0,
  popupBottomBorderWidth: 0,
  popupEdgeDistance: 8,
  popupWindowLeftMargin: 48,
  popupWindowRightMargin: 48,
  popupWindowBottomMargin: 48,
  popupSmallFullscreenMargins: 40,

  reduceSafeAreaTop: 0,
  reduceSafeAreaBottom: 0,
};

/** Safe areas don't grow with the zoom, so neither may what is taken from them. */
export function getZoomedLayoutParameters(
  parameters: LayoutParameters,
  zoomPercentage: number,
): LayoutParameters {
  if (zoomPercentage === 100) return parameters;
  return {
    ...parameters,
    reduceSafeAreaTop: unzoomed(parameters.reduceSafeAreaTop, zoomPercentage),
    reduceSafeAreaBottom: unzoomed(parameters.reduceSafeAreaBottom, zoomPercentage),
  };
}

export const unzoomed = (length: number, zoomPercentage: number) =>
  Math.floor((length * 100) / zoomPercentage);
