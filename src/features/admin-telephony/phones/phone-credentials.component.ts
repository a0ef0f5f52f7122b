import { Component, computed, inject, resource, signal } from '@angular/core';
import { DeviceClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import type { AutoconfigDeviceDetails } from '#api/messages/autoconfig-devices';
import type { CustomFieldDefinition } from '#api/messages/custom-fields';
import { DaoQueryRequest } from '#api/messages/data-access';
import { SipPhone } from '#api/messages/devices';
import { TranslateService } from '#foundation/contract/texts';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { ActionRuns } from '#ui/forms/screen/action-runs';
import { CredentialsComponent } from '../credentials.component';
import { credentialsOf } from '../sip-credentials';

/** The company's own fields that help to get into a phone. */
const isSecret = (name = '') => name === 'phoneWebInterfaceUser' || /password/i.test(name);

/** What the phone itself asks for, in the company's words. */
function phoneSecrets(
  { autoconfigDevice: phone }: AutoconfigDeviceDetails,
  definitions: readonly CustomFieldDefinition[],
): readonly string[] {
  const lines = definitions.flatMap(({ displayName, name = '' }) => {
    const value = isSecret(name) && phone?.customStringFields?.get(name);
    return value ? `${displayName}: ${value}` : [];
  });
  return lines.length ? [phone?.name ?? String(phone?.id), ...lines] : [];
}

/** How to get into the shown phones, and into the accounts with which they register. */
@Component({
  selector: 'phone-credentials',
  imports: [CredentialsComponent],
  template: `
    @if (accountIds().length || secrets().some((text) => text)) {
      <device-credentials
        [(open)]="open"
        [text]="accounts.isLoading() ? '' : text()"
        [personIds]="personIds()"
      />
    }
  `,
})
export class PhoneCredentialsComponent {
  private readonly form = inject(FormStateDirective).state;
  private readonly texts = inject(TranslateService);
  private readonly service = new DeviceClientService(inject(ApiClientService));
  private readonly phones = computed(() =>
    this.form().content().editAllowed && !this.form().modify()
      ? (this.form().objects() as readonly AutoconfigDeviceDetails[])
      : [],
  );
  protected readonly open = signal(false);
  private readonly runs = inject(ActionRuns);
  protected readonly accountIds = computed(() =>
    this.phones().flatMap(({ autoconfigDevice }) =>
      (autoconfigDevice?.sipPhonesIds ?? []).flatMap((id) => id ?? []),
    ),
  );
  /** Passwords change behind our back, and with some actions: they are asked for each time that somebody looks. */
  protected readonly accounts = resource({
    params: () =>
      this.open() && this.accountIds().length
        ? { ids: [...new Set(this.accountIds())], since: this.runs.outcome() }
        : undefined,
    loader: async ({ params: { ids } }) => {
      const { full = [] } = await this.service.query(DaoQueryRequest.of({ ids, fieldList: ['ApiRead'] }));
      return full.filter((device): device is SipPhone => device instanceof SipPhone);
    },
  });

  protected readonly personIds = computed(() =>
    this.phones().map(({ autoconfigDevice }) => autoconfigDevice?.personId ?? 0),
  );
  protected readonly secrets = computed(() => {
    const { fieldDescriptions } = this.form().content().fields;
    const definitions = fieldDescriptions.flatMap(({ custom }) => custom ?? []);
    return this.phones().map((phone) => phoneSecrets(phone, definitions).join('\n'));
  });
  protected readonly text = computed(() => {
    const known = this.accounts.hasValue() ? this.accounts.value() : [];
    const blocks = this.phones().flatMap((phone, i) => [
      this.secrets()[i],
      ...(phone.autoconfigDevice?.sipPhonesIds ?? []).map((id) => {
        const account = known.find((device) => device.id === id);
        return account ? credentialsOf(account, this.texts) : '';
      }),
    ]);
    return blocks.filter(Boolean).join('\n\n');
  });
}
