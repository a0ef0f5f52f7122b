import { booleanAttribute, Component, inject, input } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallControlMenu } from '../buttons/call-control-menu';
import { CallPlaces } from '../places/call-places';

/** Shows a call large, or in the line of the top bar. */
@Component({
  selector: 'card-size',
  imports: [TooltipDirective, TranslatePipe],
  host: { class: 'line' },
  template: `
    @if (!floating() || !brief()) {
      <button class="btn btn-icon btn-quiet" type="button" [text-tooltip]="'callCard.openScreen' | translate" (click)="actions.openScreen(call())">
        <i class="icon icon-expand" aria-hidden="true"></i>
      </button>
    }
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
  /** One button has to do; a press on the name shows the call large, too. */
  readonly brief = input(false, { transform: booleanAttribute });

  protected readonly actions = inject(CallControlMenu);
  protected readonly places = inject(CallPlaces);
}
