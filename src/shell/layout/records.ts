import type { HeightByLayout } from '#ui/frame/contract/app-title';
import type { LayoutingPreferences } from '#ui/frame/contract/app-type';
import type { AreaType, Box, Insets, LayoutType, Size, Space } from '#ui/frame/contract/view-port';
import type { LayoutParameters } from './parameters';

/** What the window measures at the start of a layout pass; lengths are free of the page's zoom. */
export interface ViewPort {
  readonly windowWidth: number;
  readonly windowHeight: number;
  readonly visualViewportSize: Size;
  readonly safeAreaInsets?: Insets;

  readonly scrollbarWidth: number;
  readonly scrollbarWidthThin: number;
  readonly zoomPercentage: number;

  /** Unknown on a desktop device. */
  readonly portrait?: boolean;
  readonly print: boolean;
  /** The window has bars of its own at the top, under which no title bar may vanish. */
  readonly desktopHost: boolean;

  readonly keyboardVisible: boolean;
  readonly keyboardPartOfInsets: boolean;
  readonly keyboardHeight: number;
}

export interface AreaLayoutInput {
  readonly id: string;
  readonly areaType: AreaType;
  /** Apps that have a title get a bar for it. */
  readonly titleBars: boolean;
}

/** One app as the calculator sees it. */
export interface AppLayoutInput {
  readonly id: string;
  readonly areaType: AreaType;
  readonly preferences: LayoutingPreferences;

  readonly associateOf?: string;
  /** Stays laid out in small layouts although it has an owner. */
  readonly standaloneAssociate: boolean;
  readonly userMinimized: boolean;
  readonly layoutingImportance: number;
  readonly lastFocusTimeMs: number;

  /** The app has a title to show. */
  readonly titleBar: boolean;

  readonly decoratorHeightTop: HeightByLayout;
  readonly decoratorHeightBottom: HeightByLayout;
  readonly decoratorVisibleTop: boolean;
  readonly decoratorVisibleBottom: boolean;

  /** What a popup opens beside. */
  readonly popupAlignBox?: Box;
  readonly calculatedWidth?: number;
  readonly calculatedHeight?: number;
  /** Where the user dragged a popup to. */
  readonly draggedTo?: { readonly left: number; readonly top: number };
}

/** An app without wishes about layout types is shown in all of them. */
export function visibleOn(app: AppLayoutInput, layoutType: LayoutType): boolean {
  return app.preferences.layoutOn?.includes(layoutType) ?? true;
}

/** Everything a layout pass needs to know. */
export class LayoutInput {
  readonly #apps: ReadonlyMap<string, AppLayoutInput>;
  readonly #associates: ReadonlyMap<string, readonly AppLayoutInput[]>;

  constructor(
    readonly areaInput: readonly AreaLayoutInput[],
    readonly appInput: readonly AppLayoutInput[],
    readonly viewPort: ViewPort,
    readonly parameters: LayoutParameters,
  ) {
    this.#apps = new Map(appInput.map((app) => [app.id, app]));
    this.#associates = Map.groupBy(
      appInput.filter((app) => app.associateOf !== undefined),
      (app) => app.associateOf ?? '',
    );
  }

  getApp(id: string | undefined): AppLayoutInput | undefined {
    return id === undefined ? undefined : this.#apps.get(id);
  }

  /** 0 where apps have no title bars. */
  titleBarHeightIn(area: AreaType): number {
    const shown = this.areaInput.some(({ areaType, titleBars }) => areaType === area && titleBars);
    return shown ? this.parameters.titleBarHeight : 0;
  }

  getAssociatesOfId(id: string): readonly AppLayoutInput[] {
    return this.#associates.get(id) ?? [];
  }

  /** Also those that were opened by an associate; an app that owns itself in a circle appears once. */
  getAllAssociatesOf(app: AppLayoutInput): readonly AppLayoutInput[] {
    const found = new Set<AppLayoutInput>();
    const collect = (id: string) => {
      for (const associate of this.getAssociatesOfId(id)) {
        if (associate === app || found.has(associate)) continue;
        found.add(associate);
        collect(associate.id);
      }
    };
    collect(app.id);
    return [...found];
  }
}

export interface AreaLayoutOutput {
  readonly id: string;
  readonly areaType: AreaType;
  /** Absent while the area is not shown. */
  readonly space?: Space;
  /** Lies over the center, which makes no room for it. */
  readonly floating?: boolean;
  readonly tabIds?: readonly string[];
}

export interface AppLayoutOutput {
  readonly id: string;
  /** Absent while the app is minimized. */
  readonly space?: Space;
  /** Where the app was laid out, which depends on the layout type. */
  readonly area: AreaType;
  readonly tabIndex: number;
  readonly decoratorHeightTop?: number;
  readonly decoratorHeightBottom?: number;
  readonly fullScreen: boolean;
  readonly fullScreenPopup?: boolean;
  /** It is minimized, and would stay so if the user chose it. */
  readonly noRoom?: boolean;
}

export interface TitleBarLayoutOutput {
  /** The app whose title the bar shows. */
  readonly selectedAppId: string;
  /** All apps between which the bar switches. */
  readonly appIds: readonly string[];
  readonly area: AreaType;
  readonly space: Space;
}

export interface DecoratorLayoutOutput {
  readonly appId: string;
  /** The decorator above the app, not the one below. */
  readonly top: boolean;
  readonly space: Space;
  /** Shown although the app did not ask. */
  readonly forced: boolean;
  readonly areaType: AreaType;
}

export interface LayoutResult {
  readonly areaOutput: readonly AreaLayoutOutput[];
  readonly appOutput: readonly AppLayoutOutput[];
  readonly titleBarOutput: readonly TitleBarLayoutOutput[];
  readonly decoratorOutput: readonly DecoratorLayoutOutput[];
  readonly layoutType: LayoutType;
  readonly fullScreenAppId?: string;
  /** The window without what rounded corners, notches and the like cover. */
  readonly safeAreaSpace: Space;
  /** The part of it in which content can be touched. */
  readonly interactionSafeSpace: Space;
}

/** What a layout pass has decided. */
export class LayoutOutput {
  readonly #areas: ReadonlyMap<string, AreaLayoutOutput>;
  readonly #areasByType: ReadonlyMap<AreaType, AreaLayoutOutput>;
  readonly #apps: ReadonlyMap<string, AppLayoutOutput>;

  constructor(readonly result: LayoutResult) {
    this.#areas = new Map(result.areaOutput.map((area) => [area.id, area]));
    this.#areasByType = new Map(result.areaOutput.map((area) => [area.areaType, area]));
    this.#apps = new Map(result.appOutput.map((app) => [app.id, app]));
  }

  getAreaResult(id: string): AreaLayoutOutput | undefined {
    return this.#areas.get(id);
  }

  getAreaResultByType(type: AreaType): AreaLayoutOutput | undefined {
    return this.#areasByType.get(type);
  }

  getAppResult(id: string): AppLayoutOutput | undefined {
    return this.#apps.get(id);
  }
}
