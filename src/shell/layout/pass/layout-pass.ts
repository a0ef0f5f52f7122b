import { computed, untracked } from '@angular/core';
import type { AppRefImpl } from '../apps/app-ref';
import { calculateLayout, calculatePopups } from '../calculator/calculator';
import type { LayoutManagerImpl } from '../layout-manager';
import { PopupDragging } from '../popups/dragging';
import { type AppLayoutInput, LayoutInput, type LayoutOutput } from '../records';
import type { LayoutState } from '../state/layout-state';
import type { LayoutViews } from '../state/views';
import { Frames } from './frames';
import { layoutInput } from './input';
import { placeElement } from './styles';

/** Puts everything in its place: measures, calculates, writes the styles, publishes what came out. */
export class LayoutPass {
  private readonly state: LayoutState;
  private readonly frames: Frames;
  private readonly input = computed(() => layoutInput(this.state));
  private last: { readonly input: LayoutInput; readonly output: LayoutOutput } | undefined;

  constructor(
    private readonly manager: LayoutManagerImpl,
    views: LayoutViews,
  ) {
    this.state = manager.state;
    const dragging = new PopupDragging(this.state, manager.focusing);
    this.frames = new Frames(this.state, views, (app, event) => dragging.start(app, event));
  }

  /** Runs again whenever something changed that it depends on. */
  run(): void {
    const input = this.input();
    this.manager.popups.moved();
    untracked(() => {
      const base = this.last?.input === input ? this.last.output : this.placeAll(input);
      this.last = { input, output: base };
      this.placePopups(input, base);
      for (const app of this.state.appRefs().values()) app.scrolling.applyPending();
      this.manager.events.afterPass();
      this.manager.focusing.carryOutRequest();
    });
  }

  /** Everything but the popups, which open beside what this puts in place. */
  private placeAll(input: LayoutInput): LayoutOutput {
    const output = calculateLayout(input);
    for (const area of this.state.areas()) this.frames.placeArea(area, output);
    // For what lies over the window without being part of its layout.
    const { top = 0, left = 0, right = 0 } = output.getAreaResultByType('Center')?.space ?? {};
    const { style } = document.documentElement;
    style.setProperty('--center-top', `${top}px`);
    style.setProperty('--center-left', `${left}px`);
    style.setProperty('--center-right', `${right}px`);
    const { bottomBarHeight, freeAtTop, topBarHeight } = input.parameters;
    style.setProperty('--free-at-top', `${freeAtTop}px`);
    style.setProperty('--top-bar', `${topBarHeight}px`);
    style.setProperty('--bottom-bar', `${bottomBarHeight}px`);
    this.placeApps(
      input.appInput.filter((app) => !isPopup(app)),
      output,
    );
    this.frames.placeDecorators(output);
    this.frames.arrange(output);
    return output;
  }

  private placePopups(input: LayoutInput, base: LayoutOutput): void {
    const popups = input.appInput.filter(isPopup).map((app) => this.measured(app));
    const others = input.appInput.filter((app) => !isPopup(app));
    const measured = new LayoutInput(
      input.areaInput,
      [...others, ...popups],
      input.viewPort,
      input.parameters,
    );
    const output = calculatePopups(measured, base);
    this.placeApps(popups, output);
    this.frames.placeTitleBars(output);
    this.state.results.publish(measured, output);
  }

  private measured(popup: AppLayoutInput): AppLayoutInput {
    const ref = this.state.getAppRef(popup.id);
    if (!ref) return popup;
    const { alignBox, size } = this.manager.popups.measure(ref);
    return { ...popup, popupAlignBox: alignBox, calculatedWidth: size.width, calculatedHeight: size.height };
  }

  private placeApps(apps: readonly AppLayoutInput[], output: LayoutOutput): void {
    for (const { id } of apps) {
      const ref = this.state.getAppRef(id);
      if (ref) placeApp(ref, output);
    }
  }
}

const isPopup = ({ areaType }: AppLayoutInput) => areaType === 'Popup';

function placeApp(app: AppRefImpl, output: LayoutOutput): void {
  const result = output.getAppResult(app.appId);
  // A hidden element forgets what it has scrolled to.
  if (!result?.space && app.shown) app.scrolling.remember();
  placeElement(app.element, result?.space);
  if (!result) return;
  app.element.dataset.area = result.area;
  const { backgroundColor, forceDarkMode, noBorderRadius, transparent } = app.layoutingPreferences();
  app.element.style.backgroundColor = backgroundColor ?? '';
  app.element.classList.toggle('darkMode', !!forceDarkMode);
  app.element.classList.toggle('transparent', !!transparent);
  app.element.classList.toggle('noBorderRadius', !!noBorderRadius || !!result.fullScreenPopup);
  // The second of two apps in the center.
  app.element.classList.toggle('beside', result.area === 'Center' && result.tabIndex > 0);
}
