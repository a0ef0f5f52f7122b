import { Component, computed, input } from '@angular/core';
import type { PersonPresence } from '../contract/presence';
import { PhoneNumberDisplayComponent } from '../shared/phone-number.component';

/** What a wide list shows of somebody beside the name. */
@Component({
  selector: 'person-details',
  imports: [PhoneNumberDisplayComponent],
  template: `
    <span class="cut muted">{{ person().vcard?.companyName }}</span>
    @for (number of numbers(); track number) {
      <phone-number [value]="number" [contactId]="person().personId" [jid]="person().jid" />
    }
    @if (person().vcard?.personAddress?.email; as email) {
      <a class="link cut" [href]="'mailto:' + email">{{ email }}</a>
    }
  `,
  styles: `
    :host { display: flex; flex-wrap: wrap; align-items: center; gap: 0 var(--space-4); min-width: 0; padding: 0 var(--space-3); font-size: var(--text-caption); }
  `,
})
export class PersonDetailsComponent {
  readonly person = input.required<PersonPresence>();
  protected readonly numbers = computed(() => {
    const { phoneInternal, phone1, mobile1 } = this.person().vcard?.personAddress ?? {};
    return [phoneInternal, phone1, mobile1].filter((number) => !!number);
  });
}
