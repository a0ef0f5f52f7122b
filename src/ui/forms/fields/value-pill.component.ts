import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';

/** One of the values in a list; the text stands inside. */
@Component({
  selector: 'value-pill',
  imports: [TranslatePipe],
  host: { class: 'chip tone-neutral' },
  template: `
    <ng-content />
    @if (removeAllowed()) {
      <button type="button" [attr.aria-label]="'form.removeValue' | translate" (click)="remove.emit()">
        <i class="icon icon-close" aria-hidden="true"></i>
      </button>
    }
  `,
})
export class ValuePillComponent {
  readonly removeAllowed = input(false);
  readonly remove = output();
}
