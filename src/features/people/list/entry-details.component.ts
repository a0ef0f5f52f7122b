import { Component, computed, input } from '@angular/core';
import { type PersonPresence, RoutePresence } from '../contract/presence';
import { linkTo } from '../shared/links';
import { PhoneNumberDisplayComponent } from '../shared/phone-number.component';
import { deviceSignOf } from '../shared/presence-sign';

/** What a wide list shows of a person or a line beside the name. */
@Component({
  selector: 'entry-details',
  imports: [PhoneNumberDisplayComponent],
  template: `
    @if (company(); as company) {
      <div class="line"><i class="icon icon-company" aria-hidden="true"></i><span class="cut">{{ company }}</span></div>
    }
    @for (line of numbers(); track line.icon) {
      <div class="line">
        <i [class]="'icon icon-' + line.icon" aria-hidden="true"></i>
        @for (number of line.numbers; track number) {
          <phone-number [icon]="false" [value]="number" [contactId]="person()?.personId" [jid]="person()?.jid" />
        }
      </div>
    }
    @if (phones(); as phones) {
      <div class="line">
        <i class="icon icon-deskphone" aria-hidden="true"></i><span class="cut" [title]="phones">{{ phones }}</span>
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
export class EntryDetailsComponent {
  readonly entry = input.required<PersonPresence | RoutePresence>();
  readonly company = input<string>();

  protected readonly mailTo = linkTo.Email;
  private readonly line = computed(() => {
    const entry = this.entry();
    return entry instanceof RoutePresence ? entry : undefined;
  });
  protected readonly person = computed(() => (this.line() ? undefined : (this.entry() as PersonPresence)));
  protected readonly address = computed(() => this.person()?.vcard?.personAddress);
  protected readonly numbers = computed(() => {
    const { phoneInternal, phone1, mobile1 } = this.address() ?? {};
    const ofLine = [this.line()?.routeBuddy?.preferredIdentity, ...(this.line()?.numbers ?? [])];
    return [
      { icon: 'phone', numbers: [phoneInternal, phone1, ...ofLine] },
      { icon: 'mobile', numbers: [mobile1] },
    ]
      .map(({ icon, numbers }) => ({ icon, numbers: [...new Set(numbers.filter((number) => !!number))] }))
      .filter(({ numbers }) => numbers.length);
  });
  /** Those that ring when somebody calls the line. */
  protected readonly phones = computed(() =>
    this.line()
      ?.phoneStatus?.routeDeviceStatuses?.filter((phone) => deviceSignOf(phone) !== 'offline')
      .flatMap(({ fullDisplay }) => fullDisplay ?? [])
      .join(', '),
  );
}
