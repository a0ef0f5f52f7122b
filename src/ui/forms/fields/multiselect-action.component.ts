import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';
import type { MultiselectAction } from '../contract/form-state';
import type { AnyField } from './form-field';
import { FormStateDirective } from './form-state.directive';

const actions: readonly MultiselectAction[] = ['Replace', 'Extend', 'Remove'];

/** Says how a list applies to several entities at once. */
@Component({
  selector: 'multiselect-action',
  imports: [TranslatePipe],
  template: `
    @let field = of();
    @if (form?.state()?.multiselect() && field.editing() && !field.isDisabled()) {
      <fieldset class="segments" [attr.aria-labelledby]="field.id + '-label'">
        @for (action of actions; track action) {
          <button
            type="button"
            [attr.aria-pressed]="field.state()?.action() === action"
            (click)="field.state()?.setAction(action)"
          >
            {{ 'form.multiselect.' + action | translate }}
          </button>
        }
      </fieldset>
    }
  `,
  styles: ':host:empty { display: none; }',
})
export class MultiselectActionComponent {
  readonly of = input.required<AnyField>();
  protected readonly form = inject(FormStateDirective, { optional: true });
  protected readonly actions = actions;
}
