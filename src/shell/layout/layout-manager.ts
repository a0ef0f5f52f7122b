import {
  ApplicationRef,
  computed,
  DestroyRef,
  Injectable,
  inject,
  type Signal,
  untracked,
} from '@angular/core';
import { LoginService } from '#api/contract/login';
import { DataEventDispatcher } from '#foundation/contract/events';
import { onPageEnd } from '#foundation/contract/helpers';
import {
  type Anchor,
  type AnchoredPopup,
  type AppRef,
  type AppType,
  type GivenSettings,
  type InlineHost,
  LayoutManager,
  type OpenedApp,
  type PopupTrigger,
} from '#ui/frame/contract/layout';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import type { AreaType, Box, Space } from '#ui/frame/contract/view-port';
import { OpenAppInWindowService } from '../contract/other-windows';
import { KeyboardRules } from '../keyboard/window-keyboard';
import { Associates } from './apps/associates';
import { Closing, menuSuffix } from './apps/closing';
import { Focusing } from './apps/focusing';
import { InlineApps } from './apps/inline-apps';
import { Opening } from './apps/opening';
import type { AreaDefinition } from './areas';
import { LayoutEvents } from './events';
import { FloatingElements } from './floating';
import { PositionHelper } from './geometry/position-helper';
import { FramedElement } from './highlight/framed-element';
import { closeOldTabs, type MemoryLevel } from './persistence/old-tabs';
import { Restoring } from './persistence/restoring';
import { type SaveFunction, Saving } from './persistence/saving';
import { PopupTracking } from './popups/tracking';
import { AnchorTrigger } from './popups/triggers';
import { LayoutState } from './state/layout-state';

/** The window's layout: hands each question and each wish to the part that knows about it. */
@Injectable()
export class LayoutManagerImpl extends LayoutManager {
  readonly state = new LayoutState();
  readonly popups = new PopupTracking(this.state);
  readonly closing = new Closing(this.state, this.popups);
  readonly keyboard = inject(KeyboardRules);
  readonly focusing = new Focusing(this.state, this.closing, this.popups, this.keyboard);
  private readonly registry = inject(TypeRegistryService);
  private readonly opening = new Opening(
    this,
    this.registry,
    inject(OpenAppInWindowService, { optional: true }),
  );
  private readonly restoring = new Restoring(this.state, this.opening, this.registry);
  readonly associates = new Associates(this.state, this.opening, this.popups);
  private readonly inlineApps = new InlineApps(this);
  readonly events = new LayoutEvents(this.state);
  readonly highlighted = new FramedElement(this.state);
  readonly saving = new Saving(this.state);

  readonly onViewPortInfo = this.events.onViewPortInfo.expose();
  readonly onAfterLayout = this.events.onAfterLayout.expose();
  readonly onAppRefChange = this.events.onAppRefChange.expose();
  readonly onFocusOrderChanged = this.events.onFocusOrderChanged.expose();
  readonly onCenterAppRefChange = this.events.onCenterAppRefChange.expose();
  readonly onFullyLoaded = new DataEventDispatcher<boolean>();

  readonly viewPortInfo = this.state.results.viewPortInfo;
  readonly smallLayout = computed(() => this.viewPortInfo().small);
  readonly centerAppRef: Signal<AppRef | undefined> = computed(() =>
    this.state.getAppRef(this.state.results.centerAppId()),
  );
  readonly loadingState = this.state.restoring.asReadonly();
  readonly floatingElements = new FloatingElements(this.state);

  constructor() {
    super();
    const application = inject(ApplicationRef);
    const saveNow = () => {
      // What was typed a moment ago is still on its way to the state.
      application.tick();
      this.saving.flush();
    };
    const ends = [
      onPageEnd.on(saveNow),
      inject(LoginService, { optional: true })?.onBeforeLogout.on(() => this.saving.stop()),
    ];
    inject(DestroyRef).onDestroy(() => {
      for (const end of ends) end?.();
    });
  }

  openApp<S, V>(area: AreaType, appId: string, type: AppType<S, V>, settings?: GivenSettings<S>) {
    return this.opening.open({ area, appId, type, settings });
  }

  openOrFocus<S, V>(
    area: AreaType,
    appId: string,
    type: AppType<S, V>,
    settings?: GivenSettings<S>,
    isSame?: (open: S, area: AreaType) => boolean,
  ) {
    return this.opening.openOrFocus({ area, appId, type, settings }, isSame);
  }

  openPopup<S, V>(anchor: Anchor, subId: string, type: AppType<S, V>, settings?: GivenSettings<S>) {
    return this.associates.open({ ownerId: undefined, subId, type, settings, area: 'Popup', anchor });
  }

  openPopupOn(anchor: HTMLElement, popup: AnchoredPopup, alignTo = anchor): PopupTrigger {
    return new AnchorTrigger(this, anchor, popup, alignTo);
  }

  createInlineApp<S, V>(type: AppType<S, V>, appId: string, host: InlineHost<S>) {
    return this.inlineApps.create(type, appId, host);
  }

  openMenu(ownerAppId: string, anchor: Anchor): Promise<OpenedApp<unknown>> {
    return this.associates.openMenu(ownerAppId, anchor);
  }

  closeMenu(ownerAppId: string): void {
    this.remove(ownerAppId + menuSuffix);
  }

  selectApp(appId: string): void {
    this.focusing.focus(appId, { ping: true });
  }

  remove(appId: string): boolean {
    return this.closing.remove(appId);
  }

  closeAllPopups(): boolean {
    return untracked(() => this.closing.closeOther(undefined, 'Popup'));
  }

  toggleMinimize(appId: string): void {
    this.state.store.updateApp(appId, { userMinimized: !untracked(() => this.isFolded(appId)) });
  }

  /** Whether the user wants to see no more than the app's name. */
  isFolded(appId: string): boolean {
    return !!this.state.store.getApp(appId)?.userMinimized;
  }

  updateTitleBarAppOrder(appIds: readonly string[]): void {
    untracked(() => this.state.store.orderApps(appIds));
  }

  scrollToTop(): void {
    untracked(this.centerAppRef)?.scrollUp();
  }

  keepFreeAtTop(freeAtTop: number): void {
    untracked(() => this.state.parameters.update((all) => ({ ...all, freeAtTop })));
  }

  getAppRef(appId: string): AppRef | undefined {
    return this.state.getAppRef(appId);
  }

  getAppRefFromElement(element: Anchor): AppRef | undefined {
    return this.state.appOfElement(element);
  }

  getAllAppRefs(area?: AreaType): readonly AppRef[] {
    return area ? this.state.refsOf(this.state.store.getAppsByArea(area)) : this.state.appsInOrder();
  }

  getAppRefsByType<S, V>(type: AppType<S, V>): readonly AppRef<S, V>[] {
    const refs = this.state.appsInOrder().filter(({ appType }) => appType.name === type.name);
    return refs as readonly AppRef[] as readonly AppRef<S, V>[];
  }

  getAppRefsSortedByFocus(): readonly AppRef[] {
    return this.state.appsByFocus();
  }

  getCurrentCenterAppRefs(): readonly AppRef[] {
    return this.state.results.centerAppIds().flatMap((id) => this.state.getAppRef(id) ?? []);
  }

  getAssociateSwitches() {
    return this.associates.switches();
  }

  areaVisible(area: AreaType): boolean {
    return this.state.results.areaVisible(area);
  }

  async awaitFullyLoaded(): Promise<void> {
    await this.onFullyLoaded.awaitValue(true);
  }

  relativePosition(rect: Partial<DOMRectReadOnly>, element: HTMLElement): Partial<Box> | undefined {
    return PositionHelper.relativePosition(untracked(this.viewPortInfo), rect, element);
  }

  viewPortPosition(box: Space | Partial<Box>, parent?: HTMLElement | Space): Partial<Box> {
    return PositionHelper.viewPortPosition(untracked(this.viewPortInfo), box, parent);
  }

  get highlightElement(): HTMLElement | undefined {
    return untracked(this.highlighted.element);
  }

  set highlightElement(element: HTMLElement | undefined) {
    this.highlighted.element.set(element);
    // Only these, so that the guide itself, which opens later, can be used.
    for (const part of document.querySelectorAll('.app, .area, .titlebar, .decorator')) {
      part.classList.toggle('noPointerEvents', !!element);
    }
  }

  // What follows is for the window's own set-up.

  /** Adds a part of the window's frame; apps for an area that is missing are not shown. */
  addArea(definition: AreaDefinition): Promise<void> {
    return this.state.addArea(definition);
  }

  /** From now on each change of the window is saved, until somebody logs out. */
  saveWith(saveFunction: SaveFunction): void {
    this.saving.saveFunction = saveFunction;
  }

  /** Apps in which somebody has typed something that is not saved yet. */
  readonly unsavedApps: Signal<readonly AppRef[]> = this.state.unsavedApps;

  /** Brings back what was saved; false when there was nothing to bring back. */
  loadState(stored: unknown): Promise<boolean> {
    return this.restoring.loadState(stored);
  }

  /** Makes room when memory runs short. */
  closeOldTabs(level?: MemoryLevel): void {
    closeOldTabs(this.state, this.closing, level);
  }

  markFullyLoaded(): void {
    this.onFullyLoaded.triggerIfChanged(true);
  }
}
