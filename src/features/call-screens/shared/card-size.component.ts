import { booleanAttribute, Component, computed, inject, input, type Signal } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallControlMenu } from './call-control-menu';
import { CallPlaces } from './call-places';
import { elementSize } from './element-size';

/** In pixels; in a lower card, its other buttons lie below the edge. */
const lowest = 160;

/** Whether the cards around have left so little room, for the card that asks. */
export function injectIsLow(): Signal<boolean> {
  const size = elementSize();
  return computed(() => size().height > 0 && size().height < lowest);
}

/** Shows a call large, or in one line; in a low card, it also ends the call. */
@Component({
  selector: 'card-size',
  imports: [TooltipDirective, TranslatePipe],
  host: { class: 'line' },
  template: `
    <!-- Not where "answer" has just been pressed. -->
    @if (low() && call().callActionInfo.canHangup) {
      <button class="btn btn-icon btn-solid tone-danger" type="button" [text-tooltip]="'callCard.hangup' | translate" (click)="actions.end(call())">
        <i class="icon icon-phone-off" aria-hidden="true"></i>
      </button>
    }
    <button class="btn btn-icon btn-quiet" type="button" [text-tooltip]="'callCard.openScreen' | translate" (click)="actions.openScreen(call())">
      <i class="icon icon-expand" aria-hidden="true"></i>
    </button>
    @if (floating()) {
      <button class="btn btn-icon btn-quiet" type="button" [text-tooltip]="'callCard.minimize' | translate" (click)="places.minimized.set(true)">
        <i class="icon icon-win-min" aria-hidden="true"></i>
      </button>
    }
  `,
  styles: ':host { --gap: var(--space-1); }',
})
export class CardSizeComponent {
  readonly call = input.required<Call>();
  /** It lies above something else, so it can be made small. */
  readonly floating = input(false, { transform: booleanAttribute });

  readonly low = input(false);

  protected readonly actions = inject(CallControlMenu);
  protected readonly places = inject(CallPlaces);
}
