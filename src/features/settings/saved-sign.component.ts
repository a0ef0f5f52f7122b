import { Component, effect, input, model } from '@angular/core';
import { systemClock } from '#foundation/clock';
import { TranslatePipe } from '#ui/widgets/translate';

const shownMsecs = 2000;

/** Says for a moment that something was saved. */
@Component({
  selector: 'saved-sign',
  imports: [TranslatePipe],
  host: { class: 'tone-success', role: 'status' },
  template: `
    @if (shown()) { <i class="icon icon-check" aria-hidden="true"></i>{{ label() | translate }} }
  `,
  styles: ':host { display: inline-flex; align-items: center; gap: var(--space-1); color: var(--tone); }',
})
export class SavedSignComponent {
  /** The key of a text. */
  readonly label = input('form.saved');
  readonly shown = model.required<boolean>();

  constructor() {
    effect((onCleanup) => {
      if (this.shown()) onCleanup(systemClock.after(shownMsecs, () => this.shown.set(false)));
    });
  }
}
