import {
  type AfterViewInit,
  afterRenderEffect,
  Component,
  computed,
  effect,
  Injector,
  inject,
  type OnDestroy,
  untracked,
  ViewContainerRef,
  ViewEncapsulation,
  viewChild,
} from '@angular/core';
import { LayoutManagerImpl } from './layout-manager';
import { LayoutPass } from './pass/layout-pass';
import { LayoutViews } from './state/views';

const resizeFoldMs = 50;
/** Nothing tells when something moves that a popup stands beside. */
const watchMs = 250;

/** Holds all that the layout manager shows; everything open ends with it. */
@Component({
  selector: 'layout-manager',
  template: '<ng-container #place />',
  styleUrl: './layout-manager.component.css',
  encapsulation: ViewEncapsulation.None,
  host: {
    '(focusin)': 'manager.focusing.keyboardIn($event.target)',
    '(keyup.tab)': 'manager.focusing.used($event.target)',
    '(keyup.shift.tab)': 'manager.focusing.used($event.target)',
    '(window:resize)': 'measureSoon()',
    '(window:orientationchange)': 'measureSoon()',
    '(window:keydown.escape)': 'escapeTaken = $event.defaultPrevented',
    '(window:keyup.escape)': 'closeByEscape($event)',
  },
})
export class LayoutManagerComponent implements AfterViewInit, OnDestroy {
  protected readonly manager = inject(LayoutManagerImpl);
  private readonly injector = inject(Injector);
  private readonly place = viewChild.required('place', { read: ViewContainerRef });
  private readonly listening = new AbortController();
  private resizeTimer: ReturnType<typeof setTimeout> | undefined;
  /** A dialog or a list that closes at the Escape key leaves the popup below it open. */
  protected escapeTaken = false;

  constructor() {
    const { state } = this.manager;
    const isWatched = computed(
      () =>
        this.manager.popups.shown().length > 0 || state.appsInOrder().some((app) => app.scrolling.pending()),
    );
    effect((onCleanup) => {
      if (!isWatched()) return;
      const timer = setInterval(() => this.watch(), watchMs);
      onCleanup(() => clearInterval(timer));
    });
  }

  ngAfterViewInit(): void {
    const place = this.place();
    const views = new LayoutViews(place);
    const pass = new LayoutPass(this.manager, views);
    afterRenderEffect(() => pass.run(), { injector: this.injector });

    // Caught on their way in, so that nothing inside can keep them from the layout.
    const options = { capture: true, passive: true, signal: this.listening.signal };
    const element: HTMLElement = place.element.nativeElement.parentElement;
    const press = (event: MouseEvent) => this.manager.popups.mouseAt(event);
    const click = ({ target }: Event) => this.manager.focusing.used(target);
    element.addEventListener('pointerdown', press, options);
    element.addEventListener('click', click, options);
    element.addEventListener('scroll', () => this.manager.popups.check(), options);
    this.manager.state.attach(views);
  }

  ngOnDestroy(): void {
    this.listening.abort();
    clearTimeout(this.resizeTimer);
    this.manager.state.detach();
  }

  /** While a window is drawn larger, it is laid out again at intervals that the eye takes for movement. */
  protected measureSoon(): void {
    this.resizeTimer ??= setTimeout(() => {
      this.resizeTimer = undefined;
      this.manager.state.measureAgain();
    }, resizeFoldMs);
  }

  protected closeByEscape(event: Event): void {
    const taken = this.escapeTaken || event.defaultPrevented;
    this.escapeTaken = false;
    const { store } = this.manager.state;
    const popup = untracked(() => store.getAppsByFocus(({ area }) => area === 'Popup')[0]);
    if (popup && !taken) this.manager.remove(popup.id);
  }

  private watch(): void {
    this.manager.popups.check();
    for (const app of untracked(this.manager.state.appsInOrder)) app.scrolling.applyPending();
  }
}
