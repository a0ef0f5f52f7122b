import {
  CdkDrag,
  type CdkDragDrop,
  CdkDragPlaceholder,
  CdkDropList,
  CdkDropListGroup,
} from '@angular/cdk/drag-drop';
import { booleanAttribute, Component, computed, inject, input, signal } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { AppRef } from '#ui/frame/contract/layout';
import { injectAim, injectPointedAt } from '#ui/widgets/aim';
import { isPressed } from '#ui/widgets/own-doing';
import { canBecomeOne } from '../buttons/partners';
import { callDropApp } from '../contract/apps';
import { type CallPlace, CallPlaces } from '../places/call-places';
import { CardList } from '../places/card-list';
import { sizes } from '../places/card-room';
import { CallDisplayComponent } from './call-display.component';
import { ConferenceCallComponent } from './conference-call.component';

/** Cards of calls; one that is dragged onto another becomes one with it, in a way that the user chooses. */
@Component({
  selector: 'draggable-calls',
  imports: [
    CallDisplayComponent,
    CdkDrag,
    CdkDragPlaceholder,
    CdkDropList,
    CdkDropListGroup,
    ConferenceCallComponent,
  ],
  template: `
    <div class="plain" cdkDropListGroup>
      @for (card of cards(); track card.id) {
        @let call = card.first;
        <div
          cdkDropList
          cdkDropListSortingDisabled
          [cdkDropListData]="call"
          [cdkDropListEnterPredicate]="mayEnter"
          [class.accepts]="accepts(call)"
          [class.at-top]="list?.isAtTop(card.id)"
          [style.order]="list?.placeOf(card.id)"
          [hidden]="list && list.placeOf(card.id) === undefined"
          [attr.data-stays-in-sight]="list && (call.state === 'Ringing' ? 'first' : '')"
          (pointerdown)="keepSize($event)"
          (cdkDropListDropped)="drop($event)"
        >
          @if (call.conferenceId) {
            <conference-call [calls]="card.calls" [floating]="floating()" [place]="place()" />
          } @else {
            <call-display
              cdkDrag
              [cdkDragData]="call"
              [cdkDragStartDelay]="dragDelay"
              [cdkDragDisabled]="disabled() || call.status !== 'Open'"
              [call]="call"
              [floating]="floating()"
              [place]="place()"
              (cdkDragStarted)="dragged.set(call)"
              (cdkDragEnded)="dragged.set(undefined)"
            >
              <ng-template cdkDragPlaceholder />
            </call-display>
          }
        </div>
      }
    </div>
  `,
  host: {
    '[style.--line.rem]': 'sizes.line',
    '[style.--low-line.rem]': 'sizes.lowLine',
    '[style.--column.px]': 'list?.height()',
    '[style.--aimed]': 'aimed()',
    '[style.--held]': 'held()',
  },
  styles: `
    :host, .plain { display: contents; }
    /* Lines get lower before what is large gives way. */
    .cdk-drop-list { display: flex; flex: 0 1000 var(--aimed, var(--line)); min-height: var(--aimed, var(--low-line)); max-width: 100%; }
    .cdk-drop-list[hidden] { display: none; }
    .at-top { flex: 0 1 auto; min-height: var(--low-line); }
    .at-top:not(:has(> :is(.is-line, .is-over))) { min-height: var(--held, var(--low-line)); }
    /* With room for two others from the start, the buttons stay where they are when these call. */
    .at-top:has(> call-display:not(.is-line)) { max-height: max(18rem, 100% - 2 * (var(--low-line) + var(--space-2))); }
    .accepts { outline: 2px dashed var(--accent); outline-offset: 2px; border-radius: var(--radius-l); }
  `,
})
export class DraggableCallsComponent {
  readonly calls = input.required<readonly Call[]>();
  readonly floating = input(false, { transform: booleanAttribute });
  readonly place = input<CallPlace>('Card');
  readonly disabled = input(false);

  private readonly places = inject(CallPlaces);
  protected readonly sizes = sizes;
  protected readonly cards = computed(() => this.places.cardsOf(this.calls()));
  protected readonly list = inject(CardList, { optional: true });
  private readonly app = inject(AppRef);
  private readonly aim = injectAim();
  /** Lines whose buttons somebody aims at stay as high as they are, or they would move. */
  protected readonly aimed = computed(() => {
    const line = this.aim()?.closest<HTMLElement>('.cdk-drop-list:not(.at-top)');
    return line ? `${line.offsetHeight}px` : null;
  });
  private readonly pointedAt = injectPointedAt();
  /** Nor do the buttons of the large card, though one more line may be out of sight until the pointer leaves them. */
  protected readonly held = computed(() => {
    const card = this.cards() && this.pointedAt()?.closest<HTMLElement>('.at-top');
    return card && !isPressed() && !this.list?.hasProblem() ? `${card.offsetHeight}px` : null;
  });
  /** A finger that moves at once scrolls. */
  protected readonly dragDelay = { touch: 300, mouse: 0 };
  protected readonly dragged = signal<Call | undefined>(undefined);

  /** In a list, the next card would come up when this one is lifted, which may be before the page is drawn again. */
  protected keepSize({ currentTarget }: Event): void {
    if (this.place() !== 'Screen') return;
    const { offsetHeight, offsetWidth, style } = currentTarget as HTMLElement;
    Object.assign(style, { minHeight: `${offsetHeight}px`, minWidth: `${offsetWidth}px` });
    const letGo = () => Object.assign(style, { minHeight: '', minWidth: '' });
    addEventListener('pointerup', letGo, { once: true });
  }

  /** Whether the dragged call may be let go here. */
  protected accepts(target: Call): boolean {
    const dragged = this.dragged();
    return !!dragged && canBecomeOne(dragged, target);
  }

  protected readonly mayEnter = ({ data }: CdkDrag<Call>, { data: target }: CdkDropList<Call>) =>
    data === target || canBecomeOne(data, target);

  protected drop({ item, container, previousContainer }: CdkDragDrop<Call, Call, Call>): void {
    if (container === previousContainer) return;
    const settings = { sourceCallId: item.data.callId, targetCallId: container.data.callId };
    void this.app.openAssociatePopup(container.element, 'drop', callDropApp, settings);
  }
}
