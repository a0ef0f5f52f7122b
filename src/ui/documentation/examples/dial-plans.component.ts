import { Component, computed, inject } from '@angular/core';
import { InlineAppComponent } from '../../forms/shared/inline-app.component';
import { RightsService } from '../../shell/contract/rights';
import { dataEventToSignal } from '../../shell/contract/signals';
import { TypeRegistryService } from '../../shell/contract/type-registry';
import { TranslatePipe } from '../../widgets/translate';
import { ExampleComponent } from './example';

/** What two rules of a dial plan do, told without a server. */
const rules = [
  { dialled: '0…', called: '+49 …' },
  { dialled: '110, 112', called: '110, 112' },
  { dialled: '0900…', called: '–' },
];

/** A dial plan to learn from, or the reader's real ones. */
@Component({
  selector: 'dial-plans',
  imports: [InlineAppComponent, TranslatePipe],
  template: `
    @if (real(); as app) {
      <inline-app [appType]="app.type" [appSettings]="app.settings" />
    } @else {
      @if (name() === 'dial-plan-entries') { <p class="muted">{{ 'documentation.dialPlans.sample' | translate }}</p> }
      <h4 class="title">{{ 'app.dialplanEntry.list' | translate }}</h4>
      <table>
        @for (rule of rules; track rule.dialled) {
          <tr><td>{{ rule.dialled }}</td><td><i class="icon icon-next" aria-hidden="true"></i></td><td>{{ rule.called }}</td></tr>
        }
      </table>
    }
  `,
  styles: 'td { padding: var(--space-1) var(--space-3) var(--space-1) 0; }',
})
export class DialPlansComponent extends ExampleComponent {
  private readonly registry = inject(TypeRegistryService);
  protected readonly rules = rules;
  private readonly rights = dataEventToSignal(inject(RightsService).onRights);
  protected readonly real = computed(() => {
    const entries = this.name() === 'dial-plan-entries';
    const isShown = entries ? this.rights()?.has('AccessDialplanPage') : 'real' in this.parameters();
    return isShown ? this.registry.getEntity(entries ? 'DialplanEntry' : 'Dialplan')?.lookup?.() : undefined;
  });
}
