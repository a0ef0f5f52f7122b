import { Component, computed, inject, resource } from '@angular/core';
import { AutoconfigDeviceDetailsClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { type AutoconfigDeviceDetails, AutoconfigDeviceRequest } from '#api/messages/autoconfig-devices';
import { DaoQueryRequest } from '#api/messages/data-access';
import { FormFieldBase } from '#ui/forms/fields/form-field';
import { OptionEditComponent } from '#ui/forms/fields/option-edit.component';

/** The models that the server knows. It tells them with phones that exist, so a new one asks another. */
@Component({
  selector: 'phone-model',
  imports: [OptionEditComponent],
  template: `<option-edit [field]="field()" [options]="options()" />`,
})
export class PhoneModelComponent extends FormFieldBase<string> {
  private readonly service = new AutoconfigDeviceDetailsClientService(inject(ApiClientService));

  private readonly own = computed(() => {
    const [phone] = (this.form?.state().objects() ?? []) as readonly AutoconfigDeviceDetails[];
    return phone?.deviceTypes;
  });
  private readonly others = resource({
    params: () => (this.own()?.size ? undefined : {}),
    loader: async () => {
      const request = new AutoconfigDeviceRequest();
      const { full } = await this.service.query(DaoQueryRequest.of({ request, maxResults: 1 }));
      return (full?.[0] as unknown as AutoconfigDeviceDetails | undefined)?.deviceTypes;
    },
  });

  protected readonly options = computed(() => {
    const types = this.own()?.size ? this.own() : this.others.hasValue() ? this.others.value() : undefined;
    return [...(types ?? [])].map(([value, label]) => ({ value, label: label || value }));
  });
}
