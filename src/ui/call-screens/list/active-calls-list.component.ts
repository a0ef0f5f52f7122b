import { Component, computed, inject, model, output } from '@angular/core';
import type { Call } from '../../calls/contract/call-model';
import { dataEventToSignal } from '../../shell/contract/signals';
import { TranslatePipe } from '../../widgets/translate';
import type { ActiveCallFilter } from '../contract/apps';
import { CallActions } from '../shared/call-actions';
import { CallCardComponent } from '../shared/call-card.component';
import { secondsTick } from '../shared/own-calls';

/** Calls side by side. */
@Component({
  selector: 'active-calls-list',
  imports: [CallCardComponent, TranslatePipe],
  template: `
    <header class="line"><h2 class="title grow">{{ 'activecall.list' | translate }}</h2></header>
    <div class="cards">
      @for (call of calls(); track call.callId) { <call-card [call]="call" [now]="now()" /> }
    </div>
  `,
  styles: `
    .cards { display: flex; flex-wrap: wrap; gap: var(--space-3); padding: var(--space-4); }
    header { padding: var(--space-3) var(--space-4) 0; }
  `,
})
export class ActiveCallsListComponent {
  readonly callFilter = model<ActiveCallFilter>('Active');
  readonly selection = output<Call>();

  private readonly control = inject(CallActions).control;
  private readonly active = dataEventToSignal(this.control.ownActiveCalls);
  protected readonly calls = computed(() => this.active()?.calls ?? []);
  protected readonly now = secondsTick();
}
