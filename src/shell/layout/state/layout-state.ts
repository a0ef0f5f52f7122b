import { computed, type ElementRef, signal, untracked } from '@angular/core';
import { getLogger } from '#foundation/contract/logging';
import type { AreaType, Insets } from '#ui/frame/contract/view-port';
import type { AppRefImpl } from '../apps/app-ref';
import { type AreaDefinition, AreaRef } from '../areas';
import { defaultLayoutParameters, type LayoutParameters } from '../parameters';
import { createViewPort, measurePage } from '../pass/view-port';
import type { AppEntry } from './entries';
import { LayoutResults } from './results';
import { LayoutStore } from './store';
import { destroyComponent, type LayoutViews } from './views';

const log = getLogger('LayoutManager');

interface Underway {
  readonly done: Promise<void>;
  readonly type: string;
  readonly area: AreaType;
  readonly settings: unknown;
  wanted: boolean;
}

/** What is open in this window; all subjects of the layout work on it. */
export class LayoutState {
  readonly store = new LayoutStore();
  readonly parameters = signal<LayoutParameters>(defaultLayoutParameters);
  readonly safeAreaInsets = signal<Insets | undefined>(undefined);
  readonly zoomPercentage = signal(100);
  private readonly page = signal(measurePage());
  readonly viewPort = computed(() =>
    createViewPort(this.page(), this.safeAreaInsets(), this.zoomPercentage()),
  );
  readonly results = new LayoutResults(this.store, untracked(this.viewPort));

  readonly areas = signal<readonly AreaRef[]>([]);
  /** Inline apps included, which have no entry in the store. */
  readonly appRefs = signal<ReadonlyMap<string, AppRefImpl>>(new Map());
  readonly appsInOrder = computed(() => this.refsOf(this.store.apps()));
  /** What is typed in an inline app is lost with the app around it. */
  readonly unsavedApps = computed(() => {
    const unsaved = [...this.appRefs().values()].filter(
      (app) => app.closeProhibited() || app.pending.waits(),
    );
    return [...new Set(unsaved.flatMap(({ appId }) => this.getAppRef(this.placedAppId(appId)) ?? []))];
  });
  readonly appsByFocus = computed(() => this.refsOf(this.store.getAppsByFocus()));

  /** Apps whose code is loading; one that is closed meanwhile is no longer wanted. */
  readonly underway = new Map<string, Underway>();
  /** Whoever has asked for such an app sees that it comes. */
  readonly isLoading = signal(false);
  /** The last session's apps are coming back. */
  readonly restoring = signal(false);
  /** What inline apps showed in the last session, until they open again. */
  readonly restoredInlineApps = new Map<string, { readonly type: string; readonly settings: unknown }>();

  private place = Promise.withResolvers<LayoutViews>();

  /** Where everything is shown, as soon as the window has such a place. */
  get views(): Promise<LayoutViews> {
    return this.place.promise;
  }

  attach(views: LayoutViews): void {
    this.place.resolve(views);
  }

  /** Everything ends; what opens from now on waits for a new place. */
  detach(): void {
    this.place = Promise.withResolvers();
    for (const opening of this.underway.values()) opening.wanted = false;
    const [areas, apps] = untracked(() => [this.areas(), [...this.appRefs().values()]] as const);
    this.store.clear();
    this.appRefs.set(new Map());
    this.areas.set([]);
    for (const app of apps) app.destroy();
    for (const area of areas) destroyComponent(area.componentRef);
  }

  /** The window changed its size. */
  measureAgain(): void {
    this.page.set(measurePage());
  }

  getAppRef(appId: string | undefined): AppRefImpl | undefined {
    return appId === undefined ? undefined : this.appRefs().get(appId);
  }

  refsOf(entries: readonly AppEntry[]): readonly AppRefImpl[] {
    return entries.flatMap(({ id }) => this.getAppRef(id) ?? []);
  }

  /** Closing the app would lose what somebody has typed, there or in what was opened from there. */
  holdsInput(appId: string): boolean {
    return this.unsavedApps().some((app) =>
      this.store.getAppWithAssociated(app.appId).some(({ id }) => id === appId),
    );
  }

  /** An inline app stands for the app in which it is shown. */
  placedAppId(appId: string): string {
    const ref = untracked(() => this.getAppRef(appId));
    return ref?.inlineApp && ref.ownerAppId !== undefined ? this.placedAppId(ref.ownerAppId) : appId;
  }

  addAppRef(ref: AppRefImpl): void {
    this.appRefs.update((refs) => new Map(refs).set(ref.appId, ref));
  }

  removeAppRefs(appIds: readonly string[]): void {
    this.appRefs.update((refs) => new Map([...refs].filter(([id]) => !appIds.includes(id))));
  }

  getArea(areaType: AreaType): AreaRef | undefined {
    return this.areas().find(({ definition }) => definition.areaType === areaType);
  }

  async addArea(definition: AreaDefinition): Promise<void> {
    const views = await this.views;
    const { component, id } = definition;
    if (untracked(this.areas).some((area) => area.definition.id === id)) {
      log.d(`Can't add area '${id}', because it is already listed`)();
      return;
    }
    const tabIds = computed(() => this.results.output.getAreaResult(id)?.tabIds ?? []);
    const area = new AreaRef(definition, this.results.infoOfArea(id), tabIds);
    try {
      const providers = [{ provide: AreaRef, useValue: area }];
      area.componentRef = views.create({ type: component, className: 'area', providers });
      area.componentRef.location.nativeElement.dataset.area = definition.areaType;
      this.areas.update((areas) => [...areas, area]);
    } catch (error) {
      log.e(`Failed to created instance with appId '${id}'`, error)();
    }
  }

  /** The app in whose view, title bar, header or footer the element lies. */
  appOfElement(element: ElementRef<Element> | Element | undefined): AppRefImpl | undefined {
    let node: Element | null =
      (element && 'nativeElement' in element ? element.nativeElement : element) ?? null;
    for (; node; node = node.parentElement) {
      const ref = this.getAppRef((node as HTMLElement).dataset?.appId);
      if (ref) return ref;
    }
    return undefined;
  }
}
