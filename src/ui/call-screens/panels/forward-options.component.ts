import { Component, model } from '@angular/core';
import { ForwardAction } from '../../../api/messages/call-actions';
import { TranslatePipe } from '../../widgets/translate';

/** What becomes of a forwarded call when nobody takes it. */
@Component({
  selector: 'forward-options',
  imports: [TranslatePipe],
  host: { class: 'stack' },
  template: `
    <label class="field">
      <span class="label">{{ 'app.call-forward.onBusy' | translate }}</span>
      <select class="input" #choice [value]="onBusy()" (change)="onBusy.set($any(choice.value))">
        @for (action of actions; track action) {
          <option [value]="action">{{ 'app.dialout.onBusy.' + action | translate }}</option>
        }
      </select>
    </label>
    <label class="line">
      <input type="checkbox" #box [checked]="back()" (change)="back.set(box.checked)" />
      {{ 'app.call-forward.back' | translate }}
    </label>
  `,
})
export class ForwardOptionsComponent {
  readonly onBusy = model.required<ForwardAction>();
  readonly back = model.required<boolean>();

  protected readonly actions = (Object.keys(ForwardAction) as (ForwardAction | 'kind')[]).filter(
    (name) => name !== 'kind',
  );
}
