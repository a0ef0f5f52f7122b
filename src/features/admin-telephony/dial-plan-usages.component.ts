import { Component, computed, inject } from '@angular/core';
import type { DialplanDetails } from '#api/messages/numbers';
import { getUsedLocale } from '#foundation/i18n/locale';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { TranslatePipe } from '#ui/widgets/translate';

/** What uses the plans, by name; of the same name, the newest first. */
function usagesOf(plans: readonly DialplanDetails[]): readonly string[] {
  const all = new Map(plans.flatMap(({ usages }) => [...(usages ?? [])]));
  const { compare } = new Intl.Collator(getUsedLocale());
  return [...all]
    .sort(([a, first = ''], [b, second = '']) => compare(first, second) || Number(b) - Number(a))
    .map(([, text]) => text ?? '');
}

@Component({
  selector: 'dialplan-usages',
  imports: [TranslatePipe],
  template: `
    @if (!form().modify() && usages().length) {
      <section class="field">
        <span class="label">{{ 'dialplan.usages' | translate }}</span>
        <ul>
          @for (usage of usages(); track $index) { <li>{{ usage }}</li> }
          @if (hasMore()) { <li class="muted">{{ 'dialplan.moreUsages' | translate }}</li> }
        </ul>
      </section>
    }
  `,
  styles: `
    .label { font-weight: var(--weight-strong); }
    ul { margin: 0; padding-inline-start: var(--space-4); }
  `,
})
export class DialplanUsagesComponent {
  protected readonly form = inject(FormStateDirective).state;
  private readonly plans = computed(() => this.form().objects() as readonly DialplanDetails[]);
  protected readonly usages = computed(() => usagesOf(this.plans()));
  protected readonly hasMore = computed(() => this.plans().some(({ moreUsages }) => moreUsages));
}
