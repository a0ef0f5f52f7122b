import {
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import { displayedHere } from '#features/notifications/shared/displayed-here';
import { NotificationToastsComponent } from '#features/notifications/shared/notification-toasts';
import { AppRef } from '#ui/frame/contract/layout';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallPlaces } from '../shared/call-places';
import { CardList } from '../shared/card-list';
import { DraggableCallsComponent } from './draggable-calls.component';
import { KeepsHeightDirective } from './keeps-height.directive';
import { MeasuredDirective } from './measured.directive';

/** Above and below what the column holds, in pixels. */
const margins = 16;
/** The other lists keep the rest of the window, unless something must be in sight at once. */
const share = 3 / 8;

/** Calls and notifications in a place of their own, for whoever wants nothing to lie over their work. */
@Component({
  selector: 'notification-area',
  imports: [
    DraggableCallsComponent,
    KeepsHeightDirective,
    MeasuredDirective,
    NotificationToastsComponent,
    TranslatePipe,
  ],
  providers: [CardList],
  host: {
    'tour-step': 'general.events',
    '(pointermove)': 'list.pointAt(true)',
    '(pointerleave)': 'list.pointAt(false)',
    '(input)': 'list.type()',
  },
  template: `
    <div class="stack" measured #all="measured" [keepsHeight]="list.steady()">
      @if (places.inSideBar() && list.calls().length) {
        <div class="stack" measured #cards="measured"><draggable-calls [calls]="list.calls()" [steady]="list.steady()" [endsFree]="list.hasProblem()" /></div>
      }
      <notification-toasts />
      @if (isEmpty()) { <p class="muted">{{ 'app.notification.none' | translate }}</p> }
    </div>
  `,
  styles: `
    :host { padding: var(--space-2); }
    p { padding-inline: var(--space-2); }
  `,
})
export class NotificationAreaComponent {
  private readonly displayed = displayedHere();
  protected readonly places = inject(CallPlaces);
  protected readonly list = inject(CardList);
  private readonly all = viewChild.required('all', { read: MeasuredDirective });
  private readonly cards = viewChild('cards', { read: MeasuredDirective });
  private readonly app = inject(AppRef);
  protected readonly isEmpty = computed(
    () => !this.list.calls().length && !this.displayed().notifications.length,
  );
  /** Though the cards are as small as they may be now. */
  private readonly isShort = signal(false);

  private readonly questions = signal(0);

  constructor() {
    const { app } = this;
    app.setTitle('app.notification', undefined, 'icon-bell');
    // It grows and shrinks with what it holds, and what stands above it would move with that.
    app.setLayoutingImportance(500);
    effect(() => this.places.inSideBar.set(app.layoutInfo().visible));
    inject(DestroyRef).onDestroy(() => this.places.inSideBar.set(false));
    afterRenderEffect(() => {
      const [all, cards] = [this.all(), this.cards()];
      all.size();
      const height = cards ? this.list.measure(cards.element) : 0;
      this.questions();
      // While it is folded up, nobody knows how high it would be.
      if (!app.layoutInfo().visible) return;
      // The layout answers first, maybe with the same room as before.
      if (this.asks(all.element.offsetHeight + margins)) {
        this.questions.update((count) => count + 1);
        return;
      }
      const room = app.visibleSize().height - margins;
      if (cards && this.list.fit(height, room)) return;
      const isUrgent = this.list.steady() || this.list.hasProblem();
      this.isShort.set(isUrgent && (this.isShort() || all.element.offsetHeight > room));
    });
  }

  /** Whether that is anything new. */
  private asks(height: number): boolean {
    const wanted = height + this.list.saved();
    const least = this.isShort() ? height : Math.min(wanted, this.app.viewPortInfo().windowHeight * share);
    const heights = Array.from({ length: Math.ceil((wanted - least) / 20) }, (_, i) => least + 20 * i);
    return this.app.setLayoutingPreferences({
      sizes: [340, 280].flatMap((width) => [...heights, wanted].map((height) => ({ width, height }))),
      maxHeight: wanted,
      stretchable: true,
      minimized: this.list.calls().length > 0 ? false : undefined,
    });
  }
}
