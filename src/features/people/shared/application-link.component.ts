import { Component, computed, inject, input } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { TimelineOpenService } from '#features/timeline/contract/open';
import type { LinkType } from '#ui/forms/contract/content-link';
import { domainOf, linkTo } from './links';
import { PhoneNumberDisplayComponent } from './phone-number.component';
import { injectSendFax } from './send-fax';

/** Text that leads somewhere: a number is called, an address is written to or opened. */
@Component({
  selector: 'application-link',
  imports: [PhoneNumberDisplayComponent],
  template: `
    @if (type() === 'Tel') {
      <phone-number [value]="value()" [icon]="false" />
    } @else if (type() === 'Jid') {
      <button class="link" type="button" (click)="chat($event)">{{ value() }}</button>
    } @else if (type() === 'Fax' && sendFax) {
      <button class="link num" type="button" (click)="fax($event)">{{ value() }}</button>
    } @else if (address(); as address) {
      <a
        class="link"
        target="_blank"
        rel="noopener noreferrer"
        [href]="address"
        [title]="value()"
        (click)="$event.stopPropagation()"
      >
        {{ text() }}
      </a>
    } @else {
      {{ value() }}
    }
  `,
})
export class ApplicationLinkComponent {
  readonly value = input.required<string>();
  readonly type = input.required<LinkType>();

  private readonly login = inject(LoginService);
  private readonly timelines = inject(TimelineOpenService, { optional: true });
  protected readonly sendFax = injectSendFax();

  /** Nothing for what is no address, or one that would run a script. */
  protected readonly address = computed(() => {
    const type = this.type();
    return this.value().trim() && (type === 'Email' || type === 'Url')
      ? linkTo[type](this.value(), this.login.baseUrl)
      : undefined;
  });
  protected readonly text = computed(() => (this.type() === 'Url' ? domainOf(this.value()) : this.value()));

  protected fax(event: Event): void {
    event.stopPropagation();
    this.sendFax?.(this.value());
  }

  protected chat(event: Event): void {
    event.stopPropagation();
    void this.timelines?.openForPersonJid(this.value());
  }
}
