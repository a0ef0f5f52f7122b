import { Component, computed, inject, input } from '@angular/core';
import { PopupAnchorDirective } from '../../shell/shared/popup-anchor';
import { NumberAreaDirective } from '../../timeline/shared/number-area.directive';
import { popupForDialCard } from '../contract/dial-card';
import { domainOf, linkTo } from './links';
import { OpenPersonService } from './open-person';

/** One way to reach somebody, as an active link: a number opens its dial card, an address what it stands for. */
@Component({
  selector: 'phone-number, application-link',
  imports: [NumberAreaDirective, PopupAnchorDirective],
  template: `
    @switch (kind()) {
      @case ('Tel') {
        <button type="button" class="link num" [disabled]="!allowClick()" [numberArea]="value()" [clickPopup]="card">
          @if (icon()) {
            <i class="icon icon-phone" aria-hidden="true"></i>
          }
          {{ text() }}
        </button>
      }
      @case ('Jid') {
        <button type="button" class="link" [disabled]="!allowClick()" (click)="openChat($event)">{{ text() }}</button>
      }
      @default {
        @if (url(); as url) {
          <a class="link" rel="noopener noreferrer" target="_blank" [href]="url" (click)="$event.stopPropagation()">{{ text() }}</a>
        } @else {
          {{ text() }}
        }
      }
    }
  `,
})
export class PhoneNumberDisplayComponent {
  readonly value = input.required<string | undefined>();
  readonly kind = input<'Tel' | 'Email' | 'Url' | 'Jid'>('Tel');
  readonly displayValue = input<string>();
  /** Whose number it is, if that is known. */
  readonly contactId = input<number>();
  readonly jid = input<string>();
  readonly icon = input(true);
  readonly allowClick = input(true);

  private readonly opening = inject(OpenPersonService);
  protected readonly url = computed(() => {
    const [kind, value] = [this.kind(), this.value()];
    return value && (kind === 'Email' || kind === 'Url') ? linkTo[kind](value) : undefined;
  });
  protected readonly text = computed(() => {
    const value = this.value() ?? '';
    return this.displayValue() || (this.kind() === 'Url' ? domainOf(value) : value);
  });
  protected readonly card = popupForDialCard(() => ({
    phoneNumber: this.value(),
    personId: this.contactId(),
    jid: this.jid(),
    options: { autoFocus: 'DialoutButton' },
  }));

  protected openChat(event: Event): void {
    event.stopPropagation();
    void this.opening.openPerson({ jid: this.value() });
  }
}
