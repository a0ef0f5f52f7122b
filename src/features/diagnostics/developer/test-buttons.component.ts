import { Component } from '@angular/core';
import { buttonLooks } from './button-looks';

/** Whether a block looks the same as a button of the same classes. */
@Component({
  selector: 'test-buttons',
  template: `
    @for (disabled of [false, true]; track disabled) {
      @for (look of looks; track look) {
        @let name = (look || 'btn') + (disabled ? ' disabled' : '');
        <div class="stack">
          <button type="button" [class]="'btn ' + look" [disabled]="disabled">button {{ name }}</button>
          <div [class]="'btn ' + look" [attr.aria-disabled]="disabled || null">div {{ name }}</div>
        </div>
      }
    }
  `,
  styles: `
    :host { display: grid; grid-template-columns: repeat(auto-fill, minmax(17rem, 1fr)); gap: var(--space-4); width: 100%; }
  `,
})
export class TestButtonsComponent {
  protected readonly looks = buttonLooks;
}
