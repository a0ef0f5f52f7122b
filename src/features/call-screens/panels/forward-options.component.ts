import { Component, computed, inject, input, model } from '@angular/core';
import { ForwardAction } from '#api/messages/call-actions';
import { TranslateService } from '#foundation/contract/texts';
import { TranslatePipe } from '#ui/widgets/translate';

/** What becomes of a forwarded call when nobody takes it. */
@Component({
  selector: 'forward-options',
  imports: [TranslatePipe],
  host: { class: 'stack' },
  template: `
    <label class="field">
      <span class="label">{{ 'app.call-forward.onBusy' | translate }}</span>
      <select class="input" #choice (change)="onBusy.set($any(choice.value))">
        @for (action of actions; track action) {
          <option [value]="action" [selected]="action === onBusy()">{{ 'app.dialout.onBusy.' + action | translate }}</option>
        }
      </select>
    </label>
    <label class="line">
      <input type="checkbox" class="check" #box [checked]="back()" (change)="back.set(box.checked)" />
      {{ 'app.call-forward.back' | translate: backAfterText() }}
    </label>
  `,
})
export class ForwardOptionsComponent {
  readonly onBusy = model.required<ForwardAction>();
  readonly back = model.required<boolean>();
  /** In milliseconds. */
  readonly backAfter = input.required<number>();

  private readonly texts = inject(TranslateService);
  protected readonly backAfterText = computed(() =>
    this.texts.getDurationLocaleString(this.backAfter(), { minutes: true, seconds: true }),
  );

  protected readonly actions = (Object.keys(ForwardAction) as (ForwardAction | 'kind')[]).filter(
    (name) => name !== 'kind',
  );
}
