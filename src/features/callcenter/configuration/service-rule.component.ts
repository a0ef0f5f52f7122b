import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';
import { TypedNumberDirective } from '#ui/widgets/typed-number';
import { type DurationRule, durationScopes, type ServiceRule, usualRule } from '../model/dashboard-config';

/** Which calls count as served well, if that is measured at all. */
@Component({
  selector: 'cc-service-rule',
  imports: [TranslatePipe, TypedNumberDirective],
  template: `
    <label class="choice">
      <input type="checkbox" class="check" [checked]="!!rule()" (change)="ruleChange.emit(rule() ? undefined : usualRule)" />
      {{ 'app.callcenter.config.' + name() | translate }}
    </label>
    @if (rule(); as rule) {
      <div class="line">
        @for (part of parts; track part) {
          <label class="field">
            <span class="label">{{ 'app.callcenter.config.' + name() + '.' + part | translate }}</span>
            <input #seconds type="number" min="0" class="input" [typed-number]="rule[part].msecs / 1000"
              (input)="set(part, { msecs: msecsOf(seconds.value) })" />
          </label>
          <label class="field">
            <span class="label">{{ 'app.callcenter.config.scope' | translate }}</span>
            <span class="select">
              <select #scope class="input" (change)="set(part, { scope: $any(scope.value) })">
                @for (value of scopes; track value) {
                  <option [value]="value" [selected]="value === rule[part].scope">{{ 'app.callcenter.config.scope.' + value | translate }}</option>
                }
              </select>
              <i class="icon icon-chevron-down" aria-hidden="true"></i>
            </span>
          </label>
        }
      </div>
    }
  `,
  styles:
    ':host { display: grid; gap: var(--space-2); } .line { flex-wrap: wrap; align-items: end; } .field { max-width: 10rem; }',
})
export class ServiceRuleComponent {
  readonly name = input.required<'serviceLevel' | 'serviceQuality'>();
  readonly rule = input<ServiceRule>();
  readonly ruleChange = output<ServiceRule | undefined>();

  protected readonly usualRule = usualRule;
  protected readonly scopes = durationScopes;
  protected readonly parts = ['voice', 'ringing'] as const;
  protected readonly msecsOf = (seconds: string) => Math.round(Math.max(0, Number(seconds)) * 1000);

  protected set(part: 'voice' | 'ringing', change: Partial<DurationRule>): void {
    const rule = this.rule() ?? usualRule;
    this.ruleChange.emit({ ...rule, [part]: { ...rule[part], ...change } });
  }
}
