import { computed, type Signal, signal } from '@angular/core';
import { EqualityHelper } from '#foundation/contract/equality';
import type { AppLayoutInfo, AreaType, Size, ViewPortInfo } from '#ui/frame/contract/view-port';
import { calculateLayout } from '../calculator/calculator';
import { createAppLayoutInfo, layoutInfosEqual, type WindowBounds } from '../geometry/layout-info';
import { defaultLayoutParameters } from '../parameters';
import {
  type AppLayoutOutput,
  type AreaLayoutOutput,
  LayoutInput,
  type LayoutOutput,
  type ViewPort,
} from '../records';
import type { LayoutStore } from './store';

/** What the last layout pass decided, as signals for whoever shows it. */
export class LayoutResults {
  private readonly pass: ReturnType<typeof signal<{ input: LayoutInput; output: LayoutOutput }>>;
  readonly viewPortInfo: Signal<ViewPortInfo>;
  /** The ids of the apps in the center, the last focused one first. */
  readonly centerAppIds: Signal<readonly string[]>;
  readonly centerAppId: Signal<string | undefined>;

  constructor(
    private readonly store: LayoutStore,
    viewPort: ViewPort,
  ) {
    const input = new LayoutInput([], [], viewPort, defaultLayoutParameters);
    this.pass = signal({ input, output: calculateLayout(input) });
    const equal = EqualityHelper.equals;
    this.viewPortInfo = computed(() => this.toViewPortInfo(), { equal });
    this.centerAppIds = computed(() => this.findCenterApps().map(({ id }) => id), { equal });
    this.centerAppId = computed(() => this.findCenterApp()?.id);
  }

  publish(input: LayoutInput, output: LayoutOutput): void {
    this.pass.set({ input, output });
  }

  get output(): LayoutOutput {
    return this.pass().output;
  }

  areaVisible(area: AreaType): boolean {
    return !!this.output.getAreaResultByType(area)?.space;
  }

  infoOfApp(appId: string): Signal<AppLayoutInfo> {
    return computed(() => this.toLayoutInfo(this.output.getAppResult(appId)), { equal: layoutInfosEqual });
  }

  infoOfArea(areaId: string): Signal<AppLayoutInfo> {
    return computed(() => this.toLayoutInfo(this.output.getAreaResult(areaId)), { equal: layoutInfosEqual });
  }

  /** A popup that takes its natural height has what its area leaves it. */
  visibleSizeOf({ area, calculatedSpace, stickyBottomHeight, stickyTopHeight }: AppLayoutInfo): Size {
    if (!calculatedSpace) return { width: 0, height: 0 };
    const { width = 0, height } = calculatedSpace;
    if (height !== undefined) return { width, height };
    const around = area && this.toLayoutInfo(this.output.getAreaResultByType(area)).calculatedSpace;
    const titleBar = this.viewPortInfo().smallOrPrint ? 0 : this.pass().input.parameters.titleBarHeight;
    return {
      width,
      height: Math.max(0, (around?.height ?? 0) - stickyTopHeight - stickyBottomHeight - titleBar),
    };
  }

  private toLayoutInfo(result: AppLayoutOutput | AreaLayoutOutput | undefined): AppLayoutInfo {
    const { output, input } = this.pass();
    const { scrollbarWidth, scrollbarWidthThin, ...viewPort } = input.viewPort;
    const bounds: WindowBounds = { ...viewPort, interactionSafeSpace: output.result.interactionSafeSpace };
    if (!result) return createAppLayoutInfo(undefined, bounds);
    const app = 'area' in result ? result : undefined;
    const area = app?.area ?? (result as AreaLayoutOutput).areaType;
    const thin = input.parameters.thinScrollbarAreaTypes.has(area);
    return createAppLayoutInfo(result.space, bounds, area, {
      fullScreen: app?.fullScreen ?? false,
      noRoom: app?.noRoom,
      stickyTopHeight: app?.decoratorHeightTop ?? 0,
      stickyBottomHeight: app?.decoratorHeightBottom ?? 0,
      scrollbarDefaultThin: thin,
      scrollbarDefaultWidth: thin ? scrollbarWidthThin : scrollbarWidth,
    });
  }

  private toViewPortInfo(): ViewPortInfo {
    const { input, output } = this.pass();
    const { viewPort } = input;
    const { areaOutput, fullScreenAppId, interactionSafeSpace, layoutType, safeAreaSpace } = output.result;
    const fullScreenApp = input.getApp(fullScreenAppId)?.preferences;
    return {
      enabled: input.areaInput.length > 0,
      layoutType,
      small: layoutType === 'Small',
      medium: layoutType === 'Medium',
      large: layoutType === 'Large',
      print: layoutType === 'Print',
      smallOrPrint: layoutType === 'Small' || layoutType === 'Print',
      windowWidth: viewPort.windowWidth,
      windowHeight: viewPort.windowHeight,
      visualViewportSize: viewPort.visualViewportSize,
      zoomPercentage: viewPort.zoomPercentage,
      fullScreen: fullScreenAppId !== undefined,
      orientation: viewPort.portrait ? 'Portrait' : 'Landscape',
      allowedScreenOrientations: fullScreenApp?.allowedOrientations,
      safeAreaInsets: viewPort.safeAreaInsets,
      safeAreaSpace,
      interactionSafeSpace,
      haveFloatingAreas: areaOutput.some(({ floating }) => floating),
      keyboardVisible: viewPort.keyboardVisible,
      keyboardHeight: viewPort.keyboardHeight,
      scrollbarWidth: viewPort.scrollbarWidth,
      scrollbarWidthThin: viewPort.scrollbarWidthThin,
      backgroundColor: fullScreenApp?.backgroundColor,
    };
  }

  /** In a small window, a popup that fills it stands in the center as well. */
  private centerResults(): readonly AppLayoutOutput[] {
    const { appOutput } = this.output.result;
    const { smallOrPrint } = this.viewPortInfo();
    return appOutput.filter(
      ({ area, fullScreenPopup }) =>
        area === 'Center' || (area === 'Popup' && fullScreenPopup && smallOrPrint),
    );
  }

  private findCenterApps(): readonly AppLayoutOutput[] {
    return this.centerResults().toSorted((a, b) => this.focusTime(b) - this.focusTime(a));
  }

  /** An app that was opened from another stands behind it, unless it was used later. */
  private findCenterApp(): AppLayoutOutput | undefined {
    return this.centerResults()
      .filter(({ space }) => space)
      .reduce<AppLayoutOutput | undefined>((current, app) => {
        const associate = this.store.getApp(app.id)?.associateOf !== undefined;
        return !current || !associate || this.focusTime(app) > this.focusTime(current) ? app : current;
      }, undefined);
  }

  private focusTime({ id }: AppLayoutOutput): number {
    return this.store.getApp(id)?.lastFocusTimeMs ?? 0;
  }
}
