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
import { TranslationScope } from '#foundation/contract/texts';
import { TranslatePipe } from '#ui/widgets/translate';
import { FullScreen } from './full-screen';
import { HighlightBoxComponent, PingBoxComponent } from './highlight/boxes';
import { LayoutDebuggerComponent } from './highlight/debugger.component';
import { LayoutManagerImpl } from './layout-manager';
import { LayoutPass } from './pass/layout-pass';
import { ClosingTouches } from './popups/touches';
import { LayoutViews } from './state/views';

const resizeFoldMs = 50;
/** Nothing tells when something moves that a popup stands beside. */
const watchMs = 250;

/** Holds all that the layout manager shows; everything open ends with it. */
@Component({
  selector: 'layout-manager',
  imports: [HighlightBoxComponent, LayoutDebuggerComponent, PingBoxComponent, TranslatePipe],
  template: `
    <ng-container #place />
    @if (highlighted.box(); as box) { <highlight-box [box]="box" [zIndex]="highlighted.zIndex()" /> }
    @if (pinged.box(); as box) { <ping-box [box]="box" [zIndex]="pinged.zIndex()" /> }
    @if (manager.state.isLoading()) {
      <span class="spinner loading-circle" role="progressbar" [attr.aria-label]="'generic.loading' | translate"></span>
    }
    @if (showsBoxes) { @defer (on immediate) { <layout-debugger /> } }
  `,
  styleUrl: './layout-manager.component.css',
  encapsulation: ViewEncapsulation.None,
  host: {
    '[class.hideFloatingElements]': '!manager.floatingElements.visible()',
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
  protected readonly highlighted = this.manager.highlighted;
  protected readonly pinged = this.manager.focusing.pinged;
  protected readonly showsBoxes = TranslationScope.layoutDebugView;
  private readonly fullScreen = new FullScreen(this.manager.state);
  private readonly injector = inject(Injector);
  private readonly place = viewChild.required('place', { read: ViewContainerRef });
  private readonly listening = new AbortController();
  private resizeTimer: ReturnType<typeof setTimeout> | undefined;
  /** A dialog or a list that closes at the Escape key leaves the popup below it open. */
  protected escapeTaken = false;

  constructor() {
    const { popups, saving, state } = this.manager;
    const isWatched = computed(() => {
      const scrolls = state.appsInOrder().some((app) => app.layoutInfo().visible && app.scrolling.pending());
      return scrolls || !!this.highlighted.element() || popups.shown().length > 0;
    });
    effect((onCleanup) => {
      if (!isWatched()) return;
      const timer = setInterval(() => this.watch(), watchMs);
      onCleanup(() => clearInterval(timer));
    });
    effect(() => this.fullScreen.follow());
    effect(() => {
      state.store.apps();
      for (const app of state.appRefs().values()) {
        app.appSettings();
        app.hideSidebars();
        app.backToTarget();
      }
      saving.storeAppState();
    });
  }

  ngAfterViewInit(): void {
    const place = this.place();
    const views = new LayoutViews(place);
    const pass = new LayoutPass(this.manager, views);
    afterRenderEffect(() => pass.run(), { injector: this.injector });

    // Caught on their way in, so that nothing inside can keep them from the layout.
    const options = { capture: true, passive: true, signal: this.listening.signal };
    const mayTake = { ...options, passive: false };
    const element: HTMLElement = place.element.nativeElement.parentElement;
    const touches = new ClosingTouches(this.manager.popups);
    const press = (event: PointerEvent) => {
      touches.begin(event);
      this.manager.popups.mouseAt(event);
    };
    const use = ({ target }: Event) =>
      !this.manager.keyboard.goesOnWriting(target as Element) && this.manager.focusing.used(target);
    const tap = ({ target }: Event) => this.manager.floatingElements.tapped(target);
    element.addEventListener('pointerdown', press, options);
    element.addEventListener('mousedown', (event) => touches.keepKeyboard(event), mayTake);
    element.addEventListener('click', (event) => touches.end(event, use(event)), mayTake);
    element.addEventListener('click', tap, options);
    element.addEventListener('contextmenu', use, options);
    // Menus and lists of choices lie beside the popup that they belong to.
    for (const type of ['click', 'input', 'keydown']) {
      window.addEventListener(type, () => this.manager.popups.used(), options);
    }
    // Whoever stops the key on its way back to the window has taken it.
    const begin = ({ key }: KeyboardEvent) => {
      this.escapeTaken = key === 'Escape';
    };
    window.addEventListener('keydown', begin, options);
    element.addEventListener('scroll', () => this.scrolled(), options);
    // An iPhone's keyboard covers a part of the page without making the window smaller.
    window.visualViewport?.addEventListener('resize', () => this.measureSoon(), options);
    this.manager.state.attach(views);
  }

  ngOnDestroy(): void {
    this.listening.abort();
    this.fullScreen.end();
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
    if (popup && !taken) this.manager.getAppRef(popup.id)?.closeByUser();
  }

  private scrolled(): void {
    this.manager.popups.check();
    this.highlighted.refresh();
    this.manager.saving.storeAppState();
  }

  private watch(): void {
    this.manager.popups.check();
    this.highlighted.refresh();
    for (const app of untracked(this.manager.state.appsInOrder)) app.scrolling.applyPending();
  }
}
