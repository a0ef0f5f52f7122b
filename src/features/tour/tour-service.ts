import { DestroyRef, Injectable, Injector, inject, signal, untracked } from '@angular/core';
import type { CallList } from '#features/calls/contract/call-model';
import { CallControlService } from '#features/calls/contract/calls';
import { DataEventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import { type AppRef, LayoutManager } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import { injectSetting } from '#ui/frame/contract/settings-store';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { type TourKind, TourService } from './contract/tour';
import type { RunningTour, ShownStep } from './running-tour';
import { followSituation } from './situation';
import { loadTourSteps, type StepApp, type TourStep } from './steps/step';

const log = getLogger('TourService');

/** An app that a step needs; those that were open before stay open. */
interface UsedApp {
  readonly what: StepApp;
  readonly ref: AppRef;
  readonly created: boolean;
}

@Injectable()
export class TourServiceImpl extends TourService implements RunningTour {
  private readonly layout = inject(LayoutManager);
  private readonly registry = inject(TypeRegistryService);
  private readonly notifications = inject(NotificationService);
  private readonly injector = inject(Injector);
  readonly situation = followSituation();

  readonly tourInfoEnabled = injectSetting({
    key: 'tour.info.enabled',
    storeLocation: 'Server',
    defaultValue: true,
  });
  readonly onRunning = new DataEventDispatcher<boolean>(false);
  readonly step = signal<string | undefined>(undefined);
  readonly shown = signal<ShownStep | undefined>(undefined);
  steps: readonly TourStep[] = [];

  private kind: TourKind = 'General';
  private used: UsedApp | undefined;
  private closePopup: (() => void) | undefined;
  /** Each move has its own; what an older one still waits for is not wanted any more. */
  private generation = 0;
  private moving = false;

  constructor() {
    super();
    const ends = inject(DestroyRef);
    ends.onDestroy(this.layout.onAfterLayout.on(() => this.follow()));
    const calls = inject(CallControlService, { optional: true });
    ends.onDestroy(calls?.ownActiveCalls.on((list) => this.giveWayTo(list)) ?? (() => {}));
    void this.layout.awaitFullyLoaded().then(() => this.tidyUp());
    ends.onDestroy(() => this.stop());
  }

  async start(kind: TourKind = this.isSmall() ? 'Small' : 'General'): Promise<void> {
    if (!this.suits(kind)) {
      log.w(`The tour ${kind} is not for windows of this size`)();
      return;
    }
    const { openTourPopup, tours } = await import('./tours');
    const steps = loadTourSteps(tours[kind], untracked(this.situation));
    if (!steps.length) {
      log.w(`The tour ${kind} has no steps for this user`)();
      return;
    }
    this.stop();
    this.steps = steps;
    this.kind = kind;
    this.onRunning.trigger(true);
    await this.proceed(1);
    if (!untracked(this.shown)) return this.stop();
    this.closePopup = openTourPopup(this, this.injector);
    if (kind !== 'General') return;
    await this.tourInfoEnabled.set(false).catch((error) => this.notifications.publishError(error));
  }

  stop(): void {
    if (!this.onRunning.value) return;
    this.generation++;
    this.moving = false;
    this.onRunning.trigger(false);
    this.closePopup?.();
    this.closePopup = undefined;
    this.layout.highlightElement = undefined;
    this.shown.set(undefined);
    this.step.set(undefined);
    this.use(undefined);
    // What it had covered could not take the keyboard back by itself.
    untracked(() => this.layout.getAppRefsSortedByFocus().find(({ area }) => area() === 'Center'))?.focus();
  }

  async proceed(delta: number): Promise<void> {
    const direction = Math.sign(delta);
    if (!direction || this.moving) return;
    const generation = ++this.generation;
    const current = untracked(this.shown)?.index ?? -1;
    this.moving = true;
    for (let at = this.around(current + delta); this.steps[at]; at = this.around(at + direction)) {
      const shown = await this.show(at, generation);
      if (generation !== this.generation) return;
      if (shown) break;
    }
    this.moving = false;
    this.step.set(this.steps[untracked(this.shown)?.index ?? -1]?.id);
  }

  /** The small tour leads from its end to its beginning, and back. */
  private around(index: number): number {
    const { length } = this.steps;
    return this.kind === 'Small' && length ? (index + length) % length : index;
  }

  /** False when the step has nothing to show here. */
  private async show(index: number, generation: number): Promise<boolean> {
    const step = this.steps[index]!;
    let app: UsedApp | undefined;
    try {
      this.step.set(step.id);
      app = await this.getApp(step);
      const element = await this.findElement(step, app, generation);
      if (generation === this.generation && (element || step.everywhere)) {
        element?.scrollIntoView({ block: 'nearest' });
        this.use(app);
        this.layout.highlightElement = element;
        this.shown.set({ index, element });
        return true;
      }
      log.i(`Nothing to show for the step ${step.id}`)();
    } catch (error) {
      log.reason(`Show the step ${step.id}`, error, { logErrorAsWarn: true })();
    }
    if (app?.created && app !== this.used) app.ref.close();
    return false;
  }

  private async getApp({ id, app }: TourStep): Promise<UsedApp | undefined> {
    if (!app) return undefined;
    if (this.used?.what === app && this.isOpen(this.used.ref)) return this.used;
    const type = this.registry.getAppType(app.type);
    if (!type) throw new Error(`There is no app of the type ${app.type}`);
    const open = untracked(() =>
      app.appId ? this.layout.getAppRef(app.appId) : this.layout.getAppRefsByType(type)[0],
    );
    const anchor = app.anchorAppId && untracked(() => this.layout.getAppRef(app.anchorAppId!));
    const ref =
      open ??
      (anchor
        ? await anchor.openAssociatePopup(anchor.elementRef, ownId(id), type, app.settings)
        : await this.layout.openApp(app.area, (app.keepsId && app.appId) || ownId(id), type, app.settings));
    if (!ref) throw new Error(`${app.type} did not open`);
    open?.focus();
    await new Promise<void>((resolve) => ref.onAfterInitialized(resolve));
    return { what: app, ref, created: !open };
  }

  /** Takes a moment where an app has just opened, or shows its example. */
  private async findElement(step: TourStep, app: UsedApp | undefined, generation: number) {
    if (step.everywhere) return undefined;
    const find = () =>
      findAnchor(step.at ?? step.id) ?? (step.isSubStep ? undefined : app?.ref.elementRef.nativeElement);
    // The code of what shows an example may have to load first, on a slow line.
    const opened = app?.created && app !== this.used ? 10 : 0;
    const isOver = () => !!find() || generation !== this.generation;
    await PromiseHelper.cyclicBoolCheck(isOver, step.example ? 100 : opened).catch(() => {});
    return find();
  }

  /** From now on this app is needed, and the one before it no more. */
  private use(app: UsedApp | undefined): void {
    const before = this.used;
    this.used = app;
    if (before?.created && before.ref !== app?.ref) before.ref.close();
  }

  private follow(): void {
    const shown = untracked(this.shown);
    if (!shown || this.moving) return;
    if (!this.suits(this.kind)) this.stop();
    // Its place in a window of another size may be another one, or none.
    else if (shown.element && !isVisible(shown.element)) void this.proceedOrStop();
    else this.shown.set({ ...shown });
  }

  /** While the tour runs, nobody could answer. */
  private giveWayTo({ calls }: CallList): void {
    const rings = calls.some(
      ({ state, personalCallDirection, silenced }) =>
        state === 'Ringing' && personalCallDirection === 'Target' && !silenced,
    );
    if (rings) this.stop();
  }

  private async proceedOrStop(): Promise<void> {
    const before = untracked(this.shown);
    await this.proceed(1);
    if (untracked(this.shown) === before) this.stop();
  }

  /** The window may have been closed in the middle of a tour, and restored with what it had opened. */
  private tidyUp(): void {
    const left = untracked(() => this.layout.getAllAppRefs()).filter(({ appId }) =>
      appId.startsWith(ownId('')),
    );
    if (!this.onRunning.value) for (const app of left) app.close();
  }

  private isOpen(app: AppRef): boolean {
    return untracked(() => this.layout.getAppRef(app.appId)) === app;
  }

  private isSmall(): boolean {
    return untracked(this.layout.smallLayout);
  }

  private suits(kind: TourKind): boolean {
    const { layoutType } = untracked(this.layout.viewPortInfo);
    return layoutType !== 'Print' && (layoutType === 'Small') === (kind === 'Small');
  }
}

const ownId = (stepId: string) => `tour-${stepId}`;

const isVisible = (element: HTMLElement) => element.getClientRects().length > 0;

const findAnchor = (name: string) =>
  [...document.querySelectorAll<HTMLElement>(`[tour-step~="${name}"]`)].find(isVisible);
