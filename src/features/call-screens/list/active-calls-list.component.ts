import { Component, computed, inject, model } from '@angular/core';
import { ConferenceCallHelper } from '#features/calls/contract/call-model';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { DraggableCallsComponent } from '../cards/draggable-calls.component';
import { type ActiveCallFilter } from '../contract/apps';
import { CallControlMenu } from '../shared/call-control-menu';

/** Calls side by side; one that is dragged onto another becomes one with it, in a way that the user chooses. */
@Component({
  selector: 'active-calls-list',
  imports: [DraggableCallsComponent, TranslatePipe],
  templateUrl: './active-calls-list.component.html',
  styleUrl: './active-calls-list.component.css',
})
export class ActiveCallsListComponent {
  readonly callFilter = model<ActiveCallFilter>('Active');
  private readonly control = inject(CallControlMenu).control;
  private readonly mayReadAll = inject(RightsService).hasRight('ReadGroupActiveCalls');
  protected readonly filters: readonly ActiveCallFilter[] = this.mayReadAll
    ? ['Active', 'Own', 'All']
    : ['Active', 'Own'];
  private readonly lists = {
    Active: dataEventToSignal(this.control.ownActiveCalls),
    Own: dataEventToSignal(this.control.ownGroupCalls),
    ...(this.mayReadAll && { All: dataEventToSignal(this.control.allCalls) }),
  };

  private readonly calls = computed(() => {
    const list = this.lists[this.callFilter()] ?? this.lists.Active;
    return list()?.calls ?? [];
  });
  protected readonly single = computed(() => this.calls().filter(({ conferenceId }) => !conferenceId));
  protected readonly conferences = computed(() =>
    [...ConferenceCallHelper.filterConferenceCalls(this.calls())].sort(([a], [b]) => a.localeCompare(b)),
  );
}
