import { Component, computed, inject } from '@angular/core';
import type { VoipDomainDetails } from '#api/messages/voip-domains';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { TranslatePipe } from '#ui/widgets/translate';

/** How long people have after a call where the domain doesn't say it. */
@Component({
  selector: 'default-reworking',
  imports: [TranslatePipe],
  template: `
    @if (seconds(); as seconds) {
      <small class="muted">{{ 'voipDomain.reworkingExtensionMs.description' | translate: seconds }}</small>
    }
  `,
})
export class DefaultReworkingComponent {
  private readonly form = inject(FormStateDirective).state;
  protected readonly seconds = computed(() => {
    const [domain] = this.form().objects() as readonly VoipDomainDetails[];
    return this.form().modify() && domain?.defaultReworkingExtensionSec;
  });
}
