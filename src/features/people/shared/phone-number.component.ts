import { Component, input } from '@angular/core';
import { NumberAreaDirective } from '#features/timeline/shared/number-area.directive';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { popupForDialCard } from '../contract/dial-card';

/** A telephone number that opens its dial card. */
@Component({
  selector: 'phone-number',
  imports: [NumberAreaDirective, PopupAnchorDirective],
  template: `
    <button type="button" class="link num" [phone-number-location-tooltip]="value()" [clickPopup]="card">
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

  protected readonly card = popupForDialCard(() => ({
    phoneNumber: this.value(),
    personId: this.contactId(),
    jid: this.jid(),
    options: { autoFocus: 'DialoutButton' },
  }));
}
