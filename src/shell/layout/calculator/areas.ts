import type { AreaType, Insets, LayoutType, Space } from '#ui/frame/contract/view-port';
import { FILL, firstLeftFromRight, firstXRightOf, firstYBelow, makeSpace } from '../geometry/space';
import type { LayoutParameters } from '../parameters';
import type { AppLayoutInput, AreaLayoutInput, AreaLayoutOutput, ViewPort } from '../records';
import { calcSidebarWidth } from './sidebar';

/** What an area's box depends on. */
export interface AreaContext {
  readonly parameters: LayoutParameters;
  readonly viewPort: ViewPort;
  readonly layoutType: LayoutType;
  /** Hides the top bar and lets the bottom bar float. */
  readonly fullScreen: boolean;
  readonly results: ReadonlyMap<AreaType, AreaLayoutOutput>;
}

// Elements on the page itself stay below 599, where the guided tour puts its frame.
const zIndexTopBarOverQuickbar: Readonly<Record<AreaType, number>> = {
  Center: 10,
  LeftBar: 20,
  RightBar: 20,
  QuickBar: 30,
  TabBar: 40,
  TopBar: 50,
  BottomBar: 100,
  WindowBar: 900,
  Popup: 600,
  Navigation: 700,
  PopupImportant: 800,
};
const zIndexTopBarRightOfQuickbar = { ...zIndexTopBarOverQuickbar, QuickBar: 90 };

function getZIndexByAreaType(parameters: LayoutParameters): Readonly<Record<AreaType, number>> {
  return parameters.topBarRightOfQuickbar ? zIndexTopBarRightOfQuickbar : zIndexTopBarOverQuickbar;
}

/** Each area stands behind those whose boxes it reads. */
export function areaOrder(parameters: LayoutParameters): readonly AreaType[] {
  const bars: readonly AreaType[] = parameters.topBarRightOfQuickbar
    ? ['QuickBar', 'TopBar']
    : ['TopBar', 'QuickBar'];
  return [
    'WindowBar',
    ...bars,
    'LeftBar',
    'RightBar',
    'TabBar',
    'BottomBar',
    'Center',
    'Navigation',
    'Popup',
    'PopupImportant',
  ];
}

/** The area's place in the window; nothing when it takes no part in this layout at all. */
export function calculateArea(
  area: AreaLayoutInput,
  apps: readonly AppLayoutInput[],
  context: AreaContext,
): AreaLayoutOutput | undefined {
  const calculate = calculations[area.areaType];
  if (!calculate) throw new Error(`Undefined area type '${area.areaType}' for area with appId '${area.id}'`);
  const result = calculate(new Neighbours(context), apps);
  return result && { id: area.id, areaType: area.areaType, ...result };
}

type AreaResult = Pick<AreaLayoutOutput, 'space' | 'floating' | 'tabIds'>;

/** Where the areas that were calculated before leave off. */
class Neighbours {
  readonly insets: Partial<Insets>;
  readonly smallOrPrint: boolean;

  constructor(readonly context: AreaContext) {
    this.insets = context.viewPort.safeAreaInsets ?? {};
    this.smallOrPrint = context.layoutType === 'Small' || context.layoutType === 'Print';
  }

  space(type: AreaType): Space | undefined {
    return this.context.results.get(type)?.space;
  }

  below(type: AreaType): number | undefined {
    const space = this.space(type);
    return space && firstYBelow(space, this.context.viewPort.windowHeight);
  }

  rightOf(type: AreaType): number | undefined {
    const space = this.space(type);
    return space && firstXRightOf(space, this.context.viewPort.windowWidth);
  }

  belowTopBar(): number {
    return this.below('TopBar') ?? this.below('WindowBar') ?? 0;
  }

  /** The room between the bars at the sides. */
  center(): { readonly left: number; readonly right: number } {
    const rightBar = this.space('RightBar');
    return {
      left: this.rightOf('LeftBar') ?? this.rightOf('QuickBar') ?? 0,
      right: rightBar ? firstLeftFromRight(rightBar, this.context.viewPort.windowWidth) : 0,
    };
  }

  box(type: AreaType, fields: Space): Space {
    return makeSpace({
      position: 'fixed',
      zIndex: getZIndexByAreaType(this.context.parameters)[type],
      ...fields,
    });
  }
}

/** Keeps the content of a box away from the window's rounded corners and notches. */
function applySafeAreaInsetsLR(viewPort: ViewPort, space: Space): Space {
  const { left = 0, right = 0 } = viewPort.safeAreaInsets ?? {};
  return left > 0 || right > 0 ? makeSpace({ ...space, paddingLeft: left, paddingRight: right }) : space;
}

const calculations: Readonly<
  Record<AreaType, (at: Neighbours, apps: readonly AppLayoutInput[]) => AreaResult | undefined>
> = {
  WindowBar(at) {
    const { parameters, viewPort } = at.context;
    const space = at.box('WindowBar', {
      left: 0,
      top: 0,
      width: viewPort.windowWidth,
      height: parameters.windowBarHeight,
    });
    return { space: applySafeAreaInsetsLR(viewPort, space) };
  },

  TopBar(at) {
    const { fullScreen, layoutType, parameters, viewPort } = at.context;
    if (fullScreen) return {};
    const raise = layoutType === 'Small' && (at.insets.top ?? 0) > 0 ? parameters.reduceSafeAreaTop : 0;
    const quickBarEnd = at.rightOf('QuickBar') ?? 0;
    const space = at.box('TopBar', {
      left: parameters.topBarRightOfQuickbar ? quickBarEnd : 0,
      top: (at.below('WindowBar') ?? 0) - raise,
      width: viewPort.windowWidth - quickBarEnd,
      height: parameters.topBarHeight,
    });
    return { space: applySafeAreaInsetsLR(viewPort, space) };
  },

  TabBar(at) {
    if (at.smallOrPrint) return undefined;
    const { parameters, viewPort } = at.context;
    const { left, right } = at.center();
    const space = at.box('TabBar', {
      left,
      top: at.belowTopBar(),
      width: viewPort.windowWidth - left - right,
      height: parameters.tabBarHeight,
    });
    return { space, tabIds: [] };
  },

  QuickBar(at) {
    const { parameters } = at.context;
    const width = parameters.quickBarWidth;
    if (at.smallOrPrint || width <= 0) return {};
    const inset = Math.max(0, at.insets.left ?? 0);
    const space = at.box('QuickBar', {
      left: 0,
      top: parameters.topBarRightOfQuickbar ? (at.below('WindowBar') ?? 0) : at.belowTopBar(),
      width: width + inset,
      height: FILL,
      paddingLeft: inset || undefined,
    });
    return { space };
  },

  LeftBar(at, apps) {
    if (at.smallOrPrint || !apps.length) return {};
    const { layoutType, parameters, viewPort } = at.context;
    const width = calcSidebarWidth(parameters, layoutType, viewPort, apps);
    const left = at.rightOf('QuickBar') ?? 0;
    const inset = width > 0 && left === 0 ? Math.max(0, at.insets.left ?? 0) : 0;
    const space = at.box('LeftBar', {
      left,
      top: at.belowTopBar(),
      width,
      height: FILL,
      paddingLeft: inset || undefined,
    });
    return { space };
  },

  RightBar(at, apps) {
    if (!apps.length) return {};
    const { layoutType, parameters, viewPort } = at.context;
    const width = calcSidebarWidth(parameters, layoutType, viewPort, apps);
    const inset = width > 0 ? Math.max(0, at.insets.right ?? 0) : 0;
    const space = at.box('RightBar', {
      right: 0,
      top: at.belowTopBar(),
      width: width + inset,
      height: FILL,
      paddingRight: inset || undefined,
    });
    return { space };
  },

  BottomBar(at) {
    const { fullScreen, layoutType, parameters, viewPort } = at.context;
    if (viewPort.keyboardVisible || layoutType !== 'Small') return undefined;
    const inset = at.insets.bottom ?? 0;
    const taken = inset > parameters.reduceSafeAreaBottom ? parameters.reduceSafeAreaBottom : 0;
    const height = parameters.bottomBarHeight + Math.max(0, inset - taken);
    const landscape = viewPort.portrait === false;
    if (landscape && fullScreen) return { floating: true };
    const space = at.box('BottomBar', {
      left: 0,
      bottom: 0,
      width: viewPort.windowWidth,
      height,
      minHeight: height,
    });
    return { space: applySafeAreaInsetsLR(viewPort, space), floating: fullScreen };
  },

  Center(at) {
    const bottomBar = at.context.results.get('BottomBar');
    const bottomHeight = bottomBar?.floating
      ? 0
      : Math.max(0, bottomBar?.space?.height ?? 0, bottomBar?.space?.minHeight ?? 0);
    const space = at.box('Center', {
      ...at.center(),
      top: centerTop(at),
      bottom: bottomHeight,
    });
    return { space };
  },

  Navigation(at, apps) {
    if (!apps.length) return {};
    const { layoutType, parameters, viewPort } = at.context;
    const wide = layoutType === 'Medium' || layoutType === 'Large';
    const below = parameters.navigationAreaBelowTopbar && wide ? at.below('TopBar') : undefined;
    const space = at.box('Navigation', {
      left: 0,
      top: below ?? at.below('WindowBar') ?? 0,
      bottom: 0,
      width: wide ? Math.min(500, viewPort.windowWidth) : viewPort.windowWidth,
    });
    return { space: applySafeAreaInsetsLR(viewPort, space) };
  },

  Popup: (at) => popupArea(at, 'Popup'),
  PopupImportant: (at) => popupArea(at, 'PopupImportant'),
};

function centerTop(at: Neighbours): number {
  const { freeAtTop } = at.context.parameters;
  const belowTabs = at.below('TabBar');
  if (belowTabs !== undefined) return belowTabs + freeAtTop;
  const topBar = at.context.results.get('TopBar');
  const belowTopBar = topBar?.floating ? undefined : at.below('TopBar');
  if (belowTopBar === undefined) return at.below('WindowBar') ?? 0;
  const raisedBy = Math.max(0, -(topBar?.space?.top ?? 0));
  return belowTopBar >= 0 ? belowTopBar + raisedBy + freeAtTop : belowTopBar;
}

function popupArea(at: Neighbours, type: 'Popup' | 'PopupImportant'): AreaResult {
  const { parameters, viewPort } = at.context;
  const space = makeSpace({
    left: 0,
    top: at.below('WindowBar') ?? at.insets.top ?? 0,
    right: 0,
    bottom: at.insets.bottom ?? 0,
    zIndex: getZIndexByAreaType(parameters)[type],
  });
  return { space: applySafeAreaInsetsLR(viewPort, space) };
}
