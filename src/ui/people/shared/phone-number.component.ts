import { Component, input } from '@angular/core';
import { PopupAnchorDirective } from '../../shell/shared/popup-anchor';
import { popupForDialCard } from '../contract/dial-card';

/** A telephone number that can be called; a click opens its dial card. */
@Component({
  selector: 'phone-number',
  imports: [PopupAnchorDirective],
  template: `
    <button type="button" class="link num" [disabled]="!allowClick()" [clickPopup]="card">
      @if (icon()) {
        <i class="icon icon-phone" aria-hidden="true"></i>
      }
      {{ displayValue() || value() }}
    </button>
  `,
})
export class PhoneNumberDisplayComponent {
  readonly value = input.required<string | undefined>();
  readonly displayValue = input<string>();
  /** Whose number it is, if that is known. */
  readonly contactId = input<number>();
  readonly jid = input<string>();
  readonly icon = input(true);
  readonly allowClick = input(true);

  protected readonly card = popupForDialCard(() => ({
    phoneNumber: this.value(),
    personId: this.contactId(),
    jid: this.jid(),
    options: { autoFocus: 'DialoutButton' },
  }));
}
