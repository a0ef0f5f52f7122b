import { Component } from '@angular/core';
import { buttonLooks } from './button-looks';
import { nameTestApp } from './name-test-app';

/** Each look of a button in each of its states, and each style of a text. */
@Component({
  selector: 'button-test',
  template: `
    <table>
      @for (look of looks; track look) {
        <tr>
          @for (state of states; track state) {
            <td>
              <button
                type="button"
                [class]="'btn ' + look"
                [disabled]="state === 'disabled' || state === 'busy'"
                [attr.aria-busy]="state === 'busy' || null"
                [attr.aria-pressed]="state === 'pressed' || null"
              >
                @if (state === 'busy') { <span class="spinner"></span> }
                {{ look || 'btn' }} {{ state }}
              </button>
            </td>
          }
          <td><button type="button" [class]="'btn btn-icon ' + look" aria-label="Phone"><i class="icon icon-phone"></i></button></td>
          <td><button type="button" [class]="'btn btn-s ' + look">Small</button></td>
          <td><button type="button" [class]="'btn btn-l ' + look">Large</button></td>
        </tr>
      }
    </table>
    <table>
      @for (style of textStyles; track style) {
        <tr>
          <th class="caption">{{ style }}</th>
          @for (cell of [1, 2, 3]; track cell) { <td [class]="style">Callers never wait in vain</td> }
        </tr>
      }
    </table>
  `,
  styles:
    ':host { display: grid; align-content: start; gap: var(--space-5); padding: var(--space-4); } td, th { padding: var(--space-2); text-align: start; }',
})
export class ButtonTestAppComponent {
  protected readonly looks = buttonLooks;
  protected readonly states = ['', 'pressed', 'disabled', 'busy'];
  protected readonly textStyles = ['display', 'heading', 'title', 'caption', 'muted', 'num', 'error', 'link'];

  constructor() {
    nameTestApp('Buttons');
  }
}
