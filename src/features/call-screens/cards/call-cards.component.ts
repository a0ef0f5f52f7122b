import {
  afterRenderEffect,
  Component,
  computed,
  type ElementRef,
  effect,
  inject,
  untracked,
  viewChild,
} from '@angular/core';
import { FitWindowDirective } from '#features/notifications/shared/fit-window';
import { NotificationToastsComponent } from '#features/notifications/shared/notification-toasts';
import { WindowHelper } from '#foundation/contract/windows';
import { AppRef } from '#ui/frame/contract/layout';
import { CallPlaces, isRunning } from '../shared/call-places';
import { CardList } from '../shared/card-list';
import { CallPillComponent } from './call-pill.component';
import { DraggableCallsComponent } from './draggable-calls.component';
import { clearOfField, makeWay } from './make-way';
import { MeasuredDirective } from './measured.directive';

/** In pixels, with a margin above and below. */
const pillRoom = 60;
const noticeHeight = 88;

/** The user's calls, over whatever else is on the screen. */
@Component({
  selector: 'call-cards',
  imports: [
    CallPillComponent,
    DraggableCallsComponent,
    FitWindowDirective,
    MeasuredDirective,
    NotificationToastsComponent,
  ],
  providers: [CardList],
  host: {
    '[class.alone]': 'alone',
    '[class.small]': 'app.viewPortInfo().small',
    '[style.--taken.px]': 'taken()',
  },
  template: `
    <div fitWindow class="all" #all tour-step="general.events" [hidden]="places.inSideBar()" (pointermove)="list.pointAt(true)" (pointerleave)="list.pointAt(false)" (input)="list.type()">
      @if (!places.inSideBar() && list.calls().length) {
        <div class="cards" measured #cards>
          <draggable-calls floating [calls]="list.calls()" [disabled]="alone" [steady]="list.steady()" [endsFree]="list.hasProblem()" />
        </div>
      }
      @if (pill(); as call) { <call-pill [call]="call" /> }
      <notification-toasts
        measured
        #notices="measured"
        [class.moved]="place()"
        [style.top.px]="place()?.top"
        [style.left.px]="place()?.left"
        [style.width.px]="place()?.width"
      />
    </div>
  `,
  styles: `
    /* What lies between the cards stays in reach, and so do the tabs, the title row of an app with its buttons, and what stands at the bottom of small windows. */
    :host { --above: 8.25rem; --below: var(--space-4); display: block; padding-top: var(--above); pointer-events: none; }
    :host(.small) { --above: 6rem; --below: 5rem; }
    /* With a phone held across, what one needs in a call comes first. */
    @media (height < 30rem) { :host(:not(.small)) { --above: 3rem; --below: 0px; } }
    .all, .cards { display: flex; flex-direction: column; align-items: end; gap: var(--space-3); }
    /* With room for the shadows. */
    .all { box-sizing: border-box; width: fit-content; max-width: 100%; max-height: calc(100vh - var(--taken) - var(--above) - var(--below) + 3rem); margin-inline-start: auto; padding: var(--space-4) var(--space-4) 3rem var(--space-6); overflow: hidden auto; }
    :host(.small) .all { padding-inline-start: var(--space-4); }
    .all[hidden] { display: none; }
    /* The window takes this size. */
    :host(.alone) { padding: 0; }
    :host(.alone) .all { width: max-content; max-width: none; max-height: none; padding: var(--space-2); }
    .all > * { flex: none; max-width: 100%; }
    .all > :not(.cards), .cards > * { pointer-events: auto; }
    .moved { position: fixed; }
    call-pill { position: absolute; inset: 4.25rem var(--space-4) auto; }
  `,
})
export class CallCardsComponent {
  protected readonly app = inject(AppRef);
  protected readonly places = inject(CallPlaces);
  /** In the notification window there is nothing else. */
  protected readonly alone = WindowHelper.inWindow('Notification');
  /** By a phone's own bars, above and below. */
  protected readonly taken = computed(() => {
    const { top = 0 } = this.app.layoutInfo().calculatedSpace ?? {};
    return top + (this.app.viewPortInfo().safeAreaInsets?.bottom ?? 0);
  });
  protected readonly list = inject(CardList);
  private readonly all = viewChild.required<ElementRef<HTMLElement>>('all');
  private readonly cards = viewChild('cards', { read: MeasuredDirective });
  private readonly notices = viewChild.required('notices', { read: MeasuredDirective });
  protected readonly place = clearOfField(this.notices);
  /** The top bar of a small window has no room for it. */
  protected readonly pill = computed(() => {
    const hasRoom = !this.places.onScreen()?.length && this.app.viewPortInfo().small;
    return hasRoom ? this.places.inLine() : undefined;
  });

  constructor() {
    this.app.setLayoutingPreferences({ sizes: [{}], transparent: true, preventAppFocus: true });
    effect(() => this.app.layoutManager.keepFreeAtTop(this, this.pill() ? pillRoom : 0));
    afterRenderEffect(() => {
      const cards = this.cards();
      cards?.size();
      this.app.viewPortInfo();
      if (cards && !this.alone) this.list.fit(this.list.measure(cards.element), this.room());
    });
    this.makeWayInSmallWindows();
    if (!this.alone) makeWay(this.list.calls);
    // The next talk begins with all that can be done in it.
    effect(() => {
      if (!this.places.calls().some(isRunning)) this.places.minimized.set(false);
    });
  }

  /** Below the cards, something may have to be said about them. */
  private room(): number {
    const { maxHeight, paddingBottom, paddingTop } = getComputedStyle(this.all().nativeElement);
    return (
      Number.parseFloat(maxHeight) -
      Number.parseFloat(paddingTop) -
      Number.parseFloat(paddingBottom) -
      noticeHeight
    );
  }

  /** There, a card would lie over whatever the user turns to. */
  private makeWayInSmallWindows(): void {
    const layout = this.app.layoutManager;
    const place = computed(() => (layout.areaVisible('Navigation') ? 'menu' : layout.centerAppRef()));
    let before = untracked(place);
    effect(() => {
      if (place() === before) return;
      before = place();
      untracked(() => {
        if (layout.smallLayout() && this.places.calls().some(isRunning)) this.places.minimized.set(true);
      });
    });
  }
}
