import type { ComponentRef } from '@angular/core';
import { getLogger } from '#foundation/contract/logging';
import type { StickyDecorator } from '#ui/frame/contract/layout';
import type { AreaType } from '#ui/frame/contract/view-port';
import type { AppRefImpl } from '../apps/app-ref';
import { type AreaRef, TitleBarRef } from '../areas';
import type { AppLayoutOutput, DecoratorLayoutOutput, LayoutOutput, TitleBarLayoutOutput } from '../records';
import type { LayoutState } from '../state/layout-state';
import { destroyComponent, type LayoutViews, type ViewToCreate } from '../state/views';
import { placeElement } from './styles';

const log = getLogger('LayoutManager');

/** What stands around the apps: their areas, title bars, and the headers and footers that don't scroll. */
export class Frames {
  private readonly decorators = new WeakMap<ComponentRef<unknown>, StickyDecorator>();

  constructor(
    private readonly state: LayoutState,
    private readonly views: LayoutViews,
    private readonly startDrag: (app: AppRefImpl, event: PointerEvent) => void,
  ) {}

  placeArea({ componentRef, definition }: AreaRef, output: LayoutOutput): void {
    const result = output.getAreaResult(definition.id);
    const element: HTMLElement = componentRef.location.nativeElement;
    // The areas of popups only say where popups may go; an element of that size would catch all clicks.
    const floats = definition.areaType === 'Popup' || definition.areaType === 'PopupImportant';
    placeElement(element, floats ? undefined : result?.space);
    element.classList.toggle('autoHideFloatingElement', !!result?.floating);
  }

  placeTitleBars({ result }: LayoutOutput): void {
    const wanted = new Map(result.titleBarOutput.map((bar) => [bar.selectedAppId, bar]));
    for (const ref of this.state.appRefs().values()) {
      const bar = wanted.get(ref.appId);
      if (bar) {
        ref.titleBarRef ??= this.createTitleBar(ref, bar);
        const element: HTMLElement | undefined = ref.titleBarRef?.location.nativeElement;
        if (!element) continue;
        element.dataset.area = bar.area;
        placeElement(element, bar.space);
        if (bar.area !== 'Popup') continue;
        element.classList.toggle('ink', !!ref.layoutingPreferences().forceDarkMode);
        element.style.setProperty('--card-height', `${ref.element.offsetHeight + (bar.space.height ?? 0)}px`);
      } else if (ref.titleBarRef) {
        destroyComponent(ref.titleBarRef);
        ref.titleBarRef = undefined;
      }
    }
  }

  placeDecorators({ result }: LayoutOutput): void {
    for (const ref of this.state.appRefs().values()) {
      if (ref.inlineApp) continue;
      const results = result.decoratorOutput.filter(({ appId }) => appId === ref.appId);
      ref.stickyTopRef = this.placeDecorator(
        ref,
        ref.stickyTop(),
        ref.stickyTopRef,
        results.find(({ top }) => top),
      );
      ref.stickyBottomRef = this.placeDecorator(
        ref,
        ref.stickyBottom(),
        ref.stickyBottomRef,
        results.find(({ top }) => !top),
      );
    }
  }

  /** Puts views in the order in which they are seen, for the Tab key. */
  arrange({ result }: LayoutOutput): void {
    // A folded app is still there with its title.
    const titles = new Map(result.titleBarOutput.map(({ selectedAppId, space }) => [selectedAppId, space]));
    const topOf = ({ id, space }: AppLayoutOutput) => (titles.get(id) ?? space)?.top;
    for (const area of ['LeftBar', 'Center', 'RightBar'] satisfies readonly AreaType[]) {
      const frame = this.state.getArea(area)?.componentRef.hostView;
      if (!frame) continue;
      const shown = result.appOutput
        .filter((app) => app.area === area && topOf(app) !== undefined)
        .sort((a, b) => (topOf(a) ?? 0) - (topOf(b) ?? 0));
      this.views.arrange(
        shown.flatMap(({ id }) => this.state.getAppRef(id)?.views() ?? []),
        frame,
      );
    }
  }

  private createTitleBar(ref: AppRefImpl, { area }: TitleBarLayoutOutput): ComponentRef<unknown> | undefined {
    const type = this.state.getArea(area)?.definition.titleBar;
    if (!type) return undefined;
    const bar = new TitleBarRef(ref.area, (event) => this.startDrag(ref, event));
    return this.create(ref, {
      type,
      className: 'titlebar',
      providers: [{ provide: TitleBarRef, useValue: bar }],
      index: this.firstIndexOf(ref),
    });
  }

  private placeDecorator(
    ref: AppRefImpl,
    wanted: StickyDecorator | undefined,
    shown: ComponentRef<unknown> | undefined,
    place: DecoratorLayoutOutput | undefined,
  ): ComponentRef<unknown> | undefined {
    let component = shown;
    if (component && this.decorators.get(component) !== wanted) {
      destroyComponent(component);
      component = undefined;
    }
    if (wanted && place) component ??= this.createDecorator(ref, wanted, place.top);
    if (component) placeElement(component.location.nativeElement, place?.space);
    return component;
  }

  private createDecorator(ref: AppRefImpl, decorator: StickyDecorator, top: boolean) {
    const { bindings, stickyType: type } = decorator;
    const index = ref.componentRef
      ? this.views.indexOf(ref.componentRef.hostView) + (top ? 0 : 1)
      : undefined;
    const component = this.create(ref, { type, className: 'decorator', bindings, index });
    if (component) this.decorators.set(component, decorator);
    return component;
  }

  private create(ref: AppRefImpl, view: ViewToCreate<unknown>): ComponentRef<unknown> | undefined {
    const providers = [...ref.providers, ...(view.providers ?? [])];
    try {
      const component = this.views.create({ ...view, providers });
      component.location.nativeElement.dataset.appId = ref.appId;
      return component;
    } catch (error) {
      log.e(`Failed to create new ${view.className}`, error)();
      return undefined;
    }
  }

  private firstIndexOf(ref: AppRefImpl): number {
    return Math.min(...ref.views().map((view) => this.views.indexOf(view)));
  }
}
