import { Component, computed, inject, input, signal } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { TranslateService } from '#foundation/contract/texts';
import { RightsService } from '#ui/frame/contract/rights';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallPanelComponent } from '../panels/call-panel.component';
import type { CallPanel } from './call-buttons';
import { CallControlMenu } from './call-control-menu';
import { CallControlsComponent } from './call-controls.component';
import { callTime } from './call-state';
import { conferenceName } from './call-title';
import { ConferenceMembersComponent, moderates, ownConferenceCall } from './conference-members.component';
import { secondsTick } from './own-calls';

/** A conference: who takes part, and what the user can do in it. Each member has a call of his own. */
@Component({
  selector: 'conference-call',
  imports: [CallControlsComponent, CallPanelComponent, ConferenceMembersComponent, TranslatePipe],
  host: {
    class: 'call ink',
    role: 'group',
    '[class]': `isOver() ? 'is-over' : 'is-active'`,
    '[attr.aria-label]': 'name()',
  },
  templateUrl: './conference-call.component.html',
})
export class ConferenceCallComponent {
  readonly calls = input.required<readonly Call[]>();

  protected readonly actions = inject(CallControlMenu);
  private readonly administrator = inject(RightsService).hasRight('Administrator');

  protected readonly own = computed(() => ownConferenceCall(this.calls()));
  private readonly now = secondsTick();
  private readonly texts = inject(TranslateService);
  protected readonly name = computed(() => conferenceName(this.calls(), this.texts));
  protected readonly isOver = computed(() => this.calls().every(({ status }) => status === 'Closed'));
  protected readonly time = computed(() => {
    const since = Math.min(...this.calls().map(({ openClientTime }) => openClientTime || this.now()));
    const until = this.isOver() ? Math.max(...this.calls().map((call) => call.endClientTime)) : this.now();
    return callTime(until - since);
  });
  protected readonly endsAll = computed(() => !this.isOver() && moderates(this.calls(), this.administrator));
  protected readonly panel = signal<CallPanel | undefined>(undefined);

  protected toggle(panel: CallPanel): void {
    this.panel.update((open) => (open === panel ? undefined : panel));
  }
}
