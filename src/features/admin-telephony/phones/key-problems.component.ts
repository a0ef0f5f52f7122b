import { Component, computed, inject, resource } from '@angular/core';
import { ButtonConfigurationClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import {
  type AutoconfigDeviceDetails,
  ButtonConfigurationActionRequest,
} from '#api/messages/autoconfig-devices';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';

/** What the server finds wrong with the keys of a phone, above the list of them. */
@Component({
  selector: 'key-problems',
  template: `
    @for (problem of problems(); track $index) {
      <p [class]="'banner ' + problem.tone">
        <i class="icon icon-warning" aria-hidden="true"></i>
        <span>{{ problem.text }} <small class="muted">{{ problem.description }}</small></span>
      </p>
    }
  `,
})
export class KeyProblemsComponent {
  private readonly service = new ButtonConfigurationClientService(inject(ApiClientService));
  private readonly form = inject(FormStateDirective).state;
  private readonly meta = resource({
    params: () => (this.form().objects() as readonly AutoconfigDeviceDetails[])[0]?.autoconfigDevice?.id,
    loader: ({ params: autoconfigDeviceId }) =>
      this.service.getMeta(ButtonConfigurationActionRequest.of({ autoconfigDeviceId, action: 'Meta' })),
  });
  protected readonly problems = computed(() => {
    if (!this.meta.hasValue()) return [];
    const { errorDescriptions, errors = [], warningDescriptions, warnings = [] } = this.meta.value();
    return [
      ...errors.map((text, i) => ({ text, description: errorDescriptions?.[i], tone: 'tone-danger' })),
      ...warnings.map((text, i) => ({ text, description: warningDescriptions?.[i], tone: 'tone-warning' })),
    ];
  });
}
