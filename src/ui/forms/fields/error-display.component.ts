import { Component, computed, inject, input } from '@angular/core';
import { TranslateService } from '../../../foundation/contract/texts';
import { errorLines } from '../../notifications/contract/notifications';
import { FormStateDirective } from './form-state.directive';
import { pathLabel, updateErrorText } from './texts';

/** What is wrong with a whole form or list. Errors with a field on the page stand there. */
@Component({
  selector: 'error-display',
  host: { '[class]': "lines().length ? 'banner tone-danger' : ''", role: 'alert' },
  template: `
    @if (lines().length) {
      <i class="icon icon-error" aria-hidden="true"></i>
      <div class="grow">
        @for (line of lines(); track line) { <p>{{ line }}</p> }
      </div>
    }
  `,
  styles: ':host(.banner) { margin: var(--space-2) var(--space-4); }',
})
export class ErrorDisplayComponent {
  /** Of a failed request. */
  readonly reason = input<unknown>();

  private readonly texts = inject(TranslateService);
  private readonly form = inject(FormStateDirective, { optional: true });

  protected readonly lines = computed((): readonly string[] => {
    const form = this.form?.state();
    const { byField, dependents = [], global, request } = form?.errors() ?? {};
    const elsewhere = [...(byField ?? [])].flatMap(([path, errors]) => {
      if (!form || form.isShown(path)) return [];
      const name = pathLabel(this.texts, form.content().fields, path);
      return errors.map((error) => `${name}: ${updateErrorText(this.texts, error)}`);
    });
    const failed = [this.reason(), request]
      .flatMap(errorLines)
      .map(({ args, key, msg }) => (key ? this.texts.getTranslation(key, args) : (msg ?? '')));
    return [
      ...new Set([
        ...failed,
        ...(global ?? []).map((error) => updateErrorText(this.texts, error)),
        ...elsewhere,
        ...(dependents.length ? [this.texts.getTranslation('form.dependents', dependents.join(', '))] : []),
      ]),
    ];
  });
}
