import { Component, inject, input } from '@angular/core';
import { CallInitiationHelper } from '#features/calls/contract/call-initiation';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';

/** Calls whoever a row is about; absent when there is no number. */
@Component({
  selector: 'row-call-button',
  imports: [TooltipDirective, TranslatePipe],
  host: { class: 'row-actions' },
  template: `
    @if (number(); as number) {
      <button
        type="button"
        class="btn btn-icon btn-quiet btn-s"
        [text-tooltip]="'people.call' | translate: (name() || number)"
        (click)="calls.call(number)"
      >
        <i class="icon icon-phone" aria-hidden="true"></i>
      </button>
    }
  `,
})
export class RowCallButtonComponent {
  readonly number = input<string>();
  readonly name = input<string>();
  protected readonly calls = inject(CallInitiationHelper);
}
