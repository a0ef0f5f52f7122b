import {
  type ComponentRef,
  computed,
  ElementRef,
  type Signal,
  type Type,
  untracked,
  type ViewRef,
  type WritableSignal,
} from '@angular/core';
import type { Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import {
  type Anchor,
  type AppHooks,
  AppRef,
  type AppType,
  type AssociateOptions,
  type GivenSettings,
  type LayoutingPreferences,
  type MenuOptions,
  type OfferedAssociate,
  type ScrollPosition,
  type VisibleOptions,
} from '#ui/frame/contract/layout';
import type { AppLayoutInfo, AreaType, ViewPortInfo } from '#ui/frame/contract/view-port';
import { PendingInput } from '#ui/widgets/pending-input';
import type { LayoutManagerImpl } from '../layout-manager';
import { createHostElement, destroyComponent } from '../state/views';
import { AppWishes } from './app-wishes';
import { createMenuInfo } from './menu-info';
import { verifyLayoutingPreferences } from './preferences';
import { AppScrolling, END } from './scrolling';
import { settingsSignal } from './settings';

const log = getLogger('AppRef');

export interface OpenedAs<Settings, View> {
  readonly appId: string;
  readonly type: AppType<Settings, View>;
  readonly settings?: GivenSettings<Settings>;
  readonly area: AreaType;
  readonly associateOf?: string;
  /** For an app that is shown inside another one. */
  readonly inline?: { readonly ownerAppId?: string; readonly layoutInfo: Signal<AppLayoutInfo> };
}

export class AppRefImpl<Settings = unknown, View = unknown> extends AppWishes<Settings, View> {
  readonly appId: string;
  readonly appType: AppType<Settings, View>;
  readonly appSettings: WritableSignal<Settings>;
  readonly createdInArea: AreaType;
  readonly associateOf: string | undefined;
  readonly inlineApp: boolean;
  readonly ownerAppId: string | undefined;
  /** Made before the component, which may ask for it at once. */
  readonly element: HTMLElement;
  readonly elementRef: ElementRef<HTMLElement>;
  componentRef: ComponentRef<View> | undefined;
  titleBarRef: ComponentRef<unknown> | undefined;
  stickyTopRef: ComponentRef<unknown> | undefined;
  stickyBottomRef: ComponentRef<unknown> | undefined;

  readonly layoutInfo: Signal<AppLayoutInfo>;
  readonly viewPortInfo: Signal<ViewPortInfo>;
  readonly floatingElementsVisible: WritableSignal<boolean>;
  readonly area = computed(() => this.layoutInfo().area ?? this.createdInArea);
  readonly visibleSize = computed(() => this.layoutManager.state.results.visibleSizeOf(this.layoutInfo()));
  readonly displayedInSplitScreen = computed((): boolean => {
    const shown = this.layoutManager.getCurrentCenterAppRefs().filter((app) => app.layoutInfo().visible);
    return this.area() === 'Center' && shown.length === 2 && shown.includes(this);
  });

  /** What is begun in its fields. */
  readonly pending = new PendingInput();
  readonly providers = [
    { provide: AppRef, useValue: this },
    { provide: PendingInput, useValue: this.pending },
  ];
  readonly holdsInput = computed(() => this.layoutManager.state.holdsInput(this.appId));

  /** Where the keyboard returns when the app is selected again. */
  lastFocusedElement: HTMLElement | undefined;
  /** Where the keyboard returns when the app closes. */
  readonly focusedBefore = document.activeElement as HTMLElement | null;

  readonly scrolling = new AppScrolling(this);
  private readonly closeCallbacks = new Set<() => void>();
  private initializedCallbacks: (() => void)[] | undefined = [];
  private closed = false;

  constructor(
    readonly layoutManager: LayoutManagerImpl,
    { appId, area, associateOf, inline, settings, type }: OpenedAs<Settings, View>,
    component: Type<View>,
  ) {
    super();
    this.appId = appId;
    this.appType = type;
    this.appSettings = settingsSignal(type, settings);
    this.createdInArea = area;
    this.associateOf = associateOf;
    this.inlineApp = !!inline;
    this.ownerAppId = inline?.ownerAppId ?? associateOf;
    this.element = createHostElement(component);
    this.element.dataset.appId = appId;
    this.elementRef = new ElementRef(this.element);
    this.layoutInfo = inline?.layoutInfo ?? layoutManager.state.results.infoOfApp(appId);
    this.viewPortInfo = layoutManager.viewPortInfo;
    this.floatingElementsVisible = layoutManager.floatingElements.visible;
  }

  get instance(): View {
    return this.componentRef?.instance as View;
  }

  get shown(): boolean {
    return !!this.componentRef && untracked(this.layoutInfo).visible;
  }

  /** What the component offers the layout. */
  get component(): AppHooks {
    return (this.instance ?? {}) as AppHooks;
  }

  setLayoutingPreferences(preferences: LayoutingPreferences): boolean {
    const before = untracked(this.layoutingPreferences);
    this.layoutingPreferences.set(preferences);
    if (untracked(this.layoutingPreferences) === before) return false;
    verifyLayoutingPreferences(this.layoutManager.state, this);
    this.recalcPopupSize();
    return true;
  }

  recalcPopupSize(): void {
    this.layoutManager.popups.allowNewSize(this.appId);
  }

  setMenuInfo<S>(type: AppType<S>, settings?: GivenSettings<S>, options?: MenuOptions<S>): void {
    this.menuInfo.set(createMenuInfo(this, type, settings, options));
  }

  focus(preferSearch = false): void {
    this.layoutManager.focusing.focus(this.appId, { preferSearch });
  }

  close(): void {
    this.layoutManager.remove(this.appId);
  }

  closeByUser(): boolean {
    return !untracked(this.holdsInput) && this.layoutManager.remove(this.appId);
  }

  onClose(callback: () => void): Remover {
    if (this.closed) log.w(`Can't register onClose while app is already closing: ${this.appId}`)();
    // One callback may be registered twice, each with a remover of its own.
    const registered = () => callback();
    this.closeCallbacks.add(registered);
    return () => this.closeCallbacks.delete(registered);
  }

  onAfterInitialized(callback: () => void): void {
    if (this.initializedCallbacks) this.initializedCallbacks.push(callback);
    else callback();
  }

  openAssociateApp<S, V>(
    area: AreaType,
    subId: string,
    type: AppType<S, V>,
    settings?: GivenSettings<S>,
    options: AssociateOptions = {},
  ) {
    return this.layoutManager.associates.open({
      ownerId: this.appId,
      subId,
      type,
      settings,
      area,
      ...options,
    });
  }

  openAssociatePopup<S, V>(
    anchor: Anchor,
    subId: string,
    type: AppType<S, V>,
    settings?: GivenSettings<S>,
    options: AssociateOptions = {},
  ) {
    const ownerId = this.appId;
    return this.layoutManager.associates.open({
      ownerId,
      subId,
      type,
      settings,
      area: 'Popup',
      anchor,
      ...options,
    });
  }

  getAssociateAppRef(subId: string): AppRef | undefined {
    return this.layoutManager.associates.get(this.appId, subId);
  }

  getAssociateAppRefs(): readonly AppRef[] {
    return this.layoutManager.getAllAppRefs().filter(({ associateOf }) => associateOf === this.appId);
  }

  registerAssociateApp<S>(app: OfferedAssociate<S>): void {
    this.layoutManager.associates.offer(this, app);
  }

  get scrollElement(): HTMLElement {
    return this.scrolling.element;
  }

  registerOnScroll(listener: () => void): Remover {
    return this.scrolling.onScroll(listener);
  }

  scrollPosition(): ScrollPosition | undefined {
    return this.scrolling.position();
  }

  setScrollPosition(position: ScrollPosition): void {
    this.scrolling.setPosition(position);
  }

  scrollToLastScrollPosition(): void {
    if (this.scrolling.last) this.scrolling.setPosition(this.scrolling.last);
  }

  scrollUp = () => this.setScrollPosition({ top: 0 });
  scrollDown = () => this.setScrollPosition({ top: END });
  scrollRight = () => this.setScrollPosition({ left: END });

  get scrolledUp(): boolean {
    return this.scrolling.scrolledUp;
  }

  get scrolledDown(): boolean {
    return this.scrolling.scrolledDown;
  }

  get scrolledRight(): boolean {
    return this.scrolling.scrolledRight;
  }

  get scrollSize() {
    return this.scrolling.size;
  }

  getScrollOffsetTop(element: HTMLElement): number {
    return this.scrolling.offsetTop(element);
  }

  filterVisibleElements<T>(
    items: readonly T[],
    elementOf: (item: T) => HTMLElement | undefined,
    options?: VisibleOptions,
  ): readonly T[] {
    return this.scrolling.visible(items, elementOf, options);
  }

  /** What belongs to the app, in the order of the page. */
  private parts(): readonly ComponentRef<unknown>[] {
    const parts = [this.titleBarRef, this.stickyTopRef, this.componentRef, this.stickyBottomRef];
    return parts.filter((part) => part !== undefined);
  }

  views(): readonly ViewRef[] {
    return this.parts().map(({ hostView }) => hostView);
  }

  elements(): readonly HTMLElement[] {
    return this.parts().map(({ location }) => location.nativeElement);
  }

  /** The component stands in its place. */
  initialized(restoring: boolean): void {
    const callbacks = this.initializedCallbacks ?? [];
    this.initializedCallbacks = undefined;
    this.runAll(
      [() => this.component.afterAppInitialized?.(restoring), ...callbacks],
      `Failed to initialize app ${this.appId}`,
    );
  }

  destroy(): void {
    if (this.closed) return;
    this.closed = true;
    for (const part of this.parts()) destroyComponent(part);
    this.runAll([...this.closeCallbacks], `Failed to execute onClose callback of app ${this.appId}`);
    this.closeCallbacks.clear();
  }

  private runAll(callbacks: readonly (() => void)[], failure: string): void {
    for (const callback of callbacks) {
      try {
        callback();
      } catch (error) {
        log.e(failure, error)();
      }
    }
  }
}
