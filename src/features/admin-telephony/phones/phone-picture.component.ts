import { Component, computed, inject, signal } from '@angular/core';
import { ApiClientService } from '#api/contract/api-client';
import type { AutoconfigDeviceDetails } from '#api/messages/autoconfig-devices';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { getDeviceImageUrl } from '../shared/phone-image';

/** How the model looks, where the server has a picture of it. */
@Component({
  selector: 'phone-picture',
  template: `
    @if (url(); as url) {
      @if (url !== failed()) { <img [src]="url" alt="" (error)="failed.set(url)" /> }
    }
  `,
  styles: 'img { max-width: 100%; max-height: 9rem; }',
})
export class PhonePictureComponent {
  private readonly api = inject(ApiClientService);
  private readonly form = inject(FormStateDirective).state;
  protected readonly failed = signal<string | undefined>(undefined);
  protected readonly url = computed(() => {
    const [phone, other] = this.form().objects() as readonly AutoconfigDeviceDetails[];
    if (!phone || other || this.form().modify()) return undefined;
    return getDeviceImageUrl(phone, this.api.baseUrl);
  });
}
