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
import { arrive } from '#ui/widgets/arrive';
import { placeMenus } from '#ui/widgets/menu-room';
import { CardList, sizes } from '../shared/card-list';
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
    '(pointermove)': 'list.pointAt(true)',
    '(pointerleave)': 'list.pointAt(false)',
    '(scroll)': 'look()',
  },
  template: `
    @if (showsCalls()) {
      <draggable-calls [floating]="floating()" [calls]="list.calls()" [disabled]="free()" />
    }
    <notification-toasts [unfolded]="fromBelow()" [waits]="waits()" (moves)="keepLines()" [style.min-height.rem]="list.hasProblem() ? sizes.notice : null" />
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

  constructor() {
    const size = elementSize();
    effect(() => this.list.height.set((!this.free() && size().height) || undefined));
    let before: readonly string[] = [];
    let place = 0;
    afterRenderEffect(() => {
      // They make way for the field in which somebody types.
      size();
      const { lines } = this.list.shape();
      const isLed = this.list.isLed();
      if (before.some((id) => !lines.includes(id)) && !isLed) this.keepLines();
      before = lines;
      const messages = this.element.querySelector('notification-toasts')!;
      const { top, bottom } = messages.getBoundingClientRect();
      const now = this.fromBelow() ? innerHeight - bottom : top;
      // They may lie over something else than before.
      if (now !== place && !isLed) for (const message of messages.children) arrive(message);
      place = now;
    });
    afterRenderEffect(() => {
      if (size() && this.list.calls().length) placeMenus();
      this.look();
    });
  }

  /** A click that was meant for one caller doesn't reach another, whose line was moved. */
  protected keepLines(): void {
    if (!this.free()) return;
    for (const line of this.element.querySelectorAll('draggable-calls .cdk-drop-list:not(.at-top)'))
      arrive(line);
  }

  protected look(): void {
    const end = Math.ceil(this.element.getBoundingClientRect().bottom);
    const cards = [...this.element.querySelectorAll('[data-stays-in-sight]')];
    this.below.set(cards.filter((card) => card.getBoundingClientRect().bottom > end).length);
  }
}
