import { isSignal, type Type, untracked } from '@angular/core';
import { getLogger } from '#foundation/contract/logging';
import type { AppRef, AppType, AssociateOptions, GivenSettings, OpenedApp } from '#ui/frame/contract/layout';
import type { TypeRegistryService } from '#ui/frame/contract/type-registry';
import type { AreaType } from '#ui/frame/contract/view-port';
import type { OpenAppInWindowService } from '../../contract/other-windows';
import type { LayoutManagerImpl } from '../layout-manager';
import type { AppEntry } from '../state/entries';
import type { LayoutState } from '../state/layout-state';
import type { LayoutViews } from '../state/views';
import { AppRefImpl } from './app-ref';
import { settingsSignal, similarSettings } from './settings';

const log = getLogger('LayoutManager');

export interface AppInfo<S, V> extends AssociateOptions {
  readonly appId: string;
  readonly type: AppType<S, V>;
  readonly settings?: GivenSettings<S>;
  readonly area: AreaType;
  readonly associateOf?: string;
  /** What else is known of the app, such as its place in the last session. */
  readonly entry?: Partial<AppEntry>;
}

/** Areas whose apps people open to use them at once. */
const takesKeyboard: ReadonlySet<AreaType> = new Set(['Center', 'Popup', 'Navigation']);

export class Opening {
  private readonly state: LayoutState;

  constructor(
    private readonly manager: LayoutManagerImpl,
    private readonly registry: TypeRegistryService,
    private readonly otherWindows: OpenAppInWindowService | null,
  ) {
    this.state = manager.state;
  }

  async open<S, V>(app: AppInfo<S, V>): Promise<OpenedApp<S, V>> {
    const { underway } = this.state;
    // A second click while the first one's app loads means the same app, and takes the first one's turn.
    const waits = underway.has(app.appId);
    while (underway.has(app.appId)) await underway.get(app.appId)?.done;
    return untracked(() => this.reuse(app, !waits && !app.keepFocus) ?? this.openAnew(app));
  }

  async openOrFocus<S, V>(
    app: AppInfo<S, V>,
    isSame?: (open: S, area: AreaType) => boolean,
  ): Promise<OpenedApp<S, V>> {
    const { type } = app;
    const wanted = untracked(settingsSignal(type, app.settings));
    const shows =
      isSame ?? ((open: S, area: AreaType) => area === app.area && similarSettings(type, open, wanted));
    for (const [appId, underway] of this.state.underway) {
      const isMeant = underway.wanted && underway.type === type.name;
      if (!isMeant || !shows(underway.settings as S, underway.area)) continue;
      await underway.done;
      const opened = this.manager.getAppRef(appId);
      if (opened) return opened as AppRef<S, V>;
    }
    const open = untracked(() =>
      this.manager.getAppRefsByType(type).find((ref) => shows(ref.appSettings(), ref.createdInArea)),
    );
    if (!open) return this.open(app);
    this.manager.focusing.focus(open.appId, { ping: true });
    return open;
  }

  /** The open app when it shows what is wanted; one that shows something else makes room. */
  private reuse<S, V>({ appId, settings, type }: AppInfo<S, V>, bringForward: boolean): OpenedApp<S, V> {
    const open = this.state.getAppRef(appId);
    if (!open) return undefined;
    if (open.appType.name !== type.name || !similarSettings(open.appType, open.appSettings(), settings)) {
      if (open.closeByUser()) return undefined;
      log.w(`could not remove app ${appId} to update settings`)();
    }
    if (bringForward) this.manager.focusing.focus(appId, { ping: true });
    return open as AppRefImpl<unknown, unknown> as unknown as AppRefImpl<S, V>;
  }

  private async openAnew<S, V>(app: AppInfo<S, V>): Promise<OpenedApp<S, V>> {
    const { appId, area, type } = app;
    const settings = isSignal(app.settings) ? app.settings() : app.settings;
    // First, as a window knows only the apps that it shows itself.
    if (this.otherWindows?.openAppInWindow(appId, type.name, settings, area)) return undefined;
    if (!this.registry.getAppType(type.name)) {
      const reason = new Error(`App type not registered ${appId}`);
      log.w(`Type of app '${appId}' is not yet registered in TypeRegistryService.`, reason)();
      return undefined;
    }

    const { promise: done, resolve: finish } = Promise.withResolvers<void>();
    const shown = untracked(settingsSignal(type, app.settings));
    const underway = { done, type: type.name, area, settings: shown, wanted: true };
    this.state.underway.set(appId, underway);
    this.state.isLoading.set(true);
    const { store } = this.state;
    // What only comes along with an app stands behind it where there is room for one.
    const leading = app.keepFocus && !takesKeyboard.has(area) ? store.getApp(app.associateOf) : undefined;
    // Taken now, so that an app that loads slowly does not cover what was opened after it.
    const lastFocusTimeMs = leading?.lastFocusTimeMs ?? store.nextFocusTimeMs();
    const mayTakeKeyboard = this.manager.keyboard.watch();
    if (!app.keepFocus) this.manager.keyboard.waitFor(done);
    try {
      const [views, component] = await Promise.all([this.state.views, this.load(type)]);
      const ownerGone = app.associateOf !== undefined && !this.state.getAppRef(app.associateOf);
      if (!underway.wanted || ownerGone) return undefined;
      const keepFocus = app.keepFocus || this.isUsedDuringStart() || !mayTakeKeyboard();
      return this.place({ ...app, keepFocus, entry: { lastFocusTimeMs, ...app.entry } }, component, views);
    } catch (error) {
      log.e(`Failed to created instance with appId '${appId}'`, error)();
      return undefined;
    } finally {
      this.state.underway.delete(appId);
      this.state.isLoading.set(this.state.underway.size > 0);
      finish();
    }
  }

  /** Asking for code once more takes its time, also when it is there. */
  private readonly loaded = new Map<unknown, Type<unknown>>();

  private async load<S, V>(type: AppType<S, V>): Promise<Type<V>> {
    const known = this.loaded.get(type.load) as Type<V> | undefined;
    if (known) return known;
    try {
      const component = await type.load();
      this.loaded.set(type.load, component);
      return component;
    } catch (error) {
      this.manager.events.onPartMissing.trigger();
      throw error;
    }
  }

  /** What the window opens by itself at first takes the keyboard from nobody. */
  private isUsedDuringStart(): boolean {
    return this.manager.onFullyLoaded.value === false && !this.manager.keyboard.isFree();
  }

  private place<S, V>(app: AppInfo<S, V>, component: Type<V>, views: LayoutViews): AppRefImpl<S, V> {
    const { appId, area, associateOf, standalone = false, type } = app;
    const ref = new AppRefImpl(this.manager, app, component);
    ref.componentRef = views.create({
      type: component,
      className: 'app',
      element: ref.element,
      providers: ref.providers,
      index: this.placeBehind(area, views),
    });
    this.state.addAppRef(ref);
    this.state.store.addOrUpdateApp({
      id: appId,
      area,
      type: type.name,
      associateOf,
      standaloneAssociate: standalone,
      lastFocusTimeMs: 0,
      sortValue: this.state.store.getNextSortValue(),
      createdAt: Date.now(),
      userMinimized: false,
      ...app.entry,
    });
    const restoring = this.state.restoring();
    // Drawn now, so that whoever opened the app finds it whole.
    ref.componentRef.changeDetectorRef.detectChanges();
    const keepFocus = app.keepFocus || restoring || ref.layoutingPreferences().preventAppFocus;
    // Whatever was opened while this one loaded stays, and keeps the keyboard.
    const isNewest = this.state.store.getCurrentFocusApp()?.id === appId;
    if (takesKeyboard.has(area) && !keepFocus && isNewest) {
      this.manager.focusing.request(appId);
      this.manager.focusing.closeBeside(this.state.store.getApp(appId));
    }
    ref.initialized(restoring);
    return ref;
  }

  /** Behind the area's other apps, so that the Tab key goes through them in the order in which they came. */
  private placeBehind(area: AreaType, views: LayoutViews): number | undefined {
    const apps = this.state.refsOf(this.state.store.getAppsByArea(area));
    const frame = this.state.getArea(area)?.componentRef.hostView;
    const taken = [...apps.flatMap((app) => app.views()), ...(frame ? [frame] : [])];
    return taken.length ? Math.max(...taken.map((view) => views.indexOf(view))) + 1 : undefined;
  }
}
