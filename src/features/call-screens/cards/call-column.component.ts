import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  ElementRef,
  effect,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { NotificationSettingsService } from '#features/notifications/contract/notification-settings';
import { NotificationToastsComponent } from '#features/notifications/shared/notification-toasts';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { injectAim } from '#ui/widgets/aim';
import { placeMenus } from '#ui/widgets/menu-room';
import { expectChange } from '#ui/widgets/presses';
import { CardList } from '../places/card-list';
import { sizes } from '../places/card-room';
import { CallTransfers } from '../places/transfers';
import { elementSize } from '../view/element-size';
import { DraggableCallsComponent } from './draggable-calls.component';

/** Calls and messages in a column, whose rules are those of the `CardList`. */
@Component({
  selector: 'call-column',
  imports: [DraggableCallsComponent, NotificationToastsComponent],
  providers: [CardList],
  host: {
    '[class.free]': 'free()',
    '[class.together]': 'together()',
    '[class.from-below]': 'fromBelow()',
    '(scroll)': 'look()',
  },
  template: `
    @if (showsCalls()) {
      <draggable-calls [floating]="floating()" [calls]="list.calls()" [disabled]="free()" />
    }
    <notification-toasts [unfolded]="fromBelow()" [waits]="waits()" [style.min-height.rem]="list.hasProblem() ? sizes.notice : null" />
    @if (below(); as count) { <span class="count more" aria-hidden="true">+{{ count }}</span> }
  `,
  styles: `
    /* The edge around it is for the outlines and shadows of the cards, which would be cut off. */
    :host { --edge: var(--space-2); --side: var(--edge); box-sizing: border-box; display: flex; flex-direction: column; gap: var(--space-2); height: calc(100% + 2 * var(--edge)); min-height: 0; margin: calc(-1 * var(--edge)) calc(-1 * var(--side)); padding: var(--edge) var(--side); overflow: hidden auto; scrollbar-width: none; }
    draggable-calls { pointer-events: auto; }
    :host(.free) { --edge: 0px; height: auto; overflow: visible; }
    /* What doesn't fit whole wraps into a second column, which nobody sees. */
    notification-toasts { display: flex; flex-flow: column wrap; gap: var(--space-2) 4rem; order: 1; flex: 1 1 0; min-height: 0; overflow: clip; overflow-clip-margin: var(--edge); }
    notification-toasts::before { content: ""; width: 100%; margin-bottom: calc(-1 * var(--space-2)); }
    /* They ask how much room there is. */
    :host(:not(.free, .together)) notification-toasts { container: notices / size; }
    :host(.together) notification-toasts { flex: 0 1 auto; }
    :host(.free) notification-toasts { flex: none; overflow: visible; }
    /* What is new stands above, so that the window grows there. */
    :host(.from-below), :host(.from-below) notification-toasts { flex-direction: column-reverse; }
    .more { position: sticky; bottom: calc(var(--space-1) - var(--edge)); order: 99; align-self: center; }
  `,
})
export class CallColumnComponent {
  readonly showsCalls = input(true);
  /** They lie above something else. */
  readonly floating = input(false, { transform: booleanAttribute });
  /** It takes the room that it needs. */
  readonly free = input(false);

  private readonly mode = dataEventToSignal(inject(NotificationSettingsService).externalNotificationMode);
  /** In a window that stands at the lower edge of the screen. */
  protected readonly fromBelow = computed(() => this.free() && !!this.mode()?.includes('Bottom'));

  /** The lower end has to stay free. */
  readonly together = input(false);

  readonly list = inject(CardList);
  readonly toasts = viewChild.required(NotificationToastsComponent);
  protected readonly sizes = sizes;
  /** So many calls are out of sight. */
  protected readonly below = signal(0);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly aim = injectAim(this.element);
  /** Where it takes the room that it needs, a message would move the lines of other calls. */
  protected readonly waits = computed(() => this.free() && !!this.aim()?.closest('draggable-calls'));

  private readonly transfers = inject(CallTransfers);
  private readonly size = elementSize();
  private readonly shown = computed(() => {
    const { top, lines } = this.list.order();
    const calls = this.list.calls().map((call) => this.transfers.stateOf(call).key);
    return [
      top,
      ...lines,
      ...calls,
      ...this.toasts()
        .cards()
        .map(({ latest }) => latest.id),
    ].join();
  });

  constructor() {
    effect(() => {
      this.shown();
      expectChange(this.element);
    });
    effect(() => this.list.height.set((!this.free() && this.size().height) || undefined));
    let first: string | undefined;
    afterRenderEffect(() => {
      // Whoever has scrolled to the caller whom they answer sees the talk.
      const { top } = this.list.order();
      if (top !== first) this.element.scrollTop = 0;
      first = top;
    });
    afterRenderEffect(() => {
      if (this.size() && this.list.calls().length) placeMenus();
      this.look();
    });
  }

  protected look(): void {
    const end = Math.ceil(this.element.getBoundingClientRect().bottom);
    const cards = [...this.element.querySelectorAll('[data-stays-in-sight]')];
    this.below.set(cards.filter((card) => card.getBoundingClientRect().bottom > end).length);
  }
}
