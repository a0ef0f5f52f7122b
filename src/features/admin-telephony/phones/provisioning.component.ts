/*
 * Two small display components for phones: one renders a row's provisioning state as a table cell,
 * the other a warning banner inside a form. Both compute what they show from signals, the row
 * input or the state of the surrounding form, and neither writes anything back.
 */
import { Component, computed, inject, input } from '@angular/core';
import type { AutoconfigDeviceDetails, AutoconfigDeviceRow } from '#api/messages/autoconfig-devices';
import { DateHelper } from '#foundation/contract/dates';
import type { TableCell } from '#ui/forms/contract/entity-screen';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { TranslatePipe } from '#ui/widgets/translate';

/** Whether a phone gets its settings from the server, and for how long it still may. */
@Component({
  selector: 'provisioning-cell',
  imports: [TranslatePipe],
  template: `
    @if (row().provisioningState; as state) {
      {{ 'autoconfigDevice.provisioningState.' + state | translate }}
      @if (state === 'Executable' && until()) { {{ 'autoconfigDevice.provisioningState.until' | translate: until() }} }
    }
  `,
})
export class ProvisioningCellComponent implements TableCell<AutoconfigDeviceRow> {
  readonly row = input.required<AutoconfigDeviceRow>();
  readonly value = input<unknown>();
  /**
   * An empty string stands for no date. The template tests it and then leaves out the "until"
   * text, which appears for the state 'Executable' alone.
   */
  protected readonly until = computed(() => {
    const { uuidResetDateUntil } = this.row();
    return uuidResetDateUntil ? DateHelper.formatDateTime(uuidResetDateUntil) : '';
  });
}

/** Whoever changes such a phone also changes what belongs to somebody else. */
@Component({
  selector: 'foreign-accounts',
  imports: [TranslatePipe],
  template: `
    @if (isShared()) {
      <p class="banner tone-warning">
        <i class="icon icon-warning" aria-hidden="true"></i>{{ 'autoconfigDevice.foreignAccounts' | translate }}
      </p>
    }
  `,
})
export class ForeignAccountsComponent {
  private readonly form = inject(FormStateDirective).state;
  protected readonly isShared = computed(() => {
    // Taking two objects is enough to tell one phone from several: a second one makes other
    // truthy, and the banner stays away.
    const [phone, other] = this.form().objects() as readonly AutoconfigDeviceDetails[];
    // With nothing loaded, phone is undefined and the double negation makes that false.
    return !this.form().modify() && !other && !!phone?.hasForeignCompanySipPhones;
  });
}
