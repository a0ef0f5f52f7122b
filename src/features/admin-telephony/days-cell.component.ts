import { Component, input } from '@angular/core';
import type { TableCell } from '#ui/forms/contract/entity-screen';
import { TranslatePipe } from '#ui/widgets/translate';
import { daysOf } from './shared/days';

/** The days on which something applies, each by itself. */
@Component({
  selector: 'days-cell',
  imports: [TranslatePipe],
  host: { class: 'line' },
  template: "@for (day of daysOf(row()); track day) { <span>{{ 'day.' + day | translate }}</span> }",
  styles: ':host { --gap: var(--space-1); }',
})
export class DaysCellComponent implements TableCell {
  readonly row = input.required<object>();
  readonly value = input<unknown>();
  protected readonly daysOf = daysOf;
}
