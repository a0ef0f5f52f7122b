import { Component, computed, inject, input, model } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallControlMenu } from '../buttons/call-control-menu';
import { DraggableCallsComponent } from '../cards/draggable-calls.component';
import { type ActiveCallFilter } from '../contract/apps';
import { CallPlaces } from '../places/call-places';

/** Calls side by side; one that is dragged onto another becomes one with it, in a way that the user chooses. */
@Component({
  selector: 'active-calls-list',
  imports: [DraggableCallsComponent, TranslatePipe],
  templateUrl: './active-calls-list.component.html',
  styleUrl: './active-calls-list.component.css',
})
export class ActiveCallsListComponent {
  readonly callFilter = model<ActiveCallFilter>('Active');
  /** The user's own ones. */
  readonly own = input.required<readonly Call[]>();
  private readonly control = inject(CallControlMenu).control;
  private readonly places = inject(CallPlaces);
  private readonly mayReadAll = inject(RightsService).hasRight('ReadGroupActiveCalls');
  protected readonly filters: readonly ActiveCallFilter[] = this.mayReadAll
    ? ['Active', 'Own', 'All']
    : ['Active', 'Own'];
  private readonly groupCalls = dataEventToSignal(this.control.ownGroupCalls);
  private readonly allCalls = this.mayReadAll ? dataEventToSignal(this.control.allCalls) : undefined;

  protected readonly calls = computed(() => {
    const list = { Active: undefined, Own: this.groupCalls, All: this.allCalls }[this.callFilter()];
    return list ? (list()?.calls ?? []).filter(this.places.isForScreen) : this.own();
  });
}
