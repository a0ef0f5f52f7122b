import { Component, computed, inject, input } from '@angular/core';
import type { VoipDomainDetails } from '#api/messages/voip-domains';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { NumberEditComponent } from '#ui/forms/fields/number-edit.component';
import { TranslatePipe } from '#ui/widgets/translate';
import { type RetentionField, retentionOf } from './retention';

/** For how many days something is kept, and what comes of it together with the server's own limit. */
@Component({
  selector: 'retention-edit',
  imports: [NumberEditComponent, TranslatePipe],
  template: `
    <number-edit
      [field]="field()"
      [labelKey]="labelKey()"
      [disabled]="disabled()"
      [minValue]="0"
      [hideEmptyValue]="0"
      displayAlways
      unitKey="unit.days"
    />
    @if (retention(); as retention) {
      <small
        [class]="retention.isTooLong ? 'tone-warning' : 'muted'"
        [title]="retention.serverDays ? ('voipDomain.delete.description' | translate: retention.serverDays) : ''"
      >
        @if (!retention.deletes) {
          {{ 'voipDomain.delete.off' | translate }}
        } @else if (retention.isTooLong) {
          {{ 'voipDomain.delete.tooLong' | translate: retention.days }}
        } @else if (retention.days) {
          {{ 'voipDomain.delete.days' | translate: retention.days }}
        } @else {
          {{ 'voipDomain.delete.never' | translate }}
        }
      </small>
    }
  `,
  styles: `
    :host { display: grid; gap: var(--space-1); }
    .tone-warning { color: var(--tone); }
  `,
})
export class RetentionEditComponent {
  readonly field = input.required<string>();
  readonly labelKey = input<string>();
  readonly labelDescriptionKey = input<string>();
  readonly disabled = input(false);

  private readonly form = inject(FormStateDirective).state;
  /** Several domains would each have their own, and of a new one the server has said nothing yet. */
  protected readonly retention = computed(() => {
    if (this.form().mode() === 'Create') return undefined;
    const [details, other] = this.form().objects() as readonly VoipDomainDetails[];
    const name = this.field().split('.').at(-1) as RetentionField;
    return details && !other ? retentionOf(name, details, this.form().value(this.field())) : undefined;
  });
}
