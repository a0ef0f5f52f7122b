import { Component, computed, inject, input, model, resource } from '@angular/core';
import { ContactClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { Person } from '#api/messages/contacts';
import { DaoQueryRequest } from '#api/messages/data-access';
import { getLogger } from '#foundation/contract/logging';
import { TranslateService } from '#foundation/contract/texts';
import { ClipboardButtonComponent } from '#ui/forms/shared/clipboard-button.component';
import { TranslatePipe } from '#ui/widgets/translate';

const log = getLogger('Credentials');

/** What somebody needs to set up a phone, to be copied or mailed; it is hidden until somebody asks for it. */
@Component({
  selector: 'device-credentials',
  imports: [ClipboardButtonComponent, TranslatePipe],
  template: `
    <details #details [open]="open()" (toggle)="open.set(details.open)">
      <summary>{{ 'generic.credentials' | translate }}</summary>
      @if (text()) {
        <pre>{{ text() }}</pre>
        <span class="line">
          <clipboard-button [text]="text()" />
          <a class="btn btn-quiet btn-s" target="_blank" [href]="mail()">
            <i class="icon icon-mail" aria-hidden="true"></i>{{ 'generic.email' | translate }}
          </a>
        </span>
      }
    </details>
  `,
  styles: `
    summary { cursor: pointer; color: var(--accent); }
    pre { margin: var(--space-2) 0; white-space: pre-wrap; font: inherit; user-select: text; }
  `,
})
export class CredentialsComponent {
  /** Empty while it is being fetched. */
  readonly text = input.required<string>();
  /** Whose phones these are; only a single person is written to. */
  readonly personIds = input<readonly number[]>([]);
  readonly open = model(false);

  private readonly texts = inject(TranslateService);
  private readonly contacts = new ContactClientService(inject(ApiClientService));
  private readonly recipient = resource({
    params: () => {
      const [id, other] = new Set(this.personIds().filter((personId) => personId > 0));
      return this.open() && id && !other ? id : undefined;
    },
    loader: ({ params }) => this.findAddress(params),
  });
  protected readonly mail = computed(() => {
    const recipient = this.recipient.hasValue() ? this.recipient.value() : '';
    const subject = this.texts.getTranslation('generic.credentials');
    const parts = [`subject=${encodeURIComponent(subject)}`, `body=${encodeURIComponent(this.text())}`];
    return `mailto:${encodeURIComponent(recipient)}?${parts.join('&')}`;
  });

  private async findAddress(id: number): Promise<string> {
    try {
      const { full = [] } = await this.contacts.query(
        DaoQueryRequest.of({ ids: [id], fieldList: ['ApiList'] }),
      );
      const [person] = full;
      return (person instanceof Person && person.personAddress?.email) || '';
    } catch (error) {
      log.reason(`Query personId ${id}`, error)();
      return '';
    }
  }
}
