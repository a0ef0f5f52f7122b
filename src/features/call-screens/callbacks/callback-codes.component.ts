import { Component, signal } from '@angular/core';
import { popupForDialCard } from '#features/people/contract/dial-card';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';

/** What phones dial to set up callbacks; most need the number behind the code. */
const codes = [
  { code: '*141', label: 'Set callback on busy', needsNumber: true },
  { code: '*142', label: 'Remove callback on busy', needsNumber: true },
  { code: '*143', label: 'Set callback on idle', needsNumber: true },
  { code: '*144', label: 'Remove callback on idle', needsNumber: true },
  { code: '*145', label: 'Set callback on busy/idle (auto)', needsNumber: true },
  { code: '*146', label: 'Remove callback on busy/idle (auto)', needsNumber: true },
  { code: '*137', label: 'Answer callback on idle', needsNumber: false },
  { code: '*138', label: 'Decline callback on idle', needsNumber: false },
];

/** For developers: tries the dial codes that desk phones have for callbacks. */
@Component({
  selector: 'callback-codes',
  imports: [PopupAnchorDirective],
  template: `
    @if (open()) {
      <div class="line">
        <strong>DEBUG</strong>
        <input #field class="input" aria-label="Number" [value]="number()" (input)="number.set(field.value.trim())" />
        <button class="link push" type="button" (click)="open.set(false)">Close</button>
      </div>
      <div class="line">
        @for (entry of entries; track entry.code) {
          <button class="btn btn-s" type="button" [disabled]="entry.needsNumber && !number()" [clickPopup]="entry.card">{{ entry.label }}</button>
        }
      </div>
    }
  `,
  styles: ':host { display: grid; gap: var(--space-2); } .line { flex-wrap: wrap; } .input { width: 12rem; }',
})
export class CallbackCodesComponent {
  protected readonly open = signal(true);
  protected readonly number = signal('');
  protected readonly entries = codes.map((entry) => ({
    ...entry,
    card: popupForDialCard(() => ({
      phoneNumber: entry.code + (entry.needsNumber ? this.number() : ''),
      options: { noOneClickDial: true },
    })),
  }));
}
