import { Component, output } from '@angular/core';

/** The keys of a telephone. */
@Component({
  selector: 'dialpad',
  template: `
    @for (key of keys; track key) {
      <button class="btn" type="button" (click)="entry.emit(key)">{{ key }}</button>
    }
  `,
  styles: ':host { display: grid; grid-template-columns: repeat(3, 1fr); gap: var(--space-2); }',
})
export class DialpadComponent {
  readonly entry = output<string>();
  protected readonly keys = ['1', '2', '3', '4', '5', '6', '7', '8', '9', '*', '0', '#'];
}
