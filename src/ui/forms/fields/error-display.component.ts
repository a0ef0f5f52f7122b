import { booleanAttribute, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { askAgainNow } from '#api/contract/api-client';
import { EqualityHelper } from '#foundation/contract/equality';
import { TranslateService } from '#foundation/contract/texts';
import { lineText } from '#ui/frame/contract/notification';
import { errorLines } from '#ui/frame/contract/notifications';
import { TranslatePipe } from '#ui/widgets/translate';
import { FormStateDirective } from './form-state.directive';
import { dependentsText, fieldErrorTexts, pathLabel, updateErrorText } from './texts';

/** What is wrong with a whole form or list. Errors with a field on the page stand there. */
@Component({
  selector: 'error-display',
  imports: [TranslatePipe],
  host: { '[class]': "lines().length && !closed() ? 'banner tone-danger' : ''", role: 'alert' },
  template: `
    @if (lines().length && !closed()) {
      <i class="icon icon-error" aria-hidden="true"></i>
      <div class="grow">
        @for (line of lines(); track line) { <p>{{ line }}</p> }
      </div>
      @if (asksAgain() && reason()) {
        <button class="btn btn-s" type="button" (click)="askAgain()">{{ 'generic.tryAgain' | translate }}</button>
      }
      @if (allowClose()) {
        <button
          class="btn btn-icon btn-quiet btn-s"
          type="button"
          [attr.aria-label]="'generic.close' | translate"
          (click)="closed.set(true)"
        >
          <i class="icon icon-close" aria-hidden="true"></i>
        </button>
      }
    }
  `,
  styles: `
    :host(.banner) { flex-wrap: wrap; margin: var(--space-2) var(--space-4); }
    .grow { flex-basis: 12rem; }
  `,
})
export class ErrorDisplayComponent {
  /** Of a failed request. */
  readonly reason = input<unknown>();
  /** It is asked for again by itself, but not everybody wants to wait. */
  readonly asksAgain = input(false, { transform: booleanAttribute });
  protected readonly askAgain = askAgainNow;
  /** Not where nothing else would say why a place is empty. */
  readonly allowClose = input(false, { transform: booleanAttribute });

  private readonly texts = inject(TranslateService);
  private readonly form = inject(FormStateDirective, { optional: true });

  protected readonly lines = computed(
    (): readonly string[] => {
      const form = this.form?.state();
      const { dependents = [], global, request } = form?.errors() ?? {};
      const elsewhere = [...(form?.wrong() ?? [])].flatMap(([path, place]) => {
        if (!form || place) return [];
        const name = pathLabel(this.texts, form.content().fields, path);
        return fieldErrorTexts(this.texts, form.field(path)).map((text) => `${name}: ${text}`);
      });
      const failed = [this.reason(), request].flatMap(errorLines).map((line) => lineText(this.texts, line));
      return [
        ...new Set([
          ...failed,
          ...(global ?? []).map((error) => updateErrorText(this.texts, error)),
          ...elsewhere,
          ...(dependents.length ? [dependentsText(this.texts, dependents)] : []),
        ]),
      ];
    },
    { equal: EqualityHelper.equals },
  );
  /** Until something is wrong again. */
  protected readonly closed = linkedSignal({ source: this.lines, computation: () => false });
}
