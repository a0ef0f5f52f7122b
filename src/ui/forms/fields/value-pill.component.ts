import { Component, input, output } from '@angular/core';
import { IdGenerator } from '#foundation/contract/formats';
import { TranslatePipe } from '#ui/widgets/translate';

/** One of the values in a list; the text stands inside. */
@Component({
  selector: 'value-pill',
  imports: [TranslatePipe],
  host: { class: 'chip tone-neutral' },
  template: `
    <span class="text" [id]="id"><ng-content /></span>
    @if (removeAllowed()) {
      <button
        type="button"
        [id]="id + '-remove'"
        [attr.aria-label]="'form.removeValue' | translate"
        [attr.aria-labelledby]="id + '-remove ' + id"
        (click)="remove.emit()"
      >
        <i class="icon icon-close" aria-hidden="true"></i>
      </button>
    }
  `,
  styles: '.text { display: contents; }',
})
export class ValuePillComponent {
  protected readonly id = `value-${IdGenerator.createId()}`;
  readonly removeAllowed = input(false);
  readonly remove = output();
}
