import { Component, computed, input } from '@angular/core';
import type { PersonPresence } from '../contract/presence';
import { linkTo } from '../shared/links';
import { PhoneNumberDisplayComponent } from '../shared/phone-number.component';

/** What a wide list shows of somebody beside the name. */
@Component({
  selector: 'person-details',
  imports: [PhoneNumberDisplayComponent],
  template: `
    @if (person().vcard?.companyName; as company) {
      <div class="line"><i class="icon icon-company" aria-hidden="true"></i><span class="cut">{{ company }}</span></div>
    }
    @for (line of numbers(); track line.icon) {
      <div class="line">
        <i [class]="'icon icon-' + line.icon" aria-hidden="true"></i>
        @for (number of line.numbers; track number) {
          <phone-number [icon]="false" [value]="number" [contactId]="person().personId" [jid]="person().jid" />
        }
      </div>
    }
    @if (address()?.email; as email) {
      <div class="line">
        <i class="icon icon-mail" aria-hidden="true"></i><a class="link cut" [href]="mailTo(email)">{{ email }}</a>
      </div>
    }
  `,
  styles: `
    :host { display: grid; gap: var(--space-1); padding: 0 var(--space-3); font-size: var(--text-caption); --icon: 0.875rem; }
    .icon { color: var(--text-muted); }
  `,
})
export class PersonDetailsComponent {
  readonly person = input.required<PersonPresence>();

  protected readonly mailTo = linkTo.Email;
  protected readonly address = computed(() => this.person().vcard?.personAddress);
  protected readonly numbers = computed(() => {
    const { phoneInternal, phone1, mobile1 } = this.address() ?? {};
    return [
      { icon: 'phone', numbers: [phoneInternal, phone1].filter((number) => !!number) },
      { icon: 'mobile', numbers: [mobile1].filter((number) => !!number) },
    ].filter(({ numbers }) => numbers.length);
  });
}
